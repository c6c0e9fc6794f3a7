#pragma once

#include "world/drama/CGLuaEvent.h"
#include "world/drama/MoveEvent.h"

// Moves the driver that the scripts give it along a path. Without an active path it finishes at once.
class CGLuaEventMove final : public WDE::MoveEvent<CGLuaEvent> {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    CGLuaEventMove();
    bool takesCamera() const override { return driverType() == DRIVERTYPE::MAINCAMERA; }

protected:
    DRIVERTYPE driverType() const override { return DRIVERTYPE(value<int>("driverType")); }
    Transform* driver() const override { return mDriver.get(); }
    void OnStart() override;
};
