#pragma once

#include "util/Clock.h"

#include <cstdint>
#include <deque>
#include <mutex>

// What happened within the last seconds, by a clock in steps of 5 milliseconds that cannot be set back.
class EventWindow {
public:
    EventWindow(float window, const Clock& clock)
        : seconds(window), m_clock(clock), m_start(clock.monotonicNow()) {}

    struct Event {
        std::int64_t msTime;
        std::int64_t count;
    };
    float seconds;
    std::deque<Event> events;
    std::int64_t total = 0;

    std::int64_t now() const;
    void expire(std::int64_t msTime);

private:
    const Clock& m_clock;
    std::chrono::steady_clock::time_point m_start;
};

// The mean of the values added within the window; 0 without any. Any thread may use it.
class AverageMeter {
public:
    explicit AverageMeter(float avgTimeWindow = 1, const Clock& clock = Clock::system())
        : m_recent(avgTimeWindow, clock) {}

    float AvgTimeWindow() const;
    void setAvgTimeWindow(float seconds);

    void AddEvent() { AddEvents(1); }
    void AddEvents(std::int32_t count);
    float GetAverage();

private:
    mutable std::mutex m_lock;
    EventWindow m_recent;
};

// Events per second, averaged over one window, and their peak within a longer one; without that the peak is
// 0. Any thread may use it.
class FlowMeter {
public:
    explicit FlowMeter(float avgTimeWindow = 1, float peakTimeWindow = 0,
                       const Clock& clock = Clock::system())
        : m_recent(avgTimeWindow, clock), m_peakTimeWindow(peakTimeWindow) {}

    float AvgTimeWindow() const;
    void setAvgTimeWindow(float seconds);
    float PeakTimeWindow() const;
    void setPeakTimeWindow(float seconds);

    void AddEvent() { AddEvents(1); }
    void AddEvents(std::int32_t count);
    float GetAvgFlow();
    float GetPeakFlow();

private:
    struct Record {
        std::int64_t msTime;
        float flow;
    };
    float flow() const;
    void expirePeaks(std::int64_t msTime);

    mutable std::mutex m_lock;
    EventWindow m_recent;
    float m_peakTimeWindow;
    std::deque<Record> m_peaks; // the highest flow of each half average window
};
