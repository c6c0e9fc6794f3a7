/*
 * Recognises a pause from the gap between two frames. Update records the time of each frame and
 * notes a resume after a long gap, and IsJustResumed reads both times.
 */
#include "host/FrameClock.h"

#include "engine/Log.h"

#include <fmt/format.h>

using namespace std::chrono_literals;
using std::chrono::steady_clock;

namespace {
constexpr auto longGap = 4s;
}

void EntryPointCache::Update() {
    const steady_clock::time_point now = clock->monotonicNow(), never{};
    const auto gap = now - LastUpdateTime;
    if (LastUpdateTime != never && gap > longGap) {
        LastResumeTime = now;
        OmbraEngine::Log::info(fmt::format("EntryPoint just resumed after {} s",
                                           std::chrono::duration_cast<std::chrono::seconds>(gap).count()));
    }
    LastUpdateTime = now;
}

bool EntryPointCache::IsJustResumed() {
    const steady_clock::time_point now = clock->monotonicNow(), never{};
    // The second test catches a gap that Update hasn't seen yet, when this is asked earlier in the
    // frame.
    return (LastResumeTime != never && now - LastResumeTime < longGap) ||
           (LastUpdateTime != never && now - LastUpdateTime > longGap);
}
