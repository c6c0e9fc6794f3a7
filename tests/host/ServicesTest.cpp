/*
 * Checks the services that live beside the game: the resets run when it stops, the meters and the
 * game's time. The meters and the time manager read a clock moved by hand, so no test has to
 * sleep. Resets and the clock of KZTimeManager are held statically, so what a test leaves there
 * outlasts it.
 */
#include "engine/Engine.h"
#include "host/EventMeters.h"
#include "host/KZTimeManager.h"
#include "host/StopGameCleaner.h"

#include <ctime>
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>

using namespace std::chrono_literals;

namespace {

TEST(StopGameCleaner, ResetsTheLatestFirstAndGoesOnAfterAFailure) {
    const OmbraEngine::Engine engine; // what others have registered may need it
    // Static, because the resets stay registered after this test and may still write here.
    static std::string resets;
    StopGameCleaner::Register([] { resets += 'a'; });
    StopGameCleaner::Register([] { throw std::runtime_error("stuck"); });
    // An empty reset is accepted and adds neither an effect nor a log line.
    StopGameCleaner::Register(nullptr);
    StopGameCleaner::Register([] {
        resets += 'b';
        StopGameCleaner::Register([] { resets += 'c'; });
    });
    static std::string log;
    OmbraEngine::Log::setSink([](const OmbraEngine::LogEntry& entry) { log += entry.text; });
    StopGameCleaner::ClearAll();
    // The sink goes before the second round, in which the stuck reset throws again.
    OmbraEngine::Log::setSink(nullptr);
    EXPECT_EQ(resets, "ba"); // what registers meanwhile has its turn the next time
    EXPECT_EQ(log, "stuck");
    StopGameCleaner::ClearAll();
    // Registrations survive a round, so the second adds c, b and a to the first ba.
    EXPECT_EQ(resets, "bacba");
}

TEST(AverageMeter, AveragesTheValuesOfItsWindow) {
    ManualClock clock;
    AverageMeter meter(4, clock);
    meter.AddEvents(10);
    clock.advance(2s);
    meter.AddEvents(20);
    // Both values lie in the 4 s window: (10 + 20) / 2.
    EXPECT_EQ(meter.GetAverage(), 15);
    clock.setUtc({}); // the wall clock doesn't matter
    // The clock stands at 4.005 s, just past the life of the first value.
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
    // The rate divides by the whole 0.5 s window, not by the 0.1 s that the events took.
    EXPECT_EQ(meter.GetAvgFlow(), 20);
    EXPECT_EQ(meter.GetPeakFlow(), 20);
    clock.advance(1s);
    meter.AddEvents(3);
    // After the pause of 1 s just the 3 new events are in the window, while the peak looks back 5
    // s.
    EXPECT_EQ(meter.GetAvgFlow(), 6);
    EXPECT_EQ(meter.GetPeakFlow(), 20);
    clock.advance(4s);
    EXPECT_EQ(meter.GetPeakFlow(), 6);

    meter.setAvgTimeWindow(0); // scripts may ask for it
    meter.AddEvent();
    // A window of zero gives a rate of 0 instead of a division by zero.
    EXPECT_EQ(meter.GetAvgFlow(), 0);

    FlowMeter withoutPeak(1, 0, clock);
    for (int i = 0; i < 10; ++i) withoutPeak.AddEvent();
    EXPECT_EQ(withoutPeak.GetAvgFlow(), 10);
    // A peak window of 0 turns the peak off, though the rate is still measured.
    EXPECT_EQ(withoutPeak.GetPeakFlow(), 0);
}

struct GameTime : testing::Test {
    ManualClock clock;
    GameTime() {
        clock.setUtc(std::chrono::system_clock::time_point(1'000'000'300ms));
        KZTimeManager::setClock(clock);
    }
    // The fixture's clock is about to go, so the manager returns to the system's.
    ~GameTime() override { KZTimeManager::setClock(Clock::system()); }
};

TEST_F(GameTime, FollowsTheServer) {
    KZTimeManager time;
    EXPECT_EQ(time.GetServerGMTTime(), 1'000'000);
    EXPECT_EQ(time.GetSeverTimeStampDelta(), 0);

    // The stamp waited for 2 s before it was looked at.
    time.OnCmd_ServerTimeStamp(KZTimeManager::GetMillisecondsFromEpoch() - 2000, 5'000'000, 77);
    EXPECT_EQ(time.GetServerGMTTime(), 5'000'003);
    // The stamp is 2 s old when it is handed over, so the reading starts at 5'000'000 + 2 and then
    // follows the clock.
    EXPECT_EQ(time.GetSeverTimeStampDelta(), 5'000'002);
    clock.advance(10s);
    EXPECT_EQ(time.GetServerGMTTime(), 5'000'013);
    EXPECT_EQ(time.GetSeverTimeStampDelta(), 5'000'012);
    EXPECT_EQ(KZTimeManager::GetSecondsFromStart(), 10);

    KZTimeManager::SetChallengeServerTime(500);
    clock.advance(1s);
    EXPECT_EQ(KZTimeManager::GetChallengeServerTime(), 501);
}

TEST_F(GameTime, TakesTheTimeZoneOfTheDevice) {
    const char* before = getenv("TZ");
    const std::string zone = before ? before : "";
    setenv("TZ", "UTC-8", 1);
    tzset();
    EXPECT_EQ(KZTimeManager().GetTimeZoneBias(), -480);
    // A variable that was not set is removed again, not left empty.
    before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST_F(GameTime, CountsCoolDownsToZero) {
    KZTimeManager time;
    EXPECT_EQ(time.GetCoolDownData(1), nullptr);
    time.SetCoolDownData(1, 9, 0.75f);
    time.SetCoolDownData(2, -1, 3);
    const CoolDownItem* item = time.GetCoolDownData(1);
    EXPECT_EQ(item->CurTime, 0.75f);
    // A negative rest is raised to 0.
    EXPECT_EQ(time.GetCoolDownData(2)->CurTime, 0);
    time.Tick(0.5f);
    EXPECT_EQ(item->CurTime, 0.25f);
    time.Tick(0.5f);
    // 0.25 - 0.5 stops at 0. The item is updated in place, so the pointer from before the ticks
    // still shows it.
    EXPECT_EQ(item->CurTime, 0);
    EXPECT_EQ(item->MaxTime, 0.75f);
}

} // namespace
