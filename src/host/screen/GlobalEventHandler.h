#pragma once

#include "engine/ScriptBehaviour.h"
#include "util/Signal.h"

// Tells when the size or the orientation of the screen has changed, once in the frame that sees it, the size
// first. It outlives scenes, but not its game, and its callbacks go with it.
class GlobalEventHandler final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static GlobalEventHandler* Instance(); // made when there is none

    NotCopied<Signal<int, int, int, int>> OnScreenResolutionChange; // old width and height, then the new ones
    NotCopied<Signal<int, int>> OnScreenOrientationChange;          // old, new
    NotCopied<Signal<>> OnForceUpdate;

    void ForceUpdate(const std::string& reason); // calls OnForceUpdate, and logs why

    void Awake() override;
    void Update() override;

private:
    int m_screenWidth = -1, m_screenHeight = -1, m_screenOrientation = 0;
};
