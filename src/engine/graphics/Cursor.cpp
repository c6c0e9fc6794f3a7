/*
 * Passes visibility and lock state on to the current engine's screen, while image, hotspot and
 * mode live in the engine's own Cursor part.
 */
#include "engine/graphics/Cursor.h"

#include "engine/Engine.h"

namespace OmbraEngine {

constinit TypeInfo Cursor::Type{describeStatic("OmbraEngine.Cursor")};

bool Cursor::visible() { return Engine::current().screen.cursor.visible; }
void Cursor::setVisible(bool visible) { Engine::current().screen.cursor.visible = visible; }
CursorLockMode Cursor::lockState() { return Engine::current().screen.cursor.lockState; }
void Cursor::setLockState(CursorLockMode state) { Engine::current().screen.cursor.lockState = state; }

void Cursor::SetCursor(Texture2D* image, Vector2 hotspot, CursorMode mode) {
    // Replaces all three together, so nothing of the former cursor remains.
    enginePart<Cursor>() = {image, hotspot, mode};
}

} // namespace OmbraEngine
