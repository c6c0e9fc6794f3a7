/*
 * Builds the Lua class tables for motions, animation clips and animation events. Each function
 * chains members onto a class builder and returns a ClassTable, which engineAnimationModule
 * collects. Members are bound through pointers in template arguments, so a misspelt C++ member
 * fails to compile, while the quoted name that scripts use is not checked against it.
 */
#include "bindings/Always.h"
#include "engine/animation/AnimationState.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

// The three speeds and humanMotion are constants given to always, so no data of the Motion stands
// behind them. averageDuration reads Motion::length under another name.
ClassTable motion() {
    return EngineClass<Motion>()
        .property<&Motion::length>("averageDuration")
        .property<&always<0.0f, Motion>>("averageAngularSpeed")
        .property<&always<0.0f, Motion>>("apparentSpeed")
        .property<&always<Vector3{}, Motion>>("averageSpeed")
        .property<&Motion::isLooping>("looping")
        .readOnlyField<&Motion::legacy>("legacy")
        .property<&always<false, Motion>>("humanMotion")
        .constructor();
}

// legacy is writable here, though motion binds its own as read-only. events is assigned through
// setEvents, so a new list runs code of the clip.
ClassTable animationClip() {
    return EngineClass<AnimationClip>()
        .property<&AnimationClip::length>("length")
        .field<&AnimationClip::frameRate>("frameRate")
        .field<&AnimationClip::wrapMode>("wrapMode")
        .field<&AnimationClip::localBounds>("localBounds")
        .field<&AnimationClip::legacy>("legacy")
        .property<&always<false, Motion>>("humanMotion")
        .property<&AnimationClip::isEmpty>("empty")
        .property<&AnimationClip::events, &AnimationClip::setEvents>("events")
        .method<&AnimationClip::Sample>("Sample")
        .method<&AnimationClip::SetCurve>("SetCurve")
        .method<&AnimationClip::EnsureQuaternionContinuity>("EnsureQuaternionContinuity")
        .method<&AnimationClip::ClearCurves>("ClearCurves")
        .method<&AnimationClip::AddEvent>("AddEvent")
        .constructor();
}

// animationState has no setter, unlike the fields around it.
ClassTable animationEvent() {
    return Class<AnimationEvent>()
        .field<&AnimationEvent::time>("time")
        .field<&AnimationEvent::floatParameter>("floatParameter")
        .field<&AnimationEvent::integerParameter>("integerParameter")
        .field<&AnimationEvent::messageOptions>("messageOptions")
        .field<&AnimationEvent::functionName>("functionName")
        .field<&AnimationEvent::stringParameter>("stringParameter")
        .field<&AnimationEvent::objectParameter>("objectParameter")
        .property<&AnimationEvent::animationState>("animationState")
        .constructor();
}

} // namespace Bindings
