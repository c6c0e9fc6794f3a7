#pragma once

#include <exception>
#include <fmt/format.h>
#include <string>

namespace OrvelMobile {

// The messages of the native side go to whoever runs it; until somebody listens, to the standard error
// output.
enum class LogType { Error, Assert, Warning, Info, Exception };
using LogCallback = void (*)(LogType type, const std::string& text);

void exp_init_OmbraLog(LogCallback callback); // called on any thread; null: nobody listens
void log(LogType type, const std::string& text);

// Runs an action that says whether it succeeded. An exception is logged, and is no success.
template <class Action> bool attempt(std::string_view what, std::string_view path, Action action) {
    try {
        return action();
    } catch (const std::exception& failure) {
        log(LogType::Error, fmt::format("cannot {} {}: {}", what, path, failure.what()));
        return false;
    }
}

} // namespace OrvelMobile
