/*
 * Sets the width and the height of a rectangle to the minimal or preferred size found on its node.
 * The layout calls come in per axis and go through fit() to fittedSize(), which can also be asked
 * without resizing anything.
 */
#include "ui/layout/ContentSizeFitter.h"

#include "ui/layout/LayoutUtility.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo ContentSizeFitter::Type{
    describe<ContentSizeFitter, EventSystems::UIBehaviour>("OmbraEngine.UI.ContentSizeFitter")};

std::span<const Field> ContentSizeFitter::fields() {
    static constexpr Field all[]{
        stored<&ContentSizeFitter::m_horizontalMode>("horizontalMode"),
        stored<&ContentSizeFitter::m_verticalMode>("verticalMode"),
    };
    return all;
}

std::optional<float> ContentSizeFitter::fittedSize(Axis axis) const {
    const Mode mode = axis == Axis::Horizontal ? m_horizontalMode : m_verticalMode;
    // A stored value outside the enum is treated like None, so that axis keeps its size.
    if (mode != Mode::MinSize && mode != Mode::PreferredSize) return std::nullopt;
    const LayoutSizes sizes = LayoutUtility::sizesOf(*rectTransform(), axis);
    return mode == Mode::MinSize ? sizes.min : sizes.preferred;
}

void ContentSizeFitter::fit(Axis axis) {
    if (const std::optional<float> size = fittedSize(axis))
        rectTransform()->SetSizeWithCurrentAnchors(axis, *size);
}

} // namespace OmbraEngine::UI
