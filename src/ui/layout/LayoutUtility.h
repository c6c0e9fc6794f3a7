#pragma once

#include "engine/RectTransform.h"
#include "engine/SceneNode.h"

namespace OmbraEngine::UI {

// The room that is asked for along one axis.
struct LayoutSizes {
    float min = 0, preferred = 0, flexible = 0;
};

namespace LayoutUtility {

// What the layout elements of a node ask for together. For each size the highest priority with a wish wins,
// among equals the larger wish. The preferred size is at least the minimum.
LayoutSizes sizesOf(const RectTransform& rectangle, Axis axis);

bool isScreenWide(); // wider than high

// Calls `visit` with each component of the node that plays this part. It may add and destroy components.
template <class Part, class Visit> void forEach(const SceneNode& node, Visit visit) {
    for (std::size_t i = 1; i < node.components().size(); ++i) { // the first is the transform
        Component* component = node.components()[i].get();
        if (Part* part = component->isActiveAndEnabled() ? as<Part>(component) : nullptr) visit(*part);
    }
}

template <class Part> bool has(const SceneNode& node) {
    bool found = false;
    forEach<Part>(node, [&](Part&) { found = true; });
    return found;
}

} // namespace LayoutUtility

} // namespace OmbraEngine::UI
