/*
 * Sums up events over a sliding window and derives a mean, or a flow and its peak. Additions are
 * gathered in steps with running totals, so a reading only has to take off the steps that have
 * left the window. The protected and private helpers don't lock: the public methods hold m_lock
 * when they call them.
 */
#include "host/EventMeters.h"

#include "util/Numbers.h"

#include <algorithm>

namespace {

std::int64_t milliseconds(float seconds) { return toInteger<std::int64_t>(seconds * 1000); }

} // namespace

EventMeter::EventMeter(float window, const Clock& clock)
    : m_window(window), m_clock(clock), m_start(clock.monotonicNow()) {
    m_steps.reserve(256); // a second has 200
}

float EventMeter::AvgTimeWindow() const {
    const std::lock_guard guard(m_lock);
    return m_window;
}

void EventMeter::setAvgTimeWindow(float seconds) {
    const std::lock_guard guard(m_lock);
    m_window = seconds;
}

std::int64_t EventMeter::now() const {
    using namespace std::chrono;
    // Integer division rounds down to the step: 1013 becomes 1010.
    return duration_cast<std::chrono::milliseconds>(m_clock.monotonicNow() - m_start).count() / 5 * 5;
}

bool EventMeter::add(std::int64_t now, std::int32_t count) {
    const bool isFirst = m_steps.empty() || m_steps.back().time != now;
    if (isFirst) m_steps.push_back({now, 0, 0});
    // The total sums the values and additions counts the calls: adding 3 and then 5 gives 8 and 2,
    // a mean of 4.
    m_steps.back().total += count;
    ++m_steps.back().additions;
    m_total += count;
    ++m_additions;
    return isFirst;
}

void EventMeter::expire(std::int64_t now) {
    auto kept = m_steps.begin();
    // Steps are in order of time, so the first one young enough ends the search. One exactly a
    // window old stays: with a window of 1 second at 3000, the step 2000 is kept and 1995 goes.
    for (; kept != m_steps.end() && kept->time < now - milliseconds(m_window); ++kept) {
        m_total -= kept->total;
        m_additions -= kept->additions;
    }
    m_steps.erase(m_steps.begin(), kept);
}

void AverageMeter::AddEvents(std::int32_t count) {
    const std::lock_guard guard(m_lock);
    const std::int64_t time = now();
    expire(time);
    add(time, count);
}

float AverageMeter::GetAverage() {
    const std::lock_guard guard(m_lock);
    expire(now());
    return m_additions == 0 ? 0 : static_cast<float>(m_total) / m_additions;
}

float FlowMeter::PeakTimeWindow() const {
    const std::lock_guard guard(m_lock);
    return m_peakWindow;
}

void FlowMeter::setPeakTimeWindow(float seconds) {
    const std::lock_guard guard(m_lock);
    m_peakWindow = seconds;
}

void FlowMeter::AddEvents(std::int32_t count) {
    const std::lock_guard guard(m_lock);
    const std::int64_t time = now();
    // Further events in the same step change only the totals; expiry and the peak wait for the
    // next step.
    if (!add(time, count)) return;
    expire(time);
    if (m_peakWindow <= 0) return;

    // With a window of 1 second the width is 500, and a time of 1730 belongs to the peak that
    // starts at 1500. At least 1, because the next line divides by it.
    const std::int64_t width = std::max<std::int64_t>(1, milliseconds(m_window / 2));
    const std::int64_t start = time / width * width;
    if (m_peaks.empty() || m_peaks.back().time != start) {
        expirePeaks(time);
        m_peaks.push_back({start, 0});
    }
    m_peaks.back().flow = std::max(m_peaks.back().flow, flow());
}

float FlowMeter::GetAvgFlow() {
    const std::lock_guard guard(m_lock);
    expire(now());
    return flow();
}

float FlowMeter::GetPeakFlow() {
    const std::lock_guard guard(m_lock);
    expirePeaks(now());
    return m_peaks.empty() ? 0 : std::ranges::max(m_peaks, {}, &Peak::flow).flow;
}

float FlowMeter::flow() const { return m_window > 0 ? static_cast<float>(m_total) / m_window : 0; }

void FlowMeter::expirePeaks(std::int64_t now) {
    while (!m_peaks.empty() && m_peaks.front().time < now - milliseconds(m_peakWindow)) m_peaks.pop_front();
}
