/*
 * Turns the arguments of the C entry points into strings and hands them to the shared Telemetry.
 * VkInit empties that store and opens the gate for reports, and VkDeInit closes it. The setters go
 * through keepSetting, which doesn't look at the gate, while the log functions end in keepReport,
 * which does. The gate and the log level are atomics, since calls may come from different threads.
 */
#include "native/VeskorApi.h"

#include "native/Telemetry.h"

#include <atomic>
#include <fmt/format.h>

using OrvelMobile::Telemetry;

namespace {

// Governs reports only: settings are stored before VkInit and after VkDeInit too, though VkInit
// wipes those set before it.
std::atomic<bool> takesReports = false;
std::atomic<std::int32_t> leastLogLevel = 1;

// The template takes both numbers and C strings, so one helper serves all the setters. A text must
// not be null, as its characters are read.
void keepSetting(const char* name, auto value) { Telemetry::shared().set(name, fmt::to_string(value)); }

// The caller has built the fields by the time the gate is tested, so even a report that is refused
// needs texts that are not null.
bool keepReport(const char* kind, Telemetry::Fields fields) {
    if (!takesReports) return false;
    Telemetry::shared().record({kind, std::move(fields)});
    return true;
}

// Ignores whether the report was kept: the caller gets -1 either way.
std::int32_t noteProbe(const char* kind, Telemetry::Fields fields) {
    keepReport(kind, std::move(fields));
    return -1;
}

} // namespace

std::int32_t VkInit(const char* configFilePath, const char* persistentDataPath) {
    // Must come before the two settings, which it would otherwise wipe.
    Telemetry::shared().clear();
    keepSetting("ConfigFilePath", configFilePath);
    keepSetting("PersistentDataPath", persistentDataPath);
    leastLogLevel = 1;
    // Opened last, so that after a VkDeInit no report is taken until the old ones are gone and the
    // level is reset. The assignment yields true, which is returned as 1.
    return takesReports = true;
}

// Reads and closes the gate in one step, so when several threads call this after one VkInit, just
// one of them gets 1. The stored settings and reports stay.
std::int32_t VkDeInit() { return takesReports.exchange(false); }

void VkSetProjectId(std::int32_t value) { keepSetting("ProjectId", value); }
void VkSetServerId(std::int32_t value) { keepSetting("ServerId", value); }
void VkSetPlatform(std::int32_t value) { keepSetting("Platform", value); }
void VkSetChannel(std::int32_t value) { keepSetting("Channel", value); }
void VkSetSubChannel(std::int32_t value) { keepSetting("SubChannel", value); }
void VkSetRoleLevel(std::int32_t value) { keepSetting("RoleLevel", value); }
void VkSetDeviceId(const char* value) { keepSetting("DeviceId", value); }
void VkSetMacAddress(const char* value) { keepSetting("MacAddress", value); }
void VkSetDeviceSystem(const char* value) { keepSetting("DeviceSystem", value); }
void VkSetDeviceModel(const char* value) { keepSetting("DeviceModel", value); }
void VkSetNetworkType(const char* value) { keepSetting("NetworkType", value); }
void VkSetResolution(const char* value) { keepSetting("Resolution", value); }
void VkSetUserId(const char* value) { keepSetting("UserId", value); }
void VkSetRoleId(const char* value) { keepSetting("RoleId", value); }
void VkSetClientVersion(const char* value) { keepSetting("ClientVersion", value); }
void VkSetISP(const char* value) { keepSetting("ISP", value); }
void VkSetIPAddress(const char* value) { keepSetting("IPAddress", value); }
void VkSetTimeZone(const char* value) { keepSetting("TimeZone", value); }

const char* VkGetDeviceId() {
    // setting() returns a temporary, so the text needs a place that outlives the call. With one
    // for each thread, a call on another thread can't change what this pointer shows.
    thread_local std::string id;
    id = Telemetry::shared().setting("DeviceId");
    return id.c_str();
}

std::int32_t VkLogStepLogReport(const char* stepCode, const char* extra1, const char* extra2) {
    return keepReport("StepLogReport", {{"stepCode", stepCode}, {"extra1", extra1}, {"extra2", extra2}});
}

std::int32_t VkLogDeviceActive(const char* stepCode, const char* extra1, const char* extra2) {
    return keepReport("DeviceActive", {{"stepCode", stepCode}, {"extra1", extra1}, {"extra2", extra2}});
}

std::int32_t VkLogGameUpdate(const char* updateid, const char* updateurl, const char* filename,
                             std::int32_t filesize, std::int32_t downloadtime, std::int32_t downloadsize,
                             std::int32_t updatestatus, const char* updateversion, const char* updateip,
                             const char* updatemessage, const char* userid, const char* roleid,
                             const char* extra) {
    // Fields holds text only, hence the conversions. It is also a sorted map, so a reader meets
    // the fields by name, downloadsize first, and not in the order given here.
    return keepReport("GameUpdate", {{"updateid", updateid},
                                     {"updateurl", updateurl},
                                     {"filename", filename},
                                     {"filesize", fmt::to_string(filesize)},
                                     {"downloadtime", fmt::to_string(downloadtime)},
                                     {"downloadsize", fmt::to_string(downloadsize)},
                                     {"updatestatus", fmt::to_string(updatestatus)},
                                     {"updateversion", updateversion},
                                     {"updateip", updateip},
                                     {"updatemessage", updatemessage},
                                     {"userid", userid},
                                     {"roleid", roleid},
                                     {"extra", extra}});
}

std::int32_t VkLogFrameRate(const char* mapid, const char* quality, float framerate, const char* extra) {
    return keepReport(
        "FrameRate",
        {{"mapid", mapid}, {"quality", quality}, {"framerate", fmt::to_string(framerate)}, {"extra", extra}});
}

std::int32_t VkLogTDDeviceId(const char* id, const char* extra) {
    return keepReport("TDDeviceId", {{"id", id}, {"extra", extra}});
}

std::int32_t VkLogAdDeviceId(const char* id, const char* extra) {
    return keepReport("AdDeviceId", {{"id", id}, {"extra", extra}});
}

std::int32_t VkLogPing(const char* host, std::int32_t count, std::int32_t timeout) {
    return noteProbe(
        "Ping", {{"host", host}, {"count", fmt::to_string(count)}, {"timeout", fmt::to_string(timeout)}});
}

std::int32_t VkLogTracert(const char* host, std::int32_t timeout) {
    return noteProbe("Tracert", {{"host", host}, {"timeout", fmt::to_string(timeout)}});
}

std::int32_t VkLogTcpPing(const char* host, std::int32_t port, std::int32_t timeout) {
    return noteProbe("TcpPing",
                     {{"host", host}, {"port", fmt::to_string(port)}, {"timeout", fmt::to_string(timeout)}});
}

// The task isn't looked at. The -1 is both stored and returned, so result must point to a valid
// number.
std::int32_t VkGetProgress(std::int32_t, std::int32_t* result) { return *result = -1; }

// Lasts until the next VkInit, which puts the level back to 1.
void VkSetLogLevel(std::int32_t level) { leastLogLevel = level; }

std::int32_t VkLog(const char* message, std::int32_t level) {
    // The level is tested first, so a message below it costs no strings. After VkSetLogLevel(3),
    // VkLogWarn gives 0 because 2 < 3, while VkLogError goes on to the gate.
    return level >= leastLogLevel &&
           keepReport("Message", {{"message", message}, {"level", fmt::to_string(level)}});
}

std::int32_t VkLogWarn(const char* message) { return VkLog(message, 2); }
std::int32_t VkLogError(const char* message) { return VkLog(message, 3); }
