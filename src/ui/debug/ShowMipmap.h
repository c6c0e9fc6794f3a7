#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/Camera.h"

// Lets the camera on its node show mip levels, lightmaps or a texture map in place of the world's colours.
// Without the first of its shaders it does nothing.
class ShowMipmap final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Ref<OmbraEngine::Shader> shader, lightmapShader, pMapShader; // a missing one is looked for by its name
    Weak<OmbraEngine::Camera> cam;
    bool showLightmap = false, showPMap = false; // the second goes first
    Ref<OmbraEngine::Texture> pCharTexture;      // the map
    bool syncSceneCamerPos = false;              // its node follows the camera named "SceneCamera"

    OmbraEngine::Camera* SceneCamera();
    void SetReplacementShader();

    void OnEnable() override { SetReplacementShader(); }
    void OnDisable() override;
    void Update() override;

private:
    bool lastShowLightmap = false, lastShowPMap = false;
    Weak<OmbraEngine::Camera> _sceneCamera;
};
