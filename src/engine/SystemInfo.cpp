#include "engine/SystemInfo.h"

#include "util/object/TypeInfo.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <thread>

#include <sys/utsname.h>
#include <unistd.h>

namespace OmbraEngine {

constinit TypeInfo SystemInfo::Type{describeStatic("OmbraEngine.SystemInfo")};

namespace {

std::string firstLine(const std::filesystem::path& file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line.substr(0, line.find('\0')); // device trees end their texts with a zero
}

// "model name : ..." in the system's list of processors; processors differ in what they have there.
std::string processorEntry(std::string_view key) {
    std::ifstream list("/proc/cpuinfo");
    for (std::string line; std::getline(list, line);)
        if (const std::size_t colon = line.find(": "); colon != line.npos && line.starts_with(key))
            return line.substr(colon + 2);
    return "";
}

std::string batteryEntry(const std::string& powerSupplies, const char* name) {
    std::error_code none;
    for (const auto& supply : std::filesystem::directory_iterator(powerSupplies, none))
        if (firstLine(supply.path() / "type") == "Battery") return firstLine(supply.path() / name);
    return "";
}

} // namespace

SystemInfo SystemInfo::ofThisMachine() {
    SystemInfo info;
    utsname system{};
    if (uname(&system) == 0) {
        info.operatingSystem = std::string(system.sysname) + " " + system.release;
        info.deviceName = system.nodename;
    }
    const auto firstOf = [](std::initializer_list<std::string> texts) {
        const auto found = std::ranges::find_if_not(texts, &std::string::empty);
        return found == texts.end() ? unsupportedIdentifier : *found;
    };
    info.deviceModel = firstOf({firstLine("/sys/class/dmi/id/product_name"),
                                firstLine("/sys/firmware/devicetree/base/model"), system.machine});
    info.deviceUniqueIdentifier = firstOf({firstLine("/etc/machine-id")});
    info.processorType = firstOf({processorEntry("model name"), processorEntry("Hardware"), system.machine});
    info.processorCount = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
    info.processorFrequency = std::atoi(processorEntry("cpu MHz").c_str());
    info.systemMemorySize =
        static_cast<int>((sysconf(_SC_PHYS_PAGES) / 1024) * (sysconf(_SC_PAGE_SIZE) / 1024));
    return info;
}

SystemInfo::BatteryStatus SystemInfo::batteryStatus() const {
    static constexpr std::string_view names[] = {"Unknown", "Charging", "Discharging", "Not charging",
                                                 "Full"};
    const auto found = std::ranges::find(names, batteryEntry(powerSupplies, "status"));
    return found == std::end(names) ? BatteryStatus::Unknown
                                    : static_cast<BatteryStatus>(found - std::begin(names));
}

float SystemInfo::batteryLevel() const {
    const std::string percent = batteryEntry(powerSupplies, "capacity");
    return percent.empty() ? -1 : static_cast<float>(std::atoi(percent.c_str())) / 100;
}

} // namespace OmbraEngine
