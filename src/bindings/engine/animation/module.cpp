/*
 * Gathers the animation class tables, the names of the enums and a list of further types into one
 * Module for the Lua host. The table functions are declared here and defined in other source files
 * such as Clips.cpp and Controllers.cpp, so the linker joins them by name. The module is built on
 * the first call of engineAnimationModule, and later calls return the same object.
 */
#include "bindings/engine/animation/module.h"

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/AnimatorRig.h"
#include "host/scene/AnimatorStateLogger.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

// These declarations must match the definitions in name, parameters and namespace, or linking
// fails. A new class needs its declaration here and its call in the classes list; with the
// declaration alone, its table is never put into the module.
ClassTable animation();
ClassTable animationClip();
ClassTable animationClipPair();
ClassTable animationEvent();
ClassTable animationState();
ClassTable animationStateEnumerator();
ClassTable animator();
ClassTable animatorClipInfo();
ClassTable animatorOverrideController();
ClassTable animatorParameter();
ClassTable animatorStateInfo();
ClassTable animatorTransitionInfo();
ClassTable motion();
ClassTable runtimeAnimatorController();

const Module& engineAnimationModule() {
    // A static local is initialised once, even if several threads make the first call together.
    // Designated initialisers must follow the order in which Module declares its members, so
    // classes, enums and storedOnly can't be swapped. Each enumeration call takes the enumerator
    // that stands last in its own list of names, so one added at the end has to change both.
    // HumanBodyBones gives just a name and a list. Its literals are joined by the compiler, so
    // every piece but the last must end in a space: without it, Chest and Neck would become
    // ChestNeck. UpperChest stands last, at position 54 counted from 0, and not beside Chest at 8.
    // The types under storedOnly have no table in classes.
    static const Module module{
        .classes{
            animation(),
            animationClip(),
            animationClipPair(),
            animationEvent(),
            animationState(),
            animationStateEnumerator(),
            animator(),
            animatorClipInfo(),
            animatorOverrideController(),
            animatorParameter(),
            animatorStateInfo(),
            animatorTransitionInfo(),
            motion(),
            runtimeAnimatorController(),
        },
        .enums{
            enumeration<AnimationBlendMode::Additive>("OmbraEngine.AnimationBlendMode", "Blend Additive"),
            enumeration<AnimationCullingType::OnlyIfVisible>("OmbraEngine.AnimationCullingType",
                                                             "AlwaysAnimate OnlyIfVisible"),
            enumeration<AnimationPlayMode::StopAll>("OmbraEngine.AnimationPlayMode", "StopLayer StopAll"),
            enumeration<AnimationQueueMode::Now>("OmbraEngine.AnimationQueueMode", "AfterOthers Now"),
            enumeration<AnimatorCullingMode::CullCompletely>(
                "OmbraEngine.AnimatorCullingMode", "AlwaysAnimate CullTransformUpdates CullCompletely"),
            enumeration<AnimatorRecorderMode::Record>("OmbraEngine.AnimatorRecorderMode",
                                                      "Offline Playback Record"),
            enumeration<AnimatorUpdateMode::UnscaledTime>("OmbraEngine.AnimatorUpdateMode",
                                                          "Normal PhysicsStep UnscaledTime"),
            enumeration<AvatarIKGoal::RightHand>("OmbraEngine.AvatarIKGoal",
                                                 "LeftFoot RightFoot LeftHand RightHand"),
            enumeration<AvatarIKHint::RightElbow>("OmbraEngine.AvatarIKHint",
                                                  "LeftKnee RightKnee LeftElbow RightElbow"),
            enumeration<AvatarTarget::RightHand>("OmbraEngine.AvatarTarget",
                                                 "Root Body LeftFoot RightFoot LeftHand RightHand"),
            {"OmbraEngine.HumanBodyBones",
             "Hips LeftUpperLeg RightUpperLeg LeftLowerLeg RightLowerLeg LeftFoot RightFoot Spine Chest "
             "Neck Head LeftShoulder RightShoulder LeftUpperArm RightUpperArm LeftLowerArm RightLowerArm "
             "LeftHand RightHand LeftToes RightToes LeftEye RightEye Jaw LeftThumbProximal "
             "LeftThumbIntermediate LeftThumbDistal LeftIndexProximal LeftIndexIntermediate "
             "LeftIndexDistal LeftMiddleProximal LeftMiddleIntermediate LeftMiddleDistal LeftRingProximal "
             "LeftRingIntermediate LeftRingDistal LeftLittleProximal LeftLittleIntermediate "
             "LeftLittleDistal RightThumbProximal RightThumbIntermediate RightThumbDistal "
             "RightIndexProximal RightIndexIntermediate RightIndexDistal RightMiddleProximal "
             "RightMiddleIntermediate RightMiddleDistal RightRingProximal RightRingIntermediate "
             "RightRingDistal RightLittleProximal RightLittleIntermediate RightLittleDistal UpperChest"},
        },
        .storedOnly{
            &AnimatorController::Type,
            &AnimatorStateLogger::Type,
            &Avatar::Type,
        },
    };
    // The reference stays valid until the statics are destroyed at program exit, so a caller may
    // keep it.
    return module;
}

} // namespace Bindings
