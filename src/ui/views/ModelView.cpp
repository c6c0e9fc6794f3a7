/*
 * Keeps a small stage for each view: a node with a camera, the model and a backdrop, drawn into a
 * texture that the raw image shows. TryInit builds whatever is missing and may be called again at
 * any time; OnDisable puts the stage to rest and OnEnable wakes it. While an icon is captured, the
 * camera aims at the icon's texture instead of the live one: LateUpdate prepares the capture and a
 * later Update finishes it. Models and backdrops are either owned clones or loans, which decides
 * whether they are destroyed or just put aside.
 */
#include "ui/views/ModelView.h"

#include "animation/AnimatorOverriderHelper.h"
#include "effects/FxOne.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/physics/BoxCollider.h"
#include "engine/rendering/Renderer.h"
#include "host/StopGameCleaner.h"
#include "ui/views/ModelViewCamera.h"
#include "ui/views/ModelViewConfigModel.h"
#include "util/math/Stored.h"

namespace OmbraEngine::UI {

constinit TypeInfo ModelView::Type{describe<ModelView, ScriptBehaviour>("OmbraEngine.UI.ModelView")};

std::span<const Field> ModelView::fields() {
    static constexpr Field all[]{
        // The framing is stored through its setters, so a new value also reaches a camera or model
        // that exists already.
        stored<&ModelView::offset, &ModelView::setOffset>("offset"),
        stored<&ModelView::rotate, &ModelView::setRotate>("rotate"),
        stored<&ModelView::FOV, &ModelView::setFOV>("FOV"),
        stored<&ModelView::m_bConfigModel>("configModel"),
    };
    return all;
}

namespace {

bool m_cameraAllowMSAA = true;
// Weak entries, so the list keeps no view alive; Awake sweeps out the dead ones.
std::vector<Weak<ModelView>> m_modelViewList;

const bool modelViewsAreCleared = StopGameCleaner::Register(ModelView::ClearStaticState);

} // namespace

void ModelView::ClearStaticState() {
    m_modelViewList.clear();
    newUIModelViewNodeFunc = nullptr;
}

void ModelView::SetCameraAllowMSAA(bool allowed) {
    // Views without a camera need nothing here, since addCamera reads the flag.
    if (std::exchange(m_cameraAllowMSAA, allowed) == allowed) return;
    for (const Weak<ModelView>& view : m_modelViewList)
        if (view && view->viewCamera()) view->viewCamera()->allowMultiSampleAntiAliasing = allowed;
}

void ModelView::SetLayer(const SceneNode& node, int layer, bool includeInactive) {
    FxOne::setRendererLayer(node, layer, includeInactive);
}

// ---- Its life

void ModelView::Awake() {
    m_state.rawImage = sceneNode()->getOrAddComponent<RawImage>();
    // TryInit can call Awake as well, so the view removes itself first and is never listed twice.
    std::erase_if(m_modelViewList, [this](const Weak<ModelView>& view) { return !view || view == this; });
    m_modelViewList.emplace_back(this);
}

void ModelView::OnEnable() {
    // Without a stage there is nothing to wake; SetModelObj or SetEnvironment builds it.
    if (!m_state.UIModel) return;
    m_state.UIModel->SetActive(true);
    TryInit();
}

void ModelView::OnDisable() {
    // A view that is being destroyed drops its capture here, so that the cancelling below finds
    // none and the callback isn't called.
    if (hasLeft()) m_state.capture.reset();
    if (m_state.UIModel) {
        // The camera lets go of the texture before it is destroyed. With configModel set, the live
        // texture is kept.
        aimCamera(nullptr);
        if (!m_bConfigModel) Destroy(std::exchange(m_state.live, nullptr).get());
        m_state.UIModel->SetActive(false);
    }
    CancelCurCapturing();
}

// It can hold a model without ever having been active.
void ModelView::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    // An exception in here must not keep the textures below from being released.
    guarded(Type.fullName, [this] { destroyUIModel(); });
    for (const Ref<RenderTexture>& texture : {m_state.live, m_state.drawnIcon, m_state.capturedIcon})
        Destroy(texture.get());
    if (m_state.rawImage) m_state.rawImage->setTexture(nullptr);
    static_cast<State&>(m_state) = {};
}

