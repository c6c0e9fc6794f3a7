#pragma once

#include "world/drama/CGLuaEvent.h"

// An event that waits for something which the scripts look out for: they hear DramaEvent_Update in every
// twentieth frame of the engine, and finish it themselves.
class CGLuaEventTrigger : public CGLuaEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

protected:
    using CGLuaEvent::CGLuaEvent;
    void OnUpdate() override;
};
