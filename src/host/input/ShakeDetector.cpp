/*
 * Compares each acceleration event with the recent ones in a queue; if one differs enough, that is
 * a shake and the callback is raised. Update feeds in the events one by one. After a shake the
 * queue is drained for a while, which leaves nothing to compare with. The limits are static and so
 * shared by all detectors.
 */
#include "host/input/ShakeDetector.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"

using namespace OmbraEngine;

constinit TypeInfo ShakeDetector::Type{describe<ShakeDetector, ScriptBehaviour>("ShakeDetector")};

static float m_shakeAccelerationThreshold = 1, m_shakeTimeThreshold = 0.1f, m_shakeInterval = 0.18f;

ShakeDetector& ShakeDetector::Init() {
    static Weak<ShakeDetector> detector;
    if (!detector) {
        detector = SceneNode::Create("ShakeDetector")->AddComponent<ShakeDetector>();
        DontDestroyOnLoad(detector->sceneNode());
    }
    return *detector;
}

void ShakeDetector::SetParam(float shakeAccelerationThreshold, float shakeTimeThreshold,
                             float shakeInterval) {
    m_shakeAccelerationThreshold = shakeAccelerationThreshold;
    m_shakeTimeThreshold = shakeTimeThreshold;
    m_shakeInterval = shakeInterval;
}

void ShakeDetector::Update() {
    const std::vector<AccelerationEvent>& events = enginePart<Sensors>().accelerationEvents;
    for (std::size_t i = 0; i < events.size(); ++i) OnOneAccelerationEvent(events[i]);
}

// Needs a queue that is not empty; both loops that call it check the size.
float ShakeDetector::takeOldest() {
    const float time = m_eventQueue.front().deltaTime;
    m_eventQueue.pop_front();
    return time;
}

void ShakeDetector::OnOneAccelerationEvent(AccelerationEvent event) {
    // The window is the new event's time plus that of all queued ones. With a limit of 0.1 and
    // four times 0.04, it shrinks from 0.16 to 0.08 by dropping two. One event always stays, so
    // that long frames can still be compared.
    float window = event.deltaTime;
    for (const AccelerationEvent& queued : m_eventQueue) window += queued.deltaTime;
    while (window > m_shakeTimeThreshold && m_eventQueue.size() > 1) window -= takeOldest();

    const auto far = std::ranges::find_if(m_eventQueue, [&](const AccelerationEvent& queued) {
        return (event.acceleration - queued.acceleration).lengthSquared() >=
               m_shakeAccelerationThreshold * m_shakeAccelerationThreshold;
    });
    if (far != m_eventQueue.end()) {
        // Drops the event that differed and all before it, so that they cannot raise a second
        // shake.
        m_eventQueue.erase(m_eventQueue.begin(), std::next(far));
        m_leftShakeInterval = m_shakeInterval;
        if (RaiseShakeEvent) RaiseShakeEvent();
    }

    // Added only after the search, or it would be compared with itself. During the pause each
    // event is taken out again and its time counted off: five of 0.04 use up 0.18.
    m_eventQueue.push_back(event);
    while (m_leftShakeInterval > 0 && !m_eventQueue.empty()) m_leftShakeInterval -= takeOldest();
}
