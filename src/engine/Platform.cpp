#include "engine/Application.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "util/object/TypeInfo.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace OmbraEngine {

constinit TypeInfo Time::Type{describeStatic("OmbraEngine.Time")};

double Time::realtimeSinceStartup() const {
    return std::chrono::duration<double>(m_clock.monotonicNow() - m_start).count();
}

void Time::advance(float seconds) {
    unscaledDeltaTime =
        captureFramerate > 0 ? 1.0f / static_cast<float>(captureFramerate) : std::max(seconds, 0.0f);
    deltaTime = std::min(unscaledDeltaTime, maximumDeltaTime) * timeScale;
    smoothDeltaTime = frameCount == 0 ? deltaTime : smoothDeltaTime + (deltaTime - smoothDeltaTime) * 0.2f;
    unscaledTime += unscaledDeltaTime;
    time += deltaTime;
    ++frameCount;
    if (fixedDeltaTime > 0) {
        fixedTime += std::floor((time - fixedTime) / fixedDeltaTime) * fixedDeltaTime;
        fixedUnscaledTime += std::floor((unscaledTime - fixedUnscaledTime) / fixedDeltaTime) * fixedDeltaTime;
    }
}

int LayerTable::NameToLayer(std::string_view name) const {
    const auto found = std::find(names.begin(), names.end(), name);
    return name.empty() || found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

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
