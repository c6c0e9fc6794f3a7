#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"
#include "engine/graphics/Texture2D.h"
#include "engine/rendering/Camera.h"
#include "host/lua/LuaRegistryRef.h"
#include "ui/graphics/RawImage.h"

namespace OmbraEngine::UI {

// Shows a model in a window. The model stands on a node of the view's own, outside the UI, before a camera
// whose texture the raw image on the view's node shows.
class ModelView final : public ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static constexpr int modelLayer = 19;
    static inline SceneNode* (*newUIModelViewNodeFunc)() = nullptr; // without it a view takes a bare node
    static void SetCameraAllowMSAA(bool allowed);                   // for all views
    static void ClearStaticState();

    // Only the nodes with a renderer get it, and those where effects play.
    static void SetLayer(const SceneNode& node, int layer, bool includeInactive);

    // What it shows: a clone, or else the node itself, on loan. Null takes it away.
    void SetModelObj(SceneNode* model, bool instantiate);
    void SetEnvironment(SceneNode* backdrop, bool instantiate); // one on loan dies with the view
    SceneNode* modelObj() const { return m_state.model.get(); }
    void setModelObj(SceneNode* model); // a clone, unless it is shown already
    SceneNode* environmentObj() const { return m_state.environment.get(); }
    void setEnvironmentObj(SceneNode* backdrop);

    // How it is framed.
    Vector3 offset() const { return m_offset; } // of the model from the camera
    void setOffset(Vector3 offset);
    Vector3 rotate() const { return m_rotate; } // the model's angles
    void setRotate(Vector3 degrees);
    float FOV() const { return m_fov; }
    void setFOV(float degrees);
    void AutoPosition(); // all of the model, from the front

    bool configModel() const { return m_bConfigModel; } // a debug panel edits the framing
    void setConfigModel(bool attached);

    // Frames the model so, and draws it once at `level` times the view's size. The callback gets that texture
    // in the next frame, or nil when nothing comes of it; only a view that is destroyed never calls. An icon
    // that is handed over belongs to the script.
    void CaptureHeadIcon(Vector3 offset, Vector3 rotate, float fov, int level,
                         bool destroyUIModelAfterCapture, bool handOver,
                         LuaInterface::LuaRegistryRef onFinish);
    void CancelCurCapturing();
    Ref<Texture2D> GetTexture2dFromHeadIcon() const; // a copy of what the raw image shows

    SceneNode* UIModel() const { return m_state.UIModel.get(); } // holds camera, model and backdrop
    Camera* viewCamera() const { return m_state.camera.get(); }
    RawImage* rawImage() const { return m_state.rawImage.get(); }
    RenderTexture* liveTexture() const { return m_state.live ? m_state.live.get() : nullptr; }

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void LateUpdate() override;

private:
    struct Capture {
        Vector3 offset, rotate;
        float fov;
        int level;
        bool destroysUIModel, handsOver;
        LuaInterface::LuaRegistryRef callback;
        bool isDrawn = false; // the camera has the icon as its target
    };

    bool needsRectangle() const override { return true; }
    void sayFarewell() override;

    void TryInit();
    void addCamera();
    void aimCamera(RenderTexture* target);
    void show(RenderTexture* texture);
    void putOnStage(SceneNode& node, Vector3 angles) const;
    void releaseModel();
    void destroyUIModel();

    // ModelViewCapture.cpp
    Ref<RenderTexture> textureOfSize(int level, Ref<RenderTexture> spare, const char* name, bool warns) const;
    bool isDrawingIcon() const { return m_state.capture && m_state.capture->isDrawn; }
    void replaceCapture(std::optional<Capture> next);
    void prepareCapture();
    void finishCapture();

    Vector3 m_offset, m_rotate;
    float m_fov = 60;
    bool m_bConfigModel = false;

    struct State {
        Weak<RawImage> rawImage;
        Weak<SceneNode> UIModel, model, environment;
        Weak<Camera> camera;
        Scene home; // where a lent model came from
        bool ownsModel = true, ownsEnvironment = true;
        Ref<RenderTexture> live, drawnIcon, capturedIcon;
        bool hasBadSize = false;
        std::optional<Capture> capture;
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine::UI
