#pragma once

#include "engine/ScriptBehaviour.h"

namespace OmbraEngine {

class Camera;

// The base of components that want to know when cameras see a renderer on their node. Only such renderers are
// tested in the frame. While it is switched off, it counts as unseen.
class RendererWatcher : public ScriptBehaviour {
public:
    virtual void OnWillRenderObject(Camera&) {} // for each camera that sees it

    // At most one of these a frame, after all cameras have rendered.
    virtual void OnBecameVisible() {}
    virtual void OnBecameInvisible() {}

protected:
    void setLive(bool live) override;

private:
    friend class RenderPass;

    struct State {
        bool listed = false;  // by the pass
        bool seen = false;    // in this frame
        bool visible = false; // as it was told
    };
    NotCopied<State> m_state;
};

} // namespace OmbraEngine
