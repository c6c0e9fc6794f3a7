/*
 * Carries an animator's parameters and layer states over a time in which its component is
 * disabled. OnDisable saves them and OnEnable restores them, both only while recovering is
 * enabled. OnBeginPlay notes a state that was just requested, which a save in the same frame then
 * prefers to what the animator reports. The parameter setters and getters go to the running
 * animator and fall back on the saved records when it isn't initialised.
 */
#include "animation/AnimatorStateRecover.h"

#include "engine/Engine.h"
#include "util/Numbers.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace OmbraAssist {

constinit TypeInfo AnimatorStateRecover::Type{
    describe<AnimatorStateRecover, ScriptBehaviour>("OmbraAssist.AnimatorStateRecover")};
constinit TypeInfo AnimatorStateRecover::ControllerParameters::Type{
    describe<ControllerParameters, Object>("OmbraAssist.AnimatorStateRecover+ControllerParameters")};

std::span<const Field> AnimatorStateRecover::fields() {
    static constexpr Field all[]{
        stored<&AnimatorStateRecover::parameters>("parameters"),
        stored<&AnimatorStateRecover::StateNames>("StateNames"),
    };
    return all;
}

std::span<const Field> AnimatorStateRecover::ControllerParameters::fields() {
    static constexpr Field all[]{
        // The member is called kind, but its stored name is "type", which has to stay for existing
        // data to load.
        stored<&ControllerParameters::kind>("type"),
        stored<&ControllerParameters::savedBool>("savedBool"),
        stored<&ControllerParameters::savedFloat>("savedFloat"),
        stored<&ControllerParameters::savedInt>("savedInt"),
        stored<&ControllerParameters::name>("name"),
    };
    return all;
}

// Fills all three values from the one default, whatever the kind: a default of 2.5 gives true and
// 2.5f. Save and Recover use just the one that fits the kind.
AnimatorStateRecover::ControllerParameters::ControllerParameters(const AnimatorParameter& parameter)
    : kind(parameter.kind),
      savedBool(parameter.defaultValue != 0),
      savedFloat(float(parameter.defaultValue)),
      savedInt(toInteger<int>(parameter.defaultValue)),
      name(parameter.name) {}

auto AnimatorStateRecover::MyAnimatorStateInfo::FromAnimatorStateInfo(int savedFrame,
                                                                      const AnimatorStateInfo& state)
    -> MyAnimatorStateInfo {
    // Has no name, so Recover plays such a state by the hash of its full path.
    return {savedFrame, state.fullPathHash, std::nullopt, state.normalizedTime};
}

Animator* AnimatorStateRecover::animator() {
    // Searches again whenever the remembered animator is gone, so one that is added later is
    // found.
    if (!m_run.animator && !destroyed()) m_run.animator = sceneNode()->GetComponent<Animator>();
    return m_run.animator.get();
}

Animator* AnimatorStateRecover::initializedAnimator() {
    return animator() && animator()->isInitialized() ? animator() : nullptr;
}

// ---- Saving and restoring

void AnimatorStateRecover::OnEnable() {
    // Does nothing on the first enabling, as nothing has been saved by then.
    if (m_run.enableRecover) Recover();
}

void AnimatorStateRecover::OnDisable() {
    if (m_run.enableRecover) Save();
}

void AnimatorStateRecover::EnableRecover(bool enable) {
    m_run.enableRecover = enable;
    // Turning it off discards what was saved, so a later enabling can't bring back an old state.
    // Turning it on leaves the flag as it is.
    m_run.hasSavedValue &= enable;
}

void AnimatorStateRecover::fitLayerInfos(Animator& running) {
    const auto count = std::size_t(running.layerCount());
    // If the number of layers changes, all records are dropped, not just the surplus ones.
    if (m_run.layerInfos.size() != count) m_run.layerInfos.assign(count, {});
}

void AnimatorStateRecover::OnBeginPlay(int layerIndex, std::optional<std::string> stateName,
                                       float normalizedStartTime) {
    if (Animator* running = initializedAnimator()) fitLayerInfos(*running);
    // A negative index becomes a huge unsigned number and fails this test too. Without an
    // initialised animator the size from earlier applies, so the note is dropped if there were no
    // layers yet.
    if (std::size_t(layerIndex) < m_run.layerInfos.size())
        m_run.layerInfos[std::size_t(layerIndex)] = {Engine::current().time.frameCount, 0,
                                                     std::move(stateName), normalizedStartTime};
}

