#pragma once

#include <compare>
#include <cstdint>
#include <map>

// Decides after how long the screen may sleep when several parts of the program care. Each holds a controller
// with a priority and a wish: seconds, -1 for never, or -2 for none, which leaves it to the system. The wish
// with the highest priority wins; of equal ones, never, then the longest time. Those below 0 don't count.
class SleepTimeoutManager {
public:
    static SleepTimeoutManager& Instance();

    enum Priority : std::int32_t { Default = 0, Game = 10000, Update = 20000, MessageBox = 30000 };

    std::int32_t addController(); // its id; it has no wish yet
    void setController(std::int32_t id, std::int32_t priority, std::int32_t sleepTimeoutType);
    void removeController(std::int32_t id); // these two ignore an id that isn't held

    void Clear(); // a stop of the game drops all controllers; their ids are not used again

private:
    struct SettingItem {
        std::int32_t priority = Default;
        std::int32_t sleepTimeoutType = -2;
        bool operator<(const SettingItem& other) const;
    };
    void RefreshSystemSetting() const;

    std::int32_t m_currentId = 0;
    std::map<std::int32_t, SettingItem> m_settingMap;
};
