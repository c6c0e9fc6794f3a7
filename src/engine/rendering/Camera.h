#pragma once

#include "engine/Component.h"
#include "engine/Scene.h"
#include "engine/graphics/Shader.h"
#include "engine/rendering/CommandBuffer.h"
#include "engine/rendering/StereoMatrices.h"
#include "util/math/Frustum.h"
#include "util/math/Ray.h"

namespace OmbraEngine {

class Cubemap;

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
    static Camera* current();                 // the one that renders
    static void SetUpCurrent(Camera* camera); // and its target becomes the active one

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
    void SetTargetBuffers(const RenderBuffer& color) { targetTexture = color.texture.get(); }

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

    // Rendering: RenderPass says what happens in it. A camera that is switched off can render too, but none
    // while it is rendering already.
    float depth = 0; // the higher ones render later
    int cullingMask = -1, eventMask = -1;
    CameraClearFlags clearFlags = CameraClearFlags::Skybox; // the sky is the background colour too
    Color backgroundColor{0.19f, 0.3f, 0.47f, 0};
    NotCopied<CommandBuffers> commandBuffers;
    bool sees(const Renderer& renderer, const Frustum& ownFrustum) const;

    void Render();
    void RenderWithoutRestoring(); // it stays the current one, and its target active
    void RenderWithShader(Shader* shader, std::optional<std::string> tag);
    static constexpr int allFaces = 0b111111;
    bool RenderToCubemap(Cubemap* cubemap, int faceMask = allFaces);           // false when it has no pixels
    bool RenderToCubeTexture(RenderTexture* texture, int faceMask = allFaces); // or isn't a cube

    struct Replacement {
        Ref<Shader> shader;
        std::optional<std::string> tag;
    } replacement;
    void SetReplacementShader(Shader* shader, std::optional<std::string> tag) {
        replacement = {shader, std::move(tag)};
    }
    void ResetReplacementShader() { replacement = {}; }

    // Of the last frame in which it rendered by itself.
    Vector3 velocity() const { return m_lastFrame.velocity; }
    Matrix4x4 previousViewProjectionMatrix() const { return m_lastFrame.worldToClip; }

    // All that is set on the other one, and its pose in the world. Its own switch and command buffers stay.
    void CopyFrom(const Camera& other);

    // Only recorded.
    RenderingPath renderingPath = RenderingPath::Default;
    RenderingPath renderingPathInEffect() const;
    DepthTextureMode depthTextureMode = DepthTextureMode::None;
    int cameraType = 1, targetDisplay = 0, opaqueSortMode = 0;
    TransparencySortMode transparencySortMode = TransparencySortMode::Default;
    Vector3 transparencySortAxis = Vector3::forward();
    void ResetTransparencySortSettings();
    std::vector<float> layerCullDistances = std::vector<float>(32);
    Scene scene;
    bool sphericalLayerCulling = false, occlusionCulling = true;
    bool allowHighDynamicRange = false, allowMultiSampleAntiAliasing = true, allowDynamicResolution = false;
    bool forceRenderingIntoTexture = false, clearStencilAfterLightingPass = false;
    bool transparentRenderingUsesJitteredProjectionMatrix = true;
    float stereoSeparation = 0.022f, stereoConvergence = 10;
    int stereoTargetEye = 3; // a bit for each
    StereoMatrices stereoViews, stereoProjections, stereoNonJitteredProjections;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class RenderPass;

    void letGo() override;
    Vector2 targetSize() const;
    Vector3 inCameraSpace(Vector3 viewportPoint) const;
    void renderFace(int face, RenderTexture& texture);
    void rememberFrame(float seconds);

    std::optional<float> m_aspectRatio;
    std::optional<Matrix4x4> m_projection, m_nonJittered, m_worldToCamera, m_culling;
    struct LastFrame {
        std::optional<Vector3> position;
        Vector3 velocity;
        Matrix4x4 worldToClip = Matrix4x4::identity();
    };
    NotCopied<LastFrame> m_lastFrame;
};

} // namespace OmbraEngine
