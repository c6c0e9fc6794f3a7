/*
 * Keeps a list of renderers and passes them a sorting order, a clip range and a shown state that
 * follow the canvas, the masks and the canvas group. Refresh builds the list anew and forgets what
 * was given last, so the rebuild after it sends order and range again if there is a canvas. From
 * then on LateUpdate compares shown state and clip range and passes on only what has changed. The
 * sorting order isn't looked at there and waits for the next rebuild.
 */
#include "ui/graphics/RendererView.h"

#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "host/scene/RendererExtension.h"
#include "ui/graphics/Mask.h"
#include "ui/graphics/RectMask.h"
#include "util/Numbers.h"
#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo RendererView::Type{
    describe<RendererView, EventSystems::UIBehaviour>("OmbraEngine.UI.RendererView")};

std::span<const Field> RendererView::fields() {
    static constexpr Field all[]{
        stored<&RendererView::RelativeSortingOrder>("m_RelativeSortingOrder"),
        stored<&RendererView::m_visible>("m_visible"),
    };
    return all;
}

// ---- Its surroundings

void RendererView::findCanvas() {
    if (Canvas* found = Canvas::of(*sceneNode())) {
        m_known.canvas = found;
        m_known.group = found->sceneNode()->GetComponent<CanvasGroup>();
    } else if (!sceneNode()->GetComponentInParent<Canvas>()) { // below a disabled one it keeps what it knows
        m_known.canvas = nullptr;
        m_known.group = nullptr;
    }
}

Canvas* RendererView::canvas() {
    if (!m_known.canvas) findCanvas();
    return m_known.canvas.get();
}

CanvasGroup* RendererView::canvasGroup() { return canvas() ? m_known.group.get() : nullptr; }

void RendererView::findMasks() {
    m_known.masks.clear();
    for (const TypeInfo* kind : {&Mask::Type, &RectMask::Type})
        for (const Component* mask : sceneNode()->GetComponentsInParent(*kind, true))
            m_known.masks.emplace_back(mask->rectTransform());
}

void RendererView::Refresh() {
    findCanvas();
    // Must come before the list is cleared, for afterwards the view no longer knows which
    // renderers it has hidden.
    giveBackLeavers();
    m_known.renderers.clear();
    for (Renderer* renderer : sceneNode()->GetComponentsInChildren<Renderer>(true))
        m_known.renderers.push_back({renderer});
    refreshAnew();
}

void RendererView::onCanvasChanged() {
    // Forgotten first, because findCanvas() would otherwise keep the old canvas when the only one
    // above is disabled.
    m_known.canvas = nullptr;
    findCanvas();
    refreshAnew();
}

void RendererView::refreshAnew() {
    findMasks();
    m_known.order.reset();
    m_known.clip.reset();
    Rebuild(CanvasUpdate::PreRender);
}

// ---- What the renderers get

template <class Change> void RendererView::forEachRenderer(Change change) {
    // Since the last Refresh a renderer may have been destroyed or moved out from under this node,
    // and both kinds are passed over.
    for (const Member& member : m_known.renderers)
        if (member.renderer && member.renderer->transform()->IsChildOf(transform())) change(*member.renderer);
}

void RendererView::Rebuild(CanvasUpdate stage) {
    if (stage != CanvasUpdate::PreRender) return;
    refreshSorting();
    refreshClipping();
}

int RendererView::GetSortingOrder() {
    if (!canvas()) throw NullReferenceException("the renderer view stands in no canvas");
    // Added up as doubles, because the sum of two large ints could overflow.
    return toInteger<int>(double(canvas()->sortingOrder()) + RelativeSortingOrder);
}

void RendererView::refreshSorting() {
    if (!m_known.canvas) return;
    const int order = GetSortingOrder();
    if (std::exchange(m_known.order, order) == order) return;
    // With a canvas at 10 and a RelativeSortingOrder of 2 the view's order is 12, and the
    // renderers get 13.
    forEachRenderer([&](Renderer& renderer) { renderer.sortingOrder = toInteger<int>(order + 1.0); });
}

Rect RendererView::GetMaskRect() const {
    const Camera* camera = m_known.canvas->worldCamera();
    Rect area{0, 0, 1, 1};
    for (const Weak<RectTransform>& mask : m_known.masks) {
        if (!mask) continue;
        const RectTransform::Corners corners = mask->GetWorldCorners();
        if (!camera) {
            area = Rect::fromMinMax(corners[0].xy(), corners[2].xy());
            continue;
        }
        // Turns a world corner into a fraction of the view: a pixel x of 480 in a view 1920 wide
        // gives 0.25.
        const auto inView = [camera](Vector3 corner) {
            const Vector3 pixel = camera->WorldToScreenPoint(corner);
            return Vector2{pixel.x / float(camera->pixelWidth()), pixel.y / float(camera->pixelHeight())};
        };
        // In the view either corner may be the lower one, so minimum and maximum sort them before
        // the rectangle is made.
        const Vector2 a = inView(corners[0]), b = inView(corners[2]);
        area = area.intersection(Rect::fromMinMax(minimum(a, b), maximum(a, b)));
        // Once nothing is left to see, another mask can't bring anything back, so the remaining
        // ones are skipped.
        if (!(area.width > 0 && area.height > 0)) return {};
    }
    return area;
}

void RendererView::refreshClipping() {
    if (!m_known.canvas) return;
    const Rect area = GetMaskRect();
    if (std::exchange(m_known.clip, area) == area) return;
    forEachRenderer([&](Renderer& renderer) {
        OmbraExtensions::RendererExtension::SetVectorProperty(
            renderer, "_ClipRange", {area.xMin(), area.xMax(), area.yMin(), area.yMax()});
    });
}

void RendererView::setVisible(bool visible) {
    // Renderers aren't switched here. The Refresh leaves them without a shown state on record, and
    // the next show() tells each of them.
    if (std::exchange(m_visible, visible) != visible) Refresh();
}

bool RendererView::isShown() {
    const CanvasGroup* group = canvasGroup();
    return m_visible && (!group || group->alpha() > 0);
}

void RendererView::show(bool isShown) {
    giveBackLeavers();
    for (auto& [renderer, wasShown] : m_known.renderers) {
        // A member that hasn't been told anything yet differs from both true and false, so it is
        // told in either case.
        if (!renderer || wasShown == isShown || !renderer->transform()->IsChildOf(transform())) continue;
        wasShown = isShown;
        isShown ? renderer->setEnabled(true) : renderer->hide();
    }
}

// Below another view, that one decides.
void RendererView::giveBackLeavers() {
    for (auto& [renderer, wasShown] : m_known.renderers) {
        // The search upwards also finds this view, so a renderer that is still below it isn't
        // given back here.
        if (!renderer || wasShown == true || renderer->sceneNode()->GetComponentInParent<RendererView>(true))
            continue;
        wasShown = true;
        renderer->reveal();
    }
}

// A window that is opened late in a frame is drawn before the first LateUpdate.
void RendererView::OnEnable() {
    Refresh();
    if (!isShown()) show(false);
}

// Nothing needs to be hidden in a window that is closed, and a model may leave it meanwhile.
void RendererView::OnDisable() {
    if (!sceneNode()->activeInHierarchy()) forEachRenderer([](Renderer& renderer) { renderer.reveal(); });
    Refresh();
}

void RendererView::LateUpdate() {
    const bool isDrawn = isShown();
    show(isDrawn);
    // While hidden, the masks aren't measured. The old range stays on record, so the first frame
    // shown again sends a new one if it differs.
    if (isDrawn) refreshClipping();
}

} // namespace OmbraEngine::UI
