/*
 * Runs a watchdog thread that counts ticks and compares them with the tick at which the frame loop
 * last reported. Update, SetActive and setApplicationPause only copy the current tick into
 * lastActiveTick; the thread raises ticks once an interval and calls the hook when the gap grows
 * too long. Both sides share the one Watch, whose flags and counters are atomic and whose hook has
 * a lock.
 */
#include "host/DeadLockDetector.h"

#include "engine/Log.h"
#include "util/Numbers.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace {

struct Watch {
    std::atomic<bool> running = false;
    std::atomic<bool> isProvisional = false;
    std::atomic<bool> active = true;
    std::atomic<bool> paused = false;
    std::atomic<std::int32_t> ticks = 0;
    std::atomic<std::int32_t> lastActiveTick = 0;

    std::mutex hookLock; // held while the hook runs, so that nobody closes the state under it
    std::function<void()> hook;

    std::jthread thread;
};

Watch& watch() {
    static Watch instance;
    return instance;
}

void run(std::stop_token stop, float threshold, float interval, bool crashOnDeadLock,
         std::chrono::milliseconds grace) {
    // The gap is measured in ticks, not by a clock. With an interval of 1 and a threshold of 10, a
    // gap of 10 ticks is still fine and 11 is a stall.
    const auto stalled = [&] {
        return static_cast<float>(watch().ticks - watch().lastActiveTick) * interval > threshold;
    };
    const auto sleep = [&stop](std::chrono::milliseconds time) { // false when the program ends
        std::mutex mutex;
        // Nobody else knows this mutex or condition, so the wait ends only by time or by the stop
        // token. That lets a join return without sitting out the interval.
        std::unique_lock lock(mutex);
        return !std::condition_variable_any().wait_for(lock, stop, time,
                                                       [&] { return stop.stop_requested(); });
    };
    // An interval of 0.5 gives 500 ms. The lower bound keeps an interval of 0 from turning the
    // loop into a busy one.
    const std::chrono::milliseconds tick(
        std::clamp<std::int64_t>(toInteger<std::int64_t>(interval * 1000), 1, 3'600'000));

    while (sleep(tick)) {
        if (!watch().active) continue;
        if (!watch().paused) ++watch().ticks;
        if (!stalled()) continue;
        OmbraEngine::Log::warning("DeadLockDetector, dead lock detected");
        {
            const std::lock_guard guard(watch().hookLock);
            if (watch().hook) OmbraEngine::guarded("in the watchdog", watch().hook);
        }
        if (!sleep(grace)) break;
        // The ticks stood still during the grace, so the gap can only have closed because the
        // watched side reported meanwhile. Then the watch goes on.
        if (!stalled()) continue;
        if (crashOnDeadLock) {
            OmbraEngine::Log::error("DeadLockDetector, crash!");
            DeadLockDetector::crash();
        }
        break;
    }
    watch().running = false;
}

} // namespace

void DeadLockDetector::Start(float threshhold, float interval, bool crashOnDeadLock) {
    // The old thread clears running on its way out, so after the join the next line finds the
    // place free.
    if (watch().isProvisional.exchange(false)) watch().thread = {}; // stops and joins
    if (watch().running.exchange(true)) return;
    watch().ticks = 0;
    watch().lastActiveTick = 0;
    watch().thread = std::jthread(run, threshhold, interval, crashOnDeadLock, grace);
}

void DeadLockDetector::StartProvisionally(float threshhold, float interval) {
    Start(threshhold, interval, false);
    watch().isProvisional = true;
}

bool DeadLockDetector::running() { return watch().running; }
void DeadLockDetector::Update() { watch().lastActiveTick = watch().ticks.load(); }

// Whoever calls one of these two is alive, and may not come round for a while.
void DeadLockDetector::SetActive(bool bActive) {
    Update();
    watch().active = bActive;
}
void DeadLockDetector::setApplicationPause(bool paused) {
    // During a pause the ticks stand still, but run goes on testing the gap. It is closed first,
    // so that one left from before isn't taken for a stall.
    Update();
    watch().paused = paused;
}

void DeadLockDetector::setHook(std::function<void()> hook) {
    const std::lock_guard guard(watch().hookLock);
    // The old hook ends up in the parameter, which outlives the guard, so it is destroyed after
    // the lock is released.
    watch().hook.swap(hook);
}
