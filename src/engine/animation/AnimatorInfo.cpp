/*
 * Gives the three kinds of answer about a layer their type records, described as plain values and
 * not as engine objects.
 */
#include "engine/animation/AnimatorInfo.h"

#include "util/object/Box.h"

namespace OmbraEngine {

constinit TypeInfo AnimatorStateInfo::Type{describeValue<AnimatorStateInfo>("OmbraEngine.AnimatorStateInfo")};
constinit TypeInfo AnimatorTransitionInfo::Type{
    describeValue<AnimatorTransitionInfo>("OmbraEngine.AnimatorTransitionInfo")};
constinit TypeInfo AnimatorClipInfo::Type{describeValue<AnimatorClipInfo>("OmbraEngine.AnimatorClipInfo")};

} // namespace OmbraEngine
