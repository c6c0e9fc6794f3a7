/*
 * Builds the Lua tables for Animation, for its AnimationState objects and for an enumerator over
 * those states. Engine methods with several overloads are reached through small forwarding
 * templates, and each set of template arguments becomes a key with its own number. GetEnumerator
 * copies the list of states into a StateEnumerator, which scripts then step with MoveNext, reading
 * Current after each step. Switches that the engine keeps as an enum, and times that scripts see
 * as floats, go through getter and setter pairs.
 */
#include "engine/animation/Animation.h"

#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

using Name = std::string_view;
using Mode = AnimationPlayMode;
using Queue = AnimationQueueMode;

// Each overload is a key of its own: these are called with the arguments that it has.
template <class... A> bool Play(Animation& self, A... a) { return self.Play(a...); }
// The arguments given in angle brackets are the whole signature: Stop<> calls self.Stop() and
// Stop<Name> calls self.Stop(name), and the engine's overloads or defaults settle the rest.
template <class... A> void Stop(Animation& self, A... a) { self.Stop(a...); }
template <class... A> void Rewind(Animation& self, A... a) { self.Rewind(a...); }
template <class... A> void CrossFade(Animation& self, A... a) { self.CrossFade(a...); }
template <class... A> void Blend(Animation& self, A... a) { self.Blend(a...); }
template <class... A> AnimationState* QueuedCrossFade(Animation& self, A... a) {
    return self.QueuedCrossFade(a...);
}
template <class... A> AnimationState* QueuedPlay(Animation& self, A... a) { return self.QueuedPlay(a...); }
template <class... A> void AddClip(Animation& self, A... a) { self.AddClip(a...); }
template <class A> void RemoveClip(Animation& self, A which) { self.RemoveClip(which); }

// A view of cullingType, which is also bound as a field of its own, so a change through either
// shows in the other. Every value but OnlyIfVisible reads as false.
bool onlyIfVisible(const Animation& self) { return self.cullingType == AnimationCullingType::OnlyIfVisible; }
void setOnlyIfVisible(Animation& self, bool only) {
    // Switching off always stores AlwaysAnimate; the value held before is not brought back.
    self.cullingType = only ? AnimationCullingType::OnlyIfVisible : AnimationCullingType::AlwaysAnimate;
}

// Reads the Lua stack itself, where the animation is argument 1 and the key argument 2. A table or
// nil gives null instead of an error. lua_isstring also accepts numbers, so a number is looked up
// as text.
AnimationState* State(Animation& self, lua_State* L) {
    return lua_isstring(L, 2) ? self.State(textAt(L, 2)) : nullptr;
}

// Walks the states that were there when it was made.
struct StateEnumerator final : Object {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool MoveNext() {
        // With two states the calls give states[0], states[1] and then null. next stays at 2 after
        // that, so further calls keep returning false.
        Current = next < states.size() ? states[next++] : nullptr;
        return Current.get();
    }

    // Holds references, so the states stay alive while a script is still walking them, even if a
    // clip is removed meanwhile.
    std::vector<Ref<AnimationState>> states;
    std::size_t next = 0;
    Ref<AnimationState> Current;
};
// Defined after the class because describe needs the complete type. constinit makes the build fail
// if the description can't be computed at compile time, so no start-up order matters.
constinit TypeInfo StateEnumerator::Type{
    describe<StateEnumerator, Object>("OmbraEngine.Animation+Enumerator")};

Ref<StateEnumerator> GetEnumerator(const Animation& self) {
    const Ref<StateEnumerator> enumerator = make<StateEnumerator>();
    // The list is taken once here, so clips added during the walk do not turn up in it.
    enumerator->states = self.states();
    return enumerator;
}

// Scripts get the time cut to float, and setTime stores a float, so a time that is read and
// written back has no more than float precision.
float time(const AnimationState& state) { return float(state.time); }
void setTime(AnimationState& state, float seconds) { state.time = seconds; }

} // namespace

