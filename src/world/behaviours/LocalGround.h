#pragma once

#include "world/objects/KZObjectComponent.h"

// The ground for local positions of an object. It is looked for in the world, so that somebody on a ship
// finds the deck.
namespace LocalGround {

using OmbraEngine::Vector3;

Vector3 settled(const KZObjectComponent& object, Vector3 position); // on ground or water that is near

struct Arc {
    Vector3 position;
    bool hasLanded;
};
// One step of a jump, straight up or down. While it rises it lands only on ground that is above it.
Arc jumped(const KZObjectComponent& object, Vector3 from, float rise, bool isRising);

} // namespace LocalGround
