#pragma once

#include "engine/Component.h"
#include "engine/Scene.h"
#include "engine/graphics/RenderTexture.h"
#include "util/math/Frustum.h"
#include "util/math/Ray.h"

namespace OmbraEngine {

enum class CameraClearFlags { Skybox, SolidColor, Depth, Nothing };
enum class DepthTextureMode { None, Depth, Normals, MotionVectors = 4 };
enum class RenderingPath { Default, VertexLit, Forward, Deferred };
enum class TransparencySortMode { Default, Perspective, Orthographic, CustomAxis };

// Looks along the +Z of its node, and shows what it sees in a part of the screen or of a texture.
class Camera final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static Camera* main();                    // the first of those below on a node tagged "MainCamera"
    static std::vector<Camera*> allCameras(); // the enabled ones, as they were switched on
    static int allCameraCount();

    // The lens.
    static constexpr float defaultFieldOfView = 60;
    float fieldOfView = defaultFieldOfView; // degrees from bottom to top
    float nearClipPlane = 0.3f, farClipPlane = 1000;
    bool orthographic = false;
    float orthographicSize = 5; // half of the height that it shows
    void ResetFieldOfView() { fieldOfView = defaultFieldOfView; }

    // These follow the lens, the viewport and the node, except from when they are set until they are reset.
    // The node's scale doesn't count.
    float aspectRatio() const;
    void setAspectRatio(float ratio) { m_aspectRatio = ratio; }
    void ResetAspectRatio() { m_aspectRatio.reset(); }
    Matrix4x4 projectionMatrix() const;
    void setProjectionMatrix(const Matrix4x4& matrix) { m_projection = matrix; }
    Matrix4x4 nonJitteredProjectionMatrix() const { return m_nonJittered.value_or(projectionMatrix()); }
    void setNonJitteredProjectionMatrix(const Matrix4x4& matrix) { m_nonJittered = matrix; }
    void ResetProjectionMatrix() { m_projection = m_nonJittered = std::nullopt; }
    Matrix4x4 worldToCameraMatrix() const;
    void setWorldToCameraMatrix(const Matrix4x4& matrix) { m_worldToCamera = matrix; }
    void ResetWorldToCameraMatrix() { m_worldToCamera.reset(); }
    Matrix4x4 cameraToWorldMatrix() const;
    Matrix4x4 cullingMatrix() const { return m_culling.value_or(worldToClipMatrix()); }
    void setCullingMatrix(const Matrix4x4& matrix) { m_culling = matrix; }
    void ResetCullingMatrix() { m_culling.reset(); }

    Matrix4x4 worldToClipMatrix() const { return projectionMatrix() * worldToCameraMatrix(); }
    Frustum frustum() const { return Frustum(cullingMatrix()); }
    // The projection with this plane of camera space as its near plane.
    Matrix4x4 GetObliqueProjectionMatrix(Vector4 clipPlane) const;

    // Where the picture goes.
    Ref<RenderTexture> targetTexture; // none: the screen
    Rect viewportRect{0, 0, 1, 1};    // of the target; what lies outside of it is cut off
    Rect pixelRect() const;
    void setPixelRect(Rect pixels);
    int pixelWidth() const;
    int pixelHeight() const;

    // Viewport points run from 0 to 1 and screen points are pixels of the target, both from the bottom left.
    // Their z is the depth in front of the camera. Rays start on the near plane.
    Vector3 WorldToViewportPoint(Vector3 point) const;
    Vector3 ViewportToWorldPoint(Vector3 point) const;
    Vector3 ViewportToScreenPoint(Vector3 point) const;
    Vector3 ScreenToViewportPoint(Vector3 point) const;
    Vector3 WorldToScreenPoint(Vector3 point) const;
    Vector3 ScreenToWorldPoint(Vector3 point) const;
    Ray ViewportPointToRay(Vector3 point) const;
    Ray ScreenPointToRay(Vector3 point) const;
    // Of that part of the viewport at that depth, in camera space: clockwise from the bottom left.
    std::array<Vector3, 4> GetFrustumCorners(Rect viewport, float z) const;

    float depth = 0; // the higher ones render later
    int cullingMask = -1, eventMask = -1;
    CameraClearFlags clearFlags = CameraClearFlags::Skybox;
    Color backgroundColor{0.19f, 0.3f, 0.47f, 0};

    void OnEnable() override;
    void OnDisable() override;

private:
    Vector2 targetSize() const;
    Vector3 inCameraSpace(Vector3 viewportPoint) const;

    std::optional<float> m_aspectRatio;
    std::optional<Matrix4x4> m_projection, m_nonJittered, m_worldToCamera, m_culling;
};

} // namespace OmbraEngine
