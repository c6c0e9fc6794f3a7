#pragma once

#include "engine/RectTransform.h"
#include "engine/SceneNode.h"

#include <typeinfo>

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

// as<Part>, remembered for each class: most of a layout's time would go into casts.
template <class Part> Part* partOf(Component& component) {
    struct Known {
        const std::type_info* type = nullptr;
        std::ptrdiff_t offset = 0; // of the part in the component; 0: it has none
    };
    static std::array<Known, 61> classes;
    char* const address = reinterpret_cast<char*>(&component);
    Known& known = classes[std::uintptr_t(&typeid(component)) % classes.size()];
    if (known.type != &typeid(component)) {
        char* const part = reinterpret_cast<char*>(as<Part>(&component));
        known = {&typeid(component), part ? part - address : 0};
    }
    return known.offset ? reinterpret_cast<Part*>(address + known.offset) : nullptr;
}

// Calls `visit` with each component of the node that plays this part. It may add and destroy components.
template <class Part, class Visit> void forEach(const SceneNode& node, Visit visit) {
    for (std::size_t i = 1; i < node.components().size(); ++i) { // the first is the transform
        Component* component = node.components()[i].get();
        if (Part* part = component->isActiveAndEnabled() ? partOf<Part>(*component) : nullptr) visit(*part);
    }
}

// A long list doesn't fit into the processor's cache: has the entries after this one loaded ahead of need.
void fetchAhead(std::span<const Ref<SceneNode>> nodes, std::size_t current);

// Calls `visit` with each child that is active and has a rectangle. It may change the tree.
template <class Visit> void forEachChild(const SceneNode& node, Visit visit) {
    for (std::size_t i = 0; !node.destroyed() && i < node.transform()->children().size(); ++i) {
        fetchAhead(node.transform()->children(), i);
        const SceneNode& child = *node.transform()->children()[i];
        if (child.activeInHierarchy() && child.transform()->asRect()) visit(child);
    }
}

template <class Part> bool has(const SceneNode& node) {
    bool found = false;
    forEach<Part>(node, [&](Part&) { found = true; });
    return found;
}

} // namespace LayoutUtility

} // namespace OmbraEngine::UI
