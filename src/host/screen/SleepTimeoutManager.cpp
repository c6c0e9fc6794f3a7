/*
 * Keeps one setting for each controller id and writes the strongest to the screen when a setting
 * is changed or removed. Adding a controller alone writes nothing.
 */
#include "host/screen/SleepTimeoutManager.h"

#include "engine/Engine.h"
#include "host/StopGameCleaner.h"

#include <algorithm>
#include <tuple>

bool SleepTimeoutManager::SettingItem::operator<(const SettingItem& other) const {
    const auto strength = [](const SettingItem& item) {
        // The tuple is compared from left to right. At equal priority, -2 gives (false, false), 30
        // and 60 give (false, true) and are then ordered by their seconds, and -1 gives (true,
        // true) and wins.
        return std::tuple(item.priority, item.sleepTimeoutType == -1, item.sleepTimeoutType != -2,
                          item.sleepTimeoutType);
    };
    return strength(*this) < strength(other);
}

SleepTimeoutManager& SleepTimeoutManager::Instance() {
    static SleepTimeoutManager manager;
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] { manager.Clear(); });
    return manager;
}

std::int32_t SleepTimeoutManager::addController() {
    m_settingMap[++m_currentId] = {};
    return m_currentId;
}

void SleepTimeoutManager::setController(std::int32_t id, std::int32_t priority,
                                        std::int32_t sleepTimeoutType) {
    const auto held = m_settingMap.find(id);
    if (held == m_settingMap.end()) return;
    held->second = {priority, sleepTimeoutType};
    RefreshSystemSetting();
}

void SleepTimeoutManager::removeController(std::int32_t id) {
    if (m_settingMap.erase(id)) RefreshSystemSetting();
}

void SleepTimeoutManager::Clear() {
    m_settingMap.clear();
    RefreshSystemSetting();
}

void SleepTimeoutManager::RefreshSystemSetting() const {
    // The search starts from priority 0 and -2, so an empty map yields -2, and a negative priority
    // loses even when it is the only one.
    SettingItem strongest;
    for (const auto& [id, setting] : m_settingMap) strongest = std::max(strongest, setting);
    OmbraEngine::Engine::current().screen.sleepTimeout = strongest.sleepTimeoutType;
}
