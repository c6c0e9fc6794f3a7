/*
 * Does angle sums, a polygon test and physics queries for scripts. The three sphere functions
 * first bring their centre into the world with inWorld. SphereCast alone also turns its result
 * back into the reference's space. No function keeps anything between calls, so their order
 * doesn't matter.
 */
#include "world/KZUtilityForLua.h"

#include "engine/Engine.h"
#include "host/scene/KZOmbraHelper.h"
#include "util/math/Angles.h"

#include <ranges>

using namespace OmbraEngine;
using namespace KZOmbraHelper;

constinit TypeInfo KZUtilityForLua::Type{describeStatic("KZUtilityForLua")};

// A reference that was destroyed throws: it must not pass for the world.
static Vector3 inWorld(const SceneNode* reference, Vector3 point) {
    return reference ? reference->transform()->TransformPoint(point) : point;
}

float KZUtilityForLua::DeltaRadAngle(float current, float target) {
    return toRadians(deltaAngle(toDegrees(current), toDegrees(target)));
}

Vector3 KZUtilityForLua::LerpAngles(Vector3 a, Vector3 b, float t) {
    return eachAxis(a, b, [t](float from, float to) { return lerpAngle(from, to, t); });
}

// An end at exactly the point's z counts as above it, so a corner at that height isn't counted
// twice, and b.z - a.z can't be 0 in the division. In the square (0,0), (4,0), (4,4), (0,4) the
// point (1,1) has one crossing to its left, at x = 0, and is inside.
bool KZUtilityForLua::IsInsidePolygon(Vector3 point, const std::vector<Vector3>& polygon) {
    bool inside = false;
    // For an empty polygon j wraps round to the largest value, but the loop never runs, so it
    // isn't used as an index.
    for (std::size_t i = 0, j = polygon.size() - 1; i < polygon.size(); j = i++) {
        const Vector3 a = polygon[i], b = polygon[j];
        const bool spans = (a.z < point.z && b.z >= point.z) || (b.z < point.z && a.z >= point.z);
        if (spans && (a.x <= point.x || b.x <= point.x))
            inside ^= a.x + (point.z - a.z) / (b.z - a.z) * (b.x - a.x) < point.x;
    }
    return inside && polygon.size() >= 3;
}

std::optional<RaycastHit> KZUtilityForLua::SphereCast(const SceneNode* reference, Vector3 origin,
                                                      float radius, Vector3 direction, float maxDistance,
                                                      int layerMask) {
    const Ray ray(inWorld(reference, origin), ConvertToGlobalDirection(reference, direction));
    std::optional<RaycastHit> hit = enginePart<Physics>().SphereCast(ray, radius, maxDistance, layerMask);
    if (hit) {
        hit->point = ConvertToLocalPos(reference, hit->point);
        hit->normal = ConvertToLocalDirection(reference, hit->normal);
    }
    return hit;
}

bool KZUtilityForLua::CheckSphere(const SceneNode* reference, Vector3 center, float radius, Filter filter) {
    return enginePart<Physics>().CheckSphere(inWorld(reference, center), radius, filter);
}

Vector3 KZUtilityForLua::OverlapSpherePenetration(const SceneNode* reference, const Collider& probe,
                                                  Vector3 center, Vector3 facing, float radius,
                                                  Filter filter) {
    center = inWorld(reference, center);
    const std::vector<Collider*> near = enginePart<Physics>().OverlapSphere(center, radius, filter);
    Vector3 sum;
    // The probe is skipped only after the ten are taken, so it uses up one of them if the sphere
    // finds it.
    for (const Collider* other : near | std::views::take(10))
        if (other != &probe)
            sum += Physics::ComputePenetration(probe, center, Quaternion::LookRotation(facing), *other)
                       .value_or(Vector3::zero());
    return sum;
}
