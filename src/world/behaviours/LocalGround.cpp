/*
 * Takes local positions into the world, asks TryMove what is there, and brings the answer back
 * into the parent's space.
 */
#include "world/behaviours/LocalGround.h"

#include "host/scene/KZOmbraHelper.h"
#include "world/KZUtility.h"

namespace LocalGround {

using namespace KZOmbraHelper;
using enum KZObjectMoveStyle;

Vector3 settled(const KZObjectComponent& object, Vector3 position) {
    const SceneNode* space = object.sceneNode()->parent();
    return ConvertToLocalPos(
        space,
        KZUtility::TryMove(ConvertToGlobalPos(space, position), {}, OnGround, Jump, object.SwimHeight).dest);
}

Arc jumped(const KZObjectComponent& object, Vector3 from, float rise, bool isRising) {
    const SceneNode* space = object.sceneNode()->parent();
    const Vector3 start = ConvertToGlobalPos(space, from), move = ConvertToGlobalVector(space, {0, rise, 0});
    const KZUtility::Step step = KZUtility::TryMove(start, move, Jump, Jump, object.SwimHeight);
    const bool hasLanded = step.resultState != Jump;
    // With a world rise of 0.5 from height 10, a landing at 10.5 or lower is refused, and the step
    // goes its full way. Otherwise the ground it leaves would end the jump at once.
    if (hasLanded && isRising && step.dest.y <= start.y + move.y + KZUtility::FloatError)
        return {from + Vector3{0, rise, 0}, false};
    return {ConvertToLocalPos(space, step.dest), hasLanded};
}

} // namespace LocalGround
