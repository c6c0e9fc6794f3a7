/*
 * Registers the rig's types, and finds a goal or a hint by its number, with one range check for
 * both.
 */
#include "engine/animation/AnimatorRig.h"

#include "util/object/Box.h"

namespace OmbraEngine {

constinit TypeInfo Avatar::Type{describe<Avatar, EngineObject>("OmbraEngine.Avatar")};
constinit TypeInfo TargetMatchingWeights::Type{
    describeValue<TargetMatchingWeights>("OmbraEngine.TargetMatchingWeights")};

namespace {

AnimatorRig::Goal& pick(std::span<AnimatorRig::Goal> all, int number, std::string_view name) {
    // As an unsigned number -1 becomes huge, so this one comparison turns away both negative
    // numbers and those from 4 up.
    if (std::size_t(number) < all.size()) return all[std::size_t(number)];
    throw ArgumentOutOfRangeException(name, "there is no number " + std::to_string(number));
}

} // namespace

AnimatorRig::Goal& AnimatorRig::goal(AvatarIKGoal which) { return pick(m_goals, int(which), "goal"); }
AnimatorRig::Goal& AnimatorRig::hint(AvatarIKHint which) { return pick(m_hints, int(which), "hint"); }

} // namespace OmbraEngine
