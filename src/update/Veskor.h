#pragma once

#include "native/VeskorApi.h"

#include <string>

// The telemetry as the host calls it, on any thread. Nobody needs to look at the results.
namespace VK {

enum class LogLevel : std::int32_t { Info = 1, Warn, Error, None };
enum class Platform : std::int32_t { iOS_JailBreak = 1, iOS, Android, PC };

namespace Veskor {

using Text = const std::string&;

inline bool Init(Text configFilePath, Text persistentDataPath) {
    return VkInit(configFilePath.c_str(), persistentDataPath.c_str());
}
inline bool DeInit() { return VkDeInit(); }

inline void SetProjectId(std::int32_t value) { VkSetProjectId(value); }
inline void SetServerId(std::int32_t value) { VkSetServerId(value); }
inline void SetPlatform(Platform value) { VkSetPlatform(static_cast<std::int32_t>(value)); }
inline void SetChannel(std::int32_t value) { VkSetChannel(value); }
inline void SetSubChannel(std::int32_t value) { VkSetSubChannel(value); }
inline void SetRoleLevel(std::int32_t value) { VkSetRoleLevel(value); }
inline void SetDeviceId(Text value) { VkSetDeviceId(value.c_str()); }
inline void SetMacAddress(Text value) { VkSetMacAddress(value.c_str()); }
inline void SetDeviceSystem(Text value) { VkSetDeviceSystem(value.c_str()); }
inline void SetDeviceModel(Text value) { VkSetDeviceModel(value.c_str()); }
inline void SetNetworkType(Text value) { VkSetNetworkType(value.c_str()); }
inline void SetResolution(Text value) { VkSetResolution(value.c_str()); }
inline void SetUserId(Text value) { VkSetUserId(value.c_str()); }
inline void SetRoleId(Text value) { VkSetRoleId(value.c_str()); }
inline void SetClientVersion(Text value) { VkSetClientVersion(value.c_str()); }
inline void SetISP(Text value) { VkSetISP(value.c_str()); }
inline void SetIPAddress(Text value) { VkSetIPAddress(value.c_str()); }
inline void SetTimeZone(Text value) { VkSetTimeZone(value.c_str()); }
inline std::string GetDeviceId() { return VkGetDeviceId(); }

inline bool LogStepLogReport(Text stepCode, Text extra1 = {}, Text extra2 = {}) {
    return VkLogStepLogReport(stepCode.c_str(), extra1.c_str(), extra2.c_str());
}
inline bool LogDeviceActive(Text stepCode, Text extra1, Text extra2) {
    return VkLogDeviceActive(stepCode.c_str(), extra1.c_str(), extra2.c_str());
}
inline bool LogGameUpdate(Text updateid, Text updateurl, Text filename, std::int32_t filesize,
                          std::int32_t downloadtime, std::int32_t downloadsize, std::int32_t updatestatus,
                          Text updateversion, Text updateip, Text updatemessage, Text userid, Text roleid,
                          Text extra) {
    return VkLogGameUpdate(updateid.c_str(), updateurl.c_str(), filename.c_str(), filesize, downloadtime,
                           downloadsize, updatestatus, updateversion.c_str(), updateip.c_str(),
                           updatemessage.c_str(), userid.c_str(), roleid.c_str(), extra.c_str());
}
inline bool LogFrameRate(Text mapid, Text quality, float framerate, Text extra) {
    return VkLogFrameRate(mapid.c_str(), quality.c_str(), framerate, extra.c_str());
}
inline bool LogTDDeviceId(Text id, Text extra) { return VkLogTDDeviceId(id.c_str(), extra.c_str()); }
inline bool LogAdDeviceId(Text id, Text extra) { return VkLogAdDeviceId(id.c_str(), extra.c_str()); }

inline std::int32_t LogPing(Text host, std::int32_t count, std::int32_t timeout) {
    return VkLogPing(host.c_str(), count, timeout);
}
inline std::int32_t LogTracert(Text host, std::int32_t timeout) {
    return VkLogTracert(host.c_str(), timeout);
}
inline std::int32_t LogTcpPing(Text host, std::int32_t port, std::int32_t timeout) {
    return VkLogTcpPing(host.c_str(), port, timeout);
}
inline std::int32_t GetProgress(std::int32_t task, std::int32_t& result) {
    return VkGetProgress(task, &result);
}

inline void SetLogLevel(LogLevel level) { VkSetLogLevel(static_cast<std::int32_t>(level)); }
inline bool Log(Text message, LogLevel level) {
    return VkLog(message.c_str(), static_cast<std::int32_t>(level));
}
inline bool LogWarn(Text message) { return VkLogWarn(message.c_str()); }
inline bool LogError(Text message) { return VkLogError(message.c_str()); }

} // namespace Veskor
} // namespace VK
