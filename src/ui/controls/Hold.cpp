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

void Hold::OnPointerExit(Pointer&) {
    if (std::exchange(m_press.isDown, false)) onHold->Invoke(false);
}

void Hold2::OnPointerExit(Pointer&) {
    if (std::exchange(m_pointer.isInside, false)) onEnter->Invoke(false);
}
