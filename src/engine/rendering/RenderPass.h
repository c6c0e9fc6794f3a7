#pragma once

#include "util/Signal.h"
#include "util/object/Weak.h"

namespace OmbraEngine {

class Camera;
class Engine;
class RendererWatcher;

// Lets the enabled cameras render in each frame, from the lowest depth up: a part of the engine. For each:
//   1. beforeAnyCamera
//   2. OnWillRenderObject of the watchers that it sees
//   3. OnPreRender on its own node
//   4. the clear, then its command buffers
//   5. OnPostRender
//   6. the image effects on its node
// Then the watchers hear what became visible and invisible. No geometry is drawn. What a callback throws is
// logged; one that destroys the camera or its target ends the drawing.
class RenderPass {
public:
    explicit RenderPass(Engine& engine);
    static RenderPass& current();

    Signal<Camera&> beforeAnyCamera;

private:
    friend class Camera;
    friend class RendererWatcher;

    void playFrame(float seconds);
    void render(Camera& camera); // leaves it the current one, and its target active
    void tellSeen(Camera& camera);
    void tellVisibility();

    std::vector<Camera*> m_enabled;
    std::vector<Camera*> m_byDepth;         // of this frame; kept for its memory
    std::vector<const Camera*> m_rendering; // one inside the other
    Weak<Camera> m_current;
    std::vector<Weak<RendererWatcher>> m_watchers;
};

} // namespace OmbraEngine
