#pragma once

#include "util/object/TypeInfo.h"

#include <optional>

namespace FMODHelper {

// The volumes of the mixer's VCAs. For an unknown one, and while there is no sound, all give false or
// nothing.
struct FMODSoundControl {
    static TypeInfo Type;

    static std::optional<float> GetVolume(std::string_view vcaPath);
    static bool SetVolume(std::string_view vcaPath, float volume);
    static std::optional<bool> GetMute(std::string_view vcaPath);
    static bool SetMute(std::string_view vcaPath, bool isMute) { return SetVolume(vcaPath, isMute ? 0 : 1); }
};

} // namespace FMODHelper
