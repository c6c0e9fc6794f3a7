/*
 * Hands out numbered nodes under one root, which is made on first use. A node's number sets both
 * its name and its depth below the origin, and comes from the names already there, so there is no
 * counter to keep or reset.
 */
#include "ui/views/ModelViewManager.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/StopGameCleaner.h"
#include "util/ParseNumber.h"

#include <fmt/format.h>

namespace OmbraEngine::UI {

namespace {

Weak<SceneNode> m_UImodelRoot;

const bool modelRootIsCleared = StopGameCleaner::Register(ModelViewManager::ClearStaticState);

} // namespace

SceneNode* ModelViewManager::GetUIModelRoot() {
    if (!m_UImodelRoot) {
        m_UImodelRoot = SceneNode::Create("UI Model Root");
        m_UImodelRoot->setLayer(Engine::current().layers.NameToLayer("UI_Model_1"));
        EngineObject::DontDestroyOnLoad(m_UImodelRoot.get());
    }
    return m_UImodelRoot.get();
}

SceneNode* ModelViewManager::GetNewUIModelNode() {
    constexpr std::string_view prefix = "UIModel_";
    Transform* root = GetUIModelRoot()->transform();
    // The highest number counts, not how many there are: beside UIModel_1 and UIModel_3 the new
    // node is UIModel_4, at -400. A suffix that is no number counts as 0.
    std::int64_t last = 0;
    for (const Ref<SceneNode>& child : root->children())
        if (const std::optional<std::string>& name = child->name(); name && name->starts_with(prefix))
            last = std::max<std::int64_t>(last, parseNumber<int>(name->substr(prefix.size())).value_or(0));

    SceneNode* node = SceneNode::Create(fmt::format("{}{}", prefix, last + 1));
    node->transform()->setPosition({0, -100 * float(last + 1), 0});
    // With true the node keeps the world position just set, wherever the root is.
    node->transform()->SetParent(root, true);
    return node;
}

void ModelViewManager::ClearStaticState() {
    EngineObject::Destroy(std::exchange(m_UImodelRoot, nullptr).get());
}

} // namespace OmbraEngine::UI
