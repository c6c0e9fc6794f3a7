#pragma once

#include "engine/Input.h"

// The desktop assistant, as the input sees it. While it is active, keys and mouse are its own and not the
// engine's, and the cursor can be moved.
class InputAssistant {
public:
    virtual ~InputAssistant(); // it is no longer asked

    static void use(InputAssistant* assistant); // null: there is none
    static InputAssistant* active();            // null unless there is one, and it is active

    virtual bool IsActive() const = 0;

    virtual OmbraEngine::Vector2 GetMousePosition() const = 0;    // on the screen, from the bottom left
    virtual OmbraEngine::Vector2 GetMousePositionRaw() const = 0; // as received, from the top left
    virtual OmbraEngine::Vector2 GetMouseScrollDelta() const = 0;
    virtual bool GetMouseButton(int button) const = 0;
    virtual bool GetMouseButtonDown(int button) const = 0;
    virtual bool GetMouseButtonUp(int button) const = 0;

    virtual bool GetAnyKey() const = 0;
    virtual bool GetAnyKeyDown() const = 0;
    virtual bool GetKey(OmbraEngine::KeyCode key) const = 0;
    virtual bool GetKeyDown(OmbraEngine::KeyCode key) const = 0;
    virtual bool GetKeyUp(OmbraEngine::KeyCode key) const = 0;

    virtual bool SetCursorPos(int x, int y) = 0; // from the top left
    virtual int ShowCursor(bool show) = 0;       // the display counter: 0 shown, -1 hidden
};
