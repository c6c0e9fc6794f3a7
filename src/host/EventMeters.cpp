#include "host/EventMeters.h"

#include "util/Numbers.h"

#include <algorithm>

namespace {

std::int64_t milliseconds(float seconds) { return toInteger<std::int64_t>(seconds * 1000); }

} // namespace

std::int64_t EventWindow::now() const {
    using namespace std::chrono;
    return duration_cast<std::chrono::milliseconds>(m_clock.monotonicNow() - m_start).count() / 5 * 5;
}

void EventWindow::expire(std::int64_t msTime) {
    while (!events.empty() && events.front().msTime < msTime - milliseconds(seconds)) {
        total -= events.front().count;
        events.pop_front();
    }
}

float AverageMeter::AvgTimeWindow() const {
    const std::lock_guard guard(m_lock);
    return m_recent.seconds;
}

void AverageMeter::setAvgTimeWindow(float seconds) {
    const std::lock_guard guard(m_lock);
    m_recent.seconds = seconds;
}

void AverageMeter::AddEvents(std::int32_t count) {
    const std::lock_guard guard(m_lock);
    const std::int64_t now = m_recent.now();
    m_recent.expire(now);
    m_recent.events.push_back({now, count});
    m_recent.total += count;
}

float AverageMeter::GetAverage() {
    const std::lock_guard guard(m_lock);
    m_recent.expire(m_recent.now());
    return m_recent.events.empty() ? 0 : static_cast<float>(m_recent.total) / m_recent.events.size();
}

float FlowMeter::AvgTimeWindow() const {
    const std::lock_guard guard(m_lock);
    return m_recent.seconds;
}

void FlowMeter::setAvgTimeWindow(float seconds) {
    const std::lock_guard guard(m_lock);
    m_recent.seconds = seconds;
}

float FlowMeter::PeakTimeWindow() const {
    const std::lock_guard guard(m_lock);
    return m_peakTimeWindow;
}

void FlowMeter::setPeakTimeWindow(float seconds) {
    const std::lock_guard guard(m_lock);
    m_peakTimeWindow = seconds;
}

void FlowMeter::AddEvents(std::int32_t count) {
    const std::lock_guard guard(m_lock);
    const std::int64_t now = m_recent.now();
    m_recent.total += count;
    if (!m_recent.events.empty() && m_recent.events.back().msTime == now) {
        m_recent.events.back().count += count;
        return;
    }
    m_recent.events.push_back({now, count});
    m_recent.expire(now);
    if (m_peakTimeWindow <= 0) return;

    const std::int64_t width = std::max<std::int64_t>(1, milliseconds(m_recent.seconds / 2));
    const std::int64_t start = now / width * width;
    if (m_peaks.empty() || m_peaks.back().msTime != start) {
        expirePeaks(now);
        m_peaks.push_back({start, 0});
    }
    m_peaks.back().flow = std::max(m_peaks.back().flow, flow());
}

float FlowMeter::GetAvgFlow() {
    const std::lock_guard guard(m_lock);
    m_recent.expire(m_recent.now());
    return flow();
}

float FlowMeter::GetPeakFlow() {
    const std::lock_guard guard(m_lock);
    expirePeaks(m_recent.now());
    return m_peaks.empty() ? 0 : std::ranges::max(m_peaks, {}, &Record::flow).flow;
}

float FlowMeter::flow() const {
    return m_recent.seconds > 0 ? static_cast<float>(m_recent.total) / m_recent.seconds : 0;
}

void FlowMeter::expirePeaks(std::int64_t msTime) {
    while (!m_peaks.empty() && m_peaks.front().msTime < msTime - milliseconds(m_peakTimeWindow))
        m_peaks.pop_front();
}
