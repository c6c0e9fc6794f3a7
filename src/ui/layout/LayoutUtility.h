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

// The part that a component plays now: null when it is switched off, or has none such. Where a class has it
// is remembered, since most of a layout's time would go into casts.
template <class Part> Part* partOf(Component& component) {
    static_assert(!std::is_base_of_v<Component, Part>, "a part is an interface beside the component");
    struct Known {
        const std::type_info* type;
        std::ptrdiff_t offset; // 0: it has none
    };
    static constinit std::vector<Known> classes;
    char* const address = reinterpret_cast<char*>(&component);
    for (const auto& [type, offset] : classes)
        if (type == &typeid(component))
            return offset && component.isActiveAndEnabled() ? reinterpret_cast<Part*>(address + offset)
                                                            : nullptr;
    Part* part = as<Part>(&component);
    classes.push_back({&typeid(component), part ? reinterpret_cast<char*>(part) - address : 0});
    return component.isActiveAndEnabled() ? part : nullptr;
}

// Calls `visit` with each component of the node that plays this part. It may add and destroy components.
template <class Part, class Visit> void forEach(const SceneNode& node, Visit visit) {
    for (std::size_t i = 1; i < node.components().size(); ++i) // the first is the transform
        if (Part* part = partOf<Part>(*node.components()[i])) visit(*part);
}

template <class Part> bool has(const SceneNode& node) {
    bool found = false;
    forEach<Part>(node, [&](Part&) { found = true; });
    return found;
}

// A long list doesn't fit into the processor's cache: has the entries after this one loaded ahead of need.
void fetchAhead(std::span<const Ref<SceneNode>> nodes, std::size_t current);

// Calls `visit` with each child that is active and has a rectangle, and with that. It may change the tree.
template <class Visit> void forEachChild(const SceneNode& node, Visit visit) {
    const std::vector<Ref<SceneNode>>& children = node.transform()->children();
    for (std::size_t i = 0; i < children.size(); ++i) {
        fetchAhead(children, i);
        const SceneNode& child = *children[i];
        if (RectTransform* rectangle = child.activeInHierarchy() ? child.transform()->asRect() : nullptr)
            visit(child, *rectangle);
    }
}

} // namespace LayoutUtility

} // namespace OmbraEngine::UI
