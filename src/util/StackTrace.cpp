/*
 * Writes out the call stack through backtrace(), cut off after 32 frames.
 */
#include "util/StackTrace.h"

#include <cstdlib>
#include <execinfo.h>
#include <memory>

std::string hostStackTrace() {
    void* frames[32];
    const int count = backtrace(frames, std::size(frames));
    // The names lie in one allocated block, so freeing the array frees them too. If it is null,
    // the text stays empty.
    const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(frames, count), std::free);
    std::string text;
    for (int i = 0; names && i < count; ++i) text.append(names.get()[i]) += '\n';
    return text;
}
