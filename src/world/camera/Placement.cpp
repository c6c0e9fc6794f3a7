// Where the main camera stands in a frame, and where it looks.

#include "engine/Engine.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Terrain.h"
#include "host/lua/OptionalGlobal.h"
#include "util/math/Angles.h"
#include "world/KZUtility.h"
#include "world/camera/MainCamera.h"

using namespace OmbraEngine;

namespace {

constexpr float deepestWater = 5, underwaterTweenSpeed = 0.1f;
constexpr float lensHalfDepth = 0.1f; // of the box that stands for the near plane
constexpr float lowHitHeight = 0.1f;  // what is hit no higher than this above the target is ground
constexpr float leastReportedChange = 0.01f;

// The ray starts 5 above the point and goes down to it: a surface 2 above is hit after 3, which
// gives 5 - 3 = 2. Without a hit the point counts as dry, also when the surface is higher than 5.
float waterAbove(Vector3 point) {
    const Ray down(point + Vector3::up() * deepestWater, -Vector3::up());
    const auto surface = enginePart<Physics>().Raycast(down, deepestWater, MainCamera::WaterPlaneRaycastMask);
    return surface ? deepestWater - surface->distance : 0;
}

// Half the size of the near plane: a field of view of 90 degrees and a near plane at 0.3 give a
// half height of 0.3, and at aspect ratio 2 a half width of 0.6.
Vector3 lensHalfExtents(const Camera& camera) {
    const float halfHeight = std::tan(toRadians(camera.fieldOfView / 2)) * camera.nearClipPlane;
    return {halfHeight * camera.aspectRatio(), halfHeight, lensHalfDepth};
}

} // namespace

void MainCamera::placeInFirstPerson() {
    const Transform& body = *host->transform();
    // Brought to -180 to 180 first, so that 350 is held against the limits as -10.
    firstPersonAngles.y = withinLimits(deltaAngle(0, firstPersonAngles.y), minCameraRaw, maxCameraRaw);
    ControledCamObject->transform()->SetPositionAndRotation(
        body.TransformPoint(firstPersonOffset),
        Quaternion::Euler(body.localEulerAngles() + firstPersonAngles));
}

void MainCamera::TickInnerWithTargetPosAndAngles(float dt, Vector3 target, Vector3 angles) {
    // The order counts: the direction needs this frame's yaw, and the pivot this frame's height,
    // before pullIn can test the way between pivot and camera.
    turn(dt, angles.y);
    m_height.advance(dt);
    m_UnderwaterHeightOffset = lerp(m_UnderwaterHeightOffset, waterAbove(target), underwaterTweenSpeed * dt);

    const Vector3 direction = m_orbit.direction();
    const Vector3 pivot = target + Vector3::up() * (m_height.offset + m_UnderwaterHeightOffset);
    pullIn(dt, pivot, direction, target.y);
    const Vector3 toPivot = direction * (m_orbit.distance - m_CollisionTargetOffset);

    // Water lifts the pivot, and the view tilts back towards where that would be without.
    const Vector3 toAim = toPivot - Vector3::up() * m_UnderwaterHeightOffset;
    // With the camera 5 behind the pivot on the level and a lift of 2, the aim is about 22 degrees
    // lower. A lift of 4 would make it 39, which the default limit cuts to 30.
    const float tilt = std::fmin(maxOffsetAngle, angleBetween(direction, toAim));
    // The angle between two directions has no sign, so their heights tell which way to tilt.
    const bool downwards = toAim.normalized().y < direction.y;
    const Vector3 look =
        turnedTowards(direction, Vector3::up(), (downwards ? -tilt : tilt) + targetOffsetAngle);

    ControledCamObject->transform()->SetPositionAndRotation(pivot - toPivot, Quaternion::LookRotation(look));
    setTargetDistance(toPivot.length());
}

void MainCamera::turn(float dt, float targetHeading) {
    CameraOrbit orbit = m_orbit;
    if (m_autoYaw && !m_inManualCameraControl) {
        // Taking the request out makes it last for one frame. Under manual control it stays and
        // waits.
        const auto [goal, speed, decelerateTime] = *std::exchange(m_autoYaw, std::nullopt);
        const float time = std::abs(deltaAngle(orbit.yaw, goal)) / speed;
        orbit.yaw = KZUtility::SmoothTurn(orbit.yaw, goal, dt, time, decelerateTime);
    }
    // An orbit yaw of 90 is heading 0. With the target at heading 0, a yaw of 30 stands 60 aside;
    // a limit of 45 adds the surplus 15 to the yaw, and the heading becomes 45. As this runs in
    // each call, a turning target drags the camera along.
    const float aside = deltaAngle(targetHeading, 90 - orbit.yaw);
    orbit.yaw += aside - withinLimits(aside, minCameraRaw, maxCameraRaw);
    keepIfFinite(orbit);
}

void MainCamera::Height::advance(float dt) {
    if (!(remainingTime > 0)) return;
    remainingTime -= dt;
    // The last step takes the goal itself, so rounding and uneven frames leave no remainder.
    offset = remainingTime > 0 ? offset + speed * dt : goal;
}

// Ground and terrain snap the camera in; all else eases it in, and it eases out again.
void MainCamera::pullIn(float dt, Vector3 pivot, Vector3 direction, float groundHeight) {
    constexpr int scenery = SupportPlaneRaycastMask | WaterPlaneRaycastMask;
    Physics& physics = enginePart<Physics>();
    const float length = std::abs(m_orbit.distance);
    // The box starts half its depth ahead, so that its rear face begins at the pivot and its hit
    // distances count from there, like those of the ray.
    const Ray back(pivot, -direction), lensBack(pivot + direction * lensHalfDepth, -direction);

    float free = length;
    if (const auto hit = physics.SphereCast(back, sphereCastRadius, length, scenery))
        free = std::fmin(free, hit->distance);

    std::optional<float> firm;
    const auto meet = [&](const std::optional<RaycastHit>& hit) {
        if (!hit) return;
        free = std::fmin(free, hit->distance);
        // This takes the least distance so far, not that of this hit, so the sphere has to be cast
        // first to have a say.
        if (hit->point.y - groundHeight < lowHitHeight || hit->collider->sceneNode()->GetComponent<Terrain>())
            firm = free;
    };
    meet(physics.BoxCast(lensBack, lensHalfExtents(*CurCam), Quaternion::LookRotation(-direction), length,
                         scenery));
    meet(physics.Raycast(back, length, scenery));

    // After a zoom the old pull-in may be longer than the distance, and would put it in front of the target.
    const float before = std::fmin(m_CollisionTargetOffset, length);
    // At length 8, firm ground at 5 gives a pull-in of 3 at once. Anything else closes a share of
    // the gap, 2% at speed 1 and 0.02 seconds; with no hit it closes towards 0.
    m_CollisionTargetOffset = firm ? length - *firm : lerp(before, length - free, collisionTweenSpeed * dt);
}

void MainCamera::setTargetDistance(float distance) {
    // Compared with the last reported value, so slow changes add up until they are reported. The
    // negation also holds back NaN.
    if (!(std::abs(m_targetDistance - distance) >= leastReportedChange)) return;
    m_targetDistance = distance;
    LuaInterface::callIfDefined("OnMainCameraTargetDistanceChanged", distance);
}
