#include "engine/ScriptBehaviour.h"

#include "engine/Engine.h"

namespace OmbraEngine {

constinit TypeInfo ScriptBehaviour::Type{describe<ScriptBehaviour, Behaviour>("OmbraEngine.ScriptBehaviour")};

void ScriptBehaviour::setLive(bool live) {
    FrameLoop& frames = Engine::current().components;
    if (!live) frames.remove(*this);
    Behaviour::setLive(live);
    if (live && isActiveAndEnabled()) frames.add(*this);
}

void ScriptBehaviour::sayFarewell() {
    Behaviour::sayFarewell();
    Engine::current().routines.StopAll(this);
}

RoutineId ScriptBehaviour::StartRoutine(Routine routine) {
    sceneNode(); // throws without one: nothing would ever end the routine then
    RoutineRunner& routines = Engine::current().routines;
    const RoutineId id = routines.Start(this, std::move(routine));
    if (hasLeft()) routines.Stop(id); // no frame will come for it
    return id;
}

void ScriptBehaviour::StopRoutine(RoutineId id) { Engine::current().routines.Stop(id); }
void ScriptBehaviour::StopAllRoutines() { Engine::current().routines.StopAll(this); }

} // namespace OmbraEngine
