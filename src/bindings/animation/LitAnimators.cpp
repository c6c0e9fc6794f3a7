#include "animation/LitAnimator.h"
#include "animation/LitAnimatorTest.h"
#include "bindings/animation/Records.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using OmbraEngine::Animation;

namespace Bindings {

namespace {

// Only a state that plays nothing does without an Animation.
template <auto Member, class... A>
void withAnimation(LitAnimatorState& state, Animation* animation, A... arguments) {
    if (isNull(animation) && (state.isBlendTree() || state.clip())) throw Wrapping::nilFor(Animation::Type);
    (state.*Member)(animation, arguments...);
}

} // namespace

ClassTable litAnimator() {
    using A = LitAnimator;
    using Layer = LitAnimatorLayer;
    using Parameter = LitAnimatorParameter;
    using Name = std::string_view;
    using Hash = std::int32_t;
    return Class<A>()
        .property<&A::animation>("animation")
        .property<&A::speed, &A::setSpeed>("speed")
        .field<&A::sourceAnimatorPath>("sourceAnimatorPath")
        .field<&A::sourceAvatorPath>("sourceAvatorPath")
        .property<&records<A, Layer, &A::layers>, &setRecords<A, Layer, &A::setLayers>>("layers")
        .property<&records<A, Parameter, &A::parameters>, &setRecords<A, Parameter, &A::setParameters>>(
            "parameters")
        .method<&A::AddEnterHandler>("AddEnterHandler")
        .method<&A::RemoveEnterHandler>("RemoveEnterHandler")
        .method<&A::AddExitHandler>("AddExitHandler")
        .method<&A::RemoveExitHandler>("RemoveExitHandler")
        .method<overload<void (A::*)(Name, bool)>(&A::SetBool)>("SetBool")
        .method<overload<void (A::*)(Hash, bool)>(&A::SetBool)>("SetBool_2")
        .method<overload<void (A::*)(Name)>(&A::SetTrigger)>("SetTrigger")
        .method<overload<void (A::*)(Hash)>(&A::SetTrigger)>("SetTrigger_2")
        .method<overload<void (A::*)(Name, float)>(&A::SetFloat)>("SetFloat")
        .method<overload<void (A::*)(Hash, float)>(&A::SetFloat)>("SetFloat_2")
        .method<overload<void (A::*)(Name)>(&A::ResetTrigger)>("ResetTrigger")
        .method<overload<void (A::*)(Hash)>(&A::ResetTrigger)>("ResetTrigger_2")
        .method<&A::GetAnimationState>("GetAnimationState")
        .method<overload<Parameter* (A::*)(Hash)>(&A::GetParameter)>("GetParameter")
        .method<&A::GetStatebyName>("GetStatebyName")
        .method<&A::Play>("Play")
        .method<&A::HasState>("HasState")
        .reflectOnly()
        .method<&A::Clear>("Clear");
}

ClassTable litAnimatorState() {
    using S = LitAnimatorState;
    using Way = LitAnimatorStateTransition;
    return Class<S>()
        .property<&S::isBlendTree>("isBlendTree")
        .property<&S::blendTree, &S::setBlendTree>("blendTree")
        .property<&S::normalizedTime>("normalizedTime")
        .property<&S::length>("length")
        .property<&S::lastNormalizeTime>("lastNormalizeTime")
        .property<&S::clip, &S::setClip>("clip")
        .field<&S::name>("name")
        .property<&records<S, Way, &S::transitions>, &setRecords<S, Way, &S::setTransitions>>("transitions")
        .method<&withAnimation<&S::Update>>("Update")
        .method<&withAnimation<&S::Enter>>("Enter")
        .method<&S::IsCrossed>("IsCrossed")
        .method<&withAnimation<&S::SetNormalizedTime, float>>("SetNormalizedTime");
}

ClassTable litAnimatorLayer() {
    using L = LitAnimatorLayer;
    return Class<L>()
        .reflectOnly()
        .field<&L::name>("name")
        .method<&L::GetClips>("GetClips")
        .method<&L::Clear>("Clear");
}

ClassTable litAnimatorParameter() {
    using P = LitAnimatorParameter;
    return Class<P>()
        .reflectOnly()
        .field<&P::kind>("type")
        .field<&P::defaultBool>("defaultBool")
        .field<&P::defaultFloat>("defaultFloat")
        .field<&P::defaultInt>("defaultInt")
        .property<&nameOfRecord<P>>("name")
        .property<&P::nameHash>("nameHash");
}

ClassTable litAnimatorStateTransition() {
    using T = LitAnimatorStateTransition;
    return Class<T>()
        .reflectOnly()
        .field<&T::destinationStateID>("destinationStateID")
        .field<&T::isExit>("isExit")
        .field<&T::canTransitionToSelf>("canTransitionToSelf")
        .field<&T::hasExitTime>("hasExitTime")
        .field<&T::exitTime>("exitTime")
        .field<&T::hasFixedDuration>("hasFixedDuration")
        .field<&T::duration>("duration")
        .field<&T::offset>("offset")
        .field<&T::interruptionSource>("interruptionSource");
}

ClassTable litBlendTreeSerialization() {
    using T = LitBlendTreeSerialization;
    return Class<T>()
        .reflectOnly()
        .readOnlyField<&T::parametersNames>("parametersNames")
        .property<&T::GetClipNames>("clipNames")
        .property<&T::clipWeights>("clipWeights")
        .method<&T::GetClips>("GetClips");
}

ClassTable litAnimatorTest() {
    using T = LitAnimatorTest;
    return Class<T>()
        .reflectOnly()
        .field<&T::ator>("ator")
        .field<&T::lator>("lator")
        .field<&T::triggerNames>("triggerNames")
        .field<&T::boolNames>("boolNames")
        .field<&T::targetFrameRate>("targetFrameRate");
}

} // namespace Bindings
