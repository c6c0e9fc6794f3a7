/*
 * Keeps the list of enabled cameras and renders one: as it is, with another shader, or once for
 * each chosen face of a cube. These ways all end in RenderWithoutRestoring(), which hands the
 * camera to the current RenderPass. The variants change the camera's own members for a while, and
 * a Restore puts the old value back when its scope ends. OnEnable() and OnDisable() keep the list
 * that main() and allCameras() read. The camera or its target can be gone after a rendering, so
 * the cube loops check after each face.
 */
#include "engine/rendering/Camera.h"

#include "engine/graphics/Cubemap.h"
#include "engine/graphics/Graphics.h"
#include "engine/rendering/RenderPass.h"
#include "engine/rendering/Renderer.h"
#include "util/Restore.h"
#include "util/math/Stored.h"

namespace OmbraEngine {

namespace {

// Where a camera looks for each face of a cube, and what is up then.
constexpr std::pair<Vector3, Vector3> faceViews[]{
    {{1, 0, 0}, {0, 1, 0}},  {{-1, 0, 0}, {0, 1, 0}}, {{0, 1, 0}, {0, 0, -1}},
    {{0, -1, 0}, {0, 0, 1}}, {{0, 0, 1}, {0, 1, 0}},  {{0, 0, -1}, {0, 1, 0}},
};
constexpr int faceCount = std::size(faceViews);

} // namespace

constinit TypeInfo Camera::Type{describe<Camera, Behaviour>("OmbraEngine.Camera")};

// The table is static, so the span stays valid after the return. Matrices and an aspect ratio that
// were set by hand, the replacement shader and the command buffers are not in it.
std::span<const Field> Camera::fields() {
    static constexpr Field all[]{
        stored<&Camera::fieldOfView>("fieldOfView"),
        stored<&Camera::nearClipPlane>("nearClipPlane"),
        stored<&Camera::farClipPlane>("farClipPlane"),
        stored<&Camera::orthographic>("orthographic"),
        stored<&Camera::orthographicSize>("orthographicSize"),
        stored<&Camera::targetTexture>("targetTexture"),
        stored<&Camera::viewportRect>("viewportRect"),
        stored<&Camera::depth>("depth"),
        stored<&Camera::cullingMask>("cullingMask"),
        stored<&Camera::eventMask>("eventMask"),
        stored<&Camera::clearFlags>("clearFlags"),
        stored<&Camera::backgroundColor>("backgroundColor"),
        stored<&Camera::renderingPath>("renderingPath"),
        stored<&Camera::depthTextureMode>("depthTextureMode"),
        stored<&Camera::cameraType>("cameraType"),
        stored<&Camera::targetDisplay>("targetDisplay"),
        stored<&Camera::opaqueSortMode>("opaqueSortMode"),
        stored<&Camera::transparencySortMode>("transparencySortMode"),
        stored<&Camera::transparencySortAxis>("transparencySortAxis"),
        stored<&Camera::layerCullDistances>("layerCullDistances"),
        stored<&Camera::sphericalLayerCulling>("sphericalLayerCulling"),
        stored<&Camera::occlusionCulling>("occlusionCulling"),
        stored<&Camera::allowHighDynamicRange>("allowHighDynamicRange"),
        stored<&Camera::allowMultiSampleAntiAliasing>("allowMultiSampleAntiAliasing"),
        stored<&Camera::allowDynamicResolution>("allowDynamicResolution"),
        stored<&Camera::forceRenderingIntoTexture>("forceRenderingIntoTexture"),
        stored<&Camera::clearStencilAfterLightingPass>("clearStencilAfterLightingPass"),
        stored<&Camera::stereoSeparation>("stereoSeparation"),
        stored<&Camera::stereoConvergence>("stereoConvergence"),
        stored<&Camera::stereoTargetEye>("stereoTargetEye"),
    };
    return all;
}

// The list is in the order of switching on, so of two tagged cameras the one enabled earlier wins.
// Null when none is tagged.
Camera* Camera::main() {
    for (Camera* camera : RenderPass::current().m_enabled)
        if (camera->sceneNode()->CompareTag("MainCamera")) return camera;
    return nullptr;
}

std::vector<Camera*> Camera::allCameras() { return RenderPass::current().m_enabled; }
int Camera::allCameraCount() { return static_cast<int>(RenderPass::current().m_enabled.size()); }
Camera* Camera::current() { return RenderPass::current().m_current.get(); }

void Camera::SetUpCurrent(Camera* camera) {
    RenderPass::current().m_current = camera;
    // Null clears the current camera but leaves the active target alone.
    if (!isNull(camera))
        Graphics::current().activeTarget = camera->targetTexture ? camera->targetTexture : nullptr;
}

bool Camera::sees(const Renderer& renderer, const Frustum& ownFrustum) const {
    // The mask has a bit for each layer: with a mask of 5, layer 2 gives 5 >> 2 = 1 and can be
    // seen, while layer 1 gives 2, whose lowest bit is 0, and can't.
    return renderer.isActiveAndEnabled() && (cullingMask >> renderer.sceneNode()->layer() & 1) &&
           ownFrustum.intersects(renderer.bounds());
}

void Camera::Render() {
    const Restore camera(RenderPass::current().m_current);
    const Restore target(Graphics::current().activeTarget);
    RenderWithoutRestoring();
}

void Camera::RenderWithoutRestoring() { RenderPass::current().render(*this); }

void Camera::RenderWithShader(Shader* shader, std::optional<std::string> tag) {
    const Restore own(replacement, {shader, std::move(tag)});
    Render();
}

void Camera::renderFace(int face, RenderTexture& texture) {
    const auto [forward, up] = faceViews[face];
    const Vector3 eye = transform()->position();
    // Only the node's position counts here, not its rotation: a world point is first moved by
    // -eye, then turned into the space of the face.
    const Restore view(m_worldToCamera,
                       Matrix4x4::LookAt({}, forward, up).inverse() * Matrix4x4::Translate(-eye));
    // 90 degrees at a ratio of 1 reach exactly to the edges of a face, so the six pictures meet
    // there.
    const Restore projection(m_projection, Matrix4x4::Perspective(90, 1, nearClipPlane, farClipPlane));
    // With none set, cullingMatrix() follows the two matrices above. One that was set for the
    // usual view would cull for the wrong direction.
    const Restore culling(m_culling, std::nullopt);
    const Restore viewport(viewportRect, {0, 0, 1, 1});
    const Restore target(targetTexture, &texture);
    Render();
}

bool Camera::RenderToCubemap(Cubemap* cubemap, int faceMask) {
    const Ref<Cubemap> cube = cubemap;
    if (!cube || cube->width() == 0) return false;
    for (int face = 0; face < faceCount; ++face) {
        if (!(faceMask >> face & 1)) continue;
        Surface& surface = cube->faces[static_cast<std::size_t>(face)];
        const Ref<RenderTexture> picture = RenderTexture::GetTemporary(surface.width(), surface.height());
        // The old pixels go in first, so whatever the camera neither clears nor draws over is
        // still there when the picture is copied back.
        picture->surface().copyFrom(surface);
        renderFace(face, *picture);
        // This has to come before the copy, as `surface` is a reference into the cube.
        if (destroyed() || !cube || !picture) return false;
        surface.copyFrom(picture->surface());
        RenderTexture::ReleaseTemporary(picture.get());
    }
    return true;
}

// It holds one flat picture, so the last face stays.
bool Camera::RenderToCubeTexture(RenderTexture* texture, int faceMask) {
    const Ref<RenderTexture> cube = texture;
    if (!cube || !cube->has<TextureDimension::Cube>() || !cube->Create()) return false;
    for (int face = 0; face < faceCount; ++face) {
        if (faceMask >> face & 1) renderFace(face, *cube);
        if (destroyed() || !cube) return false;
    }
    return true;
}

void Camera::rememberFrame(float seconds) {
    const Vector3 position = transform()->position();
    // Has to come before the position is overwritten. From x = 1 to x = 3 in 0.5 seconds gives 4;
    // the first frame and a time of 0 give no velocity.
    m_lastFrame.velocity =
        m_lastFrame.position && seconds > 0 ? (position - *m_lastFrame.position) / seconds : Vector3();
    m_lastFrame.position = position;
    m_lastFrame.worldToClip = worldToClipMatrix();
}

void Camera::CopyFrom(const Camera& other) {
    const Transform& pose = *other.transform();
    transform()->SetPositionAndRotation(pose.position(), pose.rotation());
    // The assignment below covers the base class too, so the camera's own switch and flags are
    // kept aside and set again after it.
    const bool wasEnabled = enabled();
    const int ownFlags = hideFlags();
    *this = other;
    setHideFlags(ownFlags);
    setEnabled(wasEnabled);
}

RenderingPath Camera::renderingPathInEffect() const {
    return renderingPath == RenderingPath::Default ? RenderingPath::Forward : renderingPath;
}

void Camera::ResetTransparencySortSettings() {
    transparencySortMode = TransparencySortMode::Default;
    transparencySortAxis = Vector3::forward();
}

void Camera::OnEnable() { RenderPass::current().m_enabled.push_back(this); }
void Camera::OnDisable() { std::erase(RenderPass::current().m_enabled, this); }

// Afterwards the camera holds no target texture, replacement shader or command buffer.
void Camera::letGo() {
    targetTexture = nullptr;
    replacement = {};
    commandBuffers.clear();
}

} // namespace OmbraEngine
