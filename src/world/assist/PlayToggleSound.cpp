/*
 * Holds at most one sound, picked by the toggle's new state; PlayOn and PlayOff are PlayToggle
 * with a fixed state. Starting a sound or letting go stops the held one outright, while the end of
 * an effect spares a one-shot.
 */
#include "world/assist/PlayToggleSound.h"

#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraAssist {

constexpr Message toggleSoundMessages[]{
    message<&PlayToggleSound::PlayToggle>("PlayToggle"),
    message<&PlayToggleSound::PlayOn>("PlayOn"),
    message<&PlayToggleSound::PlayOff>("PlayOff"),
    message<&PlayToggleSound::Stop>("Stop"),
};
constinit TypeInfo PlayToggleSound::Type{describe<PlayToggleSound, ScriptBehaviour, EndsWithEffect>(
    "OmbraAssist.PlayToggleSound", toggleSoundMessages)};

std::span<const Field> PlayToggleSound::fields() {
    static constexpr Field all[]{
        stored<&PlayToggleSound::SoundPathOn>("m_SoundPathOn"),
        stored<&PlayToggleSound::SoundPathOff>("m_SoundPathOff"),
        stored<&PlayToggleSound::ShouldNotPlay>("m_shouldNotPlay"),
    };
    return all;
}

void PlayToggleSound::PlayToggle(bool isOn) {
    // Returns before Stop, so a toggle that is ignored doesn't cut off a sound already held.
    if (ShouldNotPlay) return;
    Stop();
    m_run.sound = FMODHelper::FMODSoundInstance::Create((isOn ? SoundPathOn : SoundPathOff).value_or(""));
    if (m_run.sound) m_run.sound->Start();
}

void PlayToggleSound::Stop() {
    if (const auto sound = std::exchange(m_run.sound, {})) sound->Stop();
}

void PlayToggleSound::endWithEffect() {
    // Unlike Stop, this drops a one-shot without stopping it. Either way nothing is held
    // afterwards.
    if (const auto sound = std::exchange(m_run.sound, {}); sound && !sound->IsOneshot()) sound->Stop();
}

} // namespace OmbraAssist
