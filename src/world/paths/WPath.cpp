/*
 * Turns the children of a path's node into parallel lists of points, and derives from them the
 * speed and field-of-view profiles that are sampled with pointOnPath(). InitPathPoints() and
 * AddInitPoint() both end in CalcData(), so the profiles match the points. Reading the children
 * starts the lists anew, so a point from AddInitPoint() has to be added after that.
 */
#include "world/paths/WPath.h"

#include "engine/SceneNode.h"
#include "util/object/Field.h"
#include "world/paths/PathCurve.h"
#include "world/paths/PathProgress.h"
#include "world/paths/WPathPoint.h"

namespace WDE {

using namespace OmbraEngine;

namespace {

constexpr float shortestSegmentTime = 0.001f;

// The points lie a whole number of samples apart, and the last segment takes what is left over.
std::vector<float> fractionsOfPoints(std::size_t count) {
    // 4 points give 80 samples and a step of 26, so the fractions are 0, 0.325, 0.65 and 1. Fewer
    // than 2 points must not get here: 1 would divide by zero.
    const std::size_t samples = 20 * count, step = samples / (count - 1);
    std::vector<float> fractions(count, 1);
    for (std::size_t point = 0; point + 1 < count; ++point)
        fractions[point] = float(point * step) / float(samples);
    return fractions;
}

} // namespace

constinit TypeInfo WPath::Type{describe<WPath, WEventBase>("WDE.WPath")};

std::span<const Field> WPath::fields() {
    static constexpr Field all[]{stored<&WPath::mInitSpeed>("mInitSpeed")};
    return all;
}

void WPath::Awake() {
    if (!m_points.read) InitPathPoints();
}

void WPath::InitPathPoints() {
    Points& points = m_points;
    points = {.read = true};
    for (const Ref<SceneNode>& child : transform()->children()) {
        const WPathPoint& point = *child->getOrAddComponent<WPathPoint>();
        const Transform& pose = *child->transform();
        points.positions.push_back(pose.position());
        points.forwards.push_back(pose.forward());
        points.ups.push_back(pose.up());
        points.times.push_back(point.mTime);
        points.speedChangeTimes.push_back(point.mTimeToNextSpeed);
        points.fovs.push_back(point.mFov);
    }
    CalcData();
}

void WPath::AddInitPoint(Vector3 position, Vector3 forward, Vector3 up, float fov) {
    // Reads firstWasAdded for each list, so the flag may be set only after the last of them;
    // sooner, the values of the first child would be overwritten.
    const auto putFirst = [&](auto& list, auto value) {
        if (m_points.firstWasAdded)
            list.front() = value;
        else
            list.insert(list.begin(), value);
    };
    putFirst(m_points.positions, position);
    putFirst(m_points.forwards, forward);
    putFirst(m_points.ups, up);
    putFirst(m_points.times, 0.0f);
    putFirst(m_points.speedChangeTimes, 0.0f);
    putFirst(m_points.fovs, fov);
    m_points.firstWasAdded = true;
    CalcData();
}

void WPath::CalcData() {
    Profiles& profiles = m_profiles;
    profiles = {};
    if (!hasCurve()) return;

    const std::size_t count = m_points.positions.size();
    profiles.fractions = fractionsOfPoints(count);

    profiles.speeds = profiles.speedsAtPoints = {Vector3{}};
    for (std::size_t from = 0; from + 1 < count; ++from) {
        const float start = profiles.fractions[from], end = profiles.fractions[from + 1];
        // A point's time is that of the segment leading to it, so the first point's is not used.
        // Half the way in 2 seconds is a speed of 0.25; a time of 0 counts as 0.001 and gives 500.
        const float time = m_points.times[from + 1];
        const float speed = (end - start) / (time > 0 ? time : shortestSegmentTime);
        profiles.speeds.push_back(
            {start + speed * std::fmax(m_points.speedChangeTimes[from], 0.0f), speed, 0});
        profiles.speeds.push_back({end, speed, 0});
        profiles.speedsAtPoints.push_back({end, speed, 0});
    }
    // Entry 0 was a placeholder until now, because a negative mInitSpeed copies entry 1, which the
    // loop has to make first. An initial speed of 0 becomes 0.01.
    profiles.speeds[0] = profiles.speedsAtPoints[0] =
        mInitSpeed >= 0 ? Vector3{0, mInitSpeed + PathProgress::crawl, 0} : profiles.speeds[1];

    // The floor is 0.01 or less: half the way in 200 seconds lowers it to 0.0025.
    profiles.leastSpeed = PathProgress::crawl;
    for (const Vector3& entry : profiles.speeds)
        if (entry.y > 0) profiles.leastSpeed = std::fmin(profiles.leastSpeed, entry.y);

    for (const float fov : m_points.fovs) profiles.fovs.push_back({fov >= 0 ? fov : s_defaultFov, 0, 0});
}

Vector3 WPath::positionAt(float fraction) const { return pointOnPath(m_points.positions, fraction); }
// Blending unit vectors changes their length, hence the normalising.
Vector3 WPath::forwardAt(float fraction) const {
    return pointOnPath(m_points.forwards, fraction).normalized();
}
Vector3 WPath::upAt(float fraction) const { return pointOnPath(m_points.ups, fraction).normalized(); }
float WPath::fovAt(float fraction) const { return pointOnPath(m_profiles.fovs, fraction).x; }

// After a quick segment the curve through the speeds swings below 0, where nobody would get any further.
float WPath::speedAt(float fraction) const {
    return std::fmax(pointOnPath(m_profiles.speeds, fraction).y, m_profiles.leastSpeed);
}

} // namespace WDE
