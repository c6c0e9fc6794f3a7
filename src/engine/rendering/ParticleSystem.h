#pragma once

#include "engine/Component.h"

namespace OmbraEngine {

// Where particles would come from. None is simulated: it records what it was told. On an inactive node it is
// stopped.
class ParticleSystem final : public Component {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // With or without the systems below its node.
    void Play(bool withChildren = true);
    void Stop(bool withChildren = true); // the particles that are there would live on
    void Clear(bool withChildren = true);

    bool isPlaying() const { return m_state.playing; }
    bool isEmitting() const { return isPlaying() && emissionEnabled; }
    int clearCount() const { return m_state.clearCount; }

    bool playOnAwake = true; // each time that its node becomes active
    bool emissionEnabled = true;
    float startLifetimeMultiplier = 5;

    void OnEnable() override { m_state.playing = m_state.playing || playOnAwake; }
    void OnDisable() override { m_state.playing = false; }

private:
    template <class Step> void forEach(bool withChildren, Step step);

    struct State {
        bool playing = false;
        int clearCount = 0;
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine
