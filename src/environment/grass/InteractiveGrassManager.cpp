#include "environment/grass/InteractiveGrassManager.h"

#include "environment/grass/InteractiveGrass.h"
#include "environment/grass/InteractiveGrassMove.h"
#include "host/GamePart.h"

namespace {

template <class T> struct GrassRegistry {
    static std::vector<Weak<T>>& all() { return gamePart<GrassRegistry>().members; }
    static void add(T& member) {
        if (std::ranges::find(all(), &member, &Weak<T>::get) == all().end()) all().emplace_back(&member);
    }
    static void remove(T& member) {
        std::erase_if(all(), [&](const Weak<T>& other) { return !other || other.get() == &member; });
    }

    std::vector<Weak<T>> members;
};
using Patches = GrassRegistry<InteractiveGrass>;
using Movers = GrassRegistry<InteractiveGrassMove>;

} // namespace

void InteractiveGrassManager::AddInteractiveGrass(InteractiveGrass& grass) { Patches::add(grass); }
void InteractiveGrassManager::RemoveInteractiveGrass(InteractiveGrass& grass) { Patches::remove(grass); }
const std::vector<Weak<InteractiveGrass>>& InteractiveGrassManager::grasses() { return Patches::all(); }

void InteractiveGrassManager::AddMoveObject(InteractiveGrassMove& mover) { Movers::add(mover); }
void InteractiveGrassManager::RemoveMoveObject(InteractiveGrassMove& mover) { Movers::remove(mover); }
const std::vector<Weak<InteractiveGrassMove>>& InteractiveGrassManager::moveObjects() {
    return Movers::all();
}

void InteractiveGrassManager::ShakeAt(OmbraEngine::Vector3 position, float amount, float influencedSize) {
    for (const Weak<InteractiveGrass>& grass : grasses())
        if (grass && grass->ShakeAt(position, amount, influencedSize)) return;
}
