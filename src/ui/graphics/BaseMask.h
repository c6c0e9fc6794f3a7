#pragma once

#include "engine/ui/IRaycastFilter.h"
#include "ui/UIBehaviour.h"

namespace OmbraEngine::UI {

class MaskableGraphic;

// What both kinds of masks share: nothing below them is hit outside of their rectangle, and their reach ends
// at a canvas that overrides the sorting.
class BaseMask : public EventSystems::UIBehaviour, public IRaycastFilter {
public:
    bool TestRaycastLocation(Vector2 screenPoint, Camera* eventCamera) override;

protected:
    bool needsRectangle() const override { return true; }

    // Its OnEnable may be yet to come, when a whole branch is switched on.
    bool isInForce() const { return !hasLeft() && switchedOn() && loadedAndActive(); }

    static bool isOutOfReach(const SceneNode& node);          // of the masks above it
    static SceneNode* parentInReach(const SceneNode& node);   // null where that is so
    void tellGraphics(void (MaskableGraphic::*what)()) const; // on and below its node
};

} // namespace OmbraEngine::UI
