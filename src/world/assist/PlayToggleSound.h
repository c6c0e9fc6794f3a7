#pragma once

#include "audio/FMODSoundInstance.h"
#include "effects/EndsWithEffect.h"
#include "engine/ScriptBehaviour.h"

namespace OmbraAssist {

// Plays one of two sounds, for a toggle that goes on or off. Each cuts off the one before.
class PlayToggleSound final : public OmbraEngine::ScriptBehaviour, public EndsWithEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::optional<std::string> SoundPathOn, SoundPathOff;
    bool ShouldNotPlay = false;

    void PlayToggle(bool isOn);
    void PlayOn() { PlayToggle(true); }
    void PlayOff() { PlayToggle(false); }
    void Stop();

    void endWithEffect() override; // a one-shot plays to its end

protected:
    void letGo() override { Stop(); }

private:
    struct Run {
        Ref<FMODHelper::FMODSoundInstance> sound;
    };
    NotCopied<Run> m_run;
};

} // namespace OmbraAssist
