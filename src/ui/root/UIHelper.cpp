/*
 * Scrolls a view to one of its children, corrects for where a camera's canvas stands, and hides
 * nodes through their canvas group. ScrollToChildObject measures view, content and child in the
 * viewport's space, lets offsetFor choose the child's place there and turns that into a scroll
 * position from 0 to 1. The visibility methods build on SetVisibleByCanvasGroup, and a cloner can
 * be given either of them as its toggler.
 */
#include "ui/root/UIHelper.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RectTransformUtility.h"
#include "host/scene/SceneNodeCloner.h"
#include "ui/controls/ScrollRect.h"
#include "ui/layout/LayoutElement.h"
#include "ui/layout/LayoutRebuilder.h"

#include <fmt/format.h>

namespace OmbraEngine::UI {

constinit TypeInfo UIHelper::Type{describeStatic("OmbraEngine.UI.UIHelper")};

namespace {

using Align = UIHelper::ScrollToChildAlign;

// A rectangle along one axis.
struct Extent {
    Extent(const Rect& area, Axis axis) : low(along(axis, area.min())), high(along(axis, area.max())) {}
    float size() const { return high - low; }
    float low, high;
};

// From the lower edge of the view to where the child's is to be. None: it is in sight, and that will do.
std::optional<float> offsetFor(Align align, Axis axis, Extent child, Extent view) {
    const bool isUpright = axis == Axis::Vertical;
    // The offset at which the upper or right edges meet. A child of 30 in a view of 100 has a
    // slack of 70: Top gives 70, Middle 35 and Bottom 0. It is negative for a child larger than
    // the view.
    const float slack = view.size() - child.size();
    if (align == Align::Middle) return slack / 2;
    if (align == (isUpright ? Align::Top : Align::Right)) return slack;
    if (align != Align::Insight && align != Align::Insight2) return 0;

    // Keeps rounding errors of the layout from counting as out of sight: 0.01 for a view of 1000.
    const float rounding = view.size() * 1e-5f;
    const bool isBelow = child.low < view.low - rounding;
    const bool isAbove = child.high > view.high + rounding;
    if (!isBelow && !isAbove) return {};
    // A child that sticks out at both ends is caught here too, so its top or left edge is the one
    // that shows.
    if (isUpright ? isAbove : isBelow) return isUpright ? slack : 0;
    // For a child below the view, one of 30 in 100 gets 0 and one of 130 gets -30, which brings
    // its top edge to the view's.
    if (align == Align::Insight2) return std::min(slack, 0.0f);
    return isUpright ? 0 : slack;
}

} // namespace

void UIHelper::CopyRectTransform(RectTransform* target, const RectTransform* source) {
    if (!isNull(target) && !isNull(source)) target->copyPlacement(*source);
}

void UIHelper::ScrollToChildObject(ScrollRect* view, SceneNode* child, ScrollToChildAlign align) {
    // Asked again for each axis, since the rebuild or the move along the first axis may have cost
    // one of the objects.
    const auto isWhole = [&] { return !isNull(view) && !isNull(child) && view->content && view->viewport(); };
    if (!isWhole()) return;
    if (!child->transform()->IsChildOf(view->content.get()) || !child->transform()->asRect())
        return Log::warning(fmt::format("ScrollToChildObject: sceneNode({}) is not the scroll's child",
                                        child->name().value_or("")));
    // The rectangles measured below are only right once pending layout changes are applied.
    LayoutRebuilder::RebuildImmediately(view->content.get());

    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        if (!isWhole() || !view->scrollsAlong(axis)) continue;
        const RectTransform& seen = *view->viewport();
        const Extent viewport(seen.rect(), axis);
        const Extent content(RectTransformUtility::areaIn(seen, *view->content), axis);
        const Extent target(RectTransformUtility::areaIn(seen, *child->transform()->asRect()), axis);
        const std::optional<float> offset = offsetFor(align, axis, target, viewport);
        if (!offset) return;
        // Content that fits has nothing to scroll and would divide by zero. With content of 500, a
        // view of 100 and a child 200 above the content's lower edge, offset 0 gives 200 / 400 =
        // 0.5.
        if (const float hidden = content.size() - viewport.size(); hidden > 0)
            view->setPositionAlong(axis, clamp01((target.low - content.low - *offset) / hidden));
    }
}

Matrix4x4 UIHelper::MakeScreenSpaceCanvasCorrectionMatrix(const Canvas& canvas) {
    const Transform& own = *canvas.transform();
    if (canvas.renderMode() != RenderMode::ScreenSpaceCamera || !canvas.worldCamera())
        return Matrix4x4::identity();
    const Transform& eye = *canvas.worldCamera()->transform();
    const Vector3 place = eye.position() + eye.forward() * canvas.planeDistance();
    // The inverse leads from the world into the space of the ideal plane, and the canvas's own
    // matrix leads back out from where it stands. For a canvas without a parent that stands
    // exactly there, the two cancel out.
    return own.localToWorldMatrix() * Matrix4x4::TRS(place, eye.rotation(), own.localScale()).inverse();
}

void UIHelper::SetVisibleByCanvasGroup(SceneNode& node, bool isVisible) {
    CanvasGroup* group = node.getOrAddComponent<CanvasGroup>();
    group->setAlpha(isVisible ? 1 : 0);
    group->setInteractable(isVisible);
    group->setBlocksRaycasts(isVisible);
    // Only x and y survive: a node that is shown again has a z of 0, whatever it had before it was
    // hidden.
    node.transform()->setLocalPosition(node.transform()->localPosition().xy().withZ(isVisible ? 0 : -10000));
    if (isVisible) node.SetActive(true);
}

void UIHelper::SetLayoutElementVisibleByCanvasGroup(SceneNode& node, bool isVisible) {
    SetVisibleByCanvasGroup(node, isVisible);
    // Without a LayoutElement the hidden node keeps its room.
    if (LayoutElement* element = node.GetComponent<LayoutElement>()) element->setIgnoreLayout(!isVisible);
}

void UIHelper::ToggleSceneNodeClonerVisibleByCanvasGroup(SceneNodeCloner& cloner) {
    cloner.ItemVisibleToggler = SetVisibleByCanvasGroup;
}

void UIHelper::ToggleLayoutElementClonerVisibleByCanvasGroup(SceneNodeCloner& cloner) {
    cloner.ItemVisibleToggler = SetLayoutElementVisibleByCanvasGroup;
}

} // namespace OmbraEngine::UI
