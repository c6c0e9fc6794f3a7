/*
 * Builds the Lua tables for animator controllers, their clip overrides, and the small records that
 * describe parameters, states, transitions and clips. Most members are bound straight to the
 * engine types, while free functions adapt what has no fitting member, such as the parts of a
 * parameter's name. The override controller gets its table from two builders, joined at the end by
 * withExtensions.
 */
#include "bindings/engine/Extensions.h"
#include "host/lua/Class.h"
#include "host/scene/AnimatorOverrideControllerExtension.h"

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraExtensions::AnimatorOverrideControllerExtension;

namespace Bindings {

namespace {

using Overrides = AnimatorOverrideController;

// The table has base clips as its keys. One wrong entry, and none is applied.
void setMultiOverridedClips(Overrides& self, lua_State* L) {
    // The controller is argument 1 and the table argument 2. A value of another type raises a Lua
    // error here, before lua_next could be called on it.
    luaL_checktype(L, 2, LUA_TTABLE);
    // Changes are gathered first and handed over in one call after the loop, which is what keeps a
    // bad entry from leaving earlier ones applied.
    Overrides::Pairs changed;
    // lua_next replaces the key on top of the stack with the next key and its value, at -2 and -1.
    // Popping one slot drops the value and keeps the key, which the next step needs. At the end
    // nothing is left on the stack.
    for (lua_pushnil(L); lua_next(L, 2); lua_pop(L, 1)) {
        AnimationClip* base = LuaStatic::CheckObj<AnimationClip>(L, -2);
        AnimationClip* other = LuaStatic::CheckObj<AnimationClip>(L, -1);
        // A pair that is already in force is left out. With three entries of which one differs,
        // changed holds one pair.
        if (self.clipFor(base) != other) changed.push_back({base, other});
    }
    // A table that is empty or changes nothing never reaches ApplyOverrides.
    if (!changed.empty()) self.ApplyOverrides(changed);
}

// The view owns no characters, so it must not outlive the text of the parameter's name.
std::string_view parameterName(const AnimatorParameter& parameter) { return parameter.name.text(); }
int parameterHash(const AnimatorParameter& parameter) { return parameter.name.hash(); }
// kind converts to int implicitly, so scripts get a plain number.
int parameterKind(const AnimatorParameter& parameter) { return parameter.kind; }

} // namespace

ClassTable runtimeAnimatorController() {
    return EngineClass<RuntimeAnimatorController>().property<&RuntimeAnimatorController::animationClips>(
        "animationClips");
}

ClassTable animatorOverrideController() {
    const ClassTable extensions = Class<Overrides>()
                                      .method<&getOverridedClip>("getOverridedClip")
                                      .method<&setOverridedClip>("setOverridedClip")
                                      .method<&setOverridedClipByName>("setOverridedClipByName")
                                      .method<&assignOverrideClips>("assignOverrideClips")
                                      .method<&resetOverrideClips>("resetOverrideClips");
    // setMultiOverridedClips belongs to this table because it is defined above; the functions in
    // extensions are declared in an included header.
    const ClassTable own =
        EngineClass<Overrides>()
            .property<&Overrides::baseController, &Overrides::setBaseController>("baseController")
            .property<&Overrides::overrideCount>("overrideCount")
            .property<&Overrides::clipPairs, &Overrides::setClipPairs>("clipPairs")
            .method<&setMultiOverridedClips>("setMultiOverridedClips")
            .constructor();
    return withExtensions(own, extensions);
}

ClassTable animationClipPair() {
    return Class<AnimationClipPair>()
        .reflectOnly()
        .field<&AnimationClipPair::baseClip>("baseClip")
        .field<&AnimationClipPair::overrideClip>("overrideClip");
}

ClassTable animatorParameter() {
    return Class<AnimatorParameter>()
        .reflectOnly()
        .property<&parameterName>("name")
        .property<&parameterHash>("nameHash")
        .property<&parameterKind>("kind")
        .readOnlyField<&AnimatorParameter::defaultValue>("defaultValue");
}

// nameHash and fullPathHash read the same field, so they are equal for a given state.
// shortNameHash is a separate field.
ClassTable animatorStateInfo() {
    return Class<AnimatorStateInfo>()
        .readOnlyField<&AnimatorStateInfo::fullPathHash>("fullPathHash")
        .readOnlyField<&AnimatorStateInfo::fullPathHash>("nameHash")
        .readOnlyField<&AnimatorStateInfo::shortNameHash>("shortNameHash")
        .readOnlyField<&AnimatorStateInfo::tagHash>("tagHash")
        .readOnlyField<&AnimatorStateInfo::normalizedTime>("normalizedTime")
        .readOnlyField<&AnimatorStateInfo::length>("length")
        .readOnlyField<&AnimatorStateInfo::speed>("speed")
        .readOnlyField<&AnimatorStateInfo::speedMultiplier>("speedMultiplier")
        .readOnlyField<&AnimatorStateInfo::loop>("loop")
        .method<&AnimatorStateInfo::IsName>("IsName")
        .method<&AnimatorStateInfo::IsTag>("IsTag");
}

ClassTable animatorTransitionInfo() {
    return Class<AnimatorTransitionInfo>()
        .reflectOnly()
        .readOnlyField<&AnimatorTransitionInfo::duration>("duration")
        .readOnlyField<&AnimatorTransitionInfo::normalizedTime>("normalizedTime");
}

ClassTable animatorClipInfo() {
    return Class<AnimatorClipInfo>()
        .readOnlyField<&AnimatorClipInfo::clip>("clip")
        .readOnlyField<&AnimatorClipInfo::weight>("weight");
}

} // namespace Bindings