// The plain key is not the same form in each family: Stop has no arguments and Stop_2 takes a
// name, while Rewind takes a name and Rewind_2 has none. Keep key and signature together when rows
// move.
ClassTable animation() {
    return EngineClass<Animation>()
        .field<&Animation::playAutomatically>("playAutomatically")
        .field<&Animation::animatePhysics>("animatePhysics")
        .property<&onlyIfVisible, &setOnlyIfVisible>("animateOnlyIfVisible")
        .property<&Animation::isPlaying>("isPlaying")
        .property<&Animation::wrapMode, &Animation::setWrapMode>("wrapMode")
        .field<&Animation::cullingType>("cullingType")
        .field<&Animation::clip>("clip")
        .field<&Animation::localBounds>("localBounds")
        .method<&Stop<>>("Stop")
        .method<&Stop<Name>>("Stop_2")
        .method<&Rewind<Name>>("Rewind")
        .method<&Rewind<>>("Rewind_2")
        .method<&Animation::Sample>("Sample")
        .method<&Animation::IsPlaying>("IsPlaying")
        .method<&Play<>>("Play")
        .method<&Play<Mode>>("Play_2")
        .method<&Play<Name, Mode>>("Play_3")
        .method<&Play<Name>>("Play_4")
        .method<&Play<Mode>>("Play_5")
        .method<&Play<Name, Mode>>("Play_6")
        .method<&CrossFade<Name, float, Mode>>("CrossFade")
        .method<&CrossFade<Name, float>>("CrossFade_2")
        .method<&CrossFade<Name>>("CrossFade_3")
        .method<&Blend<Name, float, float>>("Blend")
        .method<&Blend<Name, float>>("Blend_2")
        .method<&Blend<Name>>("Blend_3")
        .method<&QueuedCrossFade<Name, float, Queue, Mode>>("QueuedCrossFade")
        .method<&QueuedCrossFade<Name, float, Queue>>("QueuedCrossFade_2")
        .method<&QueuedCrossFade<Name, float>>("QueuedCrossFade_3")
        .method<&QueuedCrossFade<Name>>("QueuedCrossFade_4")
        .method<&QueuedPlay<Name, Queue, Mode>>("QueuedPlay")
        .method<&QueuedPlay<Name, Queue>>("QueuedPlay_2")
        .method<&QueuedPlay<Name>>("QueuedPlay_3")
        .method<&AddClip<AnimationClip*, Name>>("AddClip")
        .method<&AddClip<AnimationClip*, Name, int, int, bool>>("AddClip_2")
        .method<&AddClip<AnimationClip*, Name, int, int>>("AddClip_3")
        .method<&RemoveClip<AnimationClip*>>("RemoveClip")
        .method<&RemoveClip<Name>>("RemoveClip_2")
        .method<&Animation::GetClipCount>("GetClipCount")
        .method<&Animation::SynchronizeLayer>("SynchronizeLayer")
        .method<&GetEnumerator>("GetEnumerator")
        .method<&Animation::GetClip>("GetClip")
        .method<&State>("State");
}

// Scripts can read Current but not set it, so MoveNext alone decides where the walk stands.
// Current is meaningful once MoveNext has returned true.
ClassTable animationStateEnumerator() {
    return Class<StateEnumerator>()
        .reflectOnly()
        .method<&StateEnumerator::MoveNext>("MoveNext")
        .readOnlyField<&StateEnumerator::Current>("Current");
}

// length and clip have no setter here, while time, normalizedTime and normalizedSpeed go through
// functions in both directions.
ClassTable animationState() {
    return EngineClass<AnimationState>()
        .field<&AnimationState::enabled>("enabled")
        .field<&AnimationState::weight>("weight")
        .field<&AnimationState::wrapMode>("wrapMode")
        .property<&time, &setTime>("time")
        .property<&AnimationState::normalizedTime, &AnimationState::setNormalizedTime>("normalizedTime")
        .field<&AnimationState::speed>("speed")
        .property<&AnimationState::normalizedSpeed, &AnimationState::setNormalizedSpeed>("normalizedSpeed")
        .property<&AnimationState::length>("length")
        .field<&AnimationState::layer>("layer")
        .property<&AnimationState::clip>("clip")
        .field<&AnimationState::name>("name")
        .field<&AnimationState::blendMode>("blendMode")
        .method<&AnimationState::AddMixingTransform>("AddMixingTransform")
        .method<&AnimationState::RemoveMixingTransform>("RemoveMixingTransform");
}

} // namespace Bindings
