#pragma once

#include "audio/FMODSoundInstance.h"
#include "effects/EndsWithEffect.h"
#include "engine/ScriptBehaviour.h"

namespace OmbraAssist {

// Plays a sound that follows its node.
class PlaySound final : public OmbraEngine::ScriptBehaviour, public EndsWithEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::optional<std::string> SoundPath;
    bool PlayOnStart = false; // each time it is enabled
    bool ShouldNotPlay = false;

    void Play();
    void Stop(); // a one-shot plays to its end

    void OnEnable() override;
    void endWithEffect() override;

protected:
    void letGo() override { Stop(); }

private:
    struct Run {
        Ref<FMODHelper::FMODSoundInstance> sound;
    };
    NotCopied<Run> m_run;
};

} // namespace OmbraAssist
