#pragma once

#include "effects/FxOne.h"

namespace OmbraAssist {

// Plays a stable effect of the pool below its node.
class PlayGfx final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::optional<std::string> GfxPath;
    float Duration = -1;      // negative: until it is stopped
    bool PlayOnStart = false; // each time it is enabled

    FxOne* Play(); // in place of the one that plays; null when the pool gives none, or it would play itself
    void Stop();
    void ContextMenu_Play(); // in half a second

    FxOne* fxOne() const { return m_run.player.get(); }
    bool isPlaying() const { return fxOne(); }

    void Awake() override;
    void OnEnable() override;

private:
    struct Run {
        Weak<FxOne> player;
        FxOne::HandlerId onBegin = 0;
    };

    bool isPartOfItself() const;
    OmbraEngine::Routine playLater();
    void showInWindow();

    NotCopied<Run> m_run;
};

} // namespace OmbraAssist
