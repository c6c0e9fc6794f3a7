/*
 * Passes the place of a moving object on to the grass. Each frame the behaviour gives its node's
 * position to its InteractiveGrassMove, whose pace decides whether a shake is due; if so, the
 * manager looks for a patch there.
 */
#include "environment/grass/InteractiveGrassMove.h"

#include "engine/Transform.h"
#include "environment/grass/InteractiveGrassManager.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo InteractiveGrassMove::Type{
    describe<InteractiveGrassMove, Object>("InteractiveGrassMoveBehaviour+InteractiveGrassMove")};
constinit TypeInfo InteractiveGrassMoveBehaviour::Type{
    describe<InteractiveGrassMoveBehaviour, ScriptBehaviour>("InteractiveGrassMoveBehaviour")};

std::span<const Field> InteractiveGrassMove::fields() {
    static constexpr Field all[]{
        stored<&InteractiveGrassMove::enabled>("enabled"),
        stored<&InteractiveGrassMove::shakeAmount>("shakeAmount"),
        stored<&InteractiveGrassMove::influencedSize>("influencedSize"),
    };
    return all;
}

std::span<const Field> InteractiveGrassMoveBehaviour::fields() {
    static constexpr Field all[]{stored<&InteractiveGrassMoveBehaviour::grassMove>("grassMove")};
    return all;
}

void InteractiveGrassMove::Update(Vector3 position) {
    // The pace needs the position in every frame, not just when a shake is wanted. The position is
    // in the world; each patch turns it into its own space.
    if (pace.isDueAt(position)) InteractiveGrassManager::ShakeAt(position, shakeAmount, influencedSize);
}

void InteractiveGrassMoveBehaviour::Update() {
    // The mover is made with the behaviour, but the reference may have been emptied since.
    if (grassMove) grassMove->Update(transform()->position());
}
