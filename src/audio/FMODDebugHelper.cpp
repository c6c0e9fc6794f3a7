/*
 * Serves a developer's menu with the settings, a restart of the sound runtime and read-outs of its
 * format, load, memory and channels. It holds no state of its own. Before touching the runtime or
 * the settings, the methods let a finished background load take its place, and the read-outs share
 * one helper for that.
 */
#include "audio/FMODDebugHelper.h"

#include "audio/FMODResourceManager.h"
#include "audio/RuntimeManager.h"

namespace FMODHelper {

constinit TypeInfo FMODDebugHelper::Type{describeStatic("FMODHelper.FMODDebugHelper")};

namespace {

// The order matters: catchUp can replace the manager together with the runtime, so a system
// fetched before it could be the one just released. Callers read from the reference at once and
// don't keep it.
const Studio::System& studioToRead() {
    FMODResourceManager::catchUp();
    return FMODOmbra::RuntimeManager::StudioSystem();
}

} // namespace

FMODOmbra::Settings& FMODDebugHelper::settings() {
    FMODResourceManager::catchUp();
    return FMODOmbra::Settings::Instance();
}

void FMODDebugHelper::Reinitialize() {
    FMODResourceManager::catchUp();
    FMODOmbra::RuntimeManager::Reinitialize();
}

std::int32_t FMODDebugHelper::getOutputType() {
    return static_cast<std::int32_t>(studioToRead().format().output);
}
std::int32_t FMODDebugHelper::getSampleRate() { return studioToRead().format().sampleRate; }

std::pair<std::uint32_t, std::int32_t> FMODDebugHelper::getDSPBufferSize() {
    const Studio::Format& format = studioToRead().format();
    return {format.dspBufferLength, format.dspBufferCount};
}

std::pair<float, float> FMODDebugHelper::GetCpuUsage() {
    return {0, studioToRead().usage()}; // nothing is mixed
}

std::pair<std::int32_t, std::int32_t> FMODDebugHelper::GetMemoryAlloc() {
    const std::size_t now = studioToRead().memory();
    return {static_cast<std::int32_t>(now), static_cast<std::int32_t>(Studio::System::mostMemory())};
}

std::pair<std::int32_t, std::int32_t> FMODDebugHelper::GetChannelsPlaying() {
    const auto [real, all] = studioToRead().channels();
    return {real, all};
}

} // namespace FMODHelper
