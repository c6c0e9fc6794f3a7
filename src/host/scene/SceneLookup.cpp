/*
 * Finds nodes below a given one by name, path or prefix. FindChildRecursively picks the kind of
 * search and hands over to FindChildDirect, which uses findBelow for the deep one. The same rules
 * stand in SceneNodeExtension of OmbraExtensions, so carry a change over to both.
 */
#include "host/scene/SceneLookup.h"

namespace SceneLookup {

using OmbraEngine::Transform;

namespace {

SceneNode* nodeOf(const Transform* transform) { return transform ? transform->sceneNode() : nullptr; }

// Goes depth first: a match deep below the first child wins over a nearer one below the second.
const Transform* findBelow(const Transform& from, std::string_view name) {
    if (const Transform* found = from.Find(name)) return found;
    for (const Ref<SceneNode>& child : from.children())
        if (const Transform* found = findBelow(*child->transform(), name)) return found;
    return nullptr;
}

} // namespace

SceneNode* FindChildDirect(SceneNode& go, std::string_view name, bool recursive) {
    const Transform& transform = *go.transform();
    if (name == ".") return &go;
    if (name == "..") return nodeOf(transform.parent());
    return nodeOf(recursive ? findBelow(transform, name) : transform.Find(name));
}

SceneNode* FindChildByPrefix(SceneNode& go, std::string_view prefix, bool recursive) {
    if (!prefix.data()) throw ArgumentNullException("prefix");
    for (const Ref<SceneNode>& child : go.transform()->children()) {
        if (child->name().value_or("").starts_with(prefix)) return child.get();
        // Without `recursive` only the direct children are compared.
        if (!recursive) continue;
        if (SceneNode* found = FindChildByPrefix(*child, prefix, true)) return found;
    }
    return nullptr;
}

SceneNode* FindChildRecursively(SceneNode& go, std::string_view name) {
    if (name.starts_with('/')) return nullptr;
    return FindChildDirect(go, name, name.find('/') == name.npos);
}

} // namespace SceneLookup
