/*
 * Gives scripts shorthand for local axes and for moving through the node tree. The axis functions
 * go through the local rotation alone. The tree functions take nodes, do the work on their
 * transforms and turn the result back into a node with nodeOf, which passes null on. Those that go
 * through transformOf throw for a destroyed node; the searches that use go.transform() directly
 * don't make that test.
 */
#include "host/scene/OmbraExtensions.h"

#include "host/scene/Alive.h"

namespace OmbraExtensions {

using OmbraEngine::EngineObject;
using OmbraEngine::Quaternion;

namespace TransformExtension {

Vector3 localForward(const Transform& self) { return LocalRotationVector(self, Vector3::forward()); }
Vector3 localUp(const Transform& self) { return LocalRotationVector(self, Vector3::up()); }
Vector3 localRight(const Transform& self) { return LocalRotationVector(self, Vector3::right()); }

void setLocalForward(Transform& self, Vector3 direction) {
    alive(self).setLocalRotation(Quaternion::LookRotation(direction));
}
void setLocalUp(Transform& self, Vector3 direction) {
    // Only the up axis is asked for, so a forward direction set before is not kept.
    alive(self).setLocalRotation(Quaternion::FromToRotation(Vector3::up(), direction));
}
void setLocalRight(Transform& self, Vector3 direction) {
    alive(self).setLocalRotation(Quaternion::FromToRotation(Vector3::right(), direction));
}

// Takes a vector from the transform's own axes to its parent's. Position and scale play no part,
// and LocalInverseRotationVector leads back.
Vector3 LocalRotationVector(const Transform& self, Vector3 vec) { return alive(self).localRotation() * vec; }
Vector3 LocalInverseRotationVector(const Transform& self, Vector3 vec) {
    return alive(self).localRotation().inverse() * vec;
}

} // namespace TransformExtension

namespace SceneNodeExtension {

namespace {
SceneNode* nodeOf(const Transform* transform) { return transform ? transform->sceneNode() : nullptr; }

// Tries the direct children first, then goes to the bottom of one child before the next. With
// "A/X/Key" and "B/Key" below `from`, "Key" gives the one under A, although the other is less
// deep. `from` itself is not matched.
const Transform* findBelow(const Transform& from, std::string_view name) {
    if (const Transform* found = from.Find(name)) return found;
    for (const Ref<SceneNode>& child : from.children())
        if (const Transform* found = findBelow(*child->transform(), name)) return found;
    return nullptr;
}
} // namespace

Transform& transformOf(const SceneNode& go) {
    return go.destroyed() ? throw ArgumentNullException("go: the node was destroyed") : *go.transform();
}

SceneNode* parent(const SceneNode& go) { return nodeOf(transformOf(go).parent()); }
void setParent(SceneNode& go, SceneNode* parent) { SetParent(go, parent, true); }
void SetParent(SceneNode& go, SceneNode* parentObj, bool worldPositionStays) {
    // A null or destroyed parent becomes nullptr, which leaves the node without a parent.
    transformOf(go).SetParent(isNull(parentObj) ? nullptr : parentObj->transform(), worldPositionStays);
}
SceneNode* root(const SceneNode& go) { return nodeOf(transformOf(go).root()); }
SceneNode* GetChild(const SceneNode& go, int index) { return nodeOf(transformOf(go).GetChild(index)); }
bool IsChildOf(const SceneNode& go, const SceneNode* parentObj) {
    // Fetched before the test of parentObj, so that a destroyed `go` throws even when parentObj is
    // null.
    const Transform& transform = transformOf(go);
    return !isNull(parentObj) && transform.IsChildOf(parentObj->transform());
}
SceneNode* FindDirect(const SceneNode& go, std::string_view namePath) {
    return nodeOf(transformOf(go).Find(namePath));
}

SceneNode* FindChildDirect(SceneNode& go, std::string_view name, bool recursive) {
    const Transform& transform = *go.transform();
    // Both special names are settled before the search, so `recursive` doesn't matter for them.
    // ".." on a root gives null.
    if (name == ".") return &go;
    if (name == "..") return nodeOf(transform.parent());
    return nodeOf(recursive ? findBelow(transform, name) : transform.Find(name));
}

SceneNode* FindChildByPrefix(SceneNode& go, std::string_view prefix, bool recursive) {
    // Tells a view without data from one of length 0. The latter is accepted and matches the first
    // child, since every name starts with it.
    if (!prefix.data()) throw ArgumentNullException("prefix");
    for (const Ref<SceneNode>& child : go.transform()->children()) {
        if (child->name().value_or("").starts_with(prefix)) return child.get();
        if (!recursive) continue;
        if (SceneNode* found = FindChildByPrefix(*child, prefix, true)) return found;
    }
    return nullptr;
}

SceneNode* FindChildRecursively(SceneNode& go, std::string_view name) {
    if (name.starts_with('/')) return nullptr;
    // A name with "/" is a path and is tried from `go` only: "Body/Arm" must start at a direct
    // child, while "Arm" is searched for at any depth.
    return FindChildDirect(go, name, name.find('/') == name.npos);
}

SceneNode* FindInParentChildOf(SceneNode& go, const SceneNode& parent) {
    // Climbs until the next step up would be `parent`. In a/b/c, starting at c with a as `parent`,
    // it stops at b. A direct child gives itself; if `parent` isn't above `go`, the climb runs
    // past the root and gives null.
    const Transform *at = &transformOf(go), *wanted = parent.transform();
    while (at && at->parent() != wanted) at = at->parent();
    return nodeOf(at);
}

SceneNode* InstantiateIntoParent(SceneNode& original, const SceneNode& parent, bool instantiateInWorldSpace) {
    return static_cast<SceneNode*>(
        EngineObject::Instantiate(&original, parent.transform(), instantiateInWorldSpace));
}

} // namespace SceneNodeExtension

} // namespace OmbraExtensions
