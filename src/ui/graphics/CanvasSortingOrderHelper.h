#pragma once

#include "engine/SceneNode.h"

namespace OmbraEngine {
class Canvas;
}

namespace OmbraEngine::UI {

// Moves a window, with the canvases nested in it, to other sorting orders.
struct CanvasSortingOrderHelper {
    static TypeInfo Type;

    // Shifts the canvases that override the sorting, unless they are above the limit, so that the base would
    // come to `sortingOrder`. Gives the first order that is free for the next window.
    static int SetCanvasSortingOrderEx(SceneNode& view, int baseSortingOrder, int sortingOrder,
                                       int maxSortIndex);
    static int SetCanvasSortingOrder(Canvas& root, int sortingOrder,
                                     int maxSortIndex); // its order is the base

    static void RefreshRendererViewInChildren(SceneNode& view);
};

} // namespace OmbraEngine::UI
