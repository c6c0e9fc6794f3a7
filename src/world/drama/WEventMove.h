#pragma once

#include "world/drama/MoveEvent.h"

namespace WDE {

// Moves its driver along a path, or the parent of the main camera. Without a path it never finishes.
class WEventMove final : public MoveEvent<WEvent> {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using DIRTIONTYPE = DIRECTIONTYPE;
    DRIVERTYPE mDriverType = DRIVERTYPE::MAINCAMERA;

    std::string_view GetEventType() const override { return "Move"; }

protected:
    DRIVERTYPE driverType() const override { return mDriverType; }
    Transform* driver() const override;
    void OnStart() override;
};

} // namespace WDE
