/*
 * Describes the two press components to the type system and lets an exit report false only while
 * the stored flag is set.
 */
#include "ui/controls/Hold.h"

#include "util/object/Field.h"

constinit TypeInfo Hold::Type{describe<Hold, LuaOmbraEventHandler>("Hold")};
constinit TypeInfo Hold2::Type{describe<Hold2, LuaOmbraEventHandler>("Hold2")};

std::span<const Field> Hold::fields() {
    static constexpr Field all[]{
        stored<&Hold::onHold>("onHold"),
    };
    return all;
}

std::span<const Field> Hold2::fields() {
    static constexpr Field all[]{
        stored<&Hold2::onHold>("onHold"),
        stored<&Hold2::onEnter>("onEnter"),
    };
    return all;
}

void Hold::hold(bool isDown) {
    // Stored before the listeners run, so an exit that one of them causes is judged by the new
    // state.
    m_press.isDown = isDown;
    onHold->Invoke(isDown);
}

void Hold::OnPointerExit(Pointer&) {
    if (m_press.isDown) hold(false);
}

void Hold2::report(const Ref<HoldEvent>& event, bool isInside) {
    m_pointer.isInside = isInside;
    event->Invoke(isInside);
}

void Hold2::OnPointerExit(Pointer&) {
    if (m_pointer.isInside) report(onEnter, false);
}
