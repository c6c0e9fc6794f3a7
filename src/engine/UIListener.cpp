/*
 * Passes a notice to the listeners on one node or in a whole branch. Both ways gather the
 * components first and call them afterwards, so no list is walked while a listener may be changing
 * it. Since an earlier listener may have switched a later one off, tell() checks each component
 * right before its call.
 */
#include "engine/UIListener.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"

#include <functional>

namespace OmbraEngine {

void UIListener::tell(Component& component, Notice notice) {
    if (component.isActiveAndEnabled() && component.m_listener)
        guarded(component.type().fullName, std::bind_front(notice, component.m_listener));
}

void UIListener::tellNode(const SceneNode& node, Notice notice) {
    if (node.destroyed() || !node.transform()->m_hasListeners) return;
    std::vector<Component*> listeners; // one of them may add or destroy others
    listeners.reserve(node.components().size());
    for (const Ref<Component>& component : node.components())
        if (component->m_listener) listeners.push_back(component.get());
    for (Component* component : listeners) tell(*component, notice);
}

void UIListener::tellBranch(const SceneNode& node, Notice notice) {
    if (node.destroyed()) return;
    std::vector<Component*> listeners;
    const auto walk = [&](const auto& self, const SceneNode& at) -> void {
        // Ends the walk for everything below as well: without the flag there is no listener
        // further down, and below an inactive node nothing is active.
        if (!at.transform()->m_hasListeners || !at.activeInHierarchy()) return;
        for (const Ref<Component>& component : at.components())
            if (component->m_listener) listeners.push_back(component.get());
        for (const Ref<SceneNode>& child : at.transform()->children()) self(self, *child);
    };
    walk(walk, node);
    for (Component* component : listeners) tell(*component, notice);
}

} // namespace OmbraEngine
