/*
 * Blends between two views over the spans enter, stay and exit. A tick first renews both ends from
 * their nodes, then picks the view by the time elapsed so far, and adds its own time last, so the
 * first frame shows the very start.
 */
#include "world/camera/ForceObserveHelper.h"

#include "util/math/Angles.h"

void ForceObserveHelper::ObserveInfo::TryToRecord() {
    if (!object) return;
    view.position = object->transform()->position();
    view.angles = object->transform()->localEulerAngles();
}

CameraView ForceObserveHelper::ObserveInfo::Lerp(const ObserveInfo& from, const ObserveInfo& to,
                                                 float progress) {
    CameraView start = from.view; // its yaw takes the shorter way
    // From 350 to 10 the difference is 20, so the start becomes -10 and the blend passes through 0
    // instead of 180.
    start.orbit.yaw = to.view.orbit.yaw - OmbraEngine::deltaAngle(start.orbit.yaw, to.view.orbit.yaw);
    return CameraView::Lerp(start, to.view, progress);
}

void ForceObserveHelper::Start(ObserveInfo from, ObserveInfo to, Durations durations) {
    m_SrcInfo = std::move(from);
    m_DstInfo = std::move(to);
    m_SrcInfo.TryToRecord();
    m_DstInfo.TryToRecord();
    m_durations = durations;
    m_elapsed = 0;
}

bool ForceObserveHelper::TickForceObserve(float dt, CameraView& view) {
    m_SrcInfo.TryToRecord();
    m_DstInfo.TryToRecord();
    // With the incoming field of view at both ends, the swing leaves it unchanged.
    m_SrcInfo.view.fov = m_DstInfo.view.fov = view.fov;

    const float leavesAt = m_durations.enter + m_durations.stay;
    // The stay has no case of its own: with an enter of 1 and a stay of 2, the progress at 2
    // seconds is 2.
    view = m_elapsed < leavesAt
               ? ObserveInfo::Lerp(m_SrcInfo, m_DstInfo, m_elapsed / m_durations.enter)
               : ObserveInfo::Lerp(m_DstInfo, m_SrcInfo, (m_elapsed - leavesAt) / m_durations.exit);
    m_elapsed += dt;
    if (m_elapsed < m_durations.total()) return false;
    view = (m_durations.exit > 0 ? m_SrcInfo : m_DstInfo).view; // however long the last frame was
    return true;
}
