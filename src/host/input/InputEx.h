#pragma once

#include "host/input/TouchEx.h"

#include <string>
#include <string_view>
#include <vector>

// The input as the host and its scripts read it: the engine's, with simulated touches behind the real ones.
// Keys and mouse are the desktop assistant's while that is active.
class InputEx {
public:
    static TypeInfo Type;

    static bool touchSupported() { return device().touchSupported; }
    static int touchCount();
    static int touchCountWithOutSimu() { return device().touchCount(); }
    static TouchEx GetTouch(int index); // a simulated one has the finger id -1000 - index
    static std::vector<TouchEx> touches();
    static void SetSimuTouches(std::vector<SimuTouch> touches); // they stay as they are until set anew

    // The finger that a press of the assistant's mouse has made, and that follows it; -1 when there is none.
    static int MouseControlledTouchFingerId();
    static void SetMouseControlledTouch(const OmbraEngine::Touch& touch);
    static void ClearMouseControlledTouch();

    static bool mousePresent() { return device().mousePresent; }
    static OmbraEngine::Vector2 mousePosition();
    static OmbraEngine::Vector2 mouseScrollDelta();
    static bool GetMouseButton(int button);
    static bool GetMouseButtonDown(int button);
    static bool GetMouseButtonUp(int button);

    static bool anyKey();
    static bool anyKeyDown();
    static bool GetKey(OmbraEngine::KeyCode key);
    static bool GetKeyDown(OmbraEngine::KeyCode key);
    static bool GetKeyUp(OmbraEngine::KeyCode key);
    static OmbraEngine::KeyCode TryGetKeyCode(std::string_view name); // logs an unknown name, and gives None

    static float GetAxisRaw(std::string_view name) { return device().GetAxis(name); }
    static bool GetButtonDown(std::string_view name) { return device().GetButtonDown(name); }

    static const std::string& compositionString() { return device().compositionString(); }
    static OmbraEngine::IMECompositionMode imeCompositionMode() { return device().imeCompositionMode; }
    static void setImeCompositionMode(OmbraEngine::IMECompositionMode mode) {
        device().imeCompositionMode = mode;
    }
    static OmbraEngine::Vector2 compositionCursorPos() { return device().compositionCursorPos; }
    static void setCompositionCursorPos(OmbraEngine::Vector2 position) {
        device().compositionCursorPos = position;
    }

private:
    static OmbraEngine::Input& device();
    static OmbraEngine::Touch VqGameAssistantInput_GetTouchRaw(int index);
};
