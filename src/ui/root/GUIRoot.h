#pragma once

class TypeInfo;

namespace OmbraEngine {
class Camera;
class Canvas;
class SceneNode;
namespace EventSystems {
class EventSystem;
}
} // namespace OmbraEngine

// What all screens of the game hang under: the root canvas, the camera that shows it, and the event system.
// They belong to the scene; each is null here before Init, and once it is destroyed or forgotten.
class GUIRoot {
public:
    static TypeInfo Type;

    static void Init();             // builds them, unless it knows a root canvas
    static void Release();          // forgets that canvas
    static void ClearStaticState(); // forgets all, as a stop of the game does

    static OmbraEngine::SceneNode* GetZARNRootObj(); // the node of the canvas
    static OmbraEngine::Canvas* GetZARNRoot();
    static OmbraEngine::SceneNode* GetZARNCameraObj();
    static OmbraEngine::Camera* GetZARNCamera();
    static OmbraEngine::EventSystems::EventSystem* GetZARNEventSystem();
};
