#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/ParticleSystem.h"

// Switches the emission of the particle systems that were active on its node and below when it woke.
class ParticleToggle final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void TurnOn(bool on);

    void Awake() override;

private:
    std::vector<Weak<OmbraEngine::ParticleSystem>> particles;
};
