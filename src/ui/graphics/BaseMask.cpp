/*
 * Holds the hit test, the limit of reach and the notice to graphics that masks have in common. A
 * walk up the tree by parentInReach ends at a node whose own canvas overrides the sorting.
 */
#include "ui/graphics/BaseMask.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/graphics/MaskableGraphic.h"

namespace OmbraEngine::UI {

// A mask that is switched off lets all points pass.
bool BaseMask::TestRaycastLocation(Vector2 screenPoint, Camera* eventCamera) {
    return !isActiveAndEnabled() ||
           RectTransformUtility::RectangleContainsScreenPoint(*rectTransform(), screenPoint, eventCamera);
}

bool BaseMask::isOutOfReach(const SceneNode& node) {
    const Canvas* canvas = node.GetComponent<Canvas>();
    return canvas && canvas->overrideSorting() && Canvas::of(node) == canvas;
}

SceneNode* BaseMask::parentInReach(const SceneNode& node) {
    return isOutOfReach(node) ? nullptr : node.parent();
}

void BaseMask::tellGraphics(void (MaskableGraphic::*what)()) const {
    // The state is asked right before the call, as an earlier graphic's reaction may have switched
    // this one off.
    for (MaskableGraphic* graphic : sceneNode()->GetComponentsInChildren<MaskableGraphic>())
        if (graphic->isActiveAndEnabled()) guarded(graphic->type().fullName, [&] { (graphic->*what)(); });
}

} // namespace OmbraEngine::UI
