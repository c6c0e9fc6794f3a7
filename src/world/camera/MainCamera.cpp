/*
 * Runs the camera from one stored orbit. Steering and scripts change it between frames;
 * LateTickInner builds a view from it, lets the current shot rewrite that view, keeps the
 * resulting orbit and passes the pose on. One handler at most holds the camera: a start of another
 * kind leaves it in place, and the stop functions end just their own kind.
 */
#include "world/camera/MainCamera.h"

#include "engine/Log.h"
#include "host/lua/OptionalGlobal.h"
#include "host/scene/KZOmbraHelper.h"
#include "util/math/Angles.h"
#include "world/camera/FixedCameraHelper.h"
#include "world/camera/ForceObserveHelper.h"
#include "world/camera/MoveCameraHelper.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo MainCamera::Type{describe<MainCamera, Object>("MainCamera")};

namespace {

MainCamera* runningCamera = nullptr;

// The camera computes each frame from the last, and would never get rid of such a number.
void requireFinite(std::string_view name, float number) {
    if (!std::isfinite(number))
        throw ArgumentException(fmt::format("the camera's {} must be a finite number", name));
}

void requireFinite(CameraOrbit orbit) {
    requireFinite("distance", orbit.distance);
    requireFinite("yaw", orbit.yaw);
    requireFinite("pitch", orbit.pitch);
}

} // namespace

MainCamera* MainCamera::Instance() { return runningCamera; }
void MainCamera::setInstance(MainCamera* camera) { runningCamera = camera; }

// ---- The frame

void MainCamera::LateTick(float dt) {
    LateTickInner(dt);
    LateTickCallbacks->Invoke(0);
}

void MainCamera::LateTickInner(float dt) {
    requireFinite("delta time", dt);
    if (!IsWorking()) return;
    // In first person the orbit rests, and a shot isn't ticked, so it goes on later from where it
    // was.
    if (firstPersonMode) return placeInFirstPerson();
    if (!CurCam) return;

    // This comes before the view is built, so that whatever Stop gives back is already in this
    // frame's view.
    stopHandlerIfFaulty();
    CameraView view{m_orbit, CurCam->fieldOfView, host->transform()->position(),
                    host->transform()->eulerAngles()};
    if (m_handler) {
        // A shot cancels an automatic turn for good; it doesn't resume afterwards.
        m_autoYaw.reset();
        const bool done = m_handler->TickForceObserve(dt, view);
        // The orbit and the field of view are stored before the handler is stopped. The other way
        // round, the shot's last values would overwrite what Stop has restored.
        keepIfFinite(view.orbit);
        CurCam->fieldOfView = view.fov;
        if (done) stopHandler();
    }
    TickInnerWithTargetPosAndAngles(dt, view.position, view.angles);
}

void MainCamera::keepIfFinite(CameraOrbit orbit) {
    // One bad number drops the whole orbit, and the last good one stays.
    if (orbit.isFinite()) m_orbit = orbit;
}

// ---- Steering

void MainCamera::ManualAdjustCamera(std::string_view type, float delta) {
    requireFinite("delta", delta);
    if (firstPersonMode) {
        // The change is subtracted here, while the orbit adds it, and no limits apply.
        if (type == "yaw") firstPersonAngles.y -= delta;
        if (type == "pitch") firstPersonAngles.x -= delta;
        return;
    }
    CameraOrbit orbit = m_orbit;
    if (type == "move") {
        m_manualChanges.moved = true;
        // From 9 with a delta of 3 and a maximum of 10, the distance becomes 10.
        orbit.distance = withinLimits(orbit.distance + delta, minCameraDistance, maxCameraDistance);
    } else if (type == "yaw") {
        m_manualChanges.yawed = true;
        // Brings the yaw back to within half a turn of zero: 170 plus 20 becomes -170.
        orbit.yaw = deltaAngle(0, orbit.yaw + delta);
    } else if (type == "pitch") {
        m_manualChanges.pitched = true;
        orbit.pitch = withinLimits(orbit.pitch + delta, minCameraPitch, maxCameraPitch);
    }
    keepIfFinite(orbit);
    // A type that matches none of these leaves the orbit alone, but still counts as manual
    // control.
    m_inManualCameraControl = true;
}

void MainCamera::SetCameraParam(float distance, float yaw, float pitch) {
    requireFinite({distance, yaw, pitch});
    // Taken as given, without the limits that manual steering keeps to.
    m_orbit = {distance, yaw, pitch};
    m_inManualCameraControl = true;
}

