/*
 * Gives Lua the ray and sphere casts, overlap tests and angle and direction helpers of KZUtility
 * and KZUtilityForLua. The casts read the Lua stack themselves, because the number of their
 * results varies; the other functions have ordinary C++ signatures, with Out parameters for
 * additional results. The RawVec forms return vectors as loose numbers.
 */
#include "engine/SceneNode.h"
#include "host/lua/Class.h"
#include "util/math/Angles.h"
#include "world/KZUtility.h"
#include "world/KZUtilityForLua.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// The two choices are template parameters of cast, so each registered name gets its own function.
// Of the six combinations, five are listed; a sphere with Distance is not.
enum class Swept { Point, Sphere };
enum class Answer { Distance, Vectors, Numbers };

// Lua arguments are reference, origin, radius for a sphere, direction, maxDistance, layerMask and
// wantsTransform. A hit returns true and the distance, then what answer asks for, then the
// transform if wanted; a miss returns false alone.
template <Swept swept, Answer answer> int cast(lua_State* L) {
    int at = 0;
    const auto reference = argument<const SceneNode*>(L, ++at);
    const auto origin = argument<Vector3>(L, ++at);
    // For a point the third slot already holds the direction: at is not advanced here, and the
    // cast runs with radius 0. So the last argument is number 6 for a point and 7 for a sphere.
    const float radius = swept == Swept::Sphere ? argument<float>(L, ++at) : 0;
    const auto direction = argument<Vector3>(L, ++at);
    const auto maxDistance = argument<float>(L, ++at);
    const auto layerMask = argument<int>(L, ++at);
    const auto wantsTransform = argument<bool>(L, ++at);

    const auto hit =
        KZUtilityForLua::SphereCast(reference, origin, radius, direction, maxDistance, layerMask);
    if (!hit) return pushAll(L, false);
    const Vector3 normal = hit->normal, point = hit->point;
    const int layer = hit->collider->sceneNode()->layer();
    // results is the count that Lua takes from the stack, so each push must be added to it.
    // Numbers gives 2 + 7 = 9 results, or 10 with the transform.
    int results = pushAll(L, true, hit->distance);
    if (answer == Answer::Vectors) results += pushAll(L, normal, point, layer);
    if (answer == Answer::Numbers)
        results += pushAll(L, normal.x, normal.y, normal.z, point.x, point.y, point.z, layer);
    return wantsTransform ? results + pushAll(L, hit->transform()) : results;
}

// A miss returns false alone; a hit returns true, distance, normal and point, in that order.
int MovemapCast(lua_State* L) {
    const auto start = argument<Vector3>(L, 1), direction = argument<Vector3>(L, 2);
    const auto blocked = KZUtilityForLua::MovemapCast(start, direction, argument<float>(L, 3));
    return blocked ? pushAll(L, true, blocked->distance, blocked->normal, blocked->point) : pushAll(L, false);
}

// Unlike the members that a table derives from their types, these have no twins for plain numbers.
template <auto Function> constexpr lua_CFunction withoutTwin = Wrapping::callFunction<Function, false>;

// layerMask and triggers arrive as separate arguments and are joined by the braces into one
// parameter.
bool CheckSphere(const SceneNode* reference, Vector3 center, float radius, int layerMask,
                 TriggerInteraction triggers) {
    return KZUtilityForLua::CheckSphere(reference, center, radius, {layerMask, triggers});
}

// Returns the direction of the sum and puts its size in length: a sum of (3, 0, 4) gives length 5
// and (0.6, 0, 0.8). A zero sum is returned as it is, since dividing it by its length would give
// NaN.
Vector3 OverlapSpherePenetration(const SceneNode* reference, const Collider& probe, Vector3 center,
                                 Vector3 facing, float radius, int layerMask, TriggerInteraction triggers,
                                 Out<float>& length) {
    const Vector3 sum = KZUtilityForLua::OverlapSpherePenetration(reference, probe, center, facing, radius,
                                                                  {layerMask, triggers});
    length.value = sum.length();
    return length.value > 0 ? sum / length.value : sum;
}

void SmoothLerpDirRawVec(Vector3 from, Vector3 to, float deltaTime, float totalTime, float decelerateTime,
                         Out<float>& x, Out<float>& y, Out<float>& z) {
    const Vector3 direction = KZUtility::SmoothLerpDir(from, to, deltaTime, totalTime, decelerateTime);
    x.value = direction.x;
    y.value = direction.y;
    z.value = direction.z;
}

} // namespace

ClassTable kzUtility() {
    return Class<KZUtility>()
        .staticField<&KZUtility::ClickRaycastMask>("ClickRaycastMask")
        .staticField<&KZUtility::ClickGroundRaycastMask>("ClickGroundRaycastMask")
        .staticField<&KZUtility::SupportPlaneRaycastMask>("SupportPlaneRaycastMask")
        .staticField<&KZUtility::SupportPlaneWaterRaycastMask>("SupportPlaneWaterRaycastMask")
        .staticField<&KZUtility::SupportPlaneNonWaterRaycastMask>("SupportPlaneNonWaterRaycastMask");
}

// The raw rows are handed a finished lua_CFunction, so each has to state for itself that it is
// static.
ClassTable kzUtilityForLua() {
    constexpr bool isStatic = true;
    return Class<KZUtilityForLua>()
        .staticProperty<&KZUtilityForLua::versionFlag_MovemapCast_SortBugFixed>(
            "versionFlag_MovemapCast_SortBugFixed")
        .function<&deltaAngle>("DeltaAngle")
        .function<&KZUtilityForLua::DeltaRadAngle>("DeltaRadAngle")
        .function<&lerpAngle>("LerpAngle")
        .function<&KZUtilityForLua::LerpAngles>("LerpAngles")
        .function<&angleBetween<Vector3>>("Vector3Angle")
        .function<&OmbraEngine::lerp<Vector3>>("Vector3Lerp")
        .function<&slerp>("Vector3Slerp")
        .function<&KZUtility::LerpDir>("LerpDir")
        .function<&KZUtility::SmoothLerpDir>("SmoothLerpDir")
        .raw<&cast<Swept::Point, Answer::Vectors>>("Raycast", isStatic)
        .raw<&cast<Swept::Point, Answer::Numbers>>("RaycastRawVec", isStatic)
        .raw<&cast<Swept::Point, Answer::Distance>>("RaycastSimple", isStatic)
        .raw<&cast<Swept::Sphere, Answer::Vectors>>("SphereCast", isStatic)
        .raw<&cast<Swept::Sphere, Answer::Numbers>>("SphereCastRawVec", isStatic)
        .raw<&MovemapCast>("MovemapCast", isStatic)
        .raw<withoutTwin<&CheckSphere>>("CheckSphere", isStatic)
        .raw<withoutTwin<&OverlapSpherePenetration>>("OverlapSpherePenetration", isStatic)
        .raw<withoutTwin<&KZUtilityForLua::IsInsidePolygon>>("IsInsidePolygon", isStatic)
        .raw<withoutTwin<&SmoothLerpDirRawVec>>("SmoothLerpDirRawVec", isStatic);
}

} // namespace Bindings
