/*
 * Serves real time from the standard clocks through one stateless object; being static, it
 * outlives the call that returns the reference.
 */
#include "util/Clock.h"

const Clock& Clock::system() {
    static const struct final : Clock {
        std::chrono::system_clock::time_point utcNow() const override {
            return std::chrono::system_clock::now();
        }
        std::chrono::steady_clock::time_point monotonicNow() const override {
            return std::chrono::steady_clock::now();
        }
    } clock;
    return clock;
}
