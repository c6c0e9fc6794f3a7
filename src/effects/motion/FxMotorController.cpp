/*
 * Holds an animator's state at a given progress by playing it from there at speed 0, and passes
 * three floats on as parameters. Enabling sends the kept values again, with x and y drawn anew
 * where the flags ask for it. The pose goes to the LitAnimator if there is one and otherwise to
 * the engine's animator, while parameters go to both. A progress that has to wait is tried again
 * in each Update until it gets through.
 */
#include "effects/motion/FxMotorController.h"

#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/SceneNode.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo FxMotorController::Type{describe<FxMotorController, ScriptBehaviour>("FxMotorController")};

std::span<const Field> FxMotorController::fields() {
    static constexpr Field all[]{
        stored<&FxMotorController::m_animator>("m_animator"),
        stored<&FxMotorController::m_animatorStateName>("m_animatorStateName"),
        stored<&FxMotorController::m_litAnimatorStatename>("m_litAnimatorStatename"),
        stored<&FxMotorController::bRandomX>("bRandomX"),
        stored<&FxMotorController::bRandomY>("bRandomY"),
        stored<&FxMotorController::m_progress>("m_progress"),
        stored<&FxMotorController::m_totalDistance>("m_totalDistance"),
        stored<&FxMotorController::m_animatorParamX>("m_animatorParamX"),
        stored<&FxMotorController::m_animatorParamY>("m_animatorParamY"),
    };
    return all;
}

LitAnimator* FxMotorController::litAnimator() {
    // An empty result is not remembered as final, so a LitAnimator added later is still found at
    // the next call.
    if (!m_litAnimator) m_litAnimator = sceneNode()->GetComponent<LitAnimator>();
    return m_litAnimator.get();
}

void FxMotorController::OnEnable() {
    // This goes first because it looks for the LitAnimator, which setParameter only reads.
    SetProgress(m_progress);
    SetTotalDistance(m_totalDistance);
    if (bRandomX) SetAnimatorParamX(Random::Range(-1.0f, 1.0f));
    if (bRandomY) SetAnimatorParamY(Random::Range(-1.0f, 1.0f));
}

void FxMotorController::Update() {
    if (m_progressIsDue) SetProgress(m_progress);
}

// A LitAnimator that is told a state before it has woken would never start a clip: then the progress waits.
void FxMotorController::SetProgress(float progress) {
    m_progress = progress;
    LitAnimator* lit = litAnimator();
    // Only one that is enabled but not yet live is waited for; with a disabled one the call goes
    // on at once.
    m_progressIsDue = lit && lit->enabled() && !lit->isActiveAndEnabled();
    if (m_progressIsDue || !m_animatorStateName || m_animatorStateName->empty()) return;
    if (lit) {
        const std::string state = "Base Layer." + *m_animatorStateName;
        lit->setSpeed(0);
        if (lit->HasState(0, Animator::StringToHash(state)))
            lit->Play(state, 0, progress);
        else
            Log::warning("Can't find: " + state);
    } else if (m_animator) {
        const std::int32_t state = Animator::StringToHash(*m_animatorStateName);
        m_animator->speed = 0;
        if (m_animator->HasState(0, state)) m_animator->Play(state, 0, progress);
    }
}

void FxMotorController::SetTotalDistance(float distance) {
    setParameter("distance", m_totalDistance = distance);
}

void FxMotorController::SetAnimatorParamX(float value) {
    // Called for its side effect: it fills m_litAnimator before setParameter reads it.
    litAnimator();
    setParameter("x", m_animatorParamX = value);
}

void FxMotorController::SetAnimatorParamY(float value) {
    litAnimator();
    setParameter("y", m_animatorParamY = value);
}

void FxMotorController::setParameter(std::string_view name, float value) {
    if (m_animator) m_animator->SetFloat(name, value);
    if (m_litAnimator) m_litAnimator->SetFloat(name, value);
}
