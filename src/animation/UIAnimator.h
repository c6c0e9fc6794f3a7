#pragma once

#include "animation/LitAnimator.h"
#include "engine/animation/Animator.h"

namespace OmbraAssist {

// Opens and closes a panel by the triggers "Open", "Close" and "Default" of its node's LitAnimator, or else
// of its Animator, and plays a sound with that. Unless it was told something before, it opens in its first
// frame.
class UIAnimator final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::optional<std::string> OpenSoundPath, CloseSoundPath;

    // Each resets the other two. False, and silent, when there is no such parameter.
    bool TriggerOpen() { return trigger(Open, OpenSoundPath); }
    bool TriggerClose() { return trigger(Close, CloseSoundPath); }
    bool TriggerDefault() { return trigger(Default, std::nullopt); }
    void TriggerSound(std::optional<std::string_view> soundPath);

    // The one in use; both are null until it has looked.
    OmbraEngine::Animator* animator() const { return m_run.animator.get(); }
    LitAnimator* litAnimator() const { return m_run.litAnimator.get(); }

    void Start() override;

private:
    enum Trigger { Open, Close, Default };
    struct Run {
        Weak<LitAnimator> litAnimator;
        Weak<OmbraEngine::Animator> animator;
        std::array<std::int32_t, 3> hashes{}; // 0: there is no such parameter
        bool inited = false;
    };

    void InitIfNeeded();
    bool trigger(Trigger which, const std::optional<std::string>& soundPath);

    BeginsAnew<Run> m_run;
};

} // namespace OmbraAssist
