#pragma once

#include "engine/physics/Physics.h"

// Sums and casts that the scripts need for their own movements.
class KZUtilityForLua {
public:
    using Vector3 = OmbraEngine::Vector3;
    using SceneNode = OmbraEngine::SceneNode;
    using Filter = OmbraEngine::Physics::Filter;
    static TypeInfo Type;
    KZUtilityForLua() = delete;

    static bool versionFlag_MovemapCast_SortBugFixed() { return true; } // the cast goes from near to far

    static float DeltaRadAngle(float current, float target);
    static Vector3 LerpAngles(Vector3 a, Vector3 b, float t);
    static bool IsInsidePolygon(Vector3 point, const std::vector<Vector3>& polygon); // on x and z, even-odd

    // Points and directions, going in and coming out, are in the space of the reference; without one, in the
    // world. Lengths are always the world's. A radius of 0 makes it a ray.
    static std::optional<OmbraEngine::RaycastHit> SphereCast(const SceneNode* reference, Vector3 origin,
                                                             float radius, Vector3 direction,
                                                             float maxDistance, int layerMask);
    static bool CheckSphere(const SceneNode* reference, Vector3 center, float radius, Filter filter);

    // The sum of the moves that take the probe out of the first ten colliders within a sphere, if it stood at
    // the centre. Facing and sum are in the world.
    static Vector3 OverlapSpherePenetration(const SceneNode* reference, const OmbraEngine::Collider& probe,
                                            Vector3 center, Vector3 facing, float radius, Filter filter);

    // Where a way first enters a cell of the map that isn't passable (MovemapCast.cpp).
    struct Blocked {
        float distance;
        Vector3 normal, point;
    };
    static std::optional<Blocked> MovemapCast(Vector3 start, Vector3 direction, float distance);
};
