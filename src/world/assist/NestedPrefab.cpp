/*
 * Replaces a reference to a template with a clone of it below the component's node. Generate
 * serves one component, while RecursiveGenerate goes through a branch and then down into each
 * clone that it has just made.
 */
#include "world/assist/NestedPrefab.h"

#include "engine/Log.h"
#include "util/Utf8.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

namespace OmbraAssist {

constinit TypeInfo NestedPrefab::Type{describe<NestedPrefab, ScriptBehaviour>("OmbraAssist.NestedPrefab")};

std::span<const Field> NestedPrefab::fields() {
    static constexpr Field all[]{
        stored<&NestedPrefab::prefab>("prefab"),
        stored<&NestedPrefab::m_prefabInstance>("m_prefabInstance"),
    };
    return all;
}

void NestedPrefab::Generate() {
    if (!templateToClone()) return;
    // Keeps the template alive through the cloning, after prefab has let go of it.
    const Ref<SceneNode> original = prefab;
    try {
        refuseTemplateCircle(*this, *original);
    } catch (const InvalidOperationException& circle) {
        prefab = nullptr;
        return Log::error(circle.message());
    }
    // From here on templateToClone gives null, so another Generate does nothing, even after Clear,
    // until prefab is set again.
    prefab = nullptr;
    const std::string cloneName = utf8::toLower(original->name().value_or(""));
    m_prefabInstance = static_cast<SceneNode*>(Instantiate(original.get(), transform(), false));
    if (m_prefabInstance) m_prefabInstance->setName(cloneName);
}

// A clone that was there before is a part of the branch already.
void NestedPrefab::RecursiveGenerate(SceneNode& go) {
    for (NestedPrefab* nested : go.GetComponentsInChildren<NestedPrefab>(true)) {
        if (!nested->templateToClone()) continue;
        nested->Generate();
        // There is no clone if the template was refused as a circle.
        if (nested->m_prefabInstance) RecursiveGenerate(*nested->m_prefabInstance);
    }
}

void NestedPrefab::Clear() { DestroyImmediate(std::exchange(m_prefabInstance, {}).get()); }

} // namespace OmbraAssist
