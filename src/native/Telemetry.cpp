/*
 * Keeps settings by name and a bounded queue of reports, both behind one mutex. Readers get copies
 * made under the lock, so nothing they hold refers to the shared containers.
 */
#include "native/Telemetry.h"

#include <algorithm>
#include <iterator>

namespace OrvelMobile {

Telemetry& Telemetry::shared() {
    static Telemetry& telemetry = *new Telemetry; // threads may still report while the process ends
    return telemetry;
}

void Telemetry::record(Report report) {
    const std::lock_guard lock(m_mutex);
    // Makes room before adding, so the queue never exceeds mostReports: the 1001st report pushes
    // out the first.
    if (m_reports.size() == mostReports) m_reports.pop_front();
    m_reports.push_back(std::move(report));
}

std::vector<Telemetry::Report> Telemetry::reports(std::string_view kind) const {
    std::vector<Report> found;
    const std::lock_guard lock(m_mutex);
    std::ranges::copy_if(m_reports, std::back_inserter(found),
                         [kind](const Report& report) { return kind.empty() || report.kind == kind; });
    return found;
}

void Telemetry::drop(std::string_view kind) {
    const std::lock_guard lock(m_mutex);
    // Unlike in reports(), an empty kind doesn't stand for all here: it matches only reports whose
    // own kind is empty.
    std::erase_if(m_reports, [&](const Report& report) { return report.kind == kind; });
}

void Telemetry::set(const std::string& name, std::string value) {
    const std::lock_guard lock(m_mutex);
    m_settings[name] = std::move(value);
}

std::string Telemetry::setting(std::string_view name) const {
    const std::lock_guard lock(m_mutex);
    const auto found = m_settings.find(name);
    return found != m_settings.end() ? found->second : "";
}

void Telemetry::clear() {
    const std::lock_guard lock(m_mutex);
    m_settings.clear();
    m_reports.clear();
}

} // namespace OrvelMobile
