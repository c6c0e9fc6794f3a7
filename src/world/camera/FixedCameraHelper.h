#pragma once

#include "world/camera/CameraTargetHandlerBase.h"

// Holds the view on a point until it is stopped, and then gives back the view that it found. One can still
// zoom meanwhile.
class FixedCameraHelper final : public CameraTargetHandlerBase {
public:
    explicit FixedCameraHelper(MainCamera& camera);
    void Start(float yaw, float pitch, OmbraEngine::Vector3 lookAt, float fov); // again: with these values

    bool TickForceObserve(float dt, CameraView& view) override;
    bool IsWorking() const override { return m_fixed.has_value(); }
    void Stop() override;

private:
    std::optional<CameraView> m_fixed;
    const CameraOrbit m_origOrbit;
    const float m_origMinDist, m_origMaxDist;
};
