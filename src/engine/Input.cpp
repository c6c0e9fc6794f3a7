#include "engine/Input.h"

#include "util/Exceptions.h"

#include <utility>

namespace OmbraEngine {

std::size_t Input::checked(int key) {
    if (key < 0 || key >= keyCount) throw ArgumentOutOfRangeException("key", "there is no such key");
    return static_cast<std::size_t>(key);
}

void Input::pressKey(int key) {
    m_nextHeld.set(checked(key));
    m_wentDown.set(checked(key));
}

void Input::releaseKey(int key) {
    m_nextHeld.reset(checked(key));
    m_wentUp.set(checked(key));
}

void Input::sample() {
    m_held = m_nextHeld;
    m_down = std::exchange(m_wentDown, {});
    m_up = std::exchange(m_wentUp, {});
    m_touches = m_nextTouches;
    m_mouse = m_nextMouse;
}

} // namespace OmbraEngine
