/*
 * Clips and culls the graphics below a mask, measured in the space of the root canvas. OnEnable
 * adds clip() to the registry's clipping signal and OnDisable removes it, and both make the masks
 * on and below the node look up their outer mask again. These links form a chain whose rectangles
 * clip() intersects. It then collects the graphics that belong to this mask and hands them the
 * result. A pass does nothing while the mask isn't dirty and nothing in the chain has moved.
 */
#include "ui/graphics/RectMask.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "engine/ui/Canvas.h"
#include "ui/graphics/MaskableGraphic.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo RectMask::Type{describe<RectMask, EventSystems::UIBehaviour>("OmbraEngine.UI.RectMask")};

namespace {

Matrix4x4 worldToRootCanvas(const SceneNode& node) {
    const Canvas* canvas = Canvas::of(node);
    return canvas ? canvas->rootCanvas()->transform()->worldToLocalMatrix() : Matrix4x4::identity();
}

Rect boxAround(const RectTransform& rectangle, const Matrix4x4& fromWorld) {
    const RectTransform::Corners corners = rectangle.GetWorldCorners();
    Vector2 low = fromWorld.MultiplyPoint3x4(corners.front()).xy(), high = low;
    // Goes through every corner, because in a rotated rectangle any of them can be the outermost.
    for (const Vector3 corner : corners) {
        const Vector2 point = fromWorld.MultiplyPoint3x4(corner).xy();
        low = minimum(low, point);
        high = maximum(high, point);
    }
    return Rect::fromMinMax(low, high);
}

} // namespace

Rect RectMask::onRootCanvas(const RectTransform& rectangle) {
    return boxAround(rectangle, worldToRootCanvas(*rectangle.sceneNode()));
}

RectMask* RectMask::on(const SceneNode& node) {
    for (const Ref<Component>& component : node.components())
        if (auto* mask = as<RectMask>(component.get()); mask && mask->isInForce()) return mask;
    return nullptr;
}

RectMask* RectMask::above(const SceneNode& node) {
    for (const SceneNode* at = parentInReach(node); at; at = parentInReach(*at))
        if (RectMask* mask = on(*at)) return mask;
    return nullptr;
}

void RectMask::findOuter() {
    m_state.outer = above(*sceneNode());
    setDirty();
}

void RectMask::OnEnable() {
    m_state.onClipping = CanvasUpdateRegistry::instance().clipping.add([this] { clip(); });
    tellBelow();
}

void RectMask::OnDisable() {
    CanvasUpdateRegistry::instance().clipping.remove(m_state.onClipping);
    tellBelow();
    tellGraphics(&MaskableGraphic::RecalculateClipping);
}

void RectMask::tellBelow() {
    for (RectMask* mask : sceneNode()->GetComponentsInChildren<RectMask>()) mask->findOuter();
}

// Down to the nodes of the next masks: what lies below those is theirs.
void RectMask::collect(const SceneNode& parent, std::vector<MaskableGraphic*>& graphics) {
    for (const Ref<SceneNode>& child : parent.transform()->children()) {
        if (!child->activeInHierarchy() || isOutOfReach(*child)) continue;
        for (const Ref<Component>& component : child->components())
            if (auto* graphic = as<MaskableGraphic>(component.get())) graphics.push_back(graphic);
        // A child with a mask in force has had its own graphics collected already, and only what
        // lies below it is left out. This agrees with above(), which starts its search at the
        // parent.
        if (!on(*child)) collect(*child, graphics);
    }
}

void RectMask::clip() {
    // Takes the latest move in the whole chain, since an outer mask that moves changes the area as
    // well.
    std::uint64_t lastMove = 0;
    for (const RectMask* mask = this; mask; mask = mask->m_state.outer.get())
        lastMove = std::max(lastMove, mask->rectTransform()->lastMove());
    // Stands before the dirty test so that the move is noted even in a dirty pass. Otherwise the
    // next pass would do the same work again.
    const bool hasMoved = std::exchange(m_state.seenMove, lastMove) != lastMove;
    if (!std::exchange(m_state.isDirty, false) && !hasMoved) return;

    const Matrix4x4 fromWorld = worldToRootCanvas(*sceneNode());
    Rect area = boxAround(*rectTransform(), fromWorld);
    for (const RectMask* mask = m_state.outer.get(); mask; mask = mask->m_state.outer.get())
        area = area.intersection(boxAround(*mask->rectTransform(), fromWorld));
    // An area without width or height isn't valid, and each graphic handled below is then culled.
    const bool isValid = area.width > 0 && area.height > 0;

    std::vector<MaskableGraphic*> graphics;
    collect(*sceneNode(), graphics);
    for (MaskableGraphic* graphic : graphics) { // who hears of a culling may change or destroy any of this
        if (!isActiveAndEnabled()) return;
        if (!graphic->isActiveAndEnabled() || !graphic->maskable()) continue;
        graphic->SetClipRect(area, isValid);
        const bool isSeen = isValid && area.overlaps(boxAround(*graphic->rectTransform(), fromWorld));
        guarded(graphic->type().fullName, [&] { graphic->setCulled(!isSeen); });
    }
}

} // namespace OmbraEngine::UI
