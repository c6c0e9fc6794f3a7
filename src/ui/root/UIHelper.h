#pragma once

#include "util/math/Matrix4x4.h"

class SceneNodeCloner;

namespace OmbraEngine {
class Canvas;
class RectTransform;
class SceneNode;
} // namespace OmbraEngine

namespace OmbraEngine::UI {

class ScrollRect;

// Small services for the scripts' windows. Where a pointer is null or destroyed, nothing happens.
class UIHelper {
public:
    static TypeInfo Type;

    static void CopyRectTransform(RectTransform* target, const RectTransform* source);

    // Along an axis of which the alignment says nothing, the lower edges meet. Both of the last two leave a
    // child that is in sight where it is; otherwise Insight goes the shortest way.
    enum class ScrollToChildAlign { Top = 1, Left, Middle, Bottom, Right, Insight, Insight2 };
    static void ScrollToChildObject(ScrollRect* view, SceneNode* child, ScrollToChildAlign align);

    // From the plane where a camera's canvas should stand to where it does. Of other canvases the identity.
    static Matrix4x4 MakeScreenSpaceCanvasCorrectionMatrix(const Canvas& canvas);

    // What is hidden so stays active: its scripts and its layout go on.
    static void SetVisibleByCanvasGroup(SceneNode& node, bool isVisible);
    static void SetLayoutElementVisibleByCanvasGroup(SceneNode& node,
                                                     bool isVisible);               // it takes no room then
    static void ToggleSceneNodeClonerVisibleByCanvasGroup(SceneNodeCloner& cloner); // hides its items so
    static void ToggleLayoutElementClonerVisibleByCanvasGroup(SceneNodeCloner& cloner);
};

} // namespace OmbraEngine::UI
