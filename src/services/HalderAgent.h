#pragma once

#include "engine/Log.h"

// The publisher's service that adapts a game to its device. None is linked in: the log only says what was
// called.
struct HalderAgent {
    static void Init() { OmbraEngine::Log::info("Halder Init Invoked!"); }
    static void RegisterCallback() { OmbraEngine::Log::info("Halder RegisterCallback Invoked!"); }
};

// What that service would call.
struct HalderCallback {
    static void notifySystemInfo(const std::string& json) {
        OmbraEngine::Log::info("Halder notifySystemInfo invoked!" + json);
    }
};
