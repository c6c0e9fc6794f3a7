#include "engine/Engine.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

void Destroy(EngineObject* object) { EngineObject::Destroy(object); }
EngineObject* Instantiate(EngineObject* original) { return EngineObject::Instantiate(original); }
EngineObject* InstantiateEx(EngineObject* original, Vector3 position, Quaternion rotation) {
    return EngineObject::Instantiate(original, position, rotation);
}

} // namespace

ClassTable engineObject() {
    return Class<EngineObject>()
        .property<&EngineObject::name, &EngineObject::setName>("name")
        .property<&EngineObject::hideFlags, &EngineObject::setHideFlags>("hideFlags")
        .method<&EngineObject::GetInstanceID>("GetInstanceID")
        .method<&EngineObject::ToString>("ToString")
        .destroyer<&Destroy>("Destroy")
        .destroyer<&EngineObject::Destroy>("DestroyEx")
        .function<&EngineObject::DestroyImmediate>("DestroyImmediate")
        .function<&EngineObject::DontDestroyOnLoad>("DontDestroyOnLoad")
        .function<&Instantiate>("Instantiate")
        .function<&InstantiateEx>("InstantiateEx")
        .function<&EngineObject::FindObjectOfType>("FindObjectOfType")
        .function<&EngineObject::FindObjectsOfType>("FindObjectsOfType");
}

ClassTable behaviour() {
    return EngineClass<Behaviour>()
        .property<&Behaviour::enabled, &Behaviour::setEnabled>("enabled")
        .property<&Behaviour::isActiveAndEnabled>("isActiveAndEnabled");
}

// Without members, but scripts can ask for components by this name.
ClassTable scriptBehaviour() { return Class<ScriptBehaviour>(); }

ClassTable asyncOperation() {
    return Class<AsyncOperation>()
        .reflectOnly()
        .property<&AsyncOperation::isDone>("isDone")
        .property<&AsyncOperation::progress>("progress");
}

} // namespace Bindings
