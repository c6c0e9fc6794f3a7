#pragma once

#include "native/NativeLog.h"

#include <string>

// Connects the native side to the host, before anything else uses it: it learns where "assets://" files are,
// and its messages go to the host's log.
class ANativeRuntime {
public:
    ANativeRuntime() = delete;
    static void Init();
    static void OmbraLog(OrvelMobile::LogType type, const std::string& text); // on any thread
};
