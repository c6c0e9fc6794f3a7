/*
 * Works out how faded and locked a node is by walking from it up to the root and combining the
 * groups on the way. Nothing is cached here: tellBelow() only notifies the listeners on the
 * branch, and effectOn() computes the result afresh.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/SceneNode.h"
#include "engine/UIListener.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo CanvasGroup::Type{describe<CanvasGroup, Component>("OmbraEngine.CanvasGroup")};

std::span<const Field> CanvasGroup::fields() {
    static constexpr Field all[]{
        stored<&CanvasGroup::alpha, &CanvasGroup::setAlpha>("alpha"),
        stored<&CanvasGroup::setInteractable>("interactable"),
        stored<&CanvasGroup::setBlocksRaycasts>("blocksRaycasts"),
        stored<&CanvasGroup::setIgnoreParentGroups>("ignoreParentGroups"),
    };
    return all;
}

CanvasGroup::Effect CanvasGroup::effectOn(const SceneNode& node) {
    Effect sum;
    for (const SceneNode* at = &node; at; at = at->parent()) {
        bool isLast = false;
        for (const CanvasGroup* group : at->GetComponents<CanvasGroup>()) {
            if (group->hasLeft()) continue;
            sum.alpha *= group->alpha();
            sum.interactable &= group->interactable();
            sum.blocksRaycasts &= group->blocksRaycasts();
            isLast |= group->ignoreParentGroups();
        }
        // Tested after the inner loop, so every group on this node still counts. With alpha 0.5
        // here and 0.5 above, the result is 0.25, or 0.5 if a group here ignores its parents.
        if (isLast) break;
    }
    return sum;
}

void CanvasGroup::tellBelow() const {
    UIListener::tellBranch(*sceneNode(), &UIListener::onCanvasGroupChanged);
}

} // namespace OmbraEngine
