#pragma once

#include "engine/ScriptBehaviour.h"

// Keeps the screen awake for a while after its dialog was shown. Then it lets it sleep as the system is set,
// since nobody seems to be there.
class UpdateMsgBoxSleepControl final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static constexpr std::int32_t usualWakeTime = 30;            // seconds
    static void AddSleepControl(OmbraEngine::SceneNode& dialog); // for that long, as a message box
    static void AddSleepControl(OmbraEngine::SceneNode& dialog, std::int32_t wakeTime,
                                std::int32_t wakePriority,
                                std::optional<std::int32_t> sleepPriority = {}); // else the same

    void OnDestroy() override;

private:
    OmbraEngine::Routine control(std::int32_t wakeTime, std::int32_t wakePriority,
                                 std::int32_t sleepPriority);

    std::int32_t m_sleepId = 0;
};
