/*
 * Keeps a readable snapshot of what each animator layer plays, and logs changes of state if asked
 * to. Start finds the animator and builds a dictionary from state hashes to names. Update then
 * refreshes one showInfo for each layer in every frame, and compares the new state name with the
 * one it replaces.
 */
#include "animation/AnimatorDebugger.h"

#include "animation/AnimatorStateRecover.h"
#include "engine/Engine.h"
#include "util/object/Box.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace OmbraAssist {

constinit TypeInfo AnimatorDebugger::Type{
    describe<AnimatorDebugger, ScriptBehaviour>("OmbraAssist.AnimatorDebugger")};
constinit TypeInfo AnimatorDebugger::showInfo::Type{
    describeValue<showInfo>("OmbraAssist.AnimatorDebugger+showInfo")};

std::span<const Field> AnimatorDebugger::fields() {
    static constexpr Field all[]{stored<&AnimatorDebugger::EnableStateLog>("EnableStateLog")};
    return all;
}

void AnimatorDebugger::Start() {
    m_run.animator = sceneNode()->GetComponent<Animator>();
    // Update checks for the animator too, so the component then just does nothing.
    if (!m_run.animator) return Log::warning(ToString() + " has no Animator to show");
    const auto* recover = sceneNode()->GetComponent<AnimatorStateRecover>();
    if (!recover) return;
    // Of names with the same hash the first is kept and the later one logged as an error.
    for (const auto& state : std::vector(recover->StateNames))
        if (state && !m_run.HashToStringDict.try_emplace(Animator::StringToHash(*state), *state).second)
            Log::error(fmt::format("{} lists the state {} twice", recover->ToString(), *state));
}

// Needs an animator, which Update has checked. States are looked up by the hash of their short
// name, so a name listed with its layer's path wouldn't match.
AnimatorDebugger::showInfo AnimatorDebugger::describeLayer(int layer) const {
    Animator& animator = *m_run.animator;
    const AnimatorStateInfo state = animator.GetCurrentAnimatorStateInfo(layer);
    const auto named = m_run.HashToStringDict.find(state.shortNameHash);
    showInfo info{animator.GetLayerName(layer).value_or(""),
                  toText(animator.GetLayerWeight(layer)),
                  named == m_run.HashToStringDict.end() ? toText(state.shortNameHash) : named->second,
                  state.length,
                  state.normalizedTime,
                  {}};
    for (const AnimatorClipInfo& played : animator.GetCurrentAnimatorClipInfo(layer))
        if (played.clip) info.ClipNames.push_back(played.clip->name().value_or(""));
    return info;
}

void AnimatorDebugger::Update() {
    if (!m_run.animator) return;
    // Existing entries keep the last frame's state for the comparison below; those for new layers
    // start with an empty name.
    m_run.showInfos.resize(std::size_t(m_run.animator->layerCount()));
    const Time& time = Engine::current().time;
    for (std::size_t layer = 0; layer < m_run.showInfos.size(); ++layer) {
        showInfo& info = m_run.showInfos[layer];
        // Stores the new description and takes the name out of the old one. A layer's first state
        // isn't logged, since the name before it is empty; a later change from Idle to Run is.
        const std::string before = std::exchange(info, describeLayer(int(layer))).StateName;
        if (EnableStateLog && !before.empty() && before != info.StateName)
            Log::info(fmt::format("#{}@{}: layer#{} state {} => {}", time.frameCount,
                                  toText(float(time.realtimeSinceStartup())), layer, before, info.StateName));
    }
}

} // namespace OmbraAssist
