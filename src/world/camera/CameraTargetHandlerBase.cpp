#include "world/camera/CameraTargetHandlerBase.h"

#include "engine/rendering/Camera.h"
#include "world/camera/MainCamera.h"

CameraTargetHandlerBase::CameraTargetHandlerBase(MainCamera& camera) : mMainCamera(camera) {
    if (camera.CurCam) m_origFov = camera.CurCam->fieldOfView;
}

float CameraTargetHandlerBase::originalFov(const CameraView& view) {
    if (!m_origFov) m_origFov = view.fov;
    return *m_origFov;
}

void CameraTargetHandlerBase::restoreFov() {
    if (m_origFov && mMainCamera.CurCam) mMainCamera.CurCam->fieldOfView = *m_origFov;
}
