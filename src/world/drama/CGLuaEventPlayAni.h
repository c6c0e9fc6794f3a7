#pragma once

#include "world/drama/CGLuaEvent.h"

// Lasts as long as the scripts say that its animation does, or else ten seconds.
class CGLuaEventPlayAni final : public CGLuaEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    CGLuaEventPlayAni();
    void SetEndTime(float seconds) { setSecondsLeft(seconds); } // not yet while it preloads
    void Reset() override;

protected:
    void OnStartImmediate() override;
};
