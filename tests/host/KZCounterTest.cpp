/*
 * Checks a counter built from a float, which runs on seconds, and one built from an int, which
 * runs on ticks.
 */
#include "host/KZCounter.h"

#include <gtest/gtest.h>

namespace {

TEST(KZCounter, FiresAfterItsPeriodAndPausesItselfUnlessItLoops) {
    int fired = 0;
    KZCounter counter(2.0f);
    counter.EventTrigger = [&] { ++fired; };
    EXPECT_FALSE(counter.Tick(1.5f));
    EXPECT_TRUE(counter.Tick(0.5f));
    EXPECT_FALSE(counter.Tick(5));
    counter.SetLoop(true);
    counter.Restart();
    EXPECT_TRUE(counter.Tick(3));
    // The extra second of Tick(3) is dropped; carried over, 1 + 1.5 would pass 2.
    EXPECT_FALSE(counter.Tick(1.5f)); // the whole period again
    EXPECT_TRUE(counter.Tick(0.5f));
    EXPECT_FALSE(counter.IncCounter(100)); // it counts no ticks
    EXPECT_EQ(fired, 3);
}

TEST(KZCounter, FiresAfterItsTicks) {
    KZCounter counter(3);
    counter.SetLoop(true);
    EXPECT_FALSE(counter.Tick(100));
    // Tick(100) counted as one tick whatever its seconds, so 1 + 2 reaches 3.
    EXPECT_TRUE(counter.IncCounter(2));
    EXPECT_FALSE(counter.IncCounter(2));
    counter.Reset();
    EXPECT_FALSE(counter.IncCounter(100));
}

} // namespace
