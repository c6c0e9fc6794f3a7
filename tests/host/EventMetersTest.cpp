/*
 * Checks both meters against a clock moved by hand, so each expected value follows from the events
 * still inside the window.
 */
#include "host/EventMeters.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

TEST(AverageMeter, AveragesTheValuesOfItsWindow) {
    ManualClock clock;
    AverageMeter meter(4, clock);
    meter.AddEvents(10);
    clock.advance(2s);
    meter.AddEvents(20);
    EXPECT_EQ(meter.GetAverage(), 15);
    clock.setUtc({}); // the wall clock doesn't matter
    // At 4.005 s the 10 from 0 s has left the 4 s window, and at 6.005 s so has the 20.
    clock.advance(2005ms);
    EXPECT_EQ(meter.GetAverage(), 20);
    clock.advance(2s);
    EXPECT_EQ(meter.GetAverage(), 0);
}

TEST(FlowMeter, GivesTheRateAndItsPeak) {
    ManualClock clock;
    FlowMeter meter(0.5f, 5, clock);
    for (int i = 0; i < 10; ++i) {
        meter.AddEvent();
        clock.advance(10ms);
    }
    // Ten events in a window of 0.5 s make 20 a second; later 3 / 0.5 = 6.
    EXPECT_EQ(meter.GetAvgFlow(), 20);
    EXPECT_EQ(meter.GetPeakFlow(), 20);
    clock.advance(1s);
    meter.AddEvents(3);
    EXPECT_EQ(meter.GetAvgFlow(), 6);
    EXPECT_EQ(meter.GetPeakFlow(), 20);
    // Now at 5.1 s, the peak of 20 has left its own 5 s window.
    clock.advance(4s);
    EXPECT_EQ(meter.GetPeakFlow(), 6);

    meter.setAvgTimeWindow(0); // scripts may ask for it
    meter.AddEvent();
    EXPECT_EQ(meter.GetAvgFlow(), 0);

    FlowMeter withoutPeak(1, 0, clock);
    for (int i = 0; i < 10; ++i) withoutPeak.AddEvent();
    EXPECT_EQ(withoutPeak.GetAvgFlow(), 10);
    EXPECT_EQ(withoutPeak.GetPeakFlow(), 0);
}

} // namespace
