/*
 * Hands the moves to a controller bound to this node, and ticks it in Update.
 */
#include "world/behaviours/KZSubObjectMove.h"

#include "host/FrameClock.h"

constinit TypeInfo KZSubObjectMove::Type{describe<KZSubObjectMove, ScriptBehaviour>("KZSubObjectMove")};

void KZSubObjectMove::OnMove(OmbraEngine::Vector3 dest, std::uint32_t flags, int movedir, int usetime,
                             float speed, int facedir) {
    m_controller.SetAsSceneNode(sceneNode());
    setEnabled(true);
    m_controller.OnMove(dest, flags, movedir, usetime, speed, facedir);
}

void KZSubObjectMove::Update() {
    // Once the controller says that it is done, updates cease until OnMove enables them again.
    if (m_controller.Tick(FrameClock::DeltaTime)) setEnabled(false);
}
