#pragma once

#include "engine/ScriptBehaviour.h"
#include "native/studio/System.h"
#include "util/Signal.h"

#include <memory>

namespace FMODOmbra {

// The sound runtime: it owns the studio, and ticks it in the sound pass. It starts at its first use, on a
// node of its own that outlives scene loads. A start that has failed is tried anew at the next use.
class RuntimeManager final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static Studio::System& StudioSystem();     // throws when it can't start
    static Studio::System* studioIfItStarts(); // null then
    static Studio::System* studioIfRunning();  // starts nothing

    static void Reinitialize();    // a running one starts again, without its banks, with the settings of now
    static void ReleaseInstance(); // destroys it, with all banks and instances

    // Only once there are banks does the application's pause hold the sounds.
    static inline bool BankLoadedExternally = false;

    void OnEnable() override;
    void OnDisable() override;

protected:
    void letGo() override { m_studio.reset(); }

private:
    void tick();

    NotCopied<std::unique_ptr<Studio::System>> m_studio;
    Signal<>::Id m_tick = 0;
};

Studio::Attributes3D attributesOf(const OmbraEngine::Transform& transform); // at rest

} // namespace FMODOmbra
