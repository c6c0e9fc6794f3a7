/*
 * Turns a pointer position into hits on the graphics of one canvas, foremost first. Raycast gives
 * up early when the canvas has no listed graphics or the point is out of view. Otherwise it takes
 * the candidates that GraphicRegistry lists, sorted by depth, and puts them through the filter,
 * facing and distance tests. The camera from eventCamera sets how points are read: without one
 * they are plain screen pixels and the distances stay zero. Hits are appended to the caller's
 * list, which is not cleared.
 */
#include "ui/graphics/GraphicRaycaster.h"

#include "engine/Engine.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/PointerEventData.h"
#include "ui/graphics/Graphic.h"
#include "ui/graphics/GraphicRegistry.h"
#include "util/object/Field.h"

#include <algorithm>

namespace OmbraEngine::UI {

constinit TypeInfo GraphicRaycaster::Type{
    describe<GraphicRaycaster, EventSystems::BaseRaycaster>("OmbraEngine.UI.GraphicRaycaster")};

std::span<const Field> GraphicRaycaster::fields() {
    static constexpr Field all[]{
        stored<&GraphicRaycaster::ignoreReversedGraphics>("m_IgnoreReversedGraphics"),
        stored<&GraphicRaycaster::blockingObjects>("m_BlockingObjects"),
        stored<&GraphicRaycaster::blockingMask>("m_BlockingMask"),
    };
    return all;
}

namespace {

// Both edges count as inside. Without a camera the pixels are divided by the screen size, so x =
// 960 on a screen 1920 wide becomes 0.5.
bool isInView(Vector2 point, const Camera* camera) {
    const Screen& screen = Engine::current().screen;
    const Vector2 place = camera ? camera->ScreenToViewportPoint(point.withZ()).xy()
                                 : Vector2{point.x / float(screen.width), point.y / float(screen.height)};
    return place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

// The far plane is compared with the position of the rectangle, not with the point that was hit,
// so a tilted graphic is kept or dropped as a whole.
bool covers(const Graphic& graphic, Vector2 point, Camera* camera) {
    if (!graphic.raycastTarget || graphic.depth() == -1 || graphic.canvasRenderer()->cull) return false;
    const RectTransform& rectangle = *graphic.rectTransform();
    if (!RectTransformUtility::RectangleContainsScreenPoint(rectangle, point, camera)) return false;
    return !camera || camera->WorldToScreenPoint(rectangle.position()).z <= camera->farClipPlane;
}

// The registry's own order means nothing, since removal swaps entries, so the depth sort is what
// puts the foremost first. Graphics of equal depth come in no fixed order.
std::vector<Graphic*> graphicsAt(const Canvas& canvas, Vector2 point, Camera* camera) {
    std::vector<Graphic*> hit;
    for (Graphic* graphic : GraphicRegistry::instance().GetGraphicsForCanvas(&canvas))
        if (covers(*graphic, point, camera)) hit.push_back(graphic);
    std::ranges::sort(hit, std::greater(), &Graphic::depth);
    return hit;
}

} // namespace

bool GraphicRaycaster::hasGraphics() const {
    return !GraphicRegistry::instance().GetGraphicsForCanvas(canvas()).empty();
}

// Null stands both for no canvas and for a canvas in another render mode; the two priorities then
// fall back to those of the base.
Canvas* GraphicRaycaster::overlayCanvas() const {
    Canvas* own = canvas();
    return own && own->renderMode() == RenderMode::ScreenSpaceOverlay ? own : nullptr;
}

int GraphicRaycaster::sortOrderPriority() {
    const Canvas* overlay = overlayCanvas();
    return overlay ? overlay->sortingOrder() : BaseRaycaster::sortOrderPriority();
}

int GraphicRaycaster::renderOrderPriority() {
    const Canvas* overlay = overlayCanvas();
    return overlay ? overlay->rootCanvas()->renderOrder() : BaseRaycaster::renderOrderPriority();
}

Camera* GraphicRaycaster::eventCamera() {
    // A camera once found is returned before the canvas is looked at. The null of an overlay
    // canvas is not stored, so that case is decided anew on each call.
    if (m_eventCamera) return m_eventCamera.get();
    const Canvas* own = canvas();
    if (!own) throw NullReferenceException("the raycaster's node has no canvas");
    if (own->isOverlay()) return nullptr;
    m_eventCamera = Weak(own->worldCamera() ? own->worldCamera() : Camera::main());
    return m_eventCamera.get();
}

// Gives the distance at which a collider hides what lies behind it. Without a blocker it is the
// largest float, which every finite distance stays below.
float GraphicRaycaster::hitLimit(const Camera& camera, const Ray& ray) const {
    constexpr float none = std::numeric_limits<float>::max();
    if (blockingObjects != BlockingObjects::ThreeD && blockingObjects != BlockingObjects::All) return none;
    // With planes at 0 and 100 and a direction whose z is 0.5, the ray is followed for 200.
    const float length = std::abs((camera.farClipPlane - camera.nearClipPlane) / ray.direction.z);
    const std::optional<RaycastHit> hit = enginePart<Physics>().Raycast(ray, length, blockingMask);
    return hit ? hit->distance : none;
}

void GraphicRaycaster::Raycast(const EventSystems::PointerEventData& pointer,
                               std::vector<EventSystems::RaycastResult>& results) {
    // This also ends the call for a node without a canvas, because the registry lists nothing
    // under null. The dereference and eventCamera below rely on it, as the latter throws without a
    // canvas.
    if (!hasGraphics()) return;
    const Canvas& own = *canvas();
    Camera* const camera = eventCamera();
    const Vector2 point = pointer.position;
    if (!isInView(point, camera)) return;

    const bool hasDistances = camera && !overlayCanvas();
    const Ray ray = RectTransformUtility::ScreenPointToRay(camera, point);
    // The zero is never compared with anything: the limit is read only where there are distances.
    const float limit = hasDistances ? hitLimit(*camera, ray) : 0;
    const Vector3 view = camera ? camera->transform()->forward() : Vector3::forward();
    for (const Graphic* graphic : graphicsAt(own, point, camera)) {
        if (!graphic->Raycast(point, camera)) continue;
        const Vector3 forward = graphic->transform()->forward();
        // A graphic seen exactly edge-on gives 0 and is dropped along with those that face away.
        if (ignoreReversedGraphics && !(dot(view, forward) > 0)) continue;
        float distance = 0;
        if (hasDistances) {
            const Vector3 way = graphic->transform()->position() - camera->transform()->position();
            // Distance along the ray to the plane of the graphic. From a camera at the origin
            // looking along (0, 0, 1), a graphic at (3, 0, 10) with the same forward gives 10 / 1
            // = 10.
            distance = dot(forward, way) / dot(forward, ray.direction);
            // Written as a negation so that NaN is dropped too, which 0 / 0 yields for a ray lying
            // in the plane. Negative distances are behind the camera, and a graphic exactly at the
            // limit counts as hidden.
            if (!(distance >= 0 && distance < limit)) continue;
        }
        // The index is the size of the list before this entry is added, so it goes on counting
        // from hits that were already there.
        results.push_back({.sceneNode = graphic->sceneNode(),
                           .module = this,
                           .distance = distance,
                           .index = static_cast<int>(results.size()),
                           .depth = graphic->depth(),
                           .sortingLayer = own.sortingLayerID(),
                           .sortingOrder = own.sortingOrder(),
                           .screenPosition = point});
    }
}

} // namespace OmbraEngine::UI
