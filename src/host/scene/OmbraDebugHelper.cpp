/*
 * Turns nodes and collections into text, and keeps a list of objects to see which are still alive.
 * The formatting functions only read what they are given. AddWeakReference and GetAllWeakLiveObjs
 * share the list `watched`, which holds its objects weakly and so doesn't prolong their lives.
 */
#include "host/scene/OmbraDebugHelper.h"

#include "engine/Engine.h"
#include "util/object/Array.h"
#include "util/object/Dictionary.h"
#include "util/object/List.h"

#include <fmt/format.h>

#include <algorithm>

namespace OmbraDebugHelper {

using OmbraEngine::SceneNode;

namespace {

// Writes a node before its children, two spaces further in per level.
void appendTree(std::string& text, const SceneNode* obj, int maxDepth, int depth) {
    text.append(2 * static_cast<std::size_t>(depth), ' ');
    if (isNull(obj)) {
        text += "(null)\n";
        return;
    }
    const OmbraEngine::Vector3 at = obj->transform()->position();
    text += fmt::format("{} (({:.1f}, {:.1f}, {:.1f}))\n", obj->name().value_or(""), at.x, at.y, at.z);
    // depth starts at 0 and only grows, so a maxDepth of -1 is never met and the whole tree is
    // written, while 0 stops after the first node.
    if (depth == maxDepth) return;
    for (const Ref<SceneNode>& child : obj->transform()->children())
        appendTree(text, child.get(), maxDepth, depth + 1);
}

std::vector<Weak<Object>> watched;

} // namespace

std::string FormatSceneNodePath(const SceneNode& obj) {
    std::string path = obj.name().value_or("");
    // Climbs from the node to its root and puts each name in front: "c", then "b/c", then "a/b/c".
    for (const OmbraEngine::Transform* above = obj.transform()->parent(); above; above = above->parent())
        path = above->name().value_or("") + "/" + path;
    return OmbraEngine::Engine::current().scenes.sceneCount() > 1 ? obj.scene().name() + "::" + path : path;
}

std::string FormatSceneNodeTree(const SceneNode* obj, int maxDepth) {
    std::string text;
    appendTree(text, obj, maxDepth, 0);
    return text;
}

std::string FormatCollection(const Object& collection) {
    std::string text;
    const auto addLines = [&text](const std::vector<Ref<Object>>& elements) {
        for (const Ref<Object>& element : elements) {
            if (!element.get()) throw NullReferenceException("an element of the collection is null");
            text += element->ToString() + "\n";
        }
    };
    // The kinds differ on null: an Array or a List throws at a null element, while a Dictionary
    // writes a null value as empty text, "[key, ]".
    if (const auto* array = dynamic_cast<const Array*>(&collection))
        addLines(array->elements());
    else if (const auto* list = dynamic_cast<const List*>(&collection))
        addLines(list->elements());
    else if (const auto* dictionary = dynamic_cast<const Dictionary*>(&collection))
        for (const auto& [key, value] : dictionary->entries())
            text += fmt::format("[{}, {}]\n", key->ToString(), value.get() ? value->ToString() : "");
    else
        throw ArgumentException(fmt::format("a {} is no collection", collection.type().fullName));
    return text;
}

void AddWeakReference(Object* obj) {
    OmbraEngine::Log::warning("AddWeakReference: " + (obj ? obj->ToString() : ""));
    // Compares by identity, so adding an object twice keeps one entry. An entry for null goes at
    // the next GetAllWeakLiveObjs.
    if (std::ranges::find(watched, obj, &Weak<Object>::get) == watched.end()) watched.emplace_back(obj);
}

std::vector<Object*> GetAllWeakLiveObjs() {
    // Asking also prunes the list: entries whose object is gone are removed for good. The pointers
    // returned own nothing, so don't keep them beyond the life of the objects.
    std::erase(watched, nullptr);
    std::vector<Object*> alive;
    for (const Weak<Object>& object : watched) alive.push_back(object.get());
    return alive;
}

} // namespace OmbraDebugHelper
