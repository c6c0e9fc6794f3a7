#pragma once

#include "audio/Settings.h"

namespace FMODHelper {

// For a developer's menu: the forced settings, a restart with them, and read-outs. Those start the sound
// runtime, and throw when it can't start.
struct FMODDebugHelper {
    static TypeInfo Type;

    static FMODOmbra::Settings& settings();
    static void Reinitialize(); // the bank manager isn't told, and finds nothing until its next Init

    static std::int32_t getOutputType();
    static std::int32_t getSampleRate();
    static std::pair<std::uint32_t, std::int32_t> getDSPBufferSize();  // length and count
    static std::pair<float, float> GetCpuUsage();                      // of mixer and studio, in percent
    static std::pair<std::int32_t, std::int32_t> GetMemoryAlloc();     // bytes now, and at most
    static std::pair<std::int32_t, std::int32_t> GetChannelsPlaying(); // real ones, and all
};

} // namespace FMODHelper
