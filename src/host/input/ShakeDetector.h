#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/Sensors.h"

#include <deque>

// Notices when the device is shaken: its acceleration changes much within a short time.
class ShakeDetector final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static ShakeDetector& Init(); // the one that outlives all scenes; made when there is none

    // How much, within how many seconds, and for how long after a shake there is no other. For all of them.
    static void SetParam(float shakeAccelerationThreshold, float shakeTimeThreshold, float shakeInterval);

    std::function<void()> RaiseShakeEvent;

    void Update() override;

private:
    void OnOneAccelerationEvent(OmbraEngine::AccelerationEvent event);
    float takeOldest(); // gives its time

    std::deque<OmbraEngine::AccelerationEvent> m_eventQueue;
    float m_leftShakeInterval = 0;
};
