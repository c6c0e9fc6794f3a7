#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"

namespace AvatarControl {

// Lets a model walk one way and look another: it turns the model on its parent, turns some of its bones back,
// and fades the animator's layer for the lower body in while it moves. Once its function is switched off it
// puts everything back, and disables itself.
class AnimatorMovementEnhance final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static constexpr bool versionFlag_supportStopAutoSetRotation = true;
    static constexpr bool versionFlag_supportPassengerMode = true;
    static constexpr int c_lowerBodyLayer = 2, c_hurtLayer = 3;

    struct TurnBodyNode {
        static TypeInfo Type;
        static std::span<const Field> fields();

        Weak<OmbraEngine::Transform> transform;
        float maxAngle = 0; // by which it is turned back when the model is turned by 90 degrees
    };
    std::vector<TurnBodyNode> TurnBodyNodes;

    bool WholeBodyAnimation = false; // one is playing: both layers are off
    bool ForceIsMoving = false;
    bool ForbidAutoSetRotation = false;
    bool PassengerMode() const { return m_passengerMode; } // the layers are driven without the function
    void setPassengerMode(bool on);                        // switches those two on, but never off

    bool FunctionEnabled() const { return m_state.functionEnabled; }
    void setFunctionEnabled(bool on);
    void Enable() { setFunctionEnabled(true); }
    void ResetToNeutral();
    void ResetToNeutralAndDisable();

    // Degrees from its parent's forward. Homing is the slower turn.
    void SetDestFaceDir(OmbraEngine::Vector3 faceDir, bool isHoming);
    void SetDestFaceAngle(float faceAngle, bool isHoming);
    float GetDestFaceAngle() const { return m_state.destFaceAngle; }
    float GetCurrentAngle() const; // 0 while the function is off

    void Awake() override;
    void Update() override;
    void LateUpdate() override;

private:
    OmbraEngine::Animator* readyAnimator() const;
    void driveLayers(OmbraEngine::Animator& animator);
    bool turnBody(); // true when it has come to rest
    void SetNodeRotation(float angle);

    struct Turned {
        Weak<OmbraEngine::Transform> node;
        OmbraEngine::Quaternion before, after; // local
    };
    struct State {
        bool functionEnabled = false;
        bool layersAreNeutral = true, bodyIsNeutral = true;
        float destFaceAngle = 0, faceRotateSpeed = 360, lowerBodyWeight = 0;
        std::vector<Turned> turned; // in the last pass
    };
    BeginsAnew<State> m_state;
    Weak<OmbraEngine::Animator> m_animator; // found when it wakes
    bool m_passengerMode = false;
};

} // namespace AvatarControl
