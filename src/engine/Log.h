#pragma once

#include "util/Signal.h"

#include <exception>
#include <string>
#include <string_view>

namespace OmbraEngine {

enum class LogType { Error, Assert, Warning, Log, Exception };

struct LogEntry {
    LogType type;
    std::string text; // filters judge an entry by how this begins
    std::string stackTrace;
};

// The engine's log. Anybody may write, on any thread.
class Log {
public:
    static void info(std::string_view text) { write(LogType::Log, text); }
    static void warning(std::string_view text) { write(LogType::Warning, text); }
    static void error(std::string_view text) { write(LogType::Error, text); }
    static void exception(const std::exception& failure, std::string_view where = {});
    static void write(LogType type, std::string_view text, std::string_view stackTrace = {});

    // Hears every entry on the main thread: at once when it was written there, else in the next frame. So
    // does an entry that one of these callbacks writes itself.
    static Signal<const LogEntry&>& received();

    // Shows every entry at once, on the thread that writes it. By default on the standard error output.
    using Sink = void (*)(const LogEntry&);
    static void setSink(Sink sink); // null: the default

    // The frame loop's part. The thread that calls it is the main thread from then on.
    static void deliverWaiting();
};

// Runs one step of the frame: an exception is logged, and the frame goes on.
template <class Step> void guarded(std::string_view where, Step&& step) {
    try {
        step();
    } catch (const std::exception& failure) {
        Log::exception(failure, where);
    }
}

} // namespace OmbraEngine
