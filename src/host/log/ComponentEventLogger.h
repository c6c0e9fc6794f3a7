#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/UIListener.h"

// Logs what happens to its node, and from where in the scripts: for finding out who moves or destroys it.
class ComponentEventLogger final : public OmbraEngine::ScriptBehaviour, public OmbraEngine::UIListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void Awake() override { log("Awake"); }
    void Start() override { log("Start"); }
    void OnEnable() override;
    void OnDisable() override { log("OnDisable"); }
    void OnDestroy() override { log("OnDestroy"); }
    void onChildrenChanged() override;
    void onParentChanged() override;

private:
    void log(std::string_view event) const;

    // A listener also hears of the nodes above, and of children that are only switched on or off.
    const OmbraEngine::SceneNode* m_parent = nullptr;
    std::size_t m_childCount = 0;
};
