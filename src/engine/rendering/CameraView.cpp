// The geometry of a camera: its matrices, its viewport, and the ways between world and screen.

#include "engine/rendering/Camera.h"

#include "engine/Engine.h"
#include "engine/Transform.h"

#include <cmath>

namespace OmbraEngine {

namespace {

// Gives 0 for a division by zero, so an empty target or a point with w = 0 puts no infinities into
// the results.
float ratio(float part, float whole) { return whole != 0 ? part / whole : 0; }

} // namespace

float Camera::aspectRatio() const {
    if (m_aspectRatio) return *m_aspectRatio;
    const Rect pixels = pixelRect();
    // An empty view counts as square, so that the projection doesn't get a ratio of 0.
    return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix4x4 Camera::projectionMatrix() const {
    if (m_projection) return *m_projection;
    if (!orthographic) return Matrix4x4::Perspective(fieldOfView, aspectRatio(), nearClipPlane, farClipPlane);
    const float right = orthographicSize * aspectRatio(), top = orthographicSize;
    return Matrix4x4::Orthographic(-right, right, -top, top, nearClipPlane, farClipPlane);
}

Matrix4x4 Camera::worldToCameraMatrix() const {
    if (m_worldToCamera) return *m_worldToCamera;
    // The inverse of the node's pose: move by the negative position first, then turn back. A node
    // at z = -10 that isn't turned has the world's origin at a depth of 10.
    return Matrix4x4::Rotate(transform()->rotation().inverse()) *
           Matrix4x4::Translate(-transform()->position());
}

Matrix4x4 Camera::cameraToWorldMatrix() const {
    if (m_worldToCamera) return m_worldToCamera->inverse();
    return Matrix4x4::TRS(transform()->position(), transform()->rotation(), Vector3::one());
}

// The far plane tilts with it, and is put through the corner of the view that lies farthest from the near
// one.
Matrix4x4 Camera::GetObliqueProjectionMatrix(Vector4 clipPlane) const {
    Matrix4x4 projection = projectionMatrix();
    const Vector4 corner = projection.inverse() *
                           Vector4{std::copysign(1.0f, clipPlane.x), std::copysign(1.0f, clipPlane.y), 1, 1};
    // Points on the plane make the first term 0, which leaves z = -w, the near plane. At the
    // corner w is 1 and the scaled term is 2, so z = 2 - 1 = w, the far plane.
    projection.SetRow(2, clipPlane * ratio(2, dot(clipPlane, corner)) - projection.GetRow(3));
    return projection;
}

Vector2 Camera::targetSize() const {
    const Screen& screen = Engine::current().screen;
    return {static_cast<float>(targetTexture ? targetTexture->width() : screen.width),
            static_cast<float>(targetTexture ? targetTexture->height() : screen.height)};
}

Rect Camera::pixelRect() const {
    const Vector2 size = targetSize();
    // The corners are clamped, not the size: x = -0.5 with a width of 1 on 800 pixels runs from 0
    // to 400.
    const auto inPixels = [size](Vector2 p) { return Vector2{clamp01(p.x) * size.x, clamp01(p.y) * size.y}; };
    const Vector2 min = inPixels(viewportRect.min());
    return Rect::fromMinMax(min, maximum(min, inPixels(viewportRect.max())));
}

void Camera::setPixelRect(Rect pixels) {
    const Vector2 size = targetSize();
    viewportRect = {ratio(pixels.x, size.x), ratio(pixels.y, size.y), ratio(pixels.width, size.x),
                    ratio(pixels.height, size.y)};
}

int Camera::pixelWidth() const { return static_cast<int>(std::lround(pixelRect().width)); }
int Camera::pixelHeight() const { return static_cast<int>(std::lround(pixelRect().height)); }

Vector3 Camera::WorldToViewportPoint(Vector3 point) const {
    const Vector3 local = worldToCameraMatrix().MultiplyPoint(point);
    const Vector4 clip = projectionMatrix() * local.withW(1);
    // Dividing by w gives -1 to 1, which becomes 0 to 1: clip x = 2 with w = 4 gives 0.75. The z
    // is the depth in camera space, below 0 behind the camera.
    return {ratio(clip.x, clip.w) / 2 + 0.5f, ratio(clip.y, clip.w) / 2 + 0.5f, local.z};
}

// The depth is known, so two equations give x and y. The inverse of the projection would lose digits far
// away.
Vector3 Camera::inCameraSpace(Vector3 point) const {
    const Matrix4x4 projection = projectionMatrix();
    // With n = 2x - 1, clip.x = n * clip.w means that (row 0 - n * row 3) times the point is 0.
    // The same holds for y with row 1.
    const Vector4 a = projection.GetRow(0) - projection.GetRow(3) * (point.x * 2 - 1);
    const Vector4 b = projection.GetRow(1) - projection.GetRow(3) * (point.y * 2 - 1);
    const float restA = a.z * point.z + a.w, restB = b.z * point.z + b.w;
    // Cramer's rule for a.x * X + a.y * Y = -restA, and the same with b. For an orthographic view
    // 8 wide to each side, x = 0.75 gives X = 4.
    const float determinant = a.x * b.y - a.y * b.x;
    return {ratio(a.y * restB - b.y * restA, determinant), ratio(b.x * restA - a.x * restB, determinant),
            point.z};
}

Vector3 Camera::ViewportToWorldPoint(Vector3 point) const {
    return cameraToWorldMatrix().MultiplyPoint(inCameraSpace(point));
}

Vector3 Camera::ViewportToScreenPoint(Vector3 point) const {
    const Rect pixels = pixelRect();
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vector3 Camera::ScreenToViewportPoint(Vector3 point) const {
    const Rect pixels = pixelRect();
    return {ratio(point.x - pixels.x, pixels.width), ratio(point.y - pixels.y, pixels.height), point.z};
}

Vector3 Camera::WorldToScreenPoint(Vector3 point) const {
    return ViewportToScreenPoint(WorldToViewportPoint(point));
}
Vector3 Camera::ScreenToWorldPoint(Vector3 point) const {
    return ViewportToWorldPoint(ScreenToViewportPoint(point));
}
Ray Camera::ScreenPointToRay(Vector3 point) const { return ViewportPointToRay(ScreenToViewportPoint(point)); }

// point.z is ignored. The points at depth 0 and 1 differ by the step for one unit of depth, so
// nearClipPlane steps from depth 0 reach the near plane. This suits an orthographic lens too,
// where the start moves with the point and the step runs straight ahead.
Ray Camera::ViewportPointToRay(Vector3 point) const {
    const Vector3 start = inCameraSpace({point.x, point.y, 0});
    const Vector3 step = inCameraSpace({point.x, point.y, 1}) - start;
    const Matrix4x4 toWorld = cameraToWorldMatrix();
    return {toWorld.MultiplyPoint(start + step * nearClipPlane), toWorld.MultiplyVector(step)};
}

} // namespace OmbraEngine
