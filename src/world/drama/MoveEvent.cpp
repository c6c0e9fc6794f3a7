/*
 * Moves a driver along a path until UpdateSpeed reports the end. startMoving first adds the main
 * camera's view to the path if asked to, then BeginMove starts the progress afresh. An update
 * advances the progress, places the driver and checks for the end, in that order, so the last
 * place is still set.
 */
#include "world/drama/MoveEvent.h"

#include "engine/Engine.h"
#include "engine/rendering/Camera.h"
#include "world/drama/CGLuaEvent.h"
#include "world/drama/WDrama.h"
#include "world/paths/WPath.h"

using namespace OmbraEngine;

namespace WDE {

template <class Base> std::span<const Field> MoveEvent<Base>::moveFields() {
    static constexpr Field all[]{
        stored<&MoveEvent::mPath>("mPath"),
        stored<&MoveEvent::mDriver>("mDriver"),
        stored<&MoveEvent::mDirType>("mDirType"),
        stored<&MoveEvent::mTarget>("mTarget"),
        stored<&MoveEvent::isCameraPosAdded>("isCameraPosAdded"),
    };
    return all;
}

template <class Base> WPath* MoveEvent<Base>::path() const {
    // Looked up anew in each call; null too when the node has no WPath.
    return mPath ? mPath->sceneNode()->template GetComponent<WPath>() : nullptr;
}

template <class Base> void MoveEvent<Base>::startMoving() {
    // Before BeginMove, which takes the speed from the path as it is then.
    if (const Camera* camera = isCameraPosAdded && path() ? Camera::main() : nullptr) {
        const Transform& eye = *camera->transform();
        path()->AddInitPoint(eye.position(), eye.forward(), eye.up(), camera->fieldOfView);
    }
    BeginMove(true);
}

template <class Base> void MoveEvent<Base>::BeginMove(bool forward) {
    m_move = Move();
    m_move.progress.begin(forward);
    // A missing path is reported as an error here, so OnUpdate doesn't warn of it again.
    m_move.hasWarned = !path();
    if (path())
        m_move.progress.UpdateSpeed(*path());
    else
        Log::error("path is null:" + this->name().value_or(""));
}

template <class Base> void MoveEvent<Base>::OnUpdate() {
    if (!this->drama() || this->drama()->hasEnded()) return;
    // The first update places the driver at the very start of the move.
    if (!std::exchange(m_move.firstly, false)) m_move.progress.advance(Engine::current().time.deltaTime);
    const WPath* way = path();
    Transform* moved = driver();
    if (!way || !way->hasCurve() || !moved) {
        if (!std::exchange(m_move.hasWarned, true))
            Log::warning(this->ToString() +
                         (moved ? " waits for a path of two points" : " waits for its driver"));
        return;
    }
    place(*moved, *way);
    if (!m_move.progress.UpdateSpeed(*way)) this->Finish();
}

template <class Base> void MoveEvent<Base>::place(Transform& moved, const WPath& way) const {
    const float at = m_move.progress.fraction();
    // The position comes first, as LookAt turns the driver from where it stands.
    moved.setPosition(way.positionAt(at));
    // Looks a little ahead: at 0.5 it faces the point at 0.55.
    if (mDirType == DIRECTIONTYPE::CURVE) moved.LookAt(way.positionAt(at + 0.05f), Vector3::up());
    if (mDirType == DIRECTIONTYPE::POINT)
        moved.setRotation(Quaternion::LookRotation(way.forwardAt(at), way.upAt(at)));
    if (mDirType == DIRECTIONTYPE::TARGET && mTarget) moved.LookAt(mTarget->position(), Vector3::up());
    if (Camera* camera = driverType() == DRIVERTYPE::MAINCAMERA ? Camera::main() : nullptr)
        camera->fieldOfView = way.fovAt(at);
}

// The member definitions are in this file, so another base needs a line of its own here.
template class MoveEvent<WEvent>;
template class MoveEvent<CGLuaEvent>;

} // namespace WDE
