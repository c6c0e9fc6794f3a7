#pragma once

#include "engine/ScriptBehaviour.h"

// A pool of instances of one template. They are the children of its node, which is inactive, and are all
// named after that.
class ScrollElementCache final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using SceneNode = OmbraEngine::SceneNode;
    Weak<SceneNode> m_template;

    // The first one, which stays in the pool until it gets another parent. Else a new one at the root of the
    // scene; null when the template is gone.
    SceneNode* GetViewInstance() const;
    void AddViewInstanceCache(SceneNode& instance);
};