void ModelView::Update() {
    // An icon marked as drawn got its target in an earlier LateUpdate, so the camera has had its
    // turn to render. If the model or the stage has gone since, the capture is cancelled.
    if (isDrawingIcon()) return m_state.model && m_state.UIModel ? finishCapture() : CancelCurCapturing();
    RenderTexture* live = liveTexture();
    if (m_state.camera && m_state.camera->enabled() && !m_state.camera->targetTexture)
        aimCamera(live); // a script has taken its target
    if (!m_state.model || !m_state.camera || !live) return;
    if (!live->IsCreated()) { // the device has lost it
        live->Create();
        aimCamera(live);
        // The camera rests for this frame. The next Update finds the texture created and the
        // camera off, and switches it on below.
        m_state.camera->setEnabled(false);
    } else if (!m_state.camera->enabled()) {
        aimCamera(live);
    }
}

void ModelView::LateUpdate() {
    // After the Update of all scripts, so the icon shows the pose of this frame.
    if (m_state.capture && !m_state.capture->isDrawn) prepareCapture();
}

// ---- Its node, camera and texture

void ModelView::TryInit() {
    checkAlive();
    if (hasLeft()) throw InvalidOperationException("the model view is being destroyed");
    if (!m_state.UIModel)
        m_state.UIModel = newUIModelViewNodeFunc ? newUIModelViewNodeFunc() : SceneNode::Create();
    if (!m_state.live) {
        // The failure is remembered, so a view with a bad size warns once and not at every call,
        // until a texture can be made.
        m_state.live = textureOfSize(1, nullptr, "modelviewRT", !m_state.hasBadSize);
        m_state.hasBadSize = !m_state.live;
    }
    // A script may set a model before the view was ever active. Awake then finds the raw image and
    // lists the view before it gets a camera.
    if (!m_state.rawImage) Awake();
    if (!m_state.camera) addCamera();
    // A capture under way keeps the camera; the live texture must not take it back.
    if (isDrawingIcon()) return aimCamera(m_state.drawnIcon.get());
    show(liveTexture());
    aimCamera(liveTexture());
}

void ModelView::addCamera() {
    SceneNode* node = SceneNode::Create("camera", m_state.UIModel->transform());
    node->setLayer(modelLayer);
    // The model stands at the origin, so the camera moves the opposite way: an offset of (0, -1,
    // 3) puts it at (0, 1, -3).
    node->transform()->setLocalPosition(-m_offset);
    node->AddComponent<ModelViewCamera>();
    Camera* camera = node->AddComponent<Camera>();
    camera->clearFlags = CameraClearFlags::SolidColor;
    camera->backgroundColor = Color::transparent();
    camera->nearClipPlane = 0.2f;
    camera->farClipPlane = 600;
    // A mask with the one bit of modelLayer: the camera draws nothing else, which is why
    // putOnStage changes the layer of what it takes.
    camera->cullingMask = 1 << modelLayer;
    camera->fieldOfView = m_fov;
    camera->allowMultiSampleAntiAliasing = m_cameraAllowMSAA;
    m_state.camera = camera;
}

// Without a target it is off, or it would clear the screen.
void ModelView::aimCamera(RenderTexture* target) {
    if (!m_state.camera) return;
    m_state.camera->targetTexture = target;
    m_state.camera->setEnabled(!isNull(target));
}

void ModelView::show(RenderTexture* texture) {
    if (m_state.rawImage) m_state.rawImage->setTexture(texture);
    if (m_state.rawImage) m_state.rawImage->setEnabled(true);
}

void ModelView::destroyUIModel() {
    if (!m_state.UIModel) return;
    // A model still on the stage is released first, or a lent one would be destroyed with the
    // node. One that a script has moved elsewhere is merely forgotten.
    if (m_state.model && m_state.model->parent() == m_state.UIModel.get()) releaseModel();
    aimCamera(nullptr);
    Destroy(m_state.UIModel.get());
    m_state.UIModel = m_state.model = m_state.environment = nullptr;
    m_state.camera = nullptr;
}

// ---- What it shows

