#pragma once

#include "util/Clock.h"

#include <cstdint>
#include <deque>
#include <mutex>
#include <vector>

// What happened within the last seconds, by a clock in steps of 5 milliseconds that cannot be set back. Any
// thread may use the meters that derive from this.
class EventMeter {
public:
    float AvgTimeWindow() const;
    void setAvgTimeWindow(float seconds);

protected:
    EventMeter(float window, const Clock& clock);

    std::int64_t now() const; // all times in milliseconds
    bool add(std::int64_t now, std::int32_t count); // true when it is the first of its step
    void expire(std::int64_t now);

    struct Step {
        std::int64_t time;
        std::int64_t total, additions;
    };
    mutable std::mutex m_lock; // of all below
    float m_window;
    std::vector<Step> m_steps; // it keeps its room, so that a frame allocates nothing
    std::int64_t m_total = 0, m_additions = 0;

private:
    const Clock& m_clock;
    const std::chrono::steady_clock::time_point m_start;
};

// The mean of the values added within the window; 0 without any.
class AverageMeter : public EventMeter {
public:
    explicit AverageMeter(float avgTimeWindow = 1, const Clock& clock = Clock::system())
        : EventMeter(avgTimeWindow, clock) {}

    void AddEvent() { AddEvents(1); }
    void AddEvents(std::int32_t count);
    float GetAverage();
};

// Events per second, averaged over one window, and their peak within a longer one; without that the peak is
// 0.
class FlowMeter : public EventMeter {
public:
    explicit FlowMeter(float avgTimeWindow = 1, float peakTimeWindow = 0,
                       const Clock& clock = Clock::system())
        : EventMeter(avgTimeWindow, clock), m_peakWindow(peakTimeWindow) {}

    float PeakTimeWindow() const;
    void setPeakTimeWindow(float seconds);

    void AddEvent() { AddEvents(1); }
    void AddEvents(std::int32_t count);
    float GetAvgFlow();
    float GetPeakFlow();

private:
    float flow() const;
    void expirePeaks(std::int64_t now);

    struct Peak {
        std::int64_t time;
        float flow;
    };
    float m_peakWindow;
    std::deque<Peak> m_peaks; // the highest flow of each half average window
};
