/*
 * Turns a call to open, close or go to the default into a trigger on the animator that its node
 * carries. The first call that finds one keeps it with the hashes of its trigger names, and later
 * calls use those. Start opens only if no earlier call found an animator.
 */
#include "animation/UIAnimator.h"

#include "audio/FMODSoundInstance.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

namespace OmbraAssist {

constinit TypeInfo UIAnimator::Type{describe<UIAnimator, ScriptBehaviour>("OmbraAssist.UIAnimator")};

std::span<const Field> UIAnimator::fields() {
    static constexpr Field all[]{
        stored<&UIAnimator::OpenSoundPath>("m_OpenSoundPath"),
        stored<&UIAnimator::CloseSoundPath>("m_CloseSoundPath"),
    };
    return all;
}

void UIAnimator::Start() {
    if (!m_run.inited) TriggerOpen();
}

void UIAnimator::InitIfNeeded() {
    if (m_run.inited) return;
    const auto note = [&](const auto& name) {
        constexpr std::string_view names[]{"Open", "Close", "Default"};
        // The enum's values index both arrays, so the names must stay in the order Open, Close,
        // Default.
        for (const Trigger which : {Open, Close, Default})
            if (name.text() == names[which]) m_run.hashes[which] = name.hash();
    };
    if (LitAnimator* lit = sceneNode()->GetComponent<LitAnimator>()) {
        m_run.litAnimator = lit;
        for (const auto& parameter : lit->parameters())
            if (parameter) note(parameter->name);
    } else if (Animator* found = sceneNode()->GetComponent<Animator>();
               found && found->isActiveAndEnabled()) {
        m_run.animator = found;
        for (const AnimatorParameter& parameter : found->parameters()) note(parameter.name);
    }
    // This stays false when neither was found, so the next trigger looks again and can still pick
    // up an Animator that was inactive this time.
    m_run.inited = m_run.litAnimator || m_run.animator;
}

bool UIAnimator::trigger(Trigger which, const std::optional<std::string>& soundPath) {
    InitIfNeeded();
    const auto setOn = [&](auto* used) {
        if (!used || !m_run.hashes[which]) return false;
        // A trigger left set could still fire after this one, as when a panel is closed right
        // after it was opened.
        for (const Trigger other : {Open, Close, Default})
            if (other != which && m_run.hashes[other]) used->ResetTrigger(m_run.hashes[other]);
        used->SetTrigger(m_run.hashes[which]);
        return true;
    };
    if (!setOn(litAnimator()) && !setOn(animator())) return false;
    TriggerSound(soundPath);
    return true;
}

void UIAnimator::TriggerSound(std::optional<std::string_view> soundPath) {
    if (soundPath && !soundPath->empty()) FMODHelper::FMODSoundInstance::PlayOneshot(*soundPath);
}

} // namespace OmbraAssist
