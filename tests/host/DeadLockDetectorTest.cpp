/*
 * Runs the watch thread of DeadLockDetector with times of milliseconds and a crash handler that
 * counts instead of aborting. The detector's state is static, so the fixture sets it up and puts
 * it back around each test. A test installs a hook, starts a watch and either waits for the watch
 * to end or steers it through Update, the pause and the active switch.
 */
#include "host/DeadLockDetector.h"

#include <atomic>
#include <gtest/gtest.h>
#include <memory>
#include <thread>

using namespace std::chrono_literals;

namespace {

class DeadLockDetectorThreads : public testing::Test {
protected:
    DeadLockDetectorThreads() {
        DeadLockDetector::grace = 20ms;
        DeadLockDetector::crash = [this] { ++crashes; };
    }
    // The watch must have ended before the handlers go back, because the hook and the crash
    // handler both reach into this fixture.
    ~DeadLockDetectorThreads() override {
        waitForTheEnd();
        DeadLockDetector::grace = 4s;
        DeadLockDetector::crash = std::abort;
    }

    void waitForTheEnd() {
        while (DeadLockDetector::running()) std::this_thread::sleep_for(1ms);
        DeadLockDetector::setHook({});
    }

    std::atomic<int> hooks = 0, crashes = 0;
};

// Hooks 1 and 2 call Update and so save the loop; hook 3 doesn't, and the crash follows after the
// grace.
TEST_F(DeadLockDetectorThreads, CrashesOnlyWhenTheLoopStaysStill) {
    DeadLockDetector::setHook([this] {
        if (++hooks < 3) DeadLockDetector::Update(); // the loop comes round within the grace
    });
    DeadLockDetector::Start(0.01f, 0.001f, true);
    DeadLockDetector::Start(1000, 1000, false); // ignored
    waitForTheEnd();
    EXPECT_EQ(hooks, 3);
    EXPECT_EQ(crashes, 1);

    // Without the crash flag the watch still ends, but the count stays at 1.
    DeadLockDetector::Start(0.01f, 0.001f, false);
    waitForTheEnd();
    EXPECT_EQ(crashes, 1);
}

TEST_F(DeadLockDetectorThreads, AProvisionalWatchGivesWayToTheFirstStart) {
    DeadLockDetector::grace = 1h; // it may be replaced while it waits for a loop that has stopped
    DeadLockDetector::setHook([this] { ++hooks; });
    DeadLockDetector::StartProvisionally(0, 0.001f);
    while (hooks == 0) std::this_thread::sleep_for(1ms);
    // The grace is shortened before Start, or the new watch would wait an hour.
    DeadLockDetector::grace = 20ms;
    DeadLockDetector::Start(0.01f, 0.001f, true);
    DeadLockDetector::Start(0.01f, 0.001f, false); // ignored
    waitForTheEnd();
    EXPECT_EQ(crashes, 1);
}

TEST_F(DeadLockDetectorThreads, TimeInTheBackgroundDoesNotCount) {
    DeadLockDetector::setHook([this] {
        ++hooks;
        DeadLockDetector::setApplicationPause(true); // while it already looks like a dead lock
    });
    DeadLockDetector::Start(0.01f, 0.001f, true);
    while (hooks == 0) std::this_thread::sleep_for(1ms);
    // Five times the grace, yet the paused watch neither crashes nor ends.
    std::this_thread::sleep_for(100ms);
    EXPECT_TRUE(DeadLockDetector::running());
    // Switched off before the pause is lifted, so that no moment counts in between.
    DeadLockDetector::SetActive(false);
    DeadLockDetector::setApplicationPause(false);
    std::this_thread::sleep_for(50ms);
    EXPECT_EQ(hooks, 1);
    EXPECT_EQ(crashes, 0);
    // The hook would pause the detector again, and the destructor would then wait forever.
    DeadLockDetector::setHook({});
    DeadLockDetector::SetActive(true);
}

TEST_F(DeadLockDetectorThreads, TheHookNeverSeesAStateThatIsClosed) {
    DeadLockDetector::grace = 0ms;
    std::atomic<bool> stop = false;
    std::thread starter([&] {
        while (!stop) DeadLockDetector::Start(0, 0.001f, false);
    });
    while (hooks < 20) {
        auto state = std::make_unique<int>(1);
        // The hook borrows the state, so setHook({}) may not return while a hook still runs; a
        // late one would read 0 or freed memory.
        DeadLockDetector::setHook([this, state = state.get()] { hooks += *state; });
        if (hooks % 2) std::this_thread::sleep_for(1ms);
        DeadLockDetector::setHook({});
        *state = 0;
    }
    // The starter has to stop first, or it would keep starting watches while the destructor waits
    // for the last.
    stop = true;
    starter.join();
}

} // namespace
