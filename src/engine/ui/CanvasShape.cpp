// How a root canvas gets its rectangle.
#include "engine/Engine.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"

#include <cstring>

namespace OmbraEngine {

namespace {

// Compares bytes, not values: a NaN with the same bits counts as equal, so it doesn't cause a new
// setShape() in each pass, while 0 and -0 count as different.
template <class V> bool identical(const V& a, const V& b) { return std::memcmp(&a, &b, sizeof a) == 0; }

// A parent scaled to 0 has no inverse. Taking 0 instead keeps infinities out of the canvas's
// scale.
float inverseOf(float scale) { return scale == 0 ? 0 : 1 / scale; }

} // namespace

Camera* Canvas::viewCamera() const {
    return renderMode() == RenderMode::ScreenSpaceCamera ? worldCamera() : nullptr;
}
// ScreenSpaceCamera without a camera has no viewCamera() either, so it is treated as an overlay
// too.
bool Canvas::isOverlay() const { return renderMode() != RenderMode::WorldSpace && !viewCamera(); }

Rect Canvas::pixelRect() const {
    if (!isOverlay() && worldCamera()) return worldCamera()->pixelRect();
    const Screen& screen = Engine::current().screen;
    return {0, 0, float(screen.width), float(screen.height)};
}

Canvas::Shape Canvas::shape() const {
    const RectTransform& rectangle = *rectTransform();
    return {rectangle.pivot(), rectangle.sizeDelta(), rectangle.anchoredPosition3D(),
            rectangle.localRotation(), rectangle.localScale()};
}

void Canvas::setShape(const Shape& shape) {
    RectTransform& rectangle = *rectTransform();
    rectangle.setLocalRotation(shape.rotation);
    rectangle.setLocalScale(shape.scale);
    // The placement below carries only x and y, so z has to be set here. The anchors are left as
    // they are; shapeOnScreen() has allowed for them.
    rectangle.setAnchoredPosition3D(shape.position);
    rectangle.setPlacement(
        {rectangle.anchorMin(), rectangle.anchorMax(), shape.pivot, shape.position.xy(), shape.sizeDelta});
}

Canvas::Shape Canvas::shapeInWorld() const {
    // A factor that is zero, negative, infinite or NaN counts as 1, as it is divided by below.
    const float factor = m_scaleFactor > 0 && std::isfinite(m_scaleFactor) ? m_scaleFactor : 1;
    const Vector2 pixels = pixelRect().size();
    // For an overlay one unit of the world is one pixel: 1920 x 1080 at factor 2 gives a size of
    // 960 x 540, scaled by 2 and centred on (960, 540).
    Shape shape{{0.5f, 0.5f},
                pixels / factor,
                (pixels / 2).withZ(0),
                Quaternion::identity(),
                Vector3::one() * factor};
    if (const Camera* camera = viewCamera()) {
        // Half the height that the camera sees at the plane. With a field of view of 60 degrees
        // and a distance of 100 that is about 57.7, so 1080 pixels are scaled by 115.5 / 1080 and
        // just fill the view.
        const float halfHeight = camera->orthographic
                                     ? camera->orthographicSize
                                     : m_planeDistance * std::tan(toRadians(camera->fieldOfView) / 2);
        shape.rotation = camera->transform()->rotation();
        shape.position =
            camera->transform()->position() + shape.rotation * Vector3::forward() * m_planeDistance;
        if (pixels.y > 0) shape.scale *= 2 * halfHeight / pixels.y;
    }
    return shape;
}

Canvas::Shape Canvas::shapeOnScreen() const {
    Shape shape = shapeInWorld();
    const RectTransform& rectangle = *rectTransform();
    if (const Transform* parent = rectangle.parent()) {
        const Vector3 scale = parent->lossyScale();
        shape.position = parent->InverseTransformPoint(shape.position);
        shape.rotation = parent->rotation().inverse() * shape.rotation;
        shape.scale = scaled(shape.scale, {inverseOf(scale.x), inverseOf(scale.y), inverseOf(scale.z)});
    }
    // Size and position of a rectangle count from its anchors. Under a parent of 800 x 600 with
    // anchors at 0 and 1, the size shrinks by 800 x 600, and the position is measured from the
    // parent's centre.
    if (const RectTransform* parent = rectangle.parentRect()) {
        const Vector2 min = scaled(parent->size(), rectangle.anchorMin());
        const Vector2 max = scaled(parent->size(), rectangle.anchorMax());
        shape.sizeDelta -= max - min;
        shape.position -= (parent->rect().min() + (min + max) / 2).withZ(0);
    }
    shape.rotation = shape.rotation.normalized(); // as the rectangle will have it
    return shape;
}

void Canvas::takeRectangle() {
    if (!isActiveAndEnabled()) return;
    if (!m_state.isListedAsRoot || m_renderMode == RenderMode::WorldSpace) return giveRectangleBack();
    const Shape now = shape(), wanted = shapeOnScreen();
    // The own shape is kept from the first time on; in later passes the current one is already the
    // borrowed one. The wanted shape is noted each time, for giveRectangleBack() to compare with.
    m_borrowed = {m_borrowed ? m_borrowed->own : now, wanted};
    if (!identical(now, wanted)) setShape(wanted);
}

// What somebody has set in the meantime stays.
void Canvas::giveRectangleBack() {
    if (!m_borrowed) return;
    const Borrowed borrowed = *std::exchange(m_borrowed, std::nullopt);
    Shape back = shape();
    // Member by member: one that still equals what was taken gets its own value back, another is
    // left alone. If the scale was changed since but the pivot wasn't, only the pivot returns. The
    // comparison is exact, which is why shapeOnScreen() normalizes the rotation.
    const auto restore = [&](auto... members) {
        ((back.*members = back.*members == borrowed.taken.*members ? borrowed.own.*members : back.*members),
         ...);
    };
    restore(&Shape::pivot, &Shape::sizeDelta, &Shape::position, &Shape::rotation, &Shape::scale);
    setShape(back);
}

} // namespace OmbraEngine
