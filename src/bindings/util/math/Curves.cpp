/*
 * Builds the Lua tables for curves and their key frames, one function per type. A row ties a C++
 * member, given as a template argument, to the name under which scripts find it.
 */
#include "host/lua/Class.h"
#include "util/math/AnimationCurve.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

// A table cannot hold two members under one name, so the AddKey that takes a Keyframe gets a row
// of its own, AddKey_2, and overload<> picks the C++ signature for each. keyCount has a getter
// alone.
ClassTable animationCurve() {
    return Class<AnimationCurve>()
        .property<&AnimationCurve::keys, &AnimationCurve::setKeys>("keys")
        .property<&AnimationCurve::keyCount>("keyCount")
        .field<&AnimationCurve::wrapModeBefore>("wrapModeBefore")
        .field<&AnimationCurve::wrapModeAfter>("wrapModeAfter")
        .method<&AnimationCurve::Evaluate>("Evaluate")
        .method<overload<int (AnimationCurve::*)(float, float)>(&AnimationCurve::AddKey)>("AddKey")
        .method<overload<int (AnimationCurve::*)(Keyframe)>(&AnimationCurve::AddKey)>("AddKey_2")
        .method<&AnimationCurve::MoveKey>("MoveKey")
        .method<&AnimationCurve::RemoveKey>("RemoveKey")
        .method<&AnimationCurve::SmoothTangents>("SmoothTangents")
        .function<&AnimationCurve::Constant>("Constant")
        .function<&AnimationCurve::Linear>("Linear")
        .function<&AnimationCurve::EaseInOut>("EaseInOut")
        .constructor();
}

ClassTable keyframe() {
    return Class<Keyframe>()
        .reflectOnly()
        .field<&Keyframe::time>("time")
        .field<&Keyframe::value>("value")
        .field<&Keyframe::inTangent>("inTangent")
        .field<&Keyframe::outTangent>("outTangent");
}

} // namespace Bindings
