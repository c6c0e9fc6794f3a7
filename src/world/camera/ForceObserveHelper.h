#pragma once

#include "engine/SceneNode.h"
#include "world/camera/CameraTargetHandlerBase.h"

// Swings the view from one node to another, stays there, and swings back. Without time for the way back it
// ends there.
class ForceObserveHelper final : public CameraTargetHandlerBase {
public:
    // One end of the swing. It follows its node, and stays where that was last seen.
    struct ObserveInfo {
        Weak<OmbraEngine::SceneNode> object;
        CameraView view;

        void TryToRecord();
        static CameraView Lerp(const ObserveInfo& from, const ObserveInfo& to, float progress);
    };
    struct Durations {
        float enter = -1, stay = -1, exit = -1;
        float total() const { return enter + stay + exit; }
    };

    using CameraTargetHandlerBase::CameraTargetHandlerBase;
    void Start(ObserveInfo from, ObserveInfo to, Durations durations);

    bool TickForceObserve(float dt, CameraView& view) override;
    bool IsWorking() const override { return m_durations.enter > 0 && m_elapsed <= m_durations.total(); }
    void Stop() override { m_durations = {}; }

private:
    ObserveInfo m_SrcInfo, m_DstInfo;
    Durations m_durations;
    float m_elapsed = 0;
};
