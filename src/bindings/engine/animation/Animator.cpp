/*
 * Builds the Lua table of Animator from three parts: the rows made in animator(), those of
 * animatorRig(), and the helpers in extensions(). Parameters can be named by text or by hash, and
 * Keyed turns one engine method that takes an AnimatorKey into a separate function for each form.
 * Play and the fades use forwarding templates, with one key for each form of the arguments. State
 * information is offered as a whole object, or spread over out parameters by expand for scripts
 * that want the plain values.
 */
#include "bindings/engine/Extensions.h"
#include "host/lua/Class.h"
#include "host/scene/AnimatorExtension.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraExtensions;

namespace Bindings {

// Defined in another source file, so this declaration has to stay outside the unnamed namespace
// below. Inside it, the name would mean a different function and the link would fail.
ClassTable animatorRig();

namespace {

using Name = std::string_view;
using Hash = std::int32_t;

// A member that begins with a key, for one of the key's two forms.
template <class Key, auto Member> struct Keyed;
// Matches non-const member functions whose first parameter is an AnimatorKey, and takes the result
// and the other parameters from the member's type. A member of another shape finds no definition
// of Keyed and fails to compile.
template <class Key, class R, class... A, R (Animator::*Member)(AnimatorKey, A...)>
struct Keyed<Key, Member> {
    // The key turns into an AnimatorKey at this call. The signature keeps the plain Key type, so
    // the binding reads a text for byName and an integer for byHash.
    static R call(Animator& self, Key key, A... a) { return (self.*Member)(key, a...); }
};
// For SetInteger this gives a function of (Animator&, Name, ...) and byHash one of (Animator&,
// Hash, ...), both ending in the same member.
template <auto Member> constexpr auto byName = &Keyed<Name, Member>::call;
template <auto Member> constexpr auto byHash = &Keyed<Hash, Member>::call;

// Each overload is a key of its own: these are called with the arguments that it has.
template <class... A> void playState(Animator& self, A... a) { self.Play(a...); }
template <class... A> void PlayInSeconds(Animator& self, A... a) { self.PlayInSeconds(a...); }
// The number of arguments is fixed by the row: fadeTo<Hash, float> calls self.CrossFade(hash,
// seconds or share) with just two, and leaves the rest to the overloads or defaults of Animator.
template <class... A> void fadeTo(Animator& self, A... a) { self.CrossFade(a...); }
template <class... A> void CrossFadeInSeconds(Animator& self, A... a) { self.CrossFadeInSeconds(a...); }
// Goes through AnimatorExtension rather than straight to the animator, unlike SetInteger and the
// triggers, which are bound to members of Animator.
template <class... A> void SetBool(Animator& ani, A... a) { AnimatorExtension::SetBoolEx(ani, a...); }
template <class... A> void SetFloat(Animator& ani, A... a) { AnimatorExtension::SetFloatEx(ani, a...); }

// Get is the extension function that fetches the state, so the same body serves the current and
// the next state. Scripts receive the full path hash as the result and the other values through
// the out parameters. Their order is part of the signature, so swapping two of one type, such as
// speed and speedMultiplier, would compile and quietly mix up the values.
template <auto Get>
int expand(Animator& ani, int layer, Out<float>& length, Out<bool>& loop, Out<float>& normalizedTime,
           Out<int>& shortNameHash, Out<float>& speed, Out<float>& speedMultiplier, Out<int>& tagHash) {
    // Fetched once and copied, so all the values describe the same moment.
    const AnimatorStateInfo info = Get(ani, layer);
    length.value = info.length;
    loop.value = info.loop;
    normalizedTime.value = info.normalizedTime;
    shortNameHash.value = info.shortNameHash;
    speed.value = info.speed;
    speedMultiplier.value = info.speedMultiplier;
    tagHash.value = info.tagHash;
    return info.fullPathHash;
}

bool CheckAnimatorStateByName(Animator& self, int layer, lua_State* L) {
    // The name is argument 3 on the Lua stack, after the animator and the layer. It is read there
    // by hand because a lua_State* parameter takes no argument of its own.
    const Hash hash = animatorHash(checkText(L, 3));
    // Compares with the short name, not with fullPathHash, so the script should pass the state's
    // name without its layer.
    return self.GetCurrentAnimatorStateInfo(layer).shortNameHash == hash;
}

// The clips come as a new table, also to those who bring a list.
using Clips = std::vector<AnimatorClipInfo>;
// Builds the whole list to count it, so a script that needs the clips as well does better to fetch
// them once and count those.
template <auto Get> int countOf(Animator& self, int layer) { return int((self.*Get)(layer).size()); }
// The list parameter has no name because it is not used; it is there so that the key accepts the
// extra argument.
template <auto Get> Clips withList(Animator& self, int layer, Clips) { return (self.*Get)(layer); }

int parameterCount(Animator& self) { return int(self.parameters().size()); }
Ref<Object> GetParameter(Animator& self, int index) {
    const std::vector<AnimatorParameter> all = self.parameters();
    // The cast to an unsigned type checks both ends at once: -1 becomes a huge number, fails the
    // comparison and gives null, just as an index equal to the size does. A valid index gives a
    // boxed copy, so changing it leaves the animator's parameter alone.
    return std::size_t(index) < all.size() ? make<Box<AnimatorParameter>>(all[std::size_t(index)]) : nullptr;
}
// Curves drive only fields.
template <class Key> bool IsParameterDrivenByCurve(Animator&, Key) { return false; }

// A view of updateMode as a switch. Every mode but PhysicsStep reads as false.
bool animateInPhysics(const Animator& self) { return self.updateMode == AnimatorUpdateMode::PhysicsStep; }
void setAnimateInPhysics(Animator& self, bool on) {
    // Switching off stores Normal, whatever mode was set before, so writing back a false that was
    // just read can change updateMode.
    self.updateMode = on ? AnimatorUpdateMode::PhysicsStep : AnimatorUpdateMode::Normal;
}

// The setters for bools and floats are found here and not among the rows of animator(). SetFloat_2
// and SetFloat_4 take two more floats than the plain forms, the first by name and the second by
// hash.
ClassTable extensions() {
    return Class<Animator>()
        .method<&SetBool<Name, bool>>("SetBool")
        .method<&SetBool<Hash, bool>>("SetBool_2")
        .method<&SetFloat<Name, float>>("SetFloat")
        .method<&SetFloat<Name, float, float, float>>("SetFloat_2")
        .method<&SetFloat<Hash, float>>("SetFloat_3")
        .method<&SetFloat<Hash, float, float, float>>("SetFloat_4")
        .method<&expand<&AnimatorExtension::ExpandGetCurrentAnimatorStateInfo>>(
            "ExpandGetCurrentAnimatorStateInfo")
        .method<&expand<&AnimatorExtension::ExpandGetNextAnimatorStateInfo>>(
            "ExpandGetNextAnimatorStateInfo");
}

} // namespace

// Rows whose key takes a parameter come in pairs, by name without a number and by hash with _2.
// The fades and Play follow another order: CrossFade to CrossFade_4 take a name and CrossFade_5 to
// CrossFade_8 a hash, with argument counts that don't simply rise. Check the signature, not the
// number, before changing a row.
ClassTable animator() {
    const ClassTable own =
        EngineClass<Animator>()
            .property<&Animator::isInitialized>("initialized")
            .field<&Animator::controller>("controller")
            .field<&Animator::speed>("speed")
            .field<&Animator::updateMode>("updateMode")
            .property<&animateInPhysics, &setAnimateInPhysics>("animateInPhysics")
            .field<&Animator::cullingMode>("cullingMode")
            .field<&Animator::logWarnings>("logWarnings")
            .field<&Animator::fireEvents>("fireEvents")
            .method<&Animator::Evaluate>("Evaluate")
            .method<&Animator::Rebind>("Rebind")
            .function<&Animator::StringToHash>("StringToHash")

            .property<&Animator::parameters>("parameters")
            .property<&parameterCount>("parameterCount")
            .method<&GetParameter>("GetParameter")
            .method<byName<&Animator::GetFloat>>("GetFloat")
            .method<byHash<&Animator::GetFloat>>("GetFloat_2")
            .method<byName<&Animator::GetBool>>("GetBool")
            .method<byHash<&Animator::GetBool>>("GetBool_2")
            .method<byName<&Animator::GetInteger>>("GetInteger")
            .method<byHash<&Animator::GetInteger>>("GetInteger_2")
            .method<byName<&Animator::SetInteger>>("SetInteger")
            .method<byHash<&Animator::SetInteger>>("SetInteger_2")
            .method<byName<&Animator::SetTrigger>>("SetTrigger")
            .method<byHash<&Animator::SetTrigger>>("SetTrigger_2")
            .method<byName<&Animator::ResetTrigger>>("ResetTrigger")
            .method<byHash<&Animator::ResetTrigger>>("ResetTrigger_2")
            .method<byName<&Animator::GetVector>>("GetVector")
            .method<byHash<&Animator::GetVector>>("GetVector_2")
            .method<byName<&Animator::SetVector>>("SetVector")
            .method<byHash<&Animator::SetVector>>("SetVector_2")
            .method<byName<&Animator::GetRotation>>("GetRotation")
            .method<byHash<&Animator::GetRotation>>("GetRotation_2")
            .method<byName<&Animator::SetRotation>>("SetRotation")
            .method<byHash<&Animator::SetRotation>>("SetRotation_2")
            .method<&IsParameterDrivenByCurve<Name>>("IsParameterDrivenByCurve")
            .method<&IsParameterDrivenByCurve<Hash>>("IsParameterDrivenByCurve_2")

            .property<&Animator::layerCount>("layerCount")
            .method<&Animator::GetLayerName>("GetLayerName")
            .method<&Animator::GetLayerIndex>("GetLayerIndex")
            .method<&Animator::GetLayerWeight>("GetLayerWeight")
            .method<&Animator::SetLayerWeight>("SetLayerWeight")
            .method<&Animator::HasState>("HasState")
            .method<&Animator::GetStateBehaviours>("GetStateBehaviours")
            .method<&Animator::IsInTransition>("IsInTransition")
            .method<&Animator::GetCurrentAnimatorStateInfo>("GetCurrentAnimatorStateInfo")
            .method<&Animator::GetNextAnimatorStateInfo>("GetNextAnimatorStateInfo")
            .method<&Animator::GetAnimatorTransitionInfo>("GetAnimatorTransitionInfo")
            .method<&countOf<&Animator::GetCurrentAnimatorClipInfo>>("GetCurrentAnimatorClipInfoCount")
            .method<&Animator::GetCurrentAnimatorClipInfo>("GetCurrentAnimatorClipInfo")
            .method<&withList<&Animator::GetCurrentAnimatorClipInfo>>("GetCurrentAnimatorClipInfo_2")
            .method<&countOf<&Animator::GetNextAnimatorClipInfo>>("GetNextAnimatorClipInfoCount")
            .method<&Animator::GetNextAnimatorClipInfo>("GetNextAnimatorClipInfo")
            .method<&withList<&Animator::GetNextAnimatorClipInfo>>("GetNextAnimatorClipInfo_2")
            .method<&CheckAnimatorStateByName>("CheckAnimatorStateByName")

            .method<&Animator::ForceStateNormalizedTime>("ForceStateNormalizedTime")
            .method<&CrossFadeInSeconds<Name, float, int, float>>("CrossFadeInSeconds")
            .method<&CrossFadeInSeconds<Name, float, int>>("CrossFadeInSeconds_2")
            .method<&CrossFadeInSeconds<Name, float>>("CrossFadeInSeconds_3")
            .method<&CrossFadeInSeconds<Name, float, int, float, float>>("CrossFadeInSeconds_4")
            .method<&CrossFadeInSeconds<Hash, float, int, float, float>>("CrossFadeInSeconds_5")
            .method<&CrossFadeInSeconds<Hash, float, int, float>>("CrossFadeInSeconds_6")
            .method<&CrossFadeInSeconds<Hash, float, int>>("CrossFadeInSeconds_7")
            .method<&CrossFadeInSeconds<Hash, float>>("CrossFadeInSeconds_8")
            .method<&fadeTo<Name, float, int, float>>("CrossFade")
            .method<&fadeTo<Name, float, int>>("CrossFade_2")
            .method<&fadeTo<Name, float>>("CrossFade_3")
            .method<&fadeTo<Name, float, int, float, float>>("CrossFade_4")
            .method<&fadeTo<Hash, float, int, float, float>>("CrossFade_5")
            .method<&fadeTo<Hash, float, int, float>>("CrossFade_6")
            .method<&fadeTo<Hash, float, int>>("CrossFade_7")
            .method<&fadeTo<Hash, float>>("CrossFade_8")
            .method<&PlayInSeconds<Name, int>>("PlayInSeconds")
            .method<&PlayInSeconds<Name>>("PlayInSeconds_2")
            .method<&PlayInSeconds<Name, int, float>>("PlayInSeconds_3")
            .method<&PlayInSeconds<Hash, int, float>>("PlayInSeconds_4")
            .method<&PlayInSeconds<Hash, int>>("PlayInSeconds_5")
            .method<&PlayInSeconds<Hash>>("PlayInSeconds_6")
            .method<&playState<Name, int>>("Play")
            .method<&playState<Name>>("Play_2")
            .method<&playState<Name, int, float>>("Play_3")
            .method<&playState<Hash, int, float>>("Play_4")
            .method<&playState<Hash, int>>("Play_5")
            .method<&playState<Hash>>("Play_6");
    // The rig's rows are joined to own first and the helpers to that result. All three tables
    // describe Animator, so scripts see a single class.
    return withExtensions(withExtensions(own, animatorRig()), extensions());
}

} // namespace Bindings
