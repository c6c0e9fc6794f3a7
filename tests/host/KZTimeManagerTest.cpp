/*
 * Checks the game's time against a clock moved by hand: server time, time zone and cool-downs. The
 * clock is shared by all managers, while the server stamp and the cool-downs are given to a
 * manager object.
 */
#include "host/KZTimeManager.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

struct GameTime : testing::Test {
    ManualClock clock;
    GameTime() {
        clock.setUtc(std::chrono::system_clock::time_point(1'000'000'300ms));
        KZTimeManager::setClock(clock);
    }
    // The manager reads the fixture's clock in place, so it must let go before that clock is
    // destroyed.
    ~GameTime() override { KZTimeManager::setClock(Clock::system()); }
};

TEST_F(GameTime, FollowsTheServer) {
    KZTimeManager time;
    EXPECT_EQ(time.GetServerGMTTime(), 1'000'000);
    EXPECT_EQ(time.GetSeverTimeStampDelta(), 0);

    // The stamp waited for 2 s before it was looked at.
    time.OnCmd_ServerTimeStamp(KZTimeManager::GetMillisecondsFromEpoch() - 2000, 5'000'000, 77);
    EXPECT_EQ(time.GetServerGMTTime(), 5'000'003);
    // The 2 s of waiting are added to the stamp: 5'000'000 + 2.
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
    // Copied, because setenv may invalidate what getenv returned.
    const std::string zone = before ? before : "";
    // POSIX counts the offset westwards, so UTC-8 lies 8 hours east, a bias of -480 minutes.
    setenv("TZ", "UTC-8", 1);
    tzset();
    EXPECT_EQ(KZTimeManager().GetTimeZoneBias(), -480);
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
    EXPECT_EQ(time.GetCoolDownData(2)->CurTime, 0);
    time.Tick(0.5f);
    EXPECT_EQ(item->CurTime, 0.25f);
    time.Tick(0.5f);
    EXPECT_EQ(item->CurTime, 0);
    EXPECT_EQ(item->MaxTime, 0.75f);

    // Near 259200 a float moves in steps of 1/64, so taking 1/144 from it each frame would round
    // back to the same value.
    constexpr float days = 3 * 24 * 60 * 60;
    time.SetCoolDownData(3, days, days);
    for (int frame = 0; frame < 144; ++frame) time.Tick(1 / 144.0f);
    EXPECT_NEAR(time.GetCoolDownData(3)->CurTime, days - 1, 0.001);
}

} // namespace
