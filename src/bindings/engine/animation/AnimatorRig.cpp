/*
 * Supplies the part of the Animator table that deals with avatars, root motion, IK, target
 * matching and recording. Much of it stores what a script sets so that it can be read back, or
 * answers with a constant, and nothing here moves a bone. Goals and hints share one accessor
 * template, OfGoal, which reaches the stored Goal through goalOf. animatorRig() returns rows for
 * the same class as the main animator table, and is meant to be joined to it.
 */
#include "bindings/Always.h"
#include "engine/animation/Animator.h"
#include "host/lua/Class.h"
#include "util/object/Box.h"

using namespace LuaInterface;
using namespace OmbraEngine;

// The rows of the animator's table that only record.
namespace Bindings {

namespace {

using Goal = AnimatorRig::Goal;

// The type of which selects the overload, so goals and hints with the same number do not get mixed
// up. Returning a reference lets OfGoal::set write into the animator itself.
Goal& goalOf(Animator& self, AvatarIKGoal which) { return self.goal(which); }
Goal& goalOf(Animator& self, AvatarIKHint which) { return self.hint(which); }

template <class Which, auto Field> struct OfGoal;
// Takes the value type V from the member pointer: a row for &Goal::position gets and sets that
// field's type. Binding one more field of Goal needs a row for get and one for set, but no new
// function.
template <class Which, class V, V Goal::*Field> struct OfGoal<Which, Field> {
    static V get(Animator& self, Which which) { return goalOf(self, which).*Field; }
    static void set(Animator& self, Which which, V value) { goalOf(self, which).*Field = value; }
};
template <auto Field> using Goals = OfGoal<AvatarIKGoal, Field>;
template <auto Field> using Hints = OfGoal<AvatarIKHint, Field>;

// The types in angle brackets serve as the signature that the binding checks. noEffect<int,
// Quaternion> takes an int and a rotation and drops both.
template <class... A> void noEffect(Animator&, A...) {} // the arguments are still checked

// Read from the transform at each call, so it follows the object, unlike the constants around it.
Vector3 pivotPosition(const Animator& self) { return self.transform()->position(); }
void SetLookAtPosition(Animator& self, Vector3 position) { self.lookAtPosition = position; }
// Null for every bone, so scripts have to be ready for a missing transform.
Transform* GetBoneTransform(Animator&, int /*humanBone*/) { return nullptr; }

// Times stands for one or two floats, the only difference between MatchTarget and MatchTarget_2.
// They are dropped, as are the body part and the weights; the position and rotation can be read
// back as targetPosition and targetRotation.
template <class... Times>
void MatchTarget(Animator& self, Vector3 position, Quaternion rotation, AvatarTarget, TargetMatchingWeights,
                 Times...) {
    self.targetPosition = position;
    self.targetRotation = rotation;
}

// Sets the mode without looking at the one before, so StopRecording during playback also ends in
// Offline. Further arguments, such as the int of StartRecording, are accepted and ignored.
template <AnimatorRecorderMode Mode, class... A> void enter(Animator& self, A...) {
    self.recorderMode = Mode;
}

// Scripts can only pass it on.
struct PlayableGraph {
    // Describes the type to Lua. The struct has no data, so every graph is the same as any other.
    static TypeInfo Type;
};
constinit TypeInfo PlayableGraph::Type{describeValue<PlayableGraph>("OmbraEngine.PlayableGraph")};

// The value is a template argument, so a class used here, such as Vector3 or PlayableGraph, must
// be a structural type: a private or mutable member would stop the build.
template <auto value> constexpr auto fixed = &always<value, Animator>;

} // namespace

// SetLookAtWeights takes four floats, _2 to _4 take three, two and one, and _5 takes five. Hints
// have rows for position and its weight, but none for rotation. recorderMode and the two target
// fields are read-only for scripts; they change through the recorder methods and MatchTarget.
ClassTable animatorRig() {
    using enum AnimatorRecorderMode;
    return EngineClass<Animator>()
        .field<&Animator::avatar>("avatar")
        .property<fixed<false>>("optimizable")
        .property<fixed<false>>("humanoid")
        .property<fixed<1.0f>>("humanScale")
        .property<fixed<true>>("hasTransformHierarchy")
        .property<&Animator::isInitialized>("hasBoundPlayables")
        .property<fixed<PlayableGraph{}>>("playableGraph")
        .method<&GetBoneTransform>("GetBoneTransform")
        .method<&noEffect<int, Quaternion>>("SetBoneLocalRotation")

        .property<fixed<false>>("hasRootMotion")
        .property<fixed<Vector3{}>>("deltaPosition")
        .property<fixed<Quaternion::identity()>>("deltaRotation")
        .property<fixed<Vector3{}>>("velocity")
        .property<fixed<Vector3{}>>("angularVelocity")
        .field<&Animator::rootPosition>("rootPosition")
        .field<&Animator::rootRotation>("rootRotation")
        .field<&Animator::applyRootMotion>("applyRootMotion")
        .field<&Animator::linearVelocityBlending>("linearVelocityBlending")
        .method<&noEffect<>>("ApplyBuiltInRootMotion")

        .property<fixed<1.0f>>("gravityWeight")
        .field<&Animator::bodyPosition>("bodyPosition")
        .field<&Animator::bodyRotation>("bodyRotation")
        .field<&Animator::stabilizeFeet>("stabilizeFeet")
        .field<&Animator::feetPivotActive>("feetPivotActive")
        .property<fixed<0.5f>>("pivotWeight")
        .property<&pivotPosition>("pivotPosition")
        .field<&Animator::layersAffectMassCenter>("layersAffectMassCenter")
        .property<fixed<0.0f>>("leftFeetBottomHeight")
        .property<fixed<0.0f>>("rightFeetBottomHeight")

        .method<&Goals<&Goal::position>::get>("GetIKGoalPosition")
        .method<&Goals<&Goal::position>::set>("SetIKGoalPosition")
        .method<&Goals<&Goal::rotation>::get>("GetIKGoalRotation")
        .method<&Goals<&Goal::rotation>::set>("SetIKGoalRotation")
        .method<&Goals<&Goal::positionWeight>::get>("GetIKGoalPositionWeight")
        .method<&Goals<&Goal::positionWeight>::set>("SetIKGoalPositionWeight")
        .method<&Goals<&Goal::rotationWeight>::get>("GetIKGoalRotationWeight")
        .method<&Goals<&Goal::rotationWeight>::set>("SetIKGoalRotationWeight")
        .method<&Hints<&Goal::position>::get>("GetIKHintPosition")
        .method<&Hints<&Goal::position>::set>("SetIKHintPosition")
        .method<&Hints<&Goal::positionWeight>::get>("GetIKHintPositionWeight")
        .method<&Hints<&Goal::positionWeight>::set>("SetIKHintPositionWeight")
        .method<&SetLookAtPosition>("SetLookAtPosition")
        .method<&noEffect<float, float, float, float>>("SetLookAtWeights")
        .method<&noEffect<float, float, float>>("SetLookAtWeights_2")
        .method<&noEffect<float, float>>("SetLookAtWeights_3")
        .method<&noEffect<float>>("SetLookAtWeights_4")
        .method<&noEffect<float, float, float, float, float>>("SetLookAtWeights_5")

        .property<fixed<false>>("isMatchingTarget")
        .readOnlyField<&Animator::targetPosition>("targetPosition")
        .readOnlyField<&Animator::targetRotation>("targetRotation")
        .method<&MatchTarget<float, float>>("MatchTarget")
        .method<&MatchTarget<float>>("MatchTarget_2")
        .method<&noEffect<bool>>("InterruptTargetMatching")
        .method<&noEffect<>>("InterruptTargetMatching_2")
        .method<&noEffect<AvatarTarget, float>>("SetMatchingTarget")

        .field<&Animator::playbackTime>("playbackTime")
        .field<&Animator::recorderStartTime>("recorderStartTime")
        .field<&Animator::recorderStopTime>("recorderStopTime")
        .readOnlyField<&Animator::recorderMode>("recorderMode")
        .method<&enter<Playback>>("StartPlayback")
        .method<&enter<Offline>>("StopPlayback")
        .method<&enter<Record, int>>("StartRecording")
        .method<&enter<Offline>>("StopRecording");
}

} // namespace Bindings
