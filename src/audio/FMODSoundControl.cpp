/*
 * Reads and sets VCA volumes by path, looking the VCA up anew on each call. Mute is no state of
 * its own: it is a volume of 0, and unmuting sets 1, whatever the volume was before.
 */
#include "audio/FMODSoundControl.h"

#include "audio/FMODResourceManager.h"
#include "audio/RuntimeManager.h"

#include <limits>

namespace FMODHelper {

constinit TypeInfo FMODSoundControl::Type{describeStatic("FMODHelper.FMODSoundControl")};

namespace {

Studio::Vca* vcaAt(std::string_view path) {
    // This check also catches up, so the studio below is the current one.
    if (FMODResourceManager::isInitFailed()) return nullptr;
    const Studio::System* studio = FMODOmbra::RuntimeManager::studioIfItStarts();
    return studio ? studio->findVca(path) : nullptr;
}

} // namespace

std::optional<float> FMODSoundControl::GetVolume(std::string_view vcaPath) {
    const Studio::Vca* vca = vcaAt(vcaPath);
    return vca ? std::optional(vca->volume()) : std::nullopt;
}

bool FMODSoundControl::SetVolume(std::string_view vcaPath, float volume) {
    Studio::Vca* vca = vcaAt(vcaPath);
    if (vca) vca->setVolume(volume);
    return vca;
}

std::optional<bool> FMODSoundControl::GetMute(std::string_view vcaPath) {
    const std::optional<float> volume = GetVolume(vcaPath);
    // Zero, negative values and the smallest denormal count as muted; 0.001 doesn't.
    return volume ? std::optional(*volume <= std::numeric_limits<float>::denorm_min()) : std::nullopt;
}

} // namespace FMODHelper
