/*
 * Awake collects the systems once, as weak references, so TurnOn does nothing before it and later
 * skips those that have been destroyed.
 */
#include "effects/ParticleToggle.h"

#include "engine/SceneNode.h"

using namespace OmbraEngine;

constinit TypeInfo ParticleToggle::Type{describe<ParticleToggle, ScriptBehaviour>("ParticleToggle")};

void ParticleToggle::Awake() {
    const auto found = sceneNode()->GetComponentsInChildren<ParticleSystem>();
    particles.assign(found.begin(), found.end());
}

void ParticleToggle::TurnOn(bool on) {
    for (const Weak<ParticleSystem>& system : particles)
        if (system) system->emissionEnabled = on;
}