void ModelView::putOnStage(SceneNode& node, Vector3 angles) const {
    // Inactive parts get the layer too, or they would stay invisible to the camera when they are
    // switched on later.
    SetLayer(node, modelLayer, true);
    node.transform()->SetParent(m_state.UIModel->transform(), false);
    Transform& pose = *node.transform();
    pose.setLocalPosition({});
    pose.setLocalEulerAngles(angles);
    pose.setLocalScale(Vector3::one());
}

void ModelView::releaseModel() {
    // The member is cleared first, so scripts that run during the release no longer find the model
    // here.
    const Weak<SceneNode> model = std::exchange(m_state.model, nullptr);
    if (m_state.ownsModel) return Destroy(model.get());
    if (model) model->SetActive(false);
    // Checked again at each step, because switching the model off can run scripts that destroy it.
    if (model) model->transform()->SetParent(nullptr, false);
    // Only a node without a parent can be moved to another scene.
    if (!model || model->parent()) return;
    SceneManager& scenes = Engine::current().scenes; // the stage has a scene of its own
    scenes.MoveSceneNodeToScene(model.get(),
                                m_state.home.isLoaded() ? m_state.home : scenes.GetActiveScene());
}

void ModelView::SetModelObj(SceneNode* model, bool instantiate) {
    if (isNull(model)) return releaseModel();
    // Before the old model is released, so that it stays if this throws.
    TryInit();
    releaseModel();
    if (instantiate) model = AnimatorOverriderHelper::CloneModel(model);
    m_state.model = model;
    m_state.ownsModel = instantiate;
    // Read before putOnStage, which moves the model to the scene of the stage.
    m_state.home = model->scene();
    model->SetActive(true);
    putOnStage(*model, m_rotate);
    // TryInit has switched the camera on. An inactive view goes back to rest, and OnEnable starts
    // it later.
    if (!isActiveAndEnabled()) OnDisable();
}

void ModelView::SetEnvironment(SceneNode* backdrop, bool instantiate) {
    // A lent backdrop is only switched off and stays under the stage node.
    if (const Weak<SceneNode> old = std::exchange(m_state.environment, nullptr))
        m_state.ownsEnvironment ? Destroy(old.get()) : old->SetActive(false);
    if (isNull(backdrop)) return;
    TryInit();
    if (instantiate) backdrop = as<SceneNode>(Instantiate(backdrop));
    m_state.environment = backdrop;
    m_state.ownsEnvironment = instantiate;
    putOnStage(*backdrop, {0, 180, 0});
}

void ModelView::setModelObj(SceneNode* model) {
    // The comparison is with the clone on show, so passing the same original twice makes a new
    // clone.
    if (model != modelObj()) SetModelObj(model, true);
}

void ModelView::setEnvironmentObj(SceneNode* backdrop) {
    if (backdrop != environmentObj()) SetEnvironment(backdrop, true);
}

// ---- The framing

void ModelView::setOffset(Vector3 offset) {
    m_offset = offset;
    if (m_state.camera) m_state.camera->transform()->setLocalPosition(-offset);
}

void ModelView::setRotate(Vector3 degrees) {
    m_rotate = degrees;
    if (m_state.model) m_state.model->transform()->setLocalEulerAngles(degrees);
}

void ModelView::setFOV(float degrees) {
    m_fov = degrees;
    if (m_state.camera) m_state.camera->fieldOfView = degrees;
}

void ModelView::AutoPosition() {
    if (!m_state.model) return;
    const BoxCollider* box = m_state.model->GetComponentInChildren<BoxCollider>();
    // Half the height with a margin of one half: a box 2 high gives 1.5. Without a box the model
    // counts as 2 high, with its middle at 1.
    const float middle = box ? box->center().y : 1, half = box ? box->size().y * 1.5f / 2 : 1.5f;
    // The distance at which that half fills half the view: at 60 degrees, 1.5 / tan 30 is about
    // 2.6.
    setOffset({0, -middle, half / std::tan(toRadians(m_fov / 2))});
    setRotate({0, 180, 0});
}

void ModelView::setConfigModel(bool attached) {
    m_bConfigModel = attached;
    // Switching it off clears the flag but leaves the component on the node.
    if (attached) sceneNode()->getOrAddComponent<ModelViewConfigModel>()->outter = this;
}

} // namespace OmbraEngine::UI
