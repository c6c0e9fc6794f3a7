/*
 * Gives a dialog a limited hold on the screen's sleep. AddSleepControl puts this component on the
 * dialog and starts control, which registers a controller, keeps the screen awake with -1 for the
 * wake time, and then goes over to the system's setting with -2. OnDestroy removes the controller,
 * whichever of the two phases it is in.
 */
#include "update/UpdateMsgBoxSleepControl.h"

#include "engine/SceneNode.h"
#include "host/screen/SleepTimeoutManager.h"

using namespace OmbraEngine;

constinit TypeInfo UpdateMsgBoxSleepControl::Type{
    describe<UpdateMsgBoxSleepControl, ScriptBehaviour>("UpdateMsgBoxSleepControl")};

void UpdateMsgBoxSleepControl::AddSleepControl(SceneNode& dialog) {
    AddSleepControl(dialog, usualWakeTime, SleepTimeoutManager::MessageBox);
}

void UpdateMsgBoxSleepControl::AddSleepControl(SceneNode& dialog, std::int32_t wakeTime,
                                               std::int32_t wakePriority,
                                               std::optional<std::int32_t> sleepPriority) {
    auto* added = dialog.AddComponent<UpdateMsgBoxSleepControl>();
    added->StartRoutine(added->control(wakeTime, wakePriority, sleepPriority.value_or(wakePriority)));
}

Routine UpdateMsgBoxSleepControl::control(std::int32_t wakeTime, std::int32_t wakePriority,
                                          std::int32_t sleepPriority) {
    SleepTimeoutManager& sleep = SleepTimeoutManager::Instance();
    // The id is a member so that OnDestroy can remove the controller while the routine is still
    // waiting.
    m_sleepId = sleep.addController();
    sleep.setController(m_sleepId, wakePriority, -1);
    co_await seconds(static_cast<float>(wakeTime));
    sleep.setController(m_sleepId, sleepPriority, -2);
}

void UpdateMsgBoxSleepControl::OnDestroy() { SleepTimeoutManager::Instance().removeController(m_sleepId); }
