#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraListener.h"

// After the camera on its node has rendered, a second one renders the same view twice more: some layers with
// a replacement shader, and then others as usual.
class MainPostCamera final : public OmbraEngine::ScriptBehaviour, public OmbraEngine::CameraListener {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::Camera> postCam;
    Ref<OmbraEngine::Shader> postShader;
    int CullMask = 0;     // the layers for that shader
    int PostCullMask = 0; // and those that follow

    void Awake() override;
    void OnPostRender() override;

private:
    Weak<OmbraEngine::Camera> m_cam;
};
