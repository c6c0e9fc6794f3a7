#pragma once

#include "effects/EndsWithEffect.h"
#include "effects/FxOne.h"
#include "effects/PlaysEffect.h"

namespace OmbraAssist {

// Plays a stable effect of the pool below its node.
class PlayGfx final : public OmbraEngine::ScriptBehaviour, public EndsWithEffect, public PlaysEffect {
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

    FxOne* fxOne() const { return m_player.get(); }
    bool isPlaying() const { return fxOne(); }

    void Awake() override;
    void OnEnable() override;
    void endWithEffect() override { Stop(); }

private:
    void takeOverFromOriginal();
    bool isPartOfItself() const;
    OmbraEngine::Routine playLater();
    void showInWindow();

    Weak<FxOne> m_player;         // in a clone that hasn't woken yet, the copy of the original's
    NotCopied<Weak<FxOne>> m_own; // the last one that it has played itself
    FxOne::HandlerId m_onBegin = 0;
};

} // namespace OmbraAssist
