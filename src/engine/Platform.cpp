#include "engine/Application.h"
#include "engine/Input.h"
#include "engine/SystemInfo.h"
#include "engine/Time.h"
#include "util/Exceptions.h"

#include <algorithm>
#include <fstream>
#include <thread>
#include <utility>

#include <sys/utsname.h>
#include <unistd.h>

namespace OmbraEngine {

void Time::advance(float seconds) {
    unscaledDeltaTime =
        captureFramerate > 0 ? 1.0f / static_cast<float>(captureFramerate) : std::max(seconds, 0.0f);
    deltaTime = std::min(unscaledDeltaTime, maximumDeltaTime) * timeScale;
    smoothDeltaTime = frameCount == 0 ? deltaTime : smoothDeltaTime + (deltaTime - smoothDeltaTime) * 0.2f;
    unscaledTime += unscaledDeltaTime;
    time += deltaTime;
    ++frameCount;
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

SystemInfo SystemInfo::ofThisMachine() {
    SystemInfo info;
    utsname system{};
    if (uname(&system) == 0) {
        info.operatingSystem = std::string(system.sysname) + " " + system.release;
        info.deviceModel = system.machine;
        info.deviceName = system.nodename;
        info.processorType = system.machine;
    }
    std::ifstream("/etc/machine-id") >> info.deviceUniqueIdentifier;
    info.processorCount = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
    info.systemMemorySize =
        static_cast<int>((sysconf(_SC_PHYS_PAGES) / 1024) * (sysconf(_SC_PAGE_SIZE) / 1024));
    return info;
}

} // namespace OmbraEngine
