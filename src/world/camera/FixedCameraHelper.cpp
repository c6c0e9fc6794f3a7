/*
 * Writes one fixed view over the camera's own in each tick, except for the distance, which comes
 * from the incoming view. The orbit and the zoom limits are saved at construction, so another
 * Start doesn't lose them before Stop puts them back.
 */
#include "world/camera/FixedCameraHelper.h"

#include "world/camera/MainCamera.h"

FixedCameraHelper::FixedCameraHelper(MainCamera& camera)
    : CameraTargetHandlerBase(camera),
      m_origOrbit(camera.GetCameraParam()),
      m_origMinDist(camera.minCameraDistance),
      m_origMaxDist(camera.maxCameraDistance) {}

void FixedCameraHelper::Start(float yaw, float pitch, OmbraEngine::Vector3 lookAt, float fov) {
    m_fixed = {.orbit{.yaw = yaw, .pitch = pitch}, .fov = fov, .position = lookAt};
}

bool FixedCameraHelper::TickForceObserve(float, CameraView& view) {
    takeLens(); // before it gets the field of view of the shot
    // Start must have come first, as m_fixed is empty until then. A distance of 12 with a maximum
    // of 10 becomes 10.
    m_fixed->orbit.distance =
        withinLimits(view.orbit.distance, mMainCamera.minCameraDistance, mMainCamera.maxCameraDistance);
    view = *m_fixed;
    return false;
}

void FixedCameraHelper::Stop() {
    restoreFov();
    mMainCamera.minCameraDistance = m_origMinDist;
    mMainCamera.maxCameraDistance = m_origMaxDist;
    mMainCamera.SetCameraParam(m_origOrbit.distance, m_origOrbit.yaw, m_origOrbit.pitch);
    m_fixed.reset();
}
