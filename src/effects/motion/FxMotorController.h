#pragma once

#include "animation/LitAnimator.h"
#include "engine/ScriptBehaviour.h"
#include "engine/animation/Animator.h"

// On an effect that a motor carries: it holds a state of the effect's animator at the progress of the flight,
// and hands the animator the parameters "distance", "x" and "y". A LitAnimator on its node goes before the
// engine's.
class FxMotorController final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::Animator> m_animator;
    LitAnimator* litAnimator();                     // looked for until there is one
    std::optional<std::string> m_animatorStateName; // without one the progress moves nothing
    std::string m_litAnimatorStatename = "Base Layer.fxMotor_Default"; // only kept
    bool bRandomX = false, bRandomY = false;                           // from -1 to 1, anew at each enabling

    // These tell the animators.
    void SetProgress(float progress);
    void SetTotalDistance(float distance);
    void SetAnimatorParamX(float value);
    void SetAnimatorParamY(float value);

    // These only when the value changes.
    float progress() const { return m_progress; }
    void setProgress(float value) {
        if (value != m_progress) SetProgress(value);
    }
    float totalDistance() const { return m_totalDistance; }
    void setTotalDistance(float value) {
        if (value != m_totalDistance) SetTotalDistance(value);
    }
    float animatorParamX() const { return m_animatorParamX; }
    void setAnimatorParamX(float value) {
        if (value != m_animatorParamX) SetAnimatorParamX(value);
    }
    float animatorParamY() const { return m_animatorParamY; }
    void setAnimatorParamY(float value) {
        if (value != m_animatorParamY) SetAnimatorParamY(value);
    }

    void OnEnable() override;
    void Update() override;

private:
    void setParameter(std::string_view name, float value);

    Weak<LitAnimator> m_litAnimator;
    float m_progress = 0, m_totalDistance = 10, m_animatorParamX = 0, m_animatorParamY = 0;
    bool m_progressIsDue = false;
};
