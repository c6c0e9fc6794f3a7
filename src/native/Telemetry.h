#pragma once

#include <deque>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace OrvelMobile {

// Where reports about the game go. Nothing is sent: the settings and the latest reports stay in memory. Safe
// on any thread.
class Telemetry {
public:
    static Telemetry& shared();
    static constexpr std::size_t mostReports = 1000; // older ones are dropped

    using Fields = std::map<std::string, std::string, std::less<>>;
    struct Report {
        std::string kind;
        Fields fields;
    };
    void record(Report report);
    std::vector<Report> reports(std::string_view kind = {}) const; // of one kind, or all; the oldest first
    void drop(std::string_view kind);

    void set(const std::string& name, std::string value);
    std::string setting(std::string_view name) const; // empty until it is set

    void clear();

private:
    mutable std::mutex m_mutex;
    Fields m_settings;
    std::deque<Report> m_reports;
};

} // namespace OrvelMobile
