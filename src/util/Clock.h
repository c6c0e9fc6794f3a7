#pragma once

#include <atomic>
#include <chrono>

// What time it is. Services take a clock, so that tests can turn it by hand instead of sleeping.
class Clock {
public:
    virtual ~Clock() = default;
    virtual std::chrono::system_clock::time_point utcNow() const = 0;
    virtual std::chrono::steady_clock::time_point monotonicNow() const = 0; // never set back

    static const Clock& system();
};

class ManualClock final : public Clock {
public:
    std::chrono::system_clock::time_point utcNow() const override { return m_utc; }
    std::chrono::steady_clock::time_point monotonicNow() const override { return m_monotonic; }

    void advance(std::chrono::steady_clock::duration time) {
        m_utc = m_utc.load() + time;
        m_monotonic = m_monotonic.load() + time;
    }
    void setUtc(std::chrono::system_clock::time_point time) { m_utc = time; }

private:
    std::atomic<std::chrono::system_clock::time_point> m_utc{};
    std::atomic<std::chrono::steady_clock::time_point> m_monotonic{};
};
