#pragma once

#include "engine/SceneNode.h"
#include "world/camera/CameraTargetHandlerBase.h"
#include "world/paths/PathProgress.h"
#include "world/paths/WPath.h"

// Flies along a path whose points are offsets from the node `to`, and looks at that node. It blends in from
// the view of the node `from`, and back to it at the end.
class MoveCameraHelper final : public CameraTargetHandlerBase {
public:
    MoveCameraHelper(MainCamera& camera, WDE::WPath& path, OmbraEngine::SceneNode* from,
                     OmbraEngine::SceneNode* to);
    void Start(CameraOrbit source); // from the beginning, on the path as it is now

    bool TickForceObserve(float dt, CameraView& view) override;
    bool IsWorking() const override { return m_working; }
    void Stop() override;
    std::string_view fault() const override;

private:
    CameraView GetCamParamsOnPath(float fraction);

    Weak<WDE::WPath> m_wpath;
    Weak<OmbraEngine::SceneNode> m_fromObj, m_toObj;
    WDE::PathProgress m_progress;
    CameraOrbit m_source;
    CameraOrbit m_onPath; // its angles stay where the path gives no direction
    float m_elapsedTime = 0, m_pathFinishedTime = 0;
    bool m_working = false;
};
