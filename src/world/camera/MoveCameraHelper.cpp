/*
 * Works out a camera view per tick in three stages: half a second of blending from the source view
 * to the start of the path, the path itself, and half a second back. Start has to run first, as it
 * sets the clock and the orbit that both blends use. The nodes are read afresh in each tick, so
 * the view goes along when they move. TickForceObserve returns true once the way back is over.
 */
#include "world/camera/MoveCameraHelper.h"

#include "engine/Engine.h"
#include "host/scene/KZOmbraHelper.h"

using namespace OmbraEngine;

namespace {

constexpr float transitionTime = 0.5f;

CameraView viewOf(const SceneNode& node, CameraOrbit orbit, float fov) {
    return {orbit, fov, node.transform()->position(), node.transform()->eulerAngles()};
}

} // namespace

MoveCameraHelper::MoveCameraHelper(MainCamera& camera, WDE::WPath& path, SceneNode* from, SceneNode* to)
    : CameraTargetHandlerBase(camera), m_wpath(&path), m_fromObj(from), m_toObj(to) {}

void MoveCameraHelper::Start(CameraOrbit source) {
    if (m_wpath) m_wpath->InitPathPoints();
    m_source = m_onPath = source;
    m_elapsedTime = m_pathFinishedTime = 0;
    m_progress.begin();
    m_working = true;
}

void MoveCameraHelper::Stop() {
    restoreFov();
    m_working = false;
}

// A tick dereferences the path and both nodes without a check, so it needs this to be empty.
std::string_view MoveCameraHelper::fault() const {
    if (!m_wpath) return "its path is gone";
    if (!m_wpath->hasCurve()) return "its path has fewer than two points";
    if (!m_fromObj) return "the node 'from' is missing";
    if (!m_toObj) return "the node 'to' is missing";
    return {};
}

bool MoveCameraHelper::TickForceObserve(float dt, CameraView& view) {
    const CameraView source = viewOf(*m_fromObj, m_source, takeLens());
    if (m_elapsedTime < transitionTime) {
        view = CameraView::Lerp(source, GetCamParamsOnPath(0), m_elapsedTime / transitionTime);
    } else if (m_progress.percent < 100) {
        m_progress.advance(Engine::current().time.deltaTime);
        view = GetCamParamsOnPath(m_progress.fraction());
        // The way back is timed from here. If this stayed 0, that blend would be over in its first
        // frame.
        if (!m_progress.UpdateSpeed(*m_wpath)) m_pathFinishedTime = m_elapsedTime;
    } else {
        const float leaving = m_elapsedTime - m_pathFinishedTime;
        view = CameraView::Lerp(GetCamParamsOnPath(1), source, leaving / transitionTime);
        if (leaving >= transitionTime) return true;
    }
    m_elapsedTime += dt;
    return false;
}

CameraView MoveCameraHelper::GetCamParamsOnPath(float fraction) {
    // Points are offsets from the node, so the view back to it is the negative: from (0, 3, -4) it
    // looks along (0, -3, 4), at distance 5 and about 37 degrees down.
    const Vector3 look = -m_wpath->positionAt(fraction);
    const float level = KZOmbraHelper::GetMagnitudeH(look);
    m_onPath.distance = look.length();
    if (m_onPath.distance > shortestDirection) m_onPath.pitch = toDegrees(std::atan2(look.y, level));
    if (level > shortestDirection) {
        m_onPath.yaw = CameraOrbit::yawOf(look);
        // For example, -135 becomes 225.
        if (look.x < 0 && m_onPath.yaw < 0) m_onPath.yaw += 360; // a path's yaw runs from -90 to 270
    }
    return viewOf(*m_toObj, m_onPath, m_wpath->fovAt(fraction));
}
