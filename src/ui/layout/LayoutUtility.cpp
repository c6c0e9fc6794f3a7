/*
 * Answers what a node asks for along an axis, by letting its layout elements compete separately
 * for the minimum, the preferred and the flexible size. Also holds the loading ahead for walks
 * over long child lists, and the test for a wide screen.
 */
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

    void hear(float wished, int rank) {
        // A negative size means no wish. After 50 at priority 0, a 30 at priority 1 wins, then a
        // 40 at priority 1, while -1 at priority 2 changes nothing.
        if (wished >= 0 && (rank > priority || (rank == priority && wished > size))) *this = {wished, rank};
    }
};

} // namespace

LayoutSizes LayoutUtility::sizesOf(const RectTransform& rectangle, Axis axis) {
    const bool wide = axis == Axis::Horizontal;
    Wish min, preferred, flexible;
    forEach<ILayoutElement>(*rectangle.sceneNode(), [&](ILayoutElement& element) {
        const int rank = element.layoutPriority();
        min.hear(wide ? element.minWidth() : element.minHeight(), rank);
        // An element ranked below the current winner could not win anyway.
        if (rank >= preferred.priority) // or a text would be measured in vain
            preferred.hear(wide ? element.preferredWidth() : element.preferredHeight(), rank);
        flexible.hear(wide ? element.flexibleWidth() : element.flexibleHeight(), rank);
    });
    return {min.size, std::max(min.size, preferred.size), flexible.size};
}

// In three steps, since each tells where the next lies: the node, its list of components, and these.
void LayoutUtility::fetchAhead(std::span<const Ref<SceneNode>> nodes, std::size_t current) {
    constexpr std::size_t step = 6, cacheLine = 64; // entries, bytes
    // The farthest look is 18 entries ahead, so lists of up to 18 load nothing, nor do the last 18
    // entries of longer ones.
    if (current + 3 * step >= nodes.size()) return;
    const auto fetch = [](const void* object, std::size_t size) {
        // Runs one line past the size, because an object may begin in the middle of a line. A size
        // of 0 still loads one line.
        for (std::size_t at = 0; at < size + cacheLine; at += cacheLine)
            __builtin_prefetch(reinterpret_cast<const void*>(std::uintptr_t(object) + at));
    };
    fetch(nodes[current + 3 * step].get(), sizeof(SceneNode));
    // This reads the node itself, which was requested six entries earlier; the components below
    // were likewise prepared by this line.
    fetch(nodes[current + 2 * step]->components().data(), 0);
    for (const Ref<Component>& component : nodes[current + step]->components())
        fetch(component.get(), sizeof(RectTransform));
}

bool LayoutUtility::isScreenWide() {
    const Screen& screen = Engine::current().screen;
    return screen.width > screen.height;
}

} // namespace OmbraEngine::UI
