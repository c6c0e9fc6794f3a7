#include "bindings/animation/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable animationClipList();
ClassTable animationEventTrigger();
ClassTable animationSoundHandler();
ClassTable animatorDebugger();
ClassTable animatorDebuggerInfo();
ClassTable animatorStateNotifier();
ClassTable animatorStateRecover();
ClassTable controllerParameters();
ClassTable litAnimator();
ClassTable litAnimatorLayer();
ClassTable litAnimatorParameter();
ClassTable litAnimatorState();
ClassTable litAnimatorStateTransition();
ClassTable litAnimatorTest();
ClassTable litBlendTreeSerialization();
ClassTable moveSpeedConfig();
ClassTable uiAnimator();

const Module& animationModule() {
    static const Module module{
        .classes{
            animationClipList(),
            animationEventTrigger(),
            animationSoundHandler(),
            animatorDebugger(),
            animatorDebuggerInfo(),
            animatorStateNotifier(),
            animatorStateRecover(),
            controllerParameters(),
            litAnimator(),
            litAnimatorLayer(),
            litAnimatorParameter(),
            litAnimatorState(),
            litAnimatorStateTransition(),
            litAnimatorTest(),
            litBlendTreeSerialization(),
            moveSpeedConfig(),
            uiAnimator(),
        },
        .enums{},
        .storedOnly{},
    };
    return module;
}

} // namespace Bindings
