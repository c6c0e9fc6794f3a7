#pragma once

#include <string>

namespace OmbraEngine {

// What machine this is.
struct SystemInfo {
    std::string operatingSystem;
    std::string deviceModel;
    std::string deviceName;
    std::string deviceUniqueIdentifier;
    std::string processorType;
    int processorCount = 1;
    int systemMemorySize = 0; // megabytes

    static SystemInfo ofThisMachine();
};

} // namespace OmbraEngine
