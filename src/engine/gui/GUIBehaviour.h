#pragma once

#include "engine/ScriptBehaviour.h"

namespace OmbraEngine {

// The base of components that draw with GUI.
class GUIBehaviour : public ScriptBehaviour {
public:
    virtual void OnGUI() = 0; // once a frame, after the cameras, while it is active and enabled

protected:
    void setLive(bool live) override;
};

} // namespace OmbraEngine
