/*
 * Watches a rectangle and invokes an event when its corners move within the canvas. The canvas is
 * looked up on enabling and after changes above, and again on demand when the reference is empty.
 * Each update compares the corners with those last reported.
 */
#include "ui/layout/RectContent.h"

#include "engine/SceneNode.h"
#include "engine/ui/Canvas.h"
#include "ui/layout/LayoutRebuilder.h"
#include "util/object/Field.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo RectContent::Type{
    describe<RectContent, EventSystems::UIBehaviour>("OmbraEngine.UI.RectContent")};

std::span<const Field> RectContent::fields() {
    static constexpr Field all[]{
        stored<&RectContent::onChanged>("m_ChangedEvent"),
    };
    return all;
}

Canvas* RectContent::canvas() {
    if (!m_canvas) findCanvas();
    return m_canvas.get();
}

void RectContent::findCanvas() {
    // Goes on after a match, so the last enabled canvas on the way up wins, which is the
    // outermost.
    for (Canvas* canvas : sceneNode()->GetComponentsInParent<Canvas>())
        if (canvas->enabled()) m_canvas = canvas;
}

void RectContent::OnEnable() {
    findCanvas();
    const Transform* parent = transform()->parent();
    if (!parent) return;
    // The parent is laid out first, so that listeners find the new size settled.
    LayoutRebuilder::RebuildImmediately(parent->asRect());
    // The rebuild may run code that destroys this component.
    if (!destroyed()) onChanged->Invoke();
}

void RectContent::Update() {
    if (!rectTransform() || !canvas()) return;
    const Matrix4x4 toCanvas = m_canvas->transform()->worldToLocalMatrix();
    RectTransform::Corners corners = rectTransform()->GetWorldCorners();
    for (Vector3& corner : corners) corner = toCanvas.MultiplyPoint3x4(corner);

    // The limit is on the square: a shift of 0.005 gives 0.000025 and stays, 0.02 gives 0.0004 and
    // is told. Written with a negation so that a NaN counts as stayed instead of being told in
    // every update.
    const auto stayed = [](Vector3 a, Vector3 b) { return !((a - b).lengthSquared() > 0.0001f); };
    if (std::ranges::equal(corners, m_last.corners, stayed)) return;
    // Replaced only when a change is told, so a slow drift adds up until it passes the limit.
    m_last.corners = corners;
    onChanged->Invoke();
}

} // namespace OmbraEngine::UI
