/*
 * Records the steps of a player together with their context. Init and the Notify methods put
 * single values among the telemetry's settings, and UploadLog copies those into a record when it
 * is called, so a value has to be notified before the step that should carry it. The setting "url"
 * is also the switch: while it is empty, UploadLog does nothing.
 */
#include "services/BiLogUploader.h"

#include "engine/Engine.h"
#include "native/Telemetry.h"

#include <fmt/format.h>

using OmbraEngine::Engine;
using OrvelMobile::Telemetry;

namespace {

// The context stands among the telemetry's settings, under names of its own.
constexpr const char* behaviourContext[]{"gameId",  "serverId", "hostName", "moduleName", "platType",
                                         "channel", "userId",   "roleId",   "roleLevel"};

// "serverId" becomes "behaviour.serverId".
std::string behaviourSetting(std::string_view name) {
    return fmt::format("{}.{}", BiLogUploader::reportKind, name);
}

void noteContext(std::string_view name, std::string value) {
    Telemetry::shared().set(behaviourSetting(name), std::move(value));
}

} // namespace

// Stores all three values even if the address is empty, which also switches off a log that was on.
bool BiLogUploader::Init(Text strUrlAddress, Text strFixedIpAddress, Text strGameId) {
    noteContext("url", strUrlAddress);
    noteContext("fixedIp", strFixedIpAddress);
    noteContext("gameId", strGameId);
    return !strUrlAddress.empty();
}

// Clears the address alone. Server, user and role stay, and are in the records again after another
// Init.
bool BiLogUploader::UnInit() {
    noteContext("url", {});
    return true;
}

void BiLogUploader::NotifyServerId(Text strServerId) { noteContext("serverId", strServerId); }
void BiLogUploader::NotifyHostName(Text strHostName) { noteContext("hostName", strHostName); }
void BiLogUploader::NotifyModuleName(Text strModuleName) { noteContext("moduleName", strModuleName); }
void BiLogUploader::NotifyUserId(Text strUserId) { noteContext("userId", strUserId); }
void BiLogUploader::NotifyRoleId(Text strRoleId) { noteContext("roleId", strRoleId); }
void BiLogUploader::NotifyRoleLevel(int iRoleLevel) { noteContext("roleLevel", std::to_string(iRoleLevel)); }
// Finds the records by the kind that UploadLog gives them.
void BiLogUploader::NotifyClearCache() { Telemetry::shared().drop(reportKind); }

void BiLogUploader::NotifyPlatTypeAndChannel(int iPlatType, int iChannel) {
    noteContext("platType", std::to_string(iPlatType));
    noteContext("channel", std::to_string(iChannel));
}

// A record has twelve fields: code, ext1, ext2 and the nine of the context.
void BiLogUploader::UploadLog(Text code, Text ext1, Text ext2) {
    Telemetry& telemetry = Telemetry::shared();
    if (telemetry.setting(behaviourSetting("url")).empty()) return;
    Telemetry::Fields fields{{"code", code}, {"ext1", ext1}, {"ext2", ext2}};
    // The same name serves for the setting and the field. A new Notify method needs its name in
    // behaviourContext, or its value stays out of the records, as url and fixedIp do.
    for (const char* name : behaviourContext) fields[name] = telemetry.setting(behaviourSetting(name));
    telemetry.record({reportKind, std::move(fields)});
}

std::string BiLogUploader::GetDeviceUUID() { return Engine::current().systemInfo.deviceUniqueIdentifier; }
std::string BiLogUploader::GetScreenResolution() {
    return fmt::format("{}x{}", GetScreenWidth(), GetScreenHeight());
}
std::string BiLogUploader::GetOSVersionNumber() { return Engine::current().systemInfo.operatingSystem; }
std::string BiLogUploader::GetHardwareDescription() { return Engine::current().systemInfo.deviceModel; }
int BiLogUploader::GetScreenWidth() { return Engine::current().screen.width; }
int BiLogUploader::GetScreenHeight() { return Engine::current().screen.height; }
