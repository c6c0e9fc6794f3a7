#include "update/VeskorLog.h"

#include "native/patcher/PatcherApi.h"
#include "update/UpdateTypes.h"
#include "util/http/Request.h"

#include <algorithm>
#include <fmt/chrono.h>
#include <limits>
#include <random>

namespace VeskorLog {
namespace {

using std::chrono::milliseconds;
using std::chrono::system_clock;

std::int64_t millisecondOf(Time time) {
    return std::chrono::floor<milliseconds>(time.time_since_epoch()).count() % 1000;
}

std::string localText(Time time) {
    return fmt::format("{:%Y-%m-%d %H:%M:%S}.{:03}", fmt::localtime(system_clock::to_time_t(time)),
                       millisecondOf(time));
}

std::int32_t within32Bits(std::int64_t number, std::int64_t least = 0) {
    return static_cast<std::int32_t>(
        std::clamp<std::int64_t>(number, least, std::numeric_limits<std::int32_t>::max()));
}

} // namespace

void LogGameUpdate(const std::string& url, std::int64_t filesize, std::int64_t downloadsize, Time start,
                   Time end, bool success, const std::string& ipaddress, const std::string& error) {
    const std::string shown = Http::withoutLogin(url);
    const auto [host, fileName] = ParseHostAndFileName(shown);
    const std::int64_t duration = std::chrono::duration_cast<milliseconds>(end - start).count();
    const std::string extra =
        duration > 0 ? "" : fmt::format("{}, {}, {}", localText(start), localText(end), duration);
    VK::Veskor::LogGameUpdate(AllocUpdateId(), shown, fileName, within32Bits(filesize),
                              within32Bits(duration, 1), within32Bits(downloadsize), success ? 0 : 1,
                              PatcherSpace::VersionInfo{Patcher_getServerVersion()}.ToString(), ipaddress,
                              error, "", "", extra);
    if (!success) probeSilentHost(host);
}

void probeSilentHost(const std::string& host) {
    VK::Veskor::LogPing(host, 30, 3000);
    VK::Veskor::LogTracert(host, 3000);
}

const std::string& AllocUpdateId() {
    static const std::string id = [] {
        std::random_device chance;
        return fmt::format("{}{}{}", VK::Veskor::GetDeviceId(), millisecondOf(system_clock::now()),
                           std::uniform_int_distribution(10000, 99998)(chance));
    }();
    return id;
}

std::pair<std::string, std::string> ParseHostAndFileName(std::string_view url) {
    const std::size_t colon = url.find(':');
    const std::size_t host = colon == url.npos ? url.npos : url.find_first_not_of('/', colon + 1);
    if (host == url.npos) return {};
    const std::size_t end = url.find('/', host);
    return {std::string(url.substr(host, end - host)),
            end == url.npos ? "" : std::string(url.substr(url.rfind('/') + 1))};
}

} // namespace VeskorLog
