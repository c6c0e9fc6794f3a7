/*
 * Tells the scripts at its start which event is meant, and then leaves its end to the awaited
 * events. Its kind has no countdown, and its update doesn't ask for one.
 */
#include "world/drama/CGLuaEventPlayOther.h"

// clang-format off
constexpr EventKind playOtherKind{.name = "CGLuaEventPlayOther", .keys = {
    {"eventId", "ui_cg", "m_eventId"},
    {"event", "", "mEventName"},
    {"type", 0, "mEventType"}, // EVENTTYPE: GUI, TRIGGER, OTHER
}, .takesCamera = true};
// clang-format on

constinit TypeInfo CGLuaEventPlayOther::Type{describe<CGLuaEventPlayOther, CGLuaEvent>(playOtherKind.name)};

std::span<const Field> CGLuaEventPlayOther::fields() {
    static const std::vector<Field> all = fieldsOf(playOtherKind);
    return all;
}

CGLuaEventPlayOther::CGLuaEventPlayOther() : CGLuaEvent(playOtherKind) {}
