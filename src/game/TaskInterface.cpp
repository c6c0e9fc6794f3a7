/*
 * Carries quest data between the server and the quest library. Incoming commands are decoded from
 * the reader and handed to the library as pointers and sizes; in the other direction, the
 * library's bytes are wrapped in a command and sent through the session. Init registers the
 * callbacks for that way back and for the clock.
 */
#include "game/TaskInterface.h"

#include "game/KZGame.h"
#include "game/QuestLibrary.h"
#include "net/KZGameSession.h"

constinit TypeInfo TaskInterface::Type{describeStatic("TaskInterface")};

namespace {

// Each start has a game and a session of its own, so these keep neither.
std::uint32_t GetCurTime() {
    return static_cast<std::uint32_t>(KZGame::Instance().TimeMgr.GetServerGMTTime());
}
std::int32_t GetTimeZoneBias() { return KZGame::Instance().TimeMgr.GetTimeZoneBias(); }

void NotifyServer(const std::uint8_t* data, std::uint32_t size) {
    KORV::cmd_task_notify command;
    // The bytes are copied into the command, which then no longer depends on the library's buffer.
    command.placeholder.assign(data, data + size);
    KZGameSession::Instance()->SendGameData(command);
}

// An empty list may still have a data pointer that isn't null, so emptiness is tested and not the
// pointer.
const std::uint8_t* dataOrNull(KORV::Bytes list) { return list.empty() ? nullptr : list.data(); }

} // namespace

void TaskInterface::Init() {
    QuestLibrary::native.TaskSetCallBack_GetCurTime(&GetCurTime);
    QuestLibrary::native.TaskSetCallBack_GetTimeZoneBias(&GetTimeZoneBias);
    QuestLibrary::native.TaskSetCallBack_NotifyServer(&NotifyServer);
}

void TaskInterface::OnCmd_TaskData(BinaryReader& br) {
    cmd_task_data state;
    state.unmarshal(br);
    // The library's answer is dropped here: a script that hands over the command doesn't learn it.
    KZTaskTemplMan::task_InitInterface(state);
}

void TaskInterface::OnCmd_HostTaskData(BinaryReader& br) {
    cmd_task_var_data update;
    update.unmarshal(br);
    KZTaskTemplMan::task_OnServerNotify(update);
}

bool KZTaskTemplMan::task_InitInterface(const cmd_task_data& state) {
    const auto& [active, finished, times, timestamp] = state;
    return QuestLibrary::native.task_InitInterface(dataOrNull(active), active.size(), dataOrNull(finished),
                                                   finished.size(), dataOrNull(times), times.size(),
                                                   timestamp);
}

void KZTaskTemplMan::task_OnServerNotify(const cmd_task_var_data& update) {
    QuestLibrary::native.task_OnServerNotify(dataOrNull(update.data), update.data.size());
}
