/*
 * Gives each engine object an id and a place in a registry, and builds searching, cloning and
 * destroying on top of that. Destroying turns an object into a shell through die(), while its
 * entry leaves the registry only with the destructor, so searches have to skip shells. Destroy
 * hands the object to the running engine, whose frame later calls DestroyImmediate. Accessors
 * check for a shell first and throw.
 */
#include "engine/EngineObject.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "util/object/Field.h"

#include <map>

namespace OmbraEngine {

constinit TypeInfo EngineObject::Type{describe<EngineObject, Object>("OmbraEngine.Object")};

std::span<const Field> EngineObject::fields() {
    static constexpr Field all[]{
        stored<&EngineObject::setName>("name"),
        stored<&EngineObject::m_hideFlags>("hideFlags"),
    };
    return all;
}

namespace {

std::int32_t lastId = 0;

// By id, which is the order of their creation. Never freed: objects may outlive the program's main part.
std::map<std::int32_t, EngineObject*>& allObjects() {
    static auto& objects = *new std::map<std::int32_t, EngineObject*>;
    return objects;
}

// Called before anything is queued or destroyed, so the exception reaches whoever asked rather
// than the end of a frame.
void checkIsNoTransform(const EngineObject& object) {
    if (object.type().is(Transform::Type)) throw InvalidOperationException("a transform goes with its node");
}

} // namespace

// Ids start at 1 and rise, so the new entry belongs at the end of the map, and the hint spares a
// search.
EngineObject::EngineObject() : m_id(++lastId) { allObjects().emplace_hint(allObjects().end(), m_id, this); }

// Delegating first gives the copy an id and a registry entry of its own.
EngineObject::EngineObject(const EngineObject& other) : EngineObject() { *this = other; }

// The id and the asset mark are left alone: a copy of an asset is not itself an asset, and can be
// destroyed without special leave.
EngineObject& EngineObject::operator=(const EngineObject& other) {
    m_hideFlags = other.m_hideFlags;
    m_name = other.m_name;
    return *this;
}

EngineObject::~EngineObject() { allObjects().erase(m_id); }

void EngineObject::throwDestroyed() const {
    throw NullReferenceException("the " + std::string(type().fullName) + " was destroyed");
}

const std::optional<std::string>& EngineObject::name() const {
    checkAlive();
    return m_name;
}

void EngineObject::setName(std::optional<std::string> name) {
    checkAlive();
    m_name = std::move(name);
}

int EngineObject::hideFlags() const {
    checkAlive();
    return m_hideFlags;
}

void EngineObject::setHideFlags(int flags) {
    checkAlive();
    m_hideFlags = flags;
}

std::string EngineObject::ToString() const {
    // Must come first, as name() throws for a shell. An object without a name gives just a space
    // and the type in brackets.
    if (destroyed()) return "null";
    return name().value_or("") + " (" + std::string(type().fullName) + ")";
}

void EngineObject::Destroy(EngineObject* object, float delay) {
    if (isNull(object)) return;
    checkIsNoTransform(*object);
    Engine::current().destroyLater(*object, delay);
}

void EngineObject::DestroyImmediate(EngineObject* object, bool allowDestroyingAssets) {
    if (isNull(object)) return;
    checkIsNoTransform(*object);
    // A refusal is logged, not thrown, so the caller goes on with the asset intact.
    if (object->m_isAsset && !allowDestroyingAssets)
        Log::error(object->ToString() + " is an asset and was not destroyed: others may use it");
    else
        object->die();
}

SceneNode* EngineObject::nodeOf(EngineObject* object) {
    const Component* component = as<Component>(object);
    return component ? component->sceneNode() : as<SceneNode>(object);
}

void EngineObject::DontDestroyOnLoad(EngineObject* object) {
    if (isNull(object)) return;
    const SceneNode* node = nodeOf(object);
    if (!node || !node->scene().IsValid()) return; // assets belong to no scene
    SceneManager& scenes = Engine::current().scenes;
    scenes.MoveSceneNodeToScene(node->transform()->root()->sceneNode(), scenes.survivors());
}

EngineObject* EngineObject::Instantiate(EngineObject* original) { return clone(original, nullptr, {}); }

EngineObject* EngineObject::Instantiate(EngineObject* original, Vector3 position, Quaternion rotation) {
    return clone(original, nullptr,
                 [&](Transform& copy, const Transform&) { copy.SetPositionAndRotation(position, rotation); });
}

EngineObject* EngineObject::Instantiate(EngineObject* original, Transform* parent,
                                        bool instantiateInWorldSpace) {
    // Without a parent the flag has no effect, and the copy is placed as in a plain Instantiate.
    if (isNull(parent)) return Instantiate(original);
    // Take an original at x = 2 without a parent, and a new parent at x = 5, neither turned nor
    // scaled: the local pose puts the clone at 7 in the world, the world pose below keeps it at 2.
    if (!instantiateInWorldSpace) return clone(original, parent, {});
    return clone(original, parent, [](Transform& copy, const Transform& from) {
        copy.SetPositionAndRotation(from.position(), from.rotation());
    });
}

std::vector<EngineObject*> EngineObject::FindObjectsOfTypeAll(const TypeInfo* type) {
    if (!type) throw ArgumentNullException("type");
    std::vector<EngineObject*> found;
    // The map runs by id, so the oldest objects come first in the result.
    for (const auto& [id, object] : allObjects())
        if (!object->destroyed() && object->type().is(*type)) found.push_back(object);
    return found;
}

std::vector<EngineObject*> EngineObject::FindObjectsOfType(const TypeInfo* type) {
    std::vector<EngineObject*> found = FindObjectsOfTypeAll(type);
    std::erase_if(found, [](const EngineObject* object) { return !object->loadedAndActive(); });
    return found;
}

EngineObject* EngineObject::FindObjectOfType(const TypeInfo* type) {
    const std::vector<EngineObject*> found = FindObjectsOfType(type);
    // The first is the one with the lowest id, so the oldest match wins.
    return found.empty() ? nullptr : found.front();
}

} // namespace OmbraEngine
