#include "ui/layout/ContentSizeFitter.h"

#include "ui/layout/LayoutRebuilder.h"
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

void ContentSizeFitter::fit(Axis axis, Mode mode) {
    if (mode != Mode::MinSize && mode != Mode::PreferredSize) return;
    RectTransform& rectangle = *rectTransform();
    const LayoutSizes sizes = LayoutUtility::sizesOf(rectangle, axis);
    const float size = mode == Mode::MinSize ? sizes.min : sizes.preferred;
    // The group above has placed it by the size that it had before.
    if (std::exchange(along(axis, m_fitted), size) != size && LayoutRebuilder::groupAbove(rectangle))
        setDirty();
    rectangle.SetSizeWithCurrentAnchors(axis, size);
}

} // namespace OmbraEngine::UI
