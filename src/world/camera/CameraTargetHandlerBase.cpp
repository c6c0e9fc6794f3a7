/*
 * Keeps hold of the camera's lens and its field of view during a shot.
 */
#include "world/camera/CameraTargetHandlerBase.h"

#include "world/camera/MainCamera.h"

CameraTargetHandlerBase::CameraTargetHandlerBase(MainCamera& camera) : mMainCamera(camera) { takeLens(); }

float CameraTargetHandlerBase::takeLens() {
    // A lens already held isn't read again, or the shot's own value would pass for the original.
    if (mMainCamera.CurCam && mMainCamera.CurCam != m_lens) {
        restoreFov();
        m_lens = mMainCamera.CurCam;
        m_origFov = m_lens->fieldOfView;
    }
    return m_origFov;
}

void CameraTargetHandlerBase::restoreFov() {
    if (m_lens) m_lens->fieldOfView = m_origFov;
}
