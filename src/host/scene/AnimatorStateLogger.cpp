/*
 * Writes a warning to the log when an animator state is entered or left. Both callbacks go through
 * log, which drops the message unless the animator's node sits under the expected parent.
 */
#include "host/scene/AnimatorStateLogger.h"

#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo AnimatorStateLogger::Type{
    describe<AnimatorStateLogger, AnimatorStateBehaviour>("AnimatorStateLogger")};

// The array is static because the returned span only points at it and must outlive the call.
std::span<const Field> AnimatorStateLogger::fields() {
    static constexpr Field all[]{stored<&AnimatorStateLogger::ShowName>("ShowName")};
    return all;
}

void AnimatorStateLogger::OnStateEnter(Animator& animator, const StateInfo& state, int layer) {
    log("Entering", animator, state, layer);
}

void AnimatorStateLogger::OnStateExit(Animator& animator, const StateInfo& state, int layer) {
    log("Leaving", animator, state, layer);
}

void AnimatorStateLogger::log(std::string_view label, const Animator& animator, const StateInfo& state,
                              int layer) const {
    const SceneNode* parent = animator.sceneNode()->parent();
    // Only the direct parent counts: an animator one level deeper, or on a root node, logs
    // nothing.
    if (!parent || parent->name() != "HostPlayer") return;
    Log::warning(fmt::format("{}, animator: {}, layer: {}, state: {}({})", label,
                             animator.name().value_or(""), layer, ShowName, state.fullPathHash));
}
