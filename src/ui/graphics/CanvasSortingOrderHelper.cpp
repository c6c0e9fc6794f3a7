/*
 * Shifts the sorting orders of nested canvases by a common distance, which keeps their order among
 * themselves, then refreshes the renderer views below the same node. Inactive children are
 * included.
 */
#include "ui/graphics/CanvasSortingOrderHelper.h"

#include "engine/ui/Canvas.h"
#include "ui/graphics/RendererView.h"
#include "util/Numbers.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo CanvasSortingOrderHelper::Type{describeStatic("OmbraEngine.UI.CanvasSortingOrderHelper")};

int CanvasSortingOrderHelper::SetCanvasSortingOrderEx(SceneNode& view, int baseSortingOrder, int sortingOrder,
                                                      int maxSortIndex) {
    // Starts at the new base, so that without a shifted canvas the result is sortingOrder + 1.
    int highest = sortingOrder;
    for (Canvas* canvas : view.GetComponentsInChildren<Canvas>(true)) {
        if (!canvas->overrideSorting() || canvas->sortingOrder() > maxSortIndex) continue;
        // With base 100 and a new order of 300, a canvas at 105 moves to 305, and 306 is returned.
        // Doubles keep the sum from overflowing before the conversion.
        const int order = toInteger<int>(double(canvas->sortingOrder()) - baseSortingOrder + sortingOrder);
        canvas->setSortingOrder(order);
        highest = std::max(highest, order);
    }
    RefreshRendererViewInChildren(view);
    return toInteger<int>(highest + 1.0);
}

int CanvasSortingOrderHelper::SetCanvasSortingOrder(Canvas& root, int sortingOrder, int maxSortIndex) {
    return SetCanvasSortingOrderEx(*root.sceneNode(), root.sortingOrder(), sortingOrder, maxSortIndex);
}

void CanvasSortingOrderHelper::RefreshRendererViewInChildren(SceneNode& view) {
    for (RendererView* renderers : view.GetComponentsInChildren<RendererView>(true)) renderers->Refresh();
}

} // namespace OmbraEngine::UI
