#include "ui/controls/LongPress.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "util/object/Field.h"

constinit TypeInfo LongPress::Type{describe<LongPress, LuaOmbraEventHandler>("LongPress")};

std::span<const Field> LongPress::fields() {
    static constexpr Field all[]{
        stored<&LongPress::delay>("delay"),
        stored<&LongPress::onPress>("onPress"),
        stored<&LongPress::onClick>("onClick"),
    };
    return all;
}

static double now() { return OmbraEngine::Engine::current().time.time; }

bool LongPress::isLong() const { return static_cast<float>(now() - m_press.time) > delay; }

void LongPress::Start() { m_press.time = now(); }

void LongPress::OnPointerDown(Pointer&) {
    m_press.isArmed = true;
    m_press.time = now();
}

void LongPress::Update() {
    if (!m_press.isArmed || !isLong()) return;
    m_press.isArmed = false;
    onPress->Invoke();
}

// One that gets long in the very frame of its release is a click: a long press would open again what the
// node's other handlers have just closed.
void LongPress::OnPointerUp(Pointer& pointer) {
    const bool wasArmed = std::exchange(m_press.isArmed, false);
    if (!pointer.isCutOff && (!isLong() || (wasArmed && pointer.isEnding))) onClick->Invoke();
}
