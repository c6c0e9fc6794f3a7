/*
 * Finds or makes one shared component and holds it weakly, so that the next call after its node is
 * destroyed gets another.
 */
#include "host/tasks/KZRuntime.h"

#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"

using OmbraEngine::SceneNode;

constinit TypeInfo KZRuntime::Type{describe<KZRuntime, OmbraEngine::ScriptBehaviour>("KZRuntime")};

namespace {

Weak<KZRuntime>& instance() {
    static Weak<KZRuntime> component;
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register(&KZRuntime::ClearStaticState);
    return component;
}

} // namespace

KZRuntime* KZRuntime::Instance() {
    if (!instance()) {
        SceneNode* node = SceneNode::Find("/KZFunction");
        if (!node) node = SceneNode::Create("KZRuntime");
        instance() = node->getOrAddComponent<KZRuntime>();
    }
    return instance().get();
}

void KZRuntime::ClearStaticState() {
    // The whole node goes, also when it is a "KZFunction" that was found rather than made here.
    if (instance()) DestroyImmediate(instance()->sceneNode());
}
