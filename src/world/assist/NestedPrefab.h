#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"
#include "host/scene/ITemplateUser.h"

namespace OmbraAssist {

// Puts a clone of another template below its node as soon as it wakes, and then lets go of that template. One
// that contains itself is refused, with an error in the log.
class NestedPrefab final : public OmbraEngine::ScriptBehaviour, public ITemplateUser {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using SceneNode = OmbraEngine::SceneNode;

    Ref<SceneNode> prefab;

    void Generate(); // unless it has its clone
    void Clear();    // destroys the clone at once
    // All on and below the node, asleep or not, and in their clones.
    static void RecursiveGenerate(SceneNode& go);

    void Awake() override { Generate(); }
    SceneNode* templateToClone() const override {
        return prefab && !m_prefabInstance ? prefab.get() : nullptr;
    }
    bool cloneUsesCopy() const override { return false; }

protected:
    void letGo() override { prefab = nullptr; }

private:
    Weak<SceneNode> m_prefabInstance;
};

} // namespace OmbraAssist
