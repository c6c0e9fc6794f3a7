#pragma once

#include "world/camera/CameraView.h"

#include <optional>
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
    // The field of view before the shot: that at its creation, or, without a camera then, at its first step.
    float originalFov(const CameraView& view);
    void restoreFov();

    MainCamera& mMainCamera;

private:
    std::optional<float> m_origFov;
};
