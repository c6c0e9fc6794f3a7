/*
 * Makes a camera draw with a diagnostic shader while the component is enabled. OnEnable, and
 * Update when one of the two flags has changed, call SetReplacementShader, which looks up missing
 * shaders and the camera and then chooses; OnDisable takes the replacement back. Update can also
 * copy the position and rotation of another camera.
 */
#include "ui/debug/ShowMipmap.h"

#include "engine/SceneNode.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo ShowMipmap::Type{describe<ShowMipmap, ScriptBehaviour>("ShowMipmap")};

std::span<const Field> ShowMipmap::fields() {
    static constexpr Field all[]{
        stored<&ShowMipmap::shader>("shader"),
        stored<&ShowMipmap::lightmapShader>("lightmapShader"),
        stored<&ShowMipmap::pMapShader>("pMapShader"),
        stored<&ShowMipmap::cam>("cam"),
        stored<&ShowMipmap::showLightmap>("showLightmap"),
        stored<&ShowMipmap::showPMap>("showPMap"),
        stored<&ShowMipmap::pCharTexture>("pCharTexture"),
        stored<&ShowMipmap::syncSceneCamerPos>("syncSceneCamerPos"),
    };
    return all;
}

Camera* ShowMipmap::SceneCamera() {
    // The search runs again at each call until a camera is found, and after that only once the
    // found one is gone. Among several of that name the last one wins.
    if (!_sceneCamera)
        for (EngineObject* camera : FindObjectsOfTypeAll(&Camera::Type))
            if (camera->name() == "SceneCamera") _sceneCamera = as<Camera>(camera);
    return _sceneCamera.get();
}

void ShowMipmap::SetReplacementShader() {
    if (!shader) shader = Shader::Find("Hidden/ShowMipmap");
    if (!lightmapShader) lightmapShader = Shader::Find("Hidden/ShowLightmap");
    if (!pMapShader) pMapShader = Shader::Find("Hidden/ShowPMap");
    if (!cam) cam = sceneNode()->GetComponent<Camera>();
    if (!shader) return;

    // Falls back to the mip level shader by clearing the flag itself.
    if (!lightmapShader) showLightmap = false;
    // This is a global shader value, set just here: a new pCharTexture shows after the next call
    // of this method.
    if (showPMap) Shader::globals().SetTexture("_PTex", pCharTexture.get());
    cam->SetReplacementShader((showPMap       ? pMapShader
                               : showLightmap ? lightmapShader
                                              : shader)
                                  .get(),
                              "RenderType");
}

void ShowMipmap::OnDisable() {
    if (cam) cam->ResetReplacementShader();
}

void ShowMipmap::Update() {
    if (showLightmap != lastShowLightmap || showPMap != lastShowPMap) {
        SetReplacementShader();
        // Remembered after the call, since that may clear showLightmap; the value from before
        // would look like another change in the next frame.
        lastShowLightmap = showLightmap;
        lastShowPMap = showPMap;
    }
    if (const Camera* leader = syncSceneCamerPos ? SceneCamera() : nullptr)
        transform()->SetPositionAndRotation(leader->transform()->position(), leader->transform()->rotation());
}
