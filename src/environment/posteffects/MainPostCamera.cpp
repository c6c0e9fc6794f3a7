/*
 * Draws two more passes over the picture of the camera on its node, by copying that camera's state
 * to postCam, which is switched on for them and off again afterwards.
 */
#include "environment/posteffects/MainPostCamera.h"

#include "engine/SceneNode.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo MainPostCamera::Type{describe<MainPostCamera, ScriptBehaviour>("MainPostCamera")};

std::span<const Field> MainPostCamera::fields() {
    static constexpr Field all[]{
        stored<&MainPostCamera::postCam>("postCam"),
        stored<&MainPostCamera::postShader>("postShader"),
        stored<&MainPostCamera::CullMask>("CullMask"),
        stored<&MainPostCamera::PostCullMask>("PostCullMask"),
    };
    return all;
}

void MainPostCamera::Awake() { m_cam = sceneNode()->GetComponent<Camera>(); }

void MainPostCamera::OnPostRender() {
    if (!m_cam || Camera::current() != m_cam.get() || m_cam->cullingMask == 0) return;
    if (!postCam || postCam == m_cam) throw InvalidOperationException("postCam must be a second camera");
    const bool occlusionCulling = m_cam->occlusionCulling;
    Camera& post = *postCam;
    post.setEnabled(true);
    // CopyFrom overwrites the mask, the clear flags and the occlusion culling, so these have to be
    // set after it. With nothing cleared, both passes draw over what is already there.
    post.CopyFrom(*m_cam);
    post.cullingMask = CullMask;
    post.clearFlags = CameraClearFlags::Nothing;
    post.occlusionCulling = false;
    post.RenderWithShader(postShader.get(), std::nullopt);
    post.cullingMask = PostCullMask;
    post.occlusionCulling = occlusionCulling;
    post.Render();
    post.setEnabled(false);
}
