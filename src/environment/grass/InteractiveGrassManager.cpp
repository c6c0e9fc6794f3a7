/*
 * Keeps two lists for the running game, one of patches and one of movers, and fetches them through
 * gamePart at each call. Patches add and remove themselves, and ShakeAt offers a shake to them
 * until one reports that it found blades. The list of movers plays no part in that.
 */
#include "environment/grass/InteractiveGrassManager.h"

#include "environment/grass/InteractiveGrass.h"
#include "environment/grass/InteractiveGrassMove.h"
#include "host/GamePart.h"

namespace {

struct Movers : std::vector<Weak<InteractiveGrassMove>> {};

} // namespace

OmbraEngine::LiveList<InteractiveGrass>& InteractiveGrassManager::grasses() {
    return gamePart<OmbraEngine::LiveList<InteractiveGrass>>();
}
void InteractiveGrassManager::AddInteractiveGrass(InteractiveGrass& grass) { grasses().add(grass); }
void InteractiveGrassManager::RemoveInteractiveGrass(InteractiveGrass& grass) { grasses().remove(grass); }

const std::vector<Weak<InteractiveGrassMove>>& InteractiveGrassManager::moveObjects() {
    return gamePart<Movers>();
}
void InteractiveGrassManager::AddMoveObject(InteractiveGrassMove& mover) {
    Movers& all = gamePart<Movers>();
    // Adding a mover twice leaves one entry.
    if (std::ranges::find(all, &mover, &Weak<InteractiveGrassMove>::get) == all.end())
        all.emplace_back(&mover);
}
void InteractiveGrassManager::RemoveMoveObject(InteractiveGrassMove& mover) {
    // Entries whose mover is gone are dropped only here, so a reader of moveObjects has to expect
    // empty ones.
    std::erase_if(gamePart<Movers>(),
                  [&](const Weak<InteractiveGrassMove>& other) { return !other || other.get() == &mover; });
}

void InteractiveGrassManager::ShakeAt(OmbraEngine::Vector3 position, float amount, float influencedSize) {
    grasses().find([&](InteractiveGrass& grass) { return grass.ShakeAt(position, amount, influencedSize); });
}
