/*
 * Hands the scripts the keys of an animation, once to preload and again at the start, and finishes
 * when its countdown runs out. No key sets the countdown; it begins at longestAnimation.
 */
#include "world/drama/CGLuaEventPlayAni.h"

// clang-format off
constexpr EventKind playAniKind{.name = "CGLuaEventPlayAni", .keys = {
    {"id", ""},
    {"extraAni", false, "extraAniClip"},
    {"resourceID", 0},
    {"animation", "", "animationName"},
    {"loop", 1}, // ANIMATIONMODE, from 1: ONCE, LOOP
    {"speed", 1.0f},
    {"starttime", 0.0f, "start"},
    {"endtime", 1.0f, "end"},
}, .ends = EventKind::Ends::OnTime, .preloads = true};
// clang-format on

constexpr float longestAnimation = 10;

constinit TypeInfo CGLuaEventPlayAni::Type{describe<CGLuaEventPlayAni, CGLuaEvent>(playAniKind.name)};

std::span<const Field> CGLuaEventPlayAni::fields() {
    static const std::vector<Field> all = fieldsOf(playAniKind);
    return all;
}

CGLuaEventPlayAni::CGLuaEventPlayAni() : CGLuaEvent(playAniKind) {}

void CGLuaEventPlayAni::OnStartImmediate() {
    CGLuaEvent::OnStartImmediate();
    // After the preload, so it replaces a time that the scripts set during that call.
    SetEndTime(longestAnimation);
}

void CGLuaEventPlayAni::Reset() {
    CGLuaEvent::Reset();
    SetEndTime(longestAnimation);
}
