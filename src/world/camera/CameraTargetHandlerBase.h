#pragma once

#include "engine/rendering/Camera.h"
#include "world/camera/CameraView.h"

#include <string_view>

class MainCamera;

// Takes the main camera over for a shot: it says in each frame what the camera turns around, and how. It
// neither logs nor calls Lua, so nobody can end it in the middle of a step.
class CameraTargetHandlerBase {
public:
    explicit CameraTargetHandlerBase(MainCamera& camera);
    CameraTargetHandlerBase(const CameraTargetHandlerBase&) = delete;
    virtual ~CameraTargetHandlerBase() = default;

    // Gets the view as it would be without a shot, and changes it. True when this was the last step.
    virtual bool TickForceObserve(float dt, CameraView& view) = 0;
    virtual bool IsWorking() const = 0;
    virtual void Stop() = 0;
    virtual std::string_view fault() const { return {}; } // why it can't go on; empty when it can

protected:
    // Takes over the lens that the camera has now, and gives the one before it its own field of view back.
    // Returns the field of view that the lens had when it was taken over.
    float takeLens();
    void restoreFov();

    MainCamera& mMainCamera;

private:
    Weak<OmbraEngine::Camera> m_lens;
    float m_origFov = 0;
};
