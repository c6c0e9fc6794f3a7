#include "animation/AnimationClipList.h"
#include "animation/AnimationEventTrigger.h"
#include "animation/AnimationSoundHandler.h"
#include "animation/AnimatorDebugger.h"
#include "animation/AnimatorStateNotifier.h"
#include "animation/AnimatorStateRecover.h"
#include "animation/UIAnimator.h"
#include "bindings/animation/Records.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraAssist;
using OmbraEngine::AnimationClip;

namespace Bindings {

namespace {

using ClipName = std::optional<std::string_view>;

std::string_view given(ClipName name) { return name ? *name : throw ArgumentNullException("clipName"); }

AnimationClip* findClip(AnimationClipList& list, ClipName name) { return list.Find(given(name)); }

std::string findClipPath(AnimationClipList& list, ClipName name) { return list.FindPath(given(name)); }

void findClipOrPath(AnimationClipList& list, ClipName name, Out<AnimationClip*>& clip,
                    Out<std::optional<std::string>>& path) {
    std::tie(clip.value, path.value) = list.FindClipOrPath(given(name));
}

bool findPathInfo(AnimationClipList& list, ClipName name, Out<std::string>& path, Out<float>& length,
                  Out<bool>& loops) {
    const auto* info = list.FindPathInfo(given(name));
    if (info)
        std::tie(path.value, length.value, loops.value) = std::tie(info->path, info->length, info->isLoop);
    return info;
}

// The names before one that is no text stay in the list.
void setStateNames(AnimatorStateRecover& recover, lua_State* L) {
    recover.StateNames.clear();
    for (int i = 1, count = listLength(L, 2); i <= count; ++i) {
        lua_pushinteger(L, i);
        lua_gettable(L, 2);
        recover.StateNames.push_back(argument<std::optional<std::string>>(L, -1));
        lua_pop(L, 1);
    }
}

} // namespace

ClassTable animationClipList() {
    using L = AnimationClipList;
    return Class<L>()
        .staticField<&L::isSuppressLog>("isSuppressLog")
        .field<&L::moveSpeedConfig>("moveSpeedConfig")
        .property<&L::animationClipCacheKey, &L::setAnimationClipCacheKey>("animationClipCacheKey")
        .staticField<&L::LogEmptyClip>("LogEmptyClip")
        .function<&L::ClearStaticState>("ClearStaticState")
        .method<&L::ConvertClipInfoToMap>("ConvertClipInfoToMap")
        .method<&L::CopyClip>("CopyClip")
        .method<&findClip>("Find")
        .method<&findClipPath>("FindPath")
        .method<&findClipOrPath>("FindClipOrPath")
        .method<&findPathInfo>("FindPathInfo")
        .method<&L::Message_EmptyClip>("Message_EmptyClip")
        .reflectOnly()
        .method<&L::FindInEditor>("FindInEditor");
}

ClassTable moveSpeedConfig() {
    using C = MoveSpeedConfig;
    return Class<C>()
        .reflectOnly()
        .field<&C::walkSpeed>("walkSpeed")
        .field<&C::runSpeed>("runSpeed")
        .field<&C::sprintSpeed>("sprintSpeed")
        .field<&C::bTuneAnimtionSpeed>("bTuneAnimtionSpeed");
}

ClassTable animationEventTrigger() {
    using T = AnimationEventTrigger;
    return Class<T>().property<&T::onTrigger>("onTrigger").method<&T::Execute>("Execute");
}

ClassTable animationSoundHandler() {
    using H = AnimationSoundHandler;
    return Class<H>()
        .property<&H::functionEnabled, &H::setFunctionEnabled>("functionEnabled")
        .method<&H::OnAnimationSound>("OnAnimationSound")
        .method<&H::SetHandler>("SetHandler")
        .method<&H::ClearHandler>("ClearHandler");
}

ClassTable uiAnimator() {
    using A = UIAnimator;
    return Class<A>()
        .field<&A::OpenSoundPath>("OpenSoundPath")
        .field<&A::CloseSoundPath>("CloseSoundPath")
        .property<&A::animator>("Animator")
        .property<&A::litAnimator>("LitAnimator")
        .method<&A::TriggerSound>("TriggerSound")
        .method<&A::TriggerOpen>("TriggerOpen")
        .method<&A::TriggerClose>("TriggerClose")
        .method<&A::TriggerDefault>("TriggerDefault");
}

ClassTable animatorStateNotifier() {
    using N = AnimatorStateNotifier;
    return Class<N>()
        .field<&N::onStateActivate>("onStateActivate")
        .method<&N::RegisterState>("RegisterState");
}

ClassTable animatorStateRecover() {
    using R = AnimatorStateRecover;
    using P = R::ControllerParameters;
    return Class<R>()
        .property<&records<R, P, &R::parameters>, &setRecords<R, P, &R::parameters>>("parameters")
        .readOnlyField<&R::StateNames>("StateNames")
        .writeOnlyProperty<&setStateNames>("StateNames")
        .function<&R::ClearStaticState>("ClearStaticState")
        .method<&R::Save>("Save")
        .method<&R::Recover>("Recover")
        .method<&R::EnableRecover>("EnableRecover")
        .method<&R::OnBeginPlay>("OnBeginPlay")
        .method<&R::SetBool>("SetBool")
        .method<&R::GetBool>("GetBool")
        .method<&R::SetFloat>("SetFloat")
        .method<&R::GetFloat>("GetFloat")
        .method<&R::SetInteger>("SetInteger")
        .method<&R::GetInteger>("GetInteger")
        .reflectOnly()
        .property<&R::animator>("animator");
}

ClassTable controllerParameters() {
    using P = AnimatorStateRecover::ControllerParameters;
    return Class<P>()
        .reflectOnly()
        .field<&P::kind>("type")
        .field<&P::savedBool>("savedBool")
        .field<&P::savedFloat>("savedFloat")
        .field<&P::savedInt>("savedInt")
        .property<&nameOfRecord<P>>("name")
        .property<&P::nameHash>("nameHash");
}

ClassTable animatorDebugger() {
    using D = AnimatorDebugger;
    return Class<D>()
        .reflectOnly()
        .field<&D::EnableStateLog>("EnableStateLog")
        .property<&D::showInfos>("showInfos");
}

ClassTable animatorDebuggerInfo() {
    using I = AnimatorDebugger::showInfo;
    return Class<I>()
        .reflectOnly()
        .readOnlyField<&I::LayerName>("LayerName")
        .readOnlyField<&I::LayerWeight>("LayerWeight")
        .readOnlyField<&I::StateName>("StateName")
        .readOnlyField<&I::length>("length")
        .readOnlyField<&I::normalizedTime>("normalizedTime")
        .readOnlyField<&I::ClipNames>("ClipNames");
}

} // namespace Bindings
