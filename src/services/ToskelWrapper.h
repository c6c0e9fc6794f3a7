#pragma once

#include "util/object/TypeInfo.h"

#include <string>
#include <string_view>
#include <vector>

// The publisher's service for reports about the game's performance. None is linked in, so whatever is
// reported is dropped.
class ToskelWrapper {
public:
    static TypeInfo Type;

    enum class ToskelEventItem {
        toskelEventStart,
        toskelGetDirBegin,
        toskelGetDirFinish,
        toskelProgramUpdateBegin,
        toskelProgramUpdateFinish,
        toskelResourceUpdateBegin,
        toskelResourceUpdateFinish,
        toskelSwitchPlatform,
        toskelAuthorize,
        toskelChooseServer,
        toskelEnter,
    };

    static void Init(std::string_view appId, bool debug, int environment, bool enable);
    static void initFromSettings(); // the shipped ones, if any; malformed ones are a FormatException
    static bool isEnabled();

    static void SetUserName(int /*platform*/, std::string_view /*openId*/) {}
    static void SetEvent(int /*tag*/, bool /*status*/, std::string_view /*message*/, bool /*authorize*/,
                         bool /*finish*/) {}
    static void SetEvent(ToskelEventItem item, bool status, std::string_view message, bool authorize = false,
                         bool finish = false) {
        SetEvent(static_cast<int>(item), status, message, authorize, finish);
    }
    static void Start(int /*area*/, std::string_view /*sceneId*/, std::string_view /*roomId*/) {}
    static void End() {}
    static void ReportEvent(std::string_view /*name*/, const std::vector<std::string>& /*texts*/) {}

    static std::string GetCpuList() { return {}; }
    static std::string GetMemList() { return {}; }
    static std::string GetFpsInfo() { return {}; }
    static std::string GetUdpList() { return {}; }
};
