#pragma once

#include <string>

// The log of what players do: a record for each step, with what is known of server, user and role at that
// time. Nothing is sent. The records stay with OrvelMobile::Telemetry, and are dropped before Init.
class BiLogUploader {
public:
    using Text = const std::string&;
    static constexpr const char* IMPORT_NAME = "OrvelMobile";
    static constexpr const char* reportKind = "behaviour";

    static constexpr const char* STR_GAME_START_AWAKE = "20210";
    static constexpr const char* STR_GAME_START_AWAKE_1 = "20211";
    static constexpr const char* STR_GAME_START_AWAKE_2 = "20212";
    static constexpr const char* STR_GAME_PLAY_TITLE_VIDEO = "20220";
    static constexpr const char* STR_GAME_PLAY_CG = "20221";
    static constexpr const char* STR_GAME_START_UPDATE_RESOURCE = "20230";
    static constexpr const char* STR_GAME_UPDATE_DIR_INFO = "20231";
    static constexpr const char* STR_GAME_UPDATE_RES_INFO = "20233";
    static constexpr const char* STR_GAME_END_UPDATE_RESOURCE = "20234";
    static constexpr const char* STR_GAME_INIT = "20240";
    static constexpr const char* STR_GAME_INIT_1 = "20241";
    static constexpr const char* STR_GAME_INIT_2 = "20242";
    static constexpr const char* STR_GAME_INIT_3 = "20243";
    static constexpr const char* STR_GAME_INIT_4 = "20244";

    static bool Init(Text strUrlAddress, Text strFixedIpAddress, Text strGameId); // false without an address
    static bool UnInit();

    static void NotifyServerId(Text strServerId);
    static void NotifyHostName(Text strHostName);
    static void NotifyModuleName(Text strModuleName);
    static void NotifyPlatTypeAndChannel(int iPlatType, int iChannel);
    static void NotifyUserId(Text strUserId);
    static void NotifyRoleId(Text strRoleId);
    static void NotifyRoleLevel(int iRoleLevel);
    static void NotifyClearCache(); // drops the records

    static void UploadLog(Text code, Text ext1 = {}, Text ext2 = {});

    static std::string GetDeviceUUID();
    static std::string GetDeviceMac() { return {}; } // the engine doesn't tell it
    static std::string GetScreenResolution();        // "1280x720"
    static std::string GetOSVersionNumber();
    static std::string GetHardwareDescription();
    static int GetScreenWidth();
    static int GetScreenHeight();
};
