/*
 * Makes the streaming assets folder asset layer 0, then directs native messages to the engine's
 * log.
 */
#include "files/ANativeRuntime.h"

#include "engine/Engine.h"
#include "files/AFileWrapper.h"
#include "host/log/KZDebug.h"

using OmbraEngine::Log;
using OrvelMobile::LogType;

void ANativeRuntime::Init() {
    AFileWrapper::setupAssetFILEWrapperFolderLayer(
        OmbraEngine::Engine::current().application.streamingAssetsPath, 0);
    OrvelMobile::exp_init_OmbraLog(&OmbraLog);
}

void ANativeRuntime::OmbraLog(LogType type, const std::string& text) {
    // Any type besides these two counts as an error, which IsSuppressLog doesn't silence.
    if (type != LogType::Warning && type != LogType::Info)
        Log::error(text);
    else if (!debugSwitches.IsSuppressLog)
        type == LogType::Warning ? Log::warning(text) : Log::info(text);
}
