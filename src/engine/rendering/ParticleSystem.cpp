/*
 * Records playing, stopping and clearing, for one particle system or for those below its node as
 * well. Play, Stop and Clear each hand a small step to forEach, which picks the systems it runs
 * on.
 */
#include "engine/rendering/ParticleSystem.h"

#include "engine/SceneNode.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo ParticleSystem::Type{describe<ParticleSystem, Component>("OmbraEngine.ParticleSystem")};

std::span<const Field> ParticleSystem::fields() {
    static constexpr Field all[]{
        stored<&ParticleSystem::playOnAwake>("playOnAwake"),
        stored<&ParticleSystem::emissionEnabled>("emissionEnabled"),
        stored<&ParticleSystem::startLifetimeMultiplier>("startLifetimeMultiplier"),
    };
    return all;
}

template <class Step> void ParticleSystem::forEach(bool withChildren, Step step) {
    // Comes before the node is used, and guards the case without children too.
    checkAlive();
    if (!withChildren) return step(*this);
    for (ParticleSystem* system : sceneNode()->GetComponentsInChildren<ParticleSystem>(true)) step(*system);
}

void ParticleSystem::Play(bool withChildren) {
    // Each system is judged by its own node, so one that isn't loaded and active ends up stopped,
    // even beside others that start.
    forEach(withChildren, [](ParticleSystem& system) { system.m_state.playing = system.loadedAndActive(); });
}

void ParticleSystem::Stop(bool withChildren) {
    forEach(withChildren, [](ParticleSystem& system) { system.m_state.playing = false; });
}

void ParticleSystem::Clear(bool withChildren) {
    // A count rather than a flag, so a reader who remembers the last value can tell that a clear
    // came since.
    forEach(withChildren, [](ParticleSystem& system) { ++system.m_state.clearCount; });
}

} // namespace OmbraEngine
