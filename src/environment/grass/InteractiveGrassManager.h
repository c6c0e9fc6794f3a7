#pragma once

#include "engine/LiveList.h"
#include "util/math/Vector.h"
#include "util/object/Weak.h"

class InteractiveGrass;
class InteractiveGrassMove;

// Knows the grass patches of a game, and hands shakes to them.
struct InteractiveGrassManager {
    static void AddInteractiveGrass(InteractiveGrass& grass);
    static void RemoveInteractiveGrass(InteractiveGrass& grass);
    static OmbraEngine::LiveList<InteractiveGrass>& grasses();

    // The first patch that has a blade there takes it.
    static void ShakeAt(OmbraEngine::Vector3 position, float amount, float influencedSize);

    // Only a list: a mover shakes whether it is in it or not.
    static void AddMoveObject(InteractiveGrassMove& mover);
    static void RemoveMoveObject(InteractiveGrassMove& mover);
    static const std::vector<Weak<InteractiveGrassMove>>& moveObjects();
};
