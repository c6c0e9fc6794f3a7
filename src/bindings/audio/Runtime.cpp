#include "audio/FMODDebugHelper.h"
#include "audio/FMODSoundControl.h"
#include "bindings/Via.h"
#include "host/lua/Class.h"

using namespace FMODHelper;
using namespace LuaInterface;

namespace Bindings {

namespace {

using FMODOmbra::Settings;

template <auto Field> constexpr auto getForced = getterOf<Field, &FMODDebugHelper::settings>;
template <auto Field> constexpr auto setForced = setterOf<Field, &FMODDebugHelper::settings>;

// A read-out of two values.
template <auto Read> auto readBoth(Out<typename decltype(Read())::second_type>& second) {
    const auto both = Read();
    second.value = both.second;
    return both.first;
}

// Whether there is such a VCA, and its value.
template <class V, auto Read> bool readVca(std::string_view vcaPath, Out<V>& result) {
    const std::optional<V> value = Read(vcaPath);
    result.value = value.value_or(V{});
    return value.has_value();
}

} // namespace

ClassTable fmodDebugHelper() {
    using Helper = FMODDebugHelper;
    return Class<Helper>()
        .staticProperty<getForced<&Settings::ForceLiveUpdate>, setForced<&Settings::ForceLiveUpdate>>(
            "ForceLiveUpdate")
        .staticProperty<getForced<&Settings::ForceOutputType>, setForced<&Settings::ForceOutputType>>(
            "ForceOutputType")
        .staticProperty<getForced<&Settings::ForceSampleRate>, setForced<&Settings::ForceSampleRate>>(
            "ForceSampleRate")
        .staticProperty<getForced<&Settings::ForceDSPBufferLength>,
                        setForced<&Settings::ForceDSPBufferLength>>("ForceDSPBufferLength")
        .staticProperty<getForced<&Settings::ForceDSPBufferNum>, setForced<&Settings::ForceDSPBufferNum>>(
            "ForceDSPBufferNum")
        .function<&Helper::Reinitialize>("Reinitialize")
        .function<&Helper::getOutputType>("getOutputType")
        .function<&Helper::getSampleRate>("getSampleRate")
        .function<&readBoth<&Helper::getDSPBufferSize>>("getDSPBufferSize")
        .function<&readBoth<&Helper::GetCpuUsage>>("GetCpuUsage")
        .function<&readBoth<&Helper::GetMemoryAlloc>>("GetMemoryAlloc")
        .function<&readBoth<&Helper::GetChannelsPlaying>>("GetChannelsPlaying");
}

ClassTable fmodSoundControl() {
    return Class<FMODSoundControl>()
        .function<&FMODSoundControl::SetMute>("SetMute")
        .function<&readVca<bool, &FMODSoundControl::GetMute>>("GetMute")
        .function<&FMODSoundControl::SetVolume>("SetVolume")
        .function<&readVca<float, &FMODSoundControl::GetVolume>>("GetVolume");
}

} // namespace Bindings
