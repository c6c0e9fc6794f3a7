/*
 * Update weighs two animator layers, and LateUpdate turns the body a step nearer to destFaceAngle.
 * Switching the function off only clears the two neutral flags in m_state; the passes go on and
 * set them again, and the next Update that finds both set disables the component. SetNodeRotation
 * keeps in m_state.turned what it did to the bones, so that the next pass can undo it.
 */
#include "world/objects/AnimatorMovementEnhance.h"

#include "engine/SceneNode.h"
#include "host/FrameClock.h"
#include "util/object/Box.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

namespace AvatarControl {

constinit TypeInfo AnimatorMovementEnhance::Type{
    describe<AnimatorMovementEnhance, ScriptBehaviour>("AvatarControl.AnimatorMovementEnhance")};
constinit TypeInfo AnimatorMovementEnhance::TurnBodyNode::Type{
    describeValue<TurnBodyNode>("AvatarControl.AnimatorMovementEnhance+TurnBodyNode")};

std::span<const Field> AnimatorMovementEnhance::fields() {
    static constexpr Field all[]{
        stored<&AnimatorMovementEnhance::TurnBodyNodes>("m_turnBodyNodes"),
    };
    return all;
}

std::span<const Field> AnimatorMovementEnhance::TurnBodyNode::fields() {
    static constexpr Field all[]{
        stored<&TurnBodyNode::transform>("transform"),
        stored<&TurnBodyNode::maxAngle>("maxAngle"),
    };
    return all;
}

void AnimatorMovementEnhance::Awake() { m_animator = sceneNode()->GetComponent<Animator>(); }

Animator* AnimatorMovementEnhance::readyAnimator() const {
    return m_animator && m_animator->isInitialized() ? m_animator.get() : nullptr;
}

// ---- Switches

void AnimatorMovementEnhance::setPassengerMode(bool on) {
    m_passengerMode = on;
    if (on) ForceIsMoving = ForbidAutoSetRotation = true;
}

void AnimatorMovementEnhance::setFunctionEnabled(bool on) {
    if (on) setEnabled(true);
    // Only the change from on to off starts the winding down; a second off leaves the flags alone.
    if (std::exchange(m_state.functionEnabled, on) && !on)
        m_state.layersAreNeutral = m_state.bodyIsNeutral = false;
}

void AnimatorMovementEnhance::ResetToNeutral() {
    if (Animator* animator = readyAnimator()) {
        animator->SetLayerWeight(c_hurtLayer, 1);
        animator->SetLayerWeight(c_lowerBodyLayer, 0);
    }
    SetNodeRotation(0);
}

void AnimatorMovementEnhance::ResetToNeutralAndDisable() {
    ResetToNeutral();
    // Set directly, since setFunctionEnabled(false) would clear the neutral flags and ask for
    // passes that are no longer needed.
    m_state.functionEnabled = false;
    setEnabled(false);
}

// ---- The layers

void AnimatorMovementEnhance::Update() {
    Animator* animator = readyAnimator();
    if (!FunctionEnabled() && m_state.layersAreNeutral && m_state.bodyIsNeutral) {
        // While winding down driveLayers may have left this layer at 0, and here it gets its full
        // weight back.
        if (animator) animator->SetLayerWeight(c_hurtLayer, 1);
        return setEnabled(false);
    }
    if (animator) driveLayers(*animator);
    if (!FunctionEnabled()) m_state.layersAreNeutral = true;
}

void AnimatorMovementEnhance::driveLayers(Animator& animator) {
    constexpr float c_lowerWeightCrossFadeSpeed = 5;
    const bool areOn = (FunctionEnabled() || m_passengerMode) && !WholeBodyAnimation;
    animator.SetLayerWeight(c_hurtLayer, areOn ? 1 : 0);
    if (!areOn) return animator.SetLayerWeight(c_lowerBodyLayer, 0);

    const bool moves =
        animator.GetBool("isJumping") || std::abs(animator.GetFloat("speed")) > 0.01f || ForceIsMoving;
    // At 5 a second a full fade takes 0.2 seconds.
    m_state.lowerBodyWeight = moveTowards(m_state.lowerBodyWeight, moves ? 1 : 0,
                                          FrameClock::DeltaTime * c_lowerWeightCrossFadeSpeed);
    animator.SetLayerWeight(c_lowerBodyLayer, m_state.lowerBodyWeight);
}

// ---- The body

void AnimatorMovementEnhance::SetDestFaceDir(Vector3 faceDir, bool isHoming) {
    // Yaw is measured from +z towards +x: (1, 0, 0) gives 90, (0, 0, -1) gives 180.
    SetDestFaceAngle(toDegrees(std::atan2(faceDir.x, faceDir.z)), isHoming);
}

void AnimatorMovementEnhance::SetDestFaceAngle(float faceAngle, bool isHoming) {
    m_state.destFaceAngle = faceAngle;
    m_state.faceRotateSpeed = isHoming ? 240 : 480;
}

float AnimatorMovementEnhance::GetCurrentAngle() const {
    if (!m_animator || !FunctionEnabled()) return 0;
    const float yaw = transform()->localEulerAngles().y;
    // Folds 0 to 360 into -180 to 180, so 270 becomes -90.
    return yaw > 180 ? yaw - 360 : yaw;
}

void AnimatorMovementEnhance::LateUpdate() {
    // While rotation is forbidden turnBody is not called, and the body counts as at rest, or the
    // winding down would never end.
    const bool isAtRest = ForbidAutoSetRotation || turnBody();
    if (!FunctionEnabled()) m_state.bodyIsNeutral = isAtRest;
}

bool AnimatorMovementEnhance::turnBody() {
    const float current = GetCurrentAngle();
    // With the function off both numbers are 0, so the node goes to 0 in one pass. The angles are
    // plain numbers: from 170 to -170 the turn runs back through 0.
    const float angle = moveTowards(current, FunctionEnabled() ? m_state.destFaceAngle : 0,
                                    FrameClock::DeltaTime * m_state.faceRotateSpeed);
    SetNodeRotation(angle);
    return std::abs(angle - current) < 0.0001f;
}

// First undoes the last pass, newest turn first, then turns the model and the bones anew. A bone
// is put back only if its rotation is still the one set here; otherwise its present pose is the
// new base.
void AnimatorMovementEnhance::SetNodeRotation(float angle) {
    // A node that no clip has set since would spin.
    for (; !m_state.turned.empty(); m_state.turned.pop_back())
        if (const auto& [node, before, after] = m_state.turned.back(); node && node->localRotation() == after)
            node->setLocalRotation(before);

    transform()->setLocalEulerAngles({0, angle < 0 ? angle + 360 : angle, 0});
    for (const auto& [node, maxAngle] : TurnBodyNodes) {
        if (!node) continue;
        const Quaternion before = node->localRotation();
        // Turned about the world's up axis, against the model: at angle 90 a maxAngle of 30 gives
        // -30, at angle -45 it gives 15.
        node->setRotation(Quaternion::AngleAxis(angle / -90 * maxAngle, Vector3::up()) * node->rotation());
        m_state.turned.push_back({node, before, node->localRotation()});
    }
}

} // namespace AvatarControl
