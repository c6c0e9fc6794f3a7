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

bool LayoutUtility::isScreenWide() {
    const Screen& screen = Engine::current().screen;
    return screen.width > screen.height;
}

} // namespace OmbraEngine::UI
