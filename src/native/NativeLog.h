#pragma once

#include <string>

namespace OrvelMobile {

// The messages of the native side go to whoever runs it; until somebody listens, to the standard error
// output.
enum class LogType { Error, Assert, Warning, Info, Exception };
using LogCallback = void (*)(int type, const char* text);

void exp_init_OmbraLog(LogCallback callback); // called on any thread
void log(LogType type, const std::string& text);

} // namespace OrvelMobile