void MainCamera::setInManualCameraControl(bool manual) {
    // Setting the present state again does nothing, so the script isn't called for it. Steering
    // sets the member directly and makes no call either.
    if (manual == m_inManualCameraControl) return;
    const auto [moved, yawed, pitched] = m_manualChanges;
    LuaInterface::callIfDefined("OnMainCameraEndOp", moved, yawed, pitched);
    m_manualChanges = {};
    m_inManualCameraControl = manual;
}

void MainCamera::AutoYaw(Vector3 destDir, float turnSpeed, float turnDecelerateTime) {
    // A direction with hardly any level part has no useful yaw, so a turn already under way goes
    // on.
    if (KZOmbraHelper::GetMagnitudeH(destDir) > shortestDirection)
        m_autoYaw = {CameraOrbit::yawOf(destDir), turnSpeed, turnDecelerateTime};
}

void MainCamera::SetTargetHeightOffset(float height, float tweenSpeed) {
    if (tweenSpeed <= 0) {
        m_height = {.offset = height}; // any glide is over
        return;
    }
    m_height.goal = height;
    // The sign carries the direction: from 2 down to 1 at 0.5 a second, the speed is -0.5 for 2
    // seconds.
    m_height.speed = height < m_height.offset ? -tweenSpeed : tweenSpeed;
    m_height.remainingTime = std::abs(height - m_height.offset) / tweenSpeed;
}

// ---- Shots

void MainCamera::StartForceObserve(SceneNode* from, SceneNode* to, float distance, float yaw, float pitch,
                                   float enter, float stay, float exit) {
    requireFinite({distance, yaw, pitch});
    // A shot of whatever kind that is under way keeps the camera, and the new request is dropped.
    if (m_handler) return;
    if (isNull(to)) throw NullReferenceException("there is no node to observe");
    // Looking against the node's forward shows its front, so a yaw of 0 from the caller faces the
    // node, and others count from there.
    const float front = CameraOrbit::yawOf(-to->transform()->forward());
    auto observation = std::make_unique<ForceObserveHelper>(*this);
    observation->Start({from, {m_orbit}}, {to, {{distance, front + yaw, pitch}}}, {enter, stay, exit});
    // Without time to enter, the observation isn't working, and it never takes the camera.
    if (observation->IsWorking()) m_handler = std::move(observation);
}

void MainCamera::StartLockCamera(float yaw, float pitch, Vector3 lookAt, float fov) {
    requireFinite({.yaw = yaw, .pitch = pitch});
    // A lock under way gets the new values but keeps the view it saved at first. With another kind
    // of shot, the cast below finds no lock and nothing happens.
    if (!m_handler) m_handler = std::make_unique<FixedCameraHelper>(*this);
    if (auto* lock = handler<FixedCameraHelper>()) lock->Start(yaw, pitch, lookAt, fov);
}

void MainCamera::StartMoveCamera(SceneNode* wpathObj, SceneNode* from, SceneNode* to) {
    // While a flight is under way the nodes passed in are ignored, and it starts again from the
    // present orbit.
    if (!m_handler) {
        if (isNull(wpathObj)) throw NullReferenceException("there is no node with a path");
        WDE::WPath* path = wpathObj->GetComponent<WDE::WPath>();
        if (!path) return Log::warning("no wpath component founded!");
        m_handler = std::make_unique<MoveCameraHelper>(*this, *path, from, to);
    }
    if (auto* flight = handler<MoveCameraHelper>()) flight->Start(m_orbit);
    // A flight that can't go on from the outset ends here and doesn't wait for the next frame.
    stopHandlerIfFaulty();
}

void MainCamera::StopForceObserve() {
    if (handler<ForceObserveHelper>()) stopHandler();
}

void MainCamera::StopLockCamera() {
    if (handler<FixedCameraHelper>()) stopHandler();
}

void MainCamera::StopMoveCamera() {
    if (handler<MoveCameraHelper>()) stopHandler();
}

// Callers must know that there is a handler. The member is empty before Stop runs, and the handler
// is destroyed at the end of the statement.
void MainCamera::stopHandler() { std::exchange(m_handler, nullptr)->Stop(); }

void MainCamera::stopHandlerIfFaulty() {
    const std::string_view fault = m_handler ? m_handler->fault() : std::string_view();
    if (fault.empty()) return;
    stopHandler();
    Log::warning(fmt::format("The camera's flight ends: {}", fault));
}
