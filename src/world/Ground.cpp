/*
 * Moves a walker, swimmer or jumper by one step and finds the height of the ground, all with casts
 * against the physics scene. A step is first made at a raised height, so that low obstacles don't
 * stop it, and then set down on the surface below, which also decides the new state. The height
 * queries share the same downward ray, except for the terrain, which is felt for with a sphere.
 */
#include "engine/Engine.h"
#include "engine/physics/Physics.h"
#include "host/scene/KZOmbraHelper.h"
#include "host/scene/LayerDef.h"
#include "world/KZUtility.h"

// The part of KZUtility that follows the ground.

using namespace OmbraEngine;
using OmbraAssist::LayerDef;
using enum KZObjectMoveStyle;

namespace {

constexpr Vector3 down{0, -1, 0}, highAbove{0, 1000, 0};
constexpr float deepest = -50; // no ground lies lower

struct Surface {
    float height;
    int layer;
};

std::optional<Surface> surfaceBelow(Vector3 point, int mask = KZUtility::SupportPlaneRaycastMask) {
    const auto hit = enginePart<Physics>().Raycast({point, down}, point.y - deepest, mask);
    if (!hit) return {};
    return Surface{hit->point.y, hit->collider->sceneNode()->layer()};
}

// The move at the height of a step, as far as nothing is in its way.
KZUtility::Step advance(Vector3 raised, Vector3 move, KZObjectMoveStyle state) {
    // A slope of climbAngle that begins at the feet reaches the raised ray at this distance;
    // anything hit sooner is steeper. With a height of 0.5 and 45 degrees it would be 0.5. The ray
    // is at least that long, so short moves notice a steep wall too.
    const float tooSteepWithin = KZUtility::ignoreHeight / std::tan(KZUtility::climbAngle);
    const auto hit = enginePart<Physics>().Raycast({raised, move}, std::fmax(tooSteepWithin, move.length()),
                                                   KZUtility::SupportPlaneRaycastMask);
    if (!hit) return {true, raised + move, state};
    const bool isOverhead = move.y > 0 && hit->point.y > raised.y; // a level move may be off by a rounding
    if (isOverhead || (state == OnGround && hit->distance < tooSteepWithin)) return {false, raised, state};
    // Stops at nine tenths of the way to the obstacle. Off the ground the step then counts as not
    // allowed, though its destination has still moved.
    return {!KZUtility::IsOffGroundMoveStyle(state),
            raised + move.normalized() * std::fmin(0.9f * hit->distance, move.length()), state};
}

// In water it floats swimHeight under the surface if the bottom is lower than that, else it stands
// on the bottom. With the surface at 10 and swimHeight 1.5, a bottom at 7 gives 8.5 in water, and
// one at 9 gives 9 on the ground.
void land(KZUtility::Step& step, Surface surface, float swimHeight) {
    step.dest.y = surface.height;
    step.resultState = surface.layer == LayerDef::Water ? InWater : OnGround;
    if (step.resultState != InWater) return;
    const auto bottom = surfaceBelow(step.dest, KZUtility::SupportPlaneNonWaterRaycastMask);
    if (!bottom) return;
    const bool isDeep = surface.height - swimHeight > bottom->height;
    step.dest.y = isDeep ? surface.height - swimHeight : bottom->height;
    step.resultState = isDeep ? InWater : OnGround;
}

} // namespace

KZUtility::Step KZUtility::TryMove(Vector3 curPos, Vector3 move, KZObjectMoveStyle curState,
                                   KZObjectMoveStyle offGroundStyle, float swimHeight) {
    Step step = advance(curPos + Vector3{0, ignoreHeight, 0}, move, curState);
    // A swimmer who is raised may be just at the surface, and must not miss it by a rounding.
    if (const auto surface = surfaceBelow(step.dest + Vector3{0, FloatError, 0})) {
        // The destination still includes the raise of ignoreHeight. So a walker follows the ground
        // down by up to another ignoreHeight, while the others land only once the surface is level
        // with their feet or above.
        const float allowance = curState == OnGround ? 2 * ignoreHeight : ignoreHeight;
        if (step.dest.y - surface->height < allowance + FloatError) {
            land(step, *surface, swimHeight);
        } else if (!IsOffGroundMoveStyle(curState) && ignoreHeight > 0 && move.length() > ignoreHeight) {
            // To so long a step a slope looks like a cliff.
            const Step half = TryMove(curPos, move / 2, curState, offGroundStyle, swimHeight);
            // Goes on from where the first half ended, in the state it reached. The halving ends
            // when a move is no longer than ignoreHeight, which must be above 0 for that.
            const Step rest = TryMove(half.dest, move / 2, half.resultState, offGroundStyle, swimHeight);
            return rest.allowed ? rest : half;
        } else {
            // Takes back the raise, as nothing here sets the height anew.
            step.dest.y -= ignoreHeight;
            step.resultState = offGroundStyle;
        }
        return step;
    }
    // The second ray starts high above and so finds the surface it is under. If there is none
    // either, it stays where it was.
    const auto above = surfaceBelow(step.dest + highAbove); // it has fallen through
    if (!above) return {false, curPos, curState};
    const bool isWater = above->layer == LayerDef::Water || above->layer == LayerDef::LakeRiver;
    return {true, {step.dest.x, above->height, step.dest.z}, isWater ? InWater : OnGround};
}

float KZUtility::GetSupportPlaneGlobalHeight(Vector3 pos) {
    // Written as a negation so that NaN ends here too.
    if (!(pos.y >= c_seaLevel)) return 0;
    // A point slightly below the surface still finds it.
    pos.y += 0.5f;
    auto surface = surfaceBelow(pos);
    if (!surface) surface = surfaceBelow(pos + highAbove);
    return surface ? std::fmax(surface->height, -1.0f) : -1;
}

float KZUtility::GetSupportPlaneHeight(const SceneNode* referenceObj, Vector3 localPos) {
    const float height =
        GetSupportPlaneGlobalHeight(KZOmbraHelper::ConvertToGlobalPos(referenceObj, localPos));
    // Only the height of the reference object is taken off, not its rotation or scale.
    return isNull(referenceObj) ? height : height - referenceObj->transform()->position().y;
}

// The radius also catches terrain beside the point. Without any the result is 0, while a hit can
// go down to -1.
float KZUtility::GetTerrainHeight(Vector3 vPos, float fRadius) {
    const auto hit = enginePart<Physics>().SphereCast({{vPos.x, highAbove.y, vPos.z}, down}, fRadius,
                                                      highAbove.y - deepest, 1 << LayerDef::Terrain);
    return hit ? std::fmax(hit->point.y, -1.0f) : 0;
}
