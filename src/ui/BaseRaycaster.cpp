/*
 * Keeps the list of live raycasters that the event system asks for hits, and finds a hit's camera
 * through the raycaster that made it.
 */
#include "ui/BaseRaycaster.h"

#include "engine/Engine.h"

namespace OmbraEngine::EventSystems {

constinit TypeInfo RaycastResult::Type{
    describeValue<RaycastResult>("OmbraEngine.EventSystems.RaycastResult")};
constinit TypeInfo BaseRaycaster::Type{
    describe<BaseRaycaster, UIBehaviour>("OmbraEngine.EventSystems.BaseRaycaster")};

namespace {

struct Raycasters : std::vector<Weak<BaseRaycaster>> {};

} // namespace

Camera* RaycastResult::eventCamera() const { return module ? module->eventCamera() : nullptr; }

const std::vector<Weak<BaseRaycaster>>& BaseRaycaster::all() { return enginePart<Raycasters>(); }

void BaseRaycaster::setLive(bool live) {
    Raycasters& raycasters = enginePart<Raycasters>();
    // Erasing first keeps a raycaster from being listed twice; one that goes live again moves to
    // the end.
    std::erase(raycasters, this);
    if (live) raycasters.emplace_back(this);
    UIBehaviour::setLive(live);
}

} // namespace OmbraEngine::EventSystems
