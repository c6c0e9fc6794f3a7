/*
 * Builds the table through which Lua scripts reach a Transform: its placement in world and local
 * space, conversions between the two, and its place in the hierarchy. Nearly all rows point
 * straight at members of Transform, so a script's call runs the engine's code with no logic in
 * between. The local axes and the two local rotation vector methods are functions of a namespace
 * instead, and appear to scripts like members. Nothing is kept here between calls.
 */
#include "host/lua/Class.h"
#include "host/scene/OmbraExtensions.h"

using namespace LuaInterface;
using namespace OmbraEngine;
namespace Extension = OmbraExtensions::TransformExtension;

namespace Bindings {

// A property with one accessor has no setter: lossyScale, both matrices, root and childCount.
// childCount is bound twice, as a property and as the method GetChildCount, so both spellings give
// the same number. Each row takes the address of one function, so adding an overload of, say,
// Rotate to Transform makes that address ambiguous and stops the build until the row names a
// signature. A member pointer also carries no default arguments, so the row sees the full
// parameter list.
ClassTable transform() {
    return Class<Transform>()
        .property<&Transform::position, &Transform::setPosition>("position")
        .property<&Transform::rotation, &Transform::setRotation>("rotation")
        .property<&Transform::eulerAngles, &Transform::setEulerAngles>("eulerAngles")
        .property<&Transform::lossyScale>("lossyScale")
        .property<&Transform::forward, &Transform::setForward>("forward")
        .property<&Transform::up, &Transform::setUp>("up")
        .property<&Transform::right, &Transform::setRight>("right")
        .property<&Transform::localPosition, &Transform::setLocalPosition>("localPosition")
        .property<&Transform::localRotation, &Transform::setLocalRotation>("localRotation")
        .property<&Transform::localEulerAngles, &Transform::setLocalEulerAngles>("localEulerAngles")
        .property<&Transform::localScale, &Transform::setLocalScale>("localScale")
        .property<&Extension::localForward, &Extension::setLocalForward>("localForward")
        .property<&Extension::localUp, &Extension::setLocalUp>("localUp")
        .property<&Extension::localRight, &Extension::setLocalRight>("localRight")
        .property<&Transform::localToWorldMatrix>("localToWorldMatrix")
        .property<&Transform::worldToLocalMatrix>("worldToLocalMatrix")
        .property<&Transform::hasChanged, &Transform::setHasChanged>("hasChanged")

        .method<&Transform::TransformPoint>("TransformPoint")
        .method<&Transform::TransformDirection>("TransformDirection")
        .method<&Transform::InverseTransformPoint>("InverseTransformPoint")
        .method<&Transform::InverseTransformDirection>("InverseTransformDirection")
        .method<&Extension::LocalRotationVector>("LocalRotationVector")
        .method<&Extension::LocalInverseRotationVector>("LocalInverseRotationVector")
        .method<&Transform::LookAt>("LookAt")
        .method<&Transform::Rotate>("Rotate")
        .method<&Transform::RotateAround>("RotateAround")
        .method<&Transform::Translate>("Translate")
        .method<&Transform::SetPositionAndRotation>("SetPositionAndRotation")

        .property<&Transform::parent, &Transform::setParent>("parent")
        .method<&Transform::SetParent>("SetParent")
        .property<&Transform::root>("root")
        .method<&Transform::IsChildOf>("IsChildOf")
        .property<&Transform::childCount>("childCount")
        .method<&Transform::childCount>("GetChildCount")
        .method<&Transform::GetChild>("GetChild")
        .method<&Transform::Find>("Find")
        .method<&Transform::DetachChildren>("DetachChildren")
        .method<&Transform::GetSiblingIndex>("GetSiblingIndex")
        .method<&Transform::SetSiblingIndex>("SetSiblingIndex")
        .method<&Transform::SetAsFirstSibling>("SetAsFirstSibling")
        .method<&Transform::SetAsLastSibling>("SetAsLastSibling");
}

} // namespace Bindings
