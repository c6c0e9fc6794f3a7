/*
 * Passes each message to the callback that is set, or else prints it to stderr.
 */
#include "native/NativeLog.h"

#include <atomic>
#include <cstdio>

namespace OrvelMobile {
namespace {

std::atomic<LogCallback> s_callback = nullptr;

} // namespace

void exp_init_OmbraLog(LogCallback callback) { s_callback = callback; }

void log(LogType type, const std::string& text) {
    // Loaded once, so a callback set to null meanwhile can't be called.
    if (const LogCallback callback = s_callback)
        callback(type, text);
    else
        std::fprintf(stderr, "%s\n", text.c_str());
}

} // namespace OrvelMobile
