#include "world/assist/PlaySound.h"

#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraAssist {

constexpr Message soundMessages[]{message<&PlaySound::Play>("Play"), message<&PlaySound::Stop>("Stop")};
constinit TypeInfo PlaySound::Type{
    describe<PlaySound, ScriptBehaviour>("OmbraAssist.PlaySound", soundMessages)};

std::span<const Field> PlaySound::fields() {
    static constexpr Field all[]{
        stored<&PlaySound::SoundPath>("m_SoundPath"),
        stored<&PlaySound::PlayOnStart>("m_PlayOnStart"),
        stored<&PlaySound::ShouldNotPlay>("m_shouldNotPlay"),
    };
    return all;
}

void PlaySound::OnEnable() {
    if (PlayOnStart) Play();
}

void PlaySound::Play() {
    if (ShouldNotPlay) return;
    Stop();
    m_run.sound = FMODHelper::FMODSoundInstance::Create(SoundPath.value_or(""));
    if (!m_run.sound) return;
    m_run.sound->AttachToSceneNode(sceneNode());
    m_run.sound->Start();
}

void PlaySound::Stop() {
    if (const auto sound = std::exchange(m_run.sound, {}); sound && !sound->IsOneshot()) sound->Stop();
}

} // namespace OmbraAssist
