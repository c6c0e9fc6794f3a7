#pragma once

#include "update/Veskor.h"

#include <chrono>

// What the telemetry is told of a start.
namespace VeskorLog {

// How far it has come, for VK::Veskor::LogStepLogReport.
inline constexpr const char* STEP_GAME_AWAKE = "20210";
inline constexpr const char* STEP_GAME_PLAY_TITLE_VIDEO = "20220";
inline constexpr const char* STEP_DIR_CONNECTED = "20231";
inline constexpr const char* STEP_DIR_CONNECT_TIMEOUT = "20232";
inline constexpr const char* STEP_RESOURCE_UPDATE_BEGIN = "20233";
inline constexpr const char* STEP_OBB_UPDATE_BEGIN = "30100";
inline constexpr const char* STEP_OBB_IS_READY = "30101";
inline constexpr const char* STEP_OBB_FILE_EXISTS = "30102";
inline constexpr const char* STEP_OBB_FILE_VERIFY = "30103";
inline constexpr const char* STEP_OBB_UPDATE_END = "30105";
inline constexpr const char* STEP_OBB_DOWNLOAD_BEGIN = "30110";
inline constexpr const char* STEP_OBB_DOWNLOAD_END = "30111";
inline constexpr const char* STEP_PATCH_DOWNLOAD_BEGIN = "30210";
inline constexpr const char* STEP_PATCH_DOWNLOAD_END = "30211";
inline constexpr const char* STEP_RESOURCE_UPDATE_END = "20234";
inline constexpr const char* STR_GAME_INIT = "20240";
inline constexpr const char* STR_GAME_INIT_1 = "20241";
inline constexpr const char* STR_GAME_INIT_2 = "20242";
inline constexpr const char* STR_GAME_INIT_3 = "20243";
inline constexpr const char* STR_GAME_INIT_4 = "20244";

// One try at a download, on any thread. After a failed one the way to its server is probed.
using Time = std::chrono::system_clock::time_point;
void LogGameUpdate(const std::string& url, std::int64_t filesize, std::int64_t downloadsize, Time start,
                   Time end, bool success, const std::string& ipaddress, const std::string& error);
void probeSilentHost(const std::string& host);

const std::string& AllocUpdateId();                                             // one for the process
std::pair<std::string, std::string> ParseHostAndFileName(std::string_view url); // empty where it has none

} // namespace VeskorLog
