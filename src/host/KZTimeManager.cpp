/*
 * Gives the time since the epoch and since the start, the server's time, the engine's time scale
 * and the cool-downs. Server times are kept as offsets from the local clock, so a later reading
 * only combines the offset with the current time. The clock, the start and the challenge offset
 * are shared by the whole program; the other server time and the cool-downs belong to a
 * KZTimeManager.
 */
#include "host/KZTimeManager.h"

#include "engine/Engine.h"
#include "host/StopGameCleaner.h"
#include "util/Numbers.h"

#include <algorithm>
#include <atomic>
#include <ctime>

namespace {

using Milliseconds = std::chrono::duration<double, std::milli>;

std::atomic<const Clock*> clockInUse = &Clock::system();
std::atomic<std::chrono::steady_clock::time_point> start = Clock::system().monotonicNow();
std::atomic<std::int64_t> challengeTimeError = 0;

// A game that ends while it is paused must not leave the next one standing still.
const bool timeRunsAgain =
    StopGameCleaner::Register([] { OmbraEngine::Engine::current().time.timeScale = 1; });

} // namespace

void KZTimeManager::setClock(const Clock& clock) {
    clockInUse = &clock;
    // The start must be taken from the new clock, since the time since the start is a difference
    // of two readings.
    start = clock.monotonicNow();
}

std::int64_t KZTimeManager::GetSecondsFromEpochL() { return toInteger<std::int64_t>(GetSecondsFromEpoch()); }
double KZTimeManager::GetSecondsFromEpoch() { return GetMillisecondsFromEpoch() / 1000; }
double KZTimeManager::GetMillisecondsFromEpoch() {
    return Milliseconds(clockInUse.load()->utcNow().time_since_epoch()).count();
}
double KZTimeManager::GetSecondsFromStart() { return GetMillisecondsFromStart() / 1000; }
double KZTimeManager::GetMillisecondsFromStart() {
    return Milliseconds(clockInUse.load()->monotonicNow() - start.load()).count();
}

void KZTimeManager::SetChallengeServerTime(std::int64_t nTime) {
    // Positive when the local clock is ahead: 1000 here against 990 there stores 10, and at 1005
    // the challenge time reads 995.
    challengeTimeError = GetSecondsFromEpochL() - nTime;
}
std::int64_t KZTimeManager::GetChallengeServerTime() { return GetSecondsFromEpochL() - challengeTimeError; }

KZTimeManager::KZTimeManager() {
    const std::time_t now = std::chrono::system_clock::to_time_t(clockInUse.load()->utcNow());
    std::tm local{};
    localtime_r(&now, &local);
    // tm_gmtoff is in seconds east of UTC, the bias in minutes the other way: 28800 for UTC+8
    // becomes -480.
    m_iTimeZoneBias = static_cast<std::int32_t>(-local.tm_gmtoff / 60);
}

float KZTimeManager::TimeScale() const { return OmbraEngine::Engine::current().time.timeScale; }
void KZTimeManager::setTimeScale(float scale) { OmbraEngine::Engine::current().time.timeScale = scale; }

void KZTimeManager::SetServerTime(std::int32_t iServerTime, double dRecvTime) {
    // Local times here are in milliseconds, server times in seconds. If 1000 was received 1500 ms
    // ago and now is 600000, the offset is 1000 + 1.5 + 0.5 - 600 = 402, and GetServerGMTTime
    // gives 1002.
    const double now = GetMillisecondsFromEpoch();
    m_dRecvTime = dRecvTime != 0 ? dRecvTime : now;
    m_iServerTime = iServerTime;
    // Half a second stands for the way from the server.
    m_iTimeError = iServerTime + toInteger<std::int64_t>((now - m_dRecvTime) / 1000 + 0.5 - now / 1000);
}

std::int32_t KZTimeManager::GetServerGMTTime() const {
    return static_cast<std::int32_t>(m_iTimeError + GetSecondsFromEpochL());
}

// The last server time plus the seconds since its receipt, without the half second for the way; 0
// while no receipt is noted.
std::int32_t KZTimeManager::GetSeverTimeStampDelta() const {
    if (m_dRecvTime == 0) return 0;
    return static_cast<std::int32_t>(
        m_iServerTime + toInteger<std::int64_t>((GetMillisecondsFromEpoch() - m_dRecvTime) / 1000));
}

void KZTimeManager::SetCoolDownData(std::int32_t cdidx, float curtime, float maxtime) {
    // The outer max comes last, so even a negative maxtime leaves a current time of 0.
    m_coolDowns[cdidx] = {std::max(0.0f, std::min(curtime, maxtime)), maxtime};
}

// Null for an index that isn't set. Otherwise it points at the stored item itself, so later ticks
// show through it.
const CoolDownItem* KZTimeManager::GetCoolDownData(std::int32_t idx) const {
    const auto found = m_coolDowns.find(idx);
    return found == m_coolDowns.end() ? nullptr : &found->second;
}

bool KZTimeManager::Tick(float fDeltaTime) {
    // Finished items stay in the map at 0. The current value is the upper bound, so a negative
    // fDeltaTime can't lengthen a cool-down, and the test before it keeps the bounds in order.
    for (auto& [index, item] : m_coolDowns)
        if (item.CurTime > 0) item.CurTime = std::clamp(item.CurTime - fDeltaTime, 0.0, item.CurTime);
    return true;
}
