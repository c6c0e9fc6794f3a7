#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/Renderer.h"

// The lamps of one kind, found by their names. Each is a renderer that glows and something that gives off
// particles. They go off one after the other in the morning, and come on so in the evening.
class NightLights {
public:
    struct Kind {
        std::string_view rendererPrefix, particlePrefix;
        const TypeInfo& particleType;           // a ParticleToggle or a ParticleSystem
        bool particlesAreOnSurface;             // else among the moving things
        bool countsByParticles;                 // when all are turned off
        float onStart, onEnd, offStart, offEnd; // hours
        float fadeSeconds;
    };

    // The fades run on `owner`. Both nodes may be missing.
    NightLights(const Kind& kind, OmbraEngine::ScriptBehaviour& owner, const OmbraEngine::SceneNode* surface,
                const OmbraEngine::SceneNode* moving);

    void turnAllOff();
    void follow(float hour); // switches the next lamp, if its time has passed
    void beginDay() { m_nextEvent = 0; }

private:
    void toggle(std::size_t index, bool on);

    struct Glow {
        Weak<OmbraEngine::Renderer> renderer;
        OmbraEngine::Color color;
        bool isOn = true;
    };
    const Kind& m_kind;
    OmbraEngine::ScriptBehaviour& m_owner;
    std::vector<Glow> m_glows;
    std::vector<Weak<OmbraEngine::Component>> m_particles;
    std::size_t m_nextEvent = 0; // first each goes off, then each comes on
};
