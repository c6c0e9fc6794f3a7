/*
 * Hands out instances of a template and takes them back as children of its own node, so that
 * scrolling can use them again.
 */
#include "ui/root/ScrollElementCache.h"

#include "engine/SceneNode.h"

using OmbraEngine::SceneNode;

constinit TypeInfo ScrollElementCache::Type{
    describe<ScrollElementCache, ScriptBehaviour>("ScrollElementCache")};

SceneNode* ScrollElementCache::GetViewInstance() const {
    if (transform()->childCount() > 0) return transform()->children().front().get();
    if (!m_template) return nullptr;
    auto* instance = static_cast<SceneNode*>(Instantiate(m_template.get()));
    instance->setName(name());
    return instance;
}

void ScrollElementCache::AddViewInstanceCache(SceneNode& instance) {
    // Switching it off can run scripts that destroy the instance or this pool, so both are checked
    // again before it is moved.
    if (!instance.destroyed()) instance.SetActive(false);
    if (instance.destroyed() || destroyed()) return;
    instance.setName(name());
    instance.transform()->SetParent(transform(), false);
}
