/*
 * Builds the Lua class tables for scene nodes and components. Much of the node table is forwarded:
 * position, rotation and the like go to the node's transform, and a component in turn forwards
 * tags, messages and component lookups to its node. The free functions above the tables adapt
 * calls whose arguments need work first, such as a class name turned into a type or an optional
 * flag. The Require functions differ from the Get and Find ones in raising an error in the calling
 * script instead of giving back nothing. Event listeners are bound on the component side, through
 * the interface of components that have events.
 */
#include "bindings/Via.h"
#include "bindings/engine/TypeName.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/Primitives.h"
#include "engine/physics/Physics.h"
#include "host/lua/Class.h"
#include "host/lua/LuaOmbraEventHandler.h"
#include "host/scene/KZOmbraHelper.h"
#include "host/scene/OmbraDebugHelper.h"
#include "host/scene/OmbraExtensions.h"
#include "host/scene/RendererExtension.h"

#include <fmt/format.h>

using namespace LuaInterface;
using namespace OmbraEngine;
using namespace OmbraExtensions;
using KZOmbraHelper::FindChild;
using OmbraDebugHelper::FormatSceneNodePath;

namespace Bindings {

namespace {

// What the node takes over from its transform.
template <auto Member> constexpr auto transforms = via<&SceneNodeExtension::transformOf, Member>;

// The member pointer picks one coordinate at compile time: with the position at (1, 2, 3),
// &Vector3::y gives 2. The rows x, y and z have no setter, so a script moves a node by writing
// position as a whole.
template <float Vector3::*Coordinate> float positions(const SceneNode& go) {
    return SceneNodeExtension::transformOf(go).position().*Coordinate;
}

// And a component from its node.
SceneNode& nodeOf(const Component& component) { return *component.sceneNode(); }
// Takes members of SceneNode and also the free functions below that have a SceneNode& first, which
// is how both tables share one GetComponent. nodeOf dereferences the node unchecked, so the
// component must belong to one.
template <auto Member> constexpr auto nodes = via<&nodeOf, Member>;

// ---- Components by the names of their classes

using Components = std::vector<Component*>;

// TypeName does the step from the script's argument to a component type, so this function and the
// ones below only pass the result on. What a script may write for a type is decided there.
Component* AddComponent(SceneNode& go, TypeName type) { return go.AddComponent(type); }
// Can give null when the node has no such component; RequireComponent is the form that raises an
// error instead.
Component* GetComponent(SceneNode& go, TypeName type) { return go.GetComponent(type); }
Component* GetComponentInChildren(SceneNode& go, TypeName type) { return go.GetComponentInChildren(type); }
Component* GetComponentInParent(SceneNode& go, TypeName type) { return go.GetComponentInParent(type); }
Components GetComponents(SceneNode& go, TypeName type) { return go.GetComponents(type); }
Components GetComponentsInChildren(SceneNode& go, TypeName type, bool includeInactive) {
    return go.GetComponentsInChildren(type, includeInactive);
}
// The type is fixed, but the unused argument keeps its place so that includeInactive stays the
// third one on the stack, as in GetComponentsInChildren. A script still has to pass something
// before the flag.
Components GetAudioSourceInChildren(SceneNode& go, Unchecked<int> /*ignored*/, bool includeInactive) {
    return go.GetComponentsInChildren(AudioSource::Type, includeInactive);
}
Components GetComponentsInParent(SceneNode& go, TypeName type, bool includeInactive) {
    return go.GetComponentsInParent(type, includeInactive);
}

// ---- What must be there: the script that asks gets an error at its own line

SceneNode* RequireChild(SceneNode& go, std::string_view path, lua_State* L) {
    // The node is argument 1, so the path is at index 2. The check comes before the search, so
    // that a missing path isn't reported as a child that could not be found.
    checkText(L, 2); // nil is none
    if (SceneNode* child = FindChild(go, path)) return child;
    // Nothing is returned after this call, so raiseAtCaller must never come back; the same holds
    // wherever a function here ends with it.
    raiseAtCaller(L, fmt::format("RequireChild failed to find child with path: {}, on: {}", path,
                                 FormatSceneNodePath(go)));
}

Component* RequireComponent(SceneNode& go, std::string_view type, lua_State* L) {
    checkText(L, 2);
    // The name becomes a type before the node is asked. A name that the mapper doesn't know is
    // therefore its concern, and the message below is about a type the node lacks.
    if (Component* component = go.GetComponent(LuaStringToTypeMapper::RequireTypeByName(type)))
        return component;
    raiseAtCaller(L, fmt::format("RequireComponent failed to get component with type name: {}, on: {}", type,
                                 FormatSceneNodePath(go)));
}

Component* RequireChildComponent(SceneNode& go, std::string_view path, std::string_view type, lua_State* L) {
    // Both texts are checked before any search, so a bad type name is noticed even when the child
    // is missing too.
    checkText(L, 2);
    checkText(L, 3);
    SceneNode* child = FindChild(go, path);
    if (!child)
        raiseAtCaller(L, fmt::format("RequireChildComponent failed to find child with path: {}, on: {}", path,
                                     FormatSceneNodePath(go)));
    // Asks only the child that was found, not the nodes beneath it. child can't be null here,
    // because the branch above doesn't return.
    if (Component* component = child->GetComponent(LuaStringToTypeMapper::RequireTypeByName(type)))
        return component;
    // Names the child's path and not that of go, unlike the message above: the search got as far
    // as the child, and that is where the component is missing.
    raiseAtCaller(L, fmt::format("RequireChildComponent failed to get component with type name: {}, on: {}",
                                 type, FormatSceneNodePath(*child)));
}

// ---- Others

SceneNode* create(std::optional<std::string> name) { return SceneNode::Create(std::move(name)); }

// The null stands where SendMessage takes its value, so a script gives only the method's name and
// the options. Only the component table has this row, and it reaches the function through nodes.
void SendMessageEx(SceneNode& go, std::string_view method, SendMessageOptions options) {
    go.SendMessage(method, nullptr, options);
}

// Of the whole branch, unless a third argument says false. No layer is layer 0.
void SetLayer(SceneNode& go, lua_State* L) {
    // lua_tonumber yields 0 for nil or anything that isn't a number. For the third argument the
    // type is tested first, since lua_toboolean alone would read nil or a missing argument as
    // false. So SetLayer(5) and SetLayer(5, nil) change the branch, and SetLayer(5, false) changes
    // this node alone, as writing the layer property does.
    const int layer = toInteger<int>(lua_tonumber(L, 2));
    if (lua_isboolean(L, 3) && !lua_toboolean(L, 3))
        go.setLayer(layer);
    else
        KZOmbraHelper::SetComponentsLayer<Transform>(go, layer);
}

// Depth is the business of the scripts' own panels; they only expect the number back.
int BringUIPanelTopDepth(SceneNode&, lua_State* L) {
    // lua_isnumber also accepts text that reads as a number, so "12" passes and comes back as the
    // number 12. The node plays no part in the result.
    if (!lua_isnumber(L, 2)) raiseWithTraceback(L, "BringUIPanelTopDepth #2 must be a integer");
    return toInteger<int>(lua_tonumber(L, 2));
}

// ---- Listeners of a component that has events

using Event = LuaOmbraEventHandlerImpl::Event;

// The pointer from as turns into true or false. A script can ask this before it adds listeners, as
// the functions below accept only an owner with this interface.
bool IsLuaOmbraEventHandler(Component& component) { return as<ILuaOmbraEventHandler>(&component); }

void AddOmbraEventListener(ILuaOmbraEventHandler& owner, Object& event, LuaFunction listener) {
    // The event arrives as a plain Object, so its type is known only at run time. One of another
    // type throws, and the message names that type to help find the wrong argument.
    auto* known = as<Event>(&event);
    if (!known)
        throw ArgumentException("LuaOmbraEventHandler got unknown ombraEvent type: " +
                                event.type().ToString());
    // The listener is moved, so the handler takes over this reference to the Lua function.
    owner.GetLuaOmbraEventHandlerImpl().AddHandler(*known, std::move(listener));
}

bool RemoveOmbraEventListener(ILuaOmbraEventHandler& owner, Object& event, LuaFunction listener) {
    auto* known = as<Event>(&event);
    // An object that isn't an event of this kind gives false without touching the handler.
    // Removing is thus lenient where adding throws, and a script can tell from the result whether
    // something was removed.
    return known && owner.GetLuaOmbraEventHandlerImpl().RemoveHandler(*known, listener);
}

void RemoveOmbraEventListeners(ILuaOmbraEventHandler& owner) { owner.removeLuaListeners(); }

} // namespace

ClassTable sceneNode() {
    // Rows with transforms act on the node's transform, and a pair of them makes the property
    // writable. RemoveOmbraEventListeners stands in both tables with different targets: here it
    // goes to RemoveAllHandlersOf with the node, in the component table to the helper above with a
    // single owner. The factory takes an optional name, so a node can be created without one.
    return Class<SceneNode>()
        .property<&SceneNode::activeInHierarchy>("activeInHierarchy")
        .property<&SceneNode::activeSelf>("activeSelf")
        .property<&SceneNode::isStatic, &SceneNode::setStatic>("isStatic")
        .property<&SceneNode::layer, &SceneNode::setLayer>("layer")
        .property<&SceneNode::tag, &SceneNode::setTag>("tag")
        .property<&SceneNode::transform>("transform")
        .property<&SceneNode::scene>("scene")
        .method<&SceneNode::SendMessage>("SendMessage")
        .method<&SceneNode::SetActive>("SetActive")
        .method<&SceneNode::CompareTag>("CompareTag")
        .function<&SceneNode::Find>("Find")
        .function<&SceneNode::FindSceneNodesWithTag>("FindSceneNodesWithTag")
        .function<&SceneNode::FindWithTag>("FindWithTag")

        .property<&positions<&Vector3::x>>("x")
        .property<&positions<&Vector3::y>>("y")
        .property<&positions<&Vector3::z>>("z")
        .property<transforms<&Transform::position>, transforms<&Transform::setPosition>>("position")
        .property<transforms<&Transform::rotation>, transforms<&Transform::setRotation>>("rotation")
        .property<transforms<&Transform::eulerAngles>, transforms<&Transform::setEulerAngles>>("eulerAngles")
        .property<transforms<&Transform::lossyScale>>("lossyScale")
        .property<transforms<&Transform::forward>, transforms<&Transform::setForward>>("forward")
        .property<transforms<&Transform::up>, transforms<&Transform::setUp>>("up")
        .property<transforms<&Transform::right>, transforms<&Transform::setRight>>("right")
        .property<transforms<&Transform::localPosition>, transforms<&Transform::setLocalPosition>>(
            "localPosition")
        .property<transforms<&Transform::localRotation>, transforms<&Transform::setLocalRotation>>(
            "localRotation")
        .property<transforms<&Transform::localEulerAngles>, transforms<&Transform::setLocalEulerAngles>>(
            "localEulerAngles")
        .property<transforms<&Transform::localScale>, transforms<&Transform::setLocalScale>>("localScale")
        .property<transforms<&TransformExtension::localForward>,
                  transforms<&TransformExtension::setLocalForward>>("localForward")
        .property<transforms<&TransformExtension::localUp>, transforms<&TransformExtension::setLocalUp>>(
            "localUp")
        .property<transforms<&TransformExtension::localRight>,
                  transforms<&TransformExtension::setLocalRight>>("localRight")
        .property<transforms<&Transform::localToWorldMatrix>>("localToWorldMatrix")
        .property<transforms<&Transform::worldToLocalMatrix>>("worldToLocalMatrix")
        .property<transforms<&Transform::hasChanged>, transforms<&Transform::setHasChanged>>("hasChanged")

        .method<transforms<&Transform::TransformPoint>>("TransformPoint")
        .method<transforms<&Transform::TransformDirection>>("TransformDirection")
        .method<transforms<&Transform::InverseTransformPoint>>("InverseTransformPoint")
        .method<transforms<&Transform::InverseTransformDirection>>("InverseTransformDirection")
        .method<transforms<&Transform::LookAt>>("LookAt")
        .method<transforms<&Transform::RotateAround>>("RotateAround")
        .method<transforms<&Transform::Translate>>("Translate")
        .method<transforms<&Transform::SetPositionAndRotation>>("SetPositionAndRotation")

        .property<&SceneNodeExtension::parent, &SceneNodeExtension::setParent>("parent")
        .property<&SceneNodeExtension::root>("root")
        .property<transforms<&Transform::childCount>>("childCount")
        .method<transforms<&Transform::DetachChildren>>("DetachChildren")
        .method<&SceneNodeExtension::GetChild>("GetChild")
        .method<&SceneNodeExtension::SetParent>("SetParent")
        .method<&SceneNodeExtension::IsChildOf>("IsChildOf")
        .method<&SceneNodeExtension::InstantiateIntoParent>("InstantiateIntoParent")

        .method<&SceneNodeExtension::FindDirect>("FindDirect")
        .method<&SceneNodeExtension::FindInParentChildOf>("FindInParentChildOf")
        .method<&SceneNodeExtension::FindChildRecursively>("FindChildRecursively")
        .method<&SceneNodeExtension::FindChildDirect>("FindChildDirect")
        .method<&SceneNodeExtension::FindChildByPrefix>("FindChildByPrefix")
        .method<&RequireChild>("RequireChild")

        .method<&GetComponent>("GetComponent")
        .method<&AddComponent>("AddComponent")
        .method<&GetComponentInChildren>("GetComponentInChildren")
        .method<&GetComponentInParent>("GetComponentInParent")
        .method<&GetComponents>("GetComponents")
        .method<&GetComponentsInChildren>("GetComponentsInChildren")
        .method<&GetComponentsInParent>("GetComponentsInParent")
        .method<&GetAudioSourceInChildren>("GetAudioSourceInChildren")
        .method<&RequireComponent>("RequireComponent")
        .method<&RequireChildComponent>("RequireChildComponent")

        .function<&Physics::CreatePrimitive>("CreatePrimitive")
        .method<&SceneNodeExtension::RenderHide>("RenderHide")
        .method<&SceneNodeExtension::GetRenderersInChildren>("GetRenderersInChildren")
        .method<&SceneNodeExtension::GetMeshRenderersInChildren>("GetMeshRenderersInChildren")

        .method<&SetLayer>("SetLayer")
        .method<&BringUIPanelTopDepth>("BringUIPanelTopDepth")
        .method<&LuaOmbraEventHandlerImpl::RemoveAllHandlersOf>("RemoveOmbraEventListeners")
        .method<&LuaOmbraEventHandlerImpl::RemoveAllHandlersInChildren>("RemoveOmbraEventListenersInChildren")
        .factory<&create>();
}

ClassTable component() {
    // Lookups go through the component's node, so asking a component for a sibling gives the same
    // answer as asking the node. A change to one of the shared helpers, such as a further
    // argument, therefore shows in both tables. AddComponent and the Require functions are rows of
    // the node table only; a script reaches them through sceneNode.
    return EngineClass<Component>()
        .property<&Component::sceneNode>("sceneNode")
        .property<nodes<&SceneNode::tag>, nodes<&SceneNode::setTag>>("tag")
        .property<&Component::transform>("transform")
        .method<nodes<&SceneNode::CompareTag>>("CompareTag")
        .method<nodes<&SceneNode::SendMessage>>("SendMessage")
        .method<nodes<&SendMessageEx>>("SendMessageEx")
        .method<nodes<&GetComponent>>("GetComponent")
        .method<nodes<&GetComponentInChildren>>("GetComponentInChildren")
        .method<nodes<&GetComponentInParent>>("GetComponentInParent")
        .method<nodes<&GetComponentsInChildren>>("GetComponentsInChildren")
        .method<nodes<&GetComponents>>("GetComponents")
        .method<nodes<&GetComponentsInParent>>("GetComponentsInParent")
        .method<&IsLuaOmbraEventHandler>("IsLuaOmbraEventHandler")
        .function<&AddOmbraEventListener>("AddOmbraEventListener")
        .function<&RemoveOmbraEventListener>("RemoveOmbraEventListener")
        .function<&RemoveOmbraEventListeners>("RemoveOmbraEventListeners");
}

} // namespace Bindings
