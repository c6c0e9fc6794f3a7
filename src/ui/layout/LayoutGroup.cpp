/*
 * Supplies what the concrete groups share: which children take part, how much room the padding
 * leaves, and where a block starts. A group asks members() for its children, works with
 * innerSize() and startOf(), and hands each result to place(). Padding may be null, and then
 * counts as 0 throughout.
 */
#include "ui/layout/LayoutGroup.h"

#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo LayoutGroup::Type{
    describe<LayoutGroup, EventSystems::UIBehaviour>("OmbraEngine.UI.LayoutGroup")};

std::span<const Field> LayoutGroup::fields() {
    static constexpr Field all[]{
        stored<&LayoutGroup::m_padding>("padding"),
        stored<&LayoutGroup::m_childAlignment>("childAlignment"),
    };
    return all;
}

bool LayoutGroup::isIgnored(const SceneNode& child) {
    // One ignorer that says yes is enough, whatever others on the node say.
    bool ignored = false;
    LayoutUtility::forEach<ILayoutIgnorer>(
        child, [&](const ILayoutIgnorer& ignorer) { ignored |= ignorer.ignoreLayout(); });
    return ignored;
}

// Collected anew at each call, so a group that needs the list twice should keep the result.
std::vector<RectTransform*> LayoutGroup::members() const {
    std::vector<RectTransform*> members;
    LayoutUtility::forEachChild(*sceneNode(), [&](const SceneNode& child, RectTransform& rectangle) {
        if (!isIgnored(child)) members.push_back(&rectangle);
    });
    return members;
}

float LayoutGroup::paddingAlong(Axis axis) const {
    if (!m_padding) return 0;
    return float(axis == Axis::Horizontal ? m_padding->horizontal() : m_padding->vertical());
}

float LayoutGroup::innerSize(Axis axis) const {
    return along(axis, rectTransform()->size()) - paddingAlong(axis);
}

float LayoutGroup::startOf(Axis axis, float spare) const {
    const int margin = !m_padding ? 0 : axis == Axis::Horizontal ? m_padding->left : m_padding->top;
    // With a margin of 10, 60 to spare and a share of 0.5 the start is 10 + 30 = 40. If the
    // content is too big the spare room is negative, and the start moves out past the margin by
    // its share.
    return float(margin) + spare * along(axis, shareBefore(m_childAlignment));
}

void LayoutGroup::place(RectTransform& child, Axis axis, float position, float size) {
    using enum RectTransform::Edge;
    if (child.destroyed()) return; // by somebody who heard of a sibling's new size
    // Vertical positions count down from the top edge, so a greater one is lower.
    child.SetInsetAndSizeFromParentEdge(axis == Axis::Horizontal ? Left : Top, position, size);
}

} // namespace OmbraEngine::UI
