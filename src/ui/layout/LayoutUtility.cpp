#include "ui/layout/LayoutUtility.h"

#include "engine/Engine.h"
#include "ui/layout/ILayout.h"

#include <algorithm>
#include <climits>

namespace OmbraEngine::UI {

namespace {

struct Wish {
    float size = 0;
    int priority = INT_MIN;

    // An element that can't win isn't asked: a text would have to be measured.
    void hear(ILayoutElement& element, float (ILayoutElement::*wish)()) {
        const int rank = element.layoutPriority();
        if (rank < priority) return;
        const float wished = (element.*wish)();
        if (wished >= 0 && (rank > priority || wished > size)) *this = {wished, rank};
    }
};

} // namespace

LayoutSizes LayoutUtility::sizesOf(const RectTransform& rectangle, Axis axis) {
    using E = ILayoutElement;
    const bool wide = axis == Axis::Horizontal;
    Wish min, preferred, flexible;
    forEach<E>(*rectangle.sceneNode(), [&](E& element) {
        min.hear(element, wide ? &E::minWidth : &E::minHeight);
        preferred.hear(element, wide ? &E::preferredWidth : &E::preferredHeight);
        flexible.hear(element, wide ? &E::flexibleWidth : &E::flexibleHeight);
    });
    return {min.size, std::max(min.size, preferred.size), flexible.size};
}

// In three steps, since each tells where the next lies: the node, its list of components, and these.
void LayoutUtility::fetchAhead(std::span<const Ref<SceneNode>> nodes, std::size_t current) {
    if (current + 18 >= nodes.size()) return;
    const auto fetch = [](const void* object, std::size_t size) {
        constexpr std::size_t cacheLine = 64;
        for (std::size_t at = 0; at < size + cacheLine; at += cacheLine)
            __builtin_prefetch(reinterpret_cast<const void*>(std::uintptr_t(object) + at));
    };
    fetch(nodes[current + 18].get(), sizeof(SceneNode));
    fetch(nodes[current + 12]->components().data(), 0);
    for (const Ref<Component>& component : nodes[current + 6]->components())
        fetch(component.get(), sizeof(RectTransform));
}

bool LayoutUtility::isScreenWide() {
    const Screen& screen = Engine::current().screen;
    return screen.width > screen.height;
}

} // namespace OmbraEngine::UI
