#pragma once

#include "engine/Screen.h"
#include "engine/graphics/Texture2D.h"

namespace OmbraEngine {

enum class CursorMode { Automatic, Software };

// The mouse cursor: a part of the engine. Whether it is shown and locked is the screen's to know.
struct Cursor {
    static TypeInfo Type;

    static bool visible();
    static void setVisible(bool visible);
    static CursorLockMode lockState();
    static void setLockState(CursorLockMode state);
    static void SetCursor(Texture2D* image, Vector2 hotspot, CursorMode mode);

    Ref<Texture2D> image; // null: the system's own
    Vector2 hotspot;
    CursorMode mode = CursorMode::Automatic;
};

} // namespace OmbraEngine
