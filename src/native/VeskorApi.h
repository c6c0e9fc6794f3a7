#pragma once

#include <cstdint>

// The entry points of the telemetry, for any thread. Settings and reports go to Telemetry::shared(), a report
// under the name of its function without "VkLog". Texts are UTF-8; a report says whether it was taken, which
// it is between VkInit and VkDeInit.
extern "C" {

std::int32_t VkInit(const char* configFilePath,
                    const char* persistentDataPath); // forgets all that was before
std::int32_t VkDeInit();

void VkSetProjectId(std::int32_t value);
void VkSetServerId(std::int32_t value);
void VkSetPlatform(std::int32_t value);
void VkSetChannel(std::int32_t value);
void VkSetSubChannel(std::int32_t value);
void VkSetRoleLevel(std::int32_t value);
void VkSetDeviceId(const char* value);
void VkSetMacAddress(const char* value);
void VkSetDeviceSystem(const char* value);
void VkSetDeviceModel(const char* value);
void VkSetNetworkType(const char* value);
void VkSetResolution(const char* value);
void VkSetUserId(const char* value);
void VkSetRoleId(const char* value);
void VkSetClientVersion(const char* value);
void VkSetISP(const char* value);
void VkSetIPAddress(const char* value);
void VkSetTimeZone(const char* value);
const char* VkGetDeviceId(); // lasts until the thread asks again

std::int32_t VkLogStepLogReport(const char* stepCode, const char* extra1, const char* extra2);
std::int32_t VkLogDeviceActive(const char* stepCode, const char* extra1, const char* extra2);
std::int32_t VkLogGameUpdate(const char* updateid, const char* updateurl, const char* filename,
                             std::int32_t filesize, std::int32_t downloadtime, std::int32_t downloadsize,
                             std::int32_t updatestatus, const char* updateversion, const char* updateip,
                             const char* updatemessage, const char* userid, const char* roleid,
                             const char* extra);
std::int32_t VkLogFrameRate(const char* mapid, const char* quality, float framerate, const char* extra);
std::int32_t VkLogTDDeviceId(const char* id, const char* extra);
std::int32_t VkLogAdDeviceId(const char* id, const char* extra);

// Probes of the network are noted, but not run: each gives -1 for its task, and no task has a progress.
std::int32_t VkLogPing(const char* host, std::int32_t count, std::int32_t timeout);
std::int32_t VkLogTracert(const char* host, std::int32_t timeout);
std::int32_t VkLogTcpPing(const char* host, std::int32_t port, std::int32_t timeout);
std::int32_t VkGetProgress(std::int32_t task, std::int32_t* result);

// Reports of the kind "Message". Those below the level are not taken: 1 information, 2 warning, 3 error.
void VkSetLogLevel(std::int32_t level);
std::int32_t VkLog(const char* message, std::int32_t level);
std::int32_t VkLogWarn(const char* message);
std::int32_t VkLogError(const char* message);

} // extern "C"
