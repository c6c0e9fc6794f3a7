/*
 * Detects templates that would clone each other without end. The search follows templates from
 * user to user, starting at the one about to be cloned, and reports a circle when it comes back to
 * that start.
 */
#include "host/scene/ITemplateUser.h"

#include "engine/SceneNode.h"

#include <fmt/format.h>
#include <unordered_set>

using OmbraEngine::Component;
using OmbraEngine::SceneNode;

// A template that lies within the one that is cloned leads nowhere new, if the user's clone uses its copy.
static bool leadsBackToItself(SceneNode& first) {
    std::vector<SceneNode*> open{&first};
    std::unordered_set<const SceneNode*> seen;
    while (!open.empty()) {
        const SceneNode& cloned = *open.back();
        open.pop_back();
        for (Component* component : cloned.GetComponentsInChildren(Component::Type, true)) {
            const auto* user = as<ITemplateUser>(component);
            SceneNode* next = user ? user->templateToClone() : nullptr;
            if (!next) continue;
            // The clone will use its own copy here, so this template adds no further step.
            if (user->cloneUsesCopy() && next->transform()->IsChildOf(cloned.transform())) continue;
            if (next == &first) return true;
            // Each template is queued once, which ends the search even when templates form a
            // circle that leaves out first.
            if (seen.insert(next).second) open.push_back(next);
        }
    }
    return false;
}

void refuseTemplateCircle(const Component& user, SceneNode& itsTemplate) {
    if (user.transform()->IsChildOf(itsTemplate.transform()) || leadsBackToItself(itsTemplate))
        throw InvalidOperationException(fmt::format("{} '{}' is a part of its own Template",
                                                    user.type().shortName(), user.name().value_or("")));
}
