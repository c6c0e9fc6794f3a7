/*
 * Builds the root canvas with its camera and event system, and remembers them for the getters. The
 * references are weak, so the scene may destroy the objects at any time and the getters then give
 * null. Only the canvas decides whether Init() has work to do. When the game stops,
 * StopGameCleaner calls back to drop the references.
 */
#include "ui/root/GUIRoot.h"

#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "host/StopGameCleaner.h"
#include "host/lua/EntryPoint.h"
#include "host/scene/LayerDef.h"
#include "ui/EventSystem.h"
#include "ui/StandaloneInputModule.h"
#include "ui/layout/CanvasScaler.h"

using namespace OmbraEngine;
using EventSystems::EventSystem;
using OmbraAssist::LayerDef;
using UI::CanvasScaler;

constinit TypeInfo GUIRoot::Type{describeStatic("GUIRoot")};

namespace {

struct Known {
    Weak<Canvas> canvas;
    Weak<Camera> camera;
    Weak<SceneNode> canvasNode, cameraNode;
    Weak<EventSystem> eventSystem;
} known;

// The value is of no use itself: initialising it registers the callback when the program loads,
// after known, which is defined above it.
const bool registered = StopGameCleaner::Register(GUIRoot::ClearStaticState);

// The layer matters: the camera's mask lets only this one through, so a node left on another layer
// isn't drawn by it.
SceneNode* createOnUiLayer(const char* name, Transform* parent) {
    SceneNode* node = SceneNode::Create(name, parent);
    node->setLayer(LayerDef::UI);
    return node;
}

Camera* addCamera(SceneNode& node) {
    Camera* camera = node.AddComponent<Camera>();
    camera->depth = 6;
    camera->backgroundColor = Color::black();
    // The mask has one bit for each layer, hence the shift by the layer's number.
    camera->cullingMask = 1 << LayerDef::UI;
    camera->clearFlags = CameraClearFlags::SolidColor;
    camera->orthographicSize = 100;
    camera->orthographic = true;
    // An orthographic camera may have its near plane behind itself, so what lies up to 2 units
    // behind it is still drawn.
    camera->nearClipPlane = -2;
    camera->farClipPlane = 200;
    camera->allowHighDynamicRange = camera->allowMultiSampleAntiAliasing = camera->occlusionCulling = false;
    return camera;
}

void addScaler(SceneNode& node) {
    CanvasScaler* scaler = node.AddComponent<CanvasScaler>();
    const EntryPoint* application = EntryPoint::Instance();
    // On Windows the scaler stays as it was created. Without an EntryPoint the platform isn't
    // known, and the canvas scales with the screen.
    if (application && application->config.Platform == VersionMode::WINDOWS) return;
    scaler->uiScaleMode = CanvasScaler::ScaleMode::ScaleWithScreenSize;
    scaler->screenMatchMode = CanvasScaler::ScreenMatchMode::Expand;
    scaler->referenceResolution = {1136, 640};
    scaler->Update(); // what is placed in this very frame finds the canvas at its size
}

EventSystem* findOrMakeEventSystem() {
    // An event system that is already there is kept and only gets the components it lacks, so
    // building the root again doesn't add a second one.
    SceneNode* node = SceneNode::Find("/EventSystem");
    if (!node) node = SceneNode::Create("EventSystem");
    EventSystem* system = node->getOrAddComponent<EventSystem>();
    node->getOrAddComponent<EventSystems::StandaloneInputModule>();
    return system;
}

} // namespace

void GUIRoot::Init() {
    // After Release() this builds a new root, even if the old nodes still exist; until then the
    // other getters go on giving the old ones.
    if (known.canvas) return;
    Transform* root = createOnUiLayer("ZARNRoot", nullptr)->transform();
    known.canvasNode = createOnUiLayer("Canvas", root);
    known.cameraNode = createOnUiLayer("Camera", root);
    known.camera = addCamera(*known.cameraNode);

    Canvas* canvas = known.canvasNode->AddComponent<Canvas>();
    canvas->setRenderMode(RenderMode::ScreenSpaceCamera);
    canvas->setWorldCamera(known.camera.get());
    // Comes after the render mode and the camera, because the scaler may work out the size of the
    // canvas at once.
    addScaler(*known.canvasNode);
    known.eventSystem = findOrMakeEventSystem();
    // Set last: it is what marks the root as built.
    known.canvas = canvas;
}

void GUIRoot::Release() { known.canvas = nullptr; }
void GUIRoot::ClearStaticState() { known = {}; }

SceneNode* GUIRoot::GetZARNRootObj() { return known.canvasNode.get(); }
Canvas* GUIRoot::GetZARNRoot() { return known.canvas.get(); }
SceneNode* GUIRoot::GetZARNCameraObj() { return known.cameraNode.get(); }
Camera* GUIRoot::GetZARNCamera() { return known.camera.get(); }
EventSystem* GUIRoot::GetZARNEventSystem() { return known.eventSystem.get(); }