void AnimatorStateRecover::Save() {
    Animator* running = initializedAnimator();
    if (!running) return;
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        // The reference of its own keeps the record alive during the calls. Parameters of a kind
        // other than the three below are passed over.
        const Ref<ControllerParameters> record = parameters[i];
        if (!record) continue;
        if (record->kind == AnimatorParameter::Bool) record->savedBool = running->GetBool(record->nameHash());
        if (record->kind == AnimatorParameter::Float)
            record->savedFloat = running->GetFloat(record->nameHash());
        if (record->kind == AnimatorParameter::Integer)
            record->savedInt = running->GetInteger(record->nameHash());
    }
    fitLayerInfos(*running);
    const int frame = Engine::current().time.frameCount;
    for (int layer = 0; MyAnimatorStateInfo & info : m_run.layerInfos) {
        // A state requested in this very frame is kept, since the animator may not have entered it
        // yet. Noted in frame 50, it survives a save in frame 50 but is replaced in 51. A frame of
        // 0 marks an empty record.
        if (info.savedFrame == 0 || info.savedFrame < frame) {
            const AnimatorStateInfo next = running->GetNextAnimatorStateInfo(layer);
            // During a transition the next state has a hash other than 0, and it is saved instead
            // of the one being left.
            info = info.FromAnimatorStateInfo(
                frame, next.fullPathHash ? next : running->GetCurrentAnimatorStateInfo(layer));
        }
        ++layer;
    }
    m_run.hasSavedValue = true;
}

void AnimatorStateRecover::Recover() {
    Animator* running = initializedAnimator();
    // The order matters: without an initialised animator the flag stays set, and a later call can
    // still restore. Otherwise it is cleared, so that each save is used once.
    if (!running || !std::exchange(m_run.hasSavedValue, false)) return;
    for (std::size_t i = 0; i < parameters.size(); ++i) {
        const Ref<ControllerParameters> record = parameters[i];
        if (!record) continue;
        const std::string& key = record->name.text();
        if (record->kind == AnimatorParameter::Bool) running->SetBool(key, record->savedBool);
        if (record->kind == AnimatorParameter::Float) running->SetFloat(key, record->savedFloat);
        if (record->kind == AnimatorParameter::Integer) running->SetInteger(key, record->savedInt);
    }
    // A copy, so the loop below isn't disturbed if the records change while states are played.
    const std::vector<MyAnimatorStateInfo> infos = m_run.layerInfos;
    const int count = running->layerCount();
    if (count != std::ssize(infos))
        Log::warning(fmt::format("LoadState layer count dismatch, animator.layerCount: {}, "
                                 "m_layerInfos.Length: {}, on SceneNode: {}",
                                 count, infos.size(), name().value_or("")));
    // Restores the layers that both sides have: with 3 layers and 2 records, layers 0 and 1.
    for (int layer = 0; layer < count && layer < std::ssize(infos); ++layer) {
        const MyAnimatorStateInfo& info = infos[std::size_t(layer)];
        // A name comes from OnBeginPlay, a hash from Save. A layer with neither is left as it is.
        if (info.name)
            running->Play(*info.name, layer, info.normalizedTime);
        else if (info.fullPathHash)
            running->Play(info.fullPathHash, layer, info.normalizedTime);
    }
    // Evaluates without letting time pass, so that the restored states apply now and not only in
    // the next frame.
    running->Evaluate(0);
}

// ---- Parameters

auto AnimatorStateRecover::recordOf(std::string_view parameterName) const -> ControllerParameters* {
    // Names are compared by hash, and the first matching record wins. Empty entries of the list
    // are skipped.
    const std::int32_t hash = Animator::StringToHash(parameterName);
    for (const auto& record : parameters)
        if (record && record->nameHash() == hash) return record.get();
    return nullptr;
}

// Writes to both places. The record serves GetBool while the animator isn't initialised, and a
// value set between Save and Recover replaces the saved one. SetFloat and SetInteger do the same.
void AnimatorStateRecover::SetBool(std::string_view parameterName, bool value) {
    if (Animator* running = initializedAnimator()) running->SetBool(parameterName, value);
    if (ControllerParameters* record = recordOf(parameterName)) record->savedBool = value;
}

void AnimatorStateRecover::SetFloat(std::string_view parameterName, float value) {
    if (Animator* running = initializedAnimator()) running->SetFloat(parameterName, value);
    if (ControllerParameters* record = recordOf(parameterName)) record->savedFloat = value;
}

void AnimatorStateRecover::SetInteger(std::string_view parameterName, int value) {
    if (Animator* running = initializedAnimator()) running->SetInteger(parameterName, value);
    if (ControllerParameters* record = recordOf(parameterName)) record->savedInt = value;
}

bool AnimatorStateRecover::GetBool(std::string_view parameterName) {
    if (Animator* running = initializedAnimator()) return running->GetBool(parameterName);
    const ControllerParameters* record = recordOf(parameterName);
    // A parameter without a record reads as false, and as 0 in the two getters below.
    return record && record->savedBool;
}

float AnimatorStateRecover::GetFloat(std::string_view parameterName) {
    if (Animator* running = initializedAnimator()) return running->GetFloat(parameterName);
    const ControllerParameters* record = recordOf(parameterName);
    return record ? record->savedFloat : 0;
}

int AnimatorStateRecover::GetInteger(std::string_view parameterName) {
    // The running animator has precedence, since the record may be older than the animator's
    // value.
    if (Animator* running = initializedAnimator()) return running->GetInteger(parameterName);
    const ControllerParameters* record = recordOf(parameterName);
    return record ? record->savedInt : 0;
}

} // namespace OmbraAssist
