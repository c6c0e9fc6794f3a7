/*
 * Holds at most one sound instance. Play lets go of the earlier one, creates another from the
 * path, ties it to the node and starts it. Both Play and endWithEffect go through Stop, which
 * empties m_run.
 */
#include "world/assist/PlaySound.h"

#include "engine/SceneNode.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

namespace OmbraAssist {

constexpr Message soundMessages[]{message<&PlaySound::Play>("Play"), message<&PlaySound::Stop>("Stop")};
constinit TypeInfo PlaySound::Type{
    describe<PlaySound, ScriptBehaviour, EndsWithEffect>("OmbraAssist.PlaySound", soundMessages)};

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
    // The member is emptied first, so a second Stop finds nothing. A one-shot is let go of without
    // being stopped.
    if (const auto sound = std::exchange(m_run.sound, {}); sound && !sound->IsOneshot()) sound->Stop();
}

// A one-shot plays to its end where it is, since the node goes on to the next effect.
void PlaySound::endWithEffect() {
    // Has to come before Stop, after which the instance is no longer held here.
    if (m_run.sound && m_run.sound->IsOneshot()) m_run.sound->SetPos(transform()->position());
    Stop();
}

} // namespace OmbraAssist
