#pragma once

#include "engine/Transform.h"

// Pitches a four-footed body to the ground under its front and rear feet, smoothly over the frames.
class GroundTilt {
public:
    static inline float maxSpeed = 90; // degrees a second; it outlives a stop

    // The feet stand so far before and behind the body, and find ground so far above and below it.
    void adjust(OmbraEngine::Transform& body, float feetGap, float reach, float dt);
    void standUpright() { m_lastUp = OmbraEngine::Vector3::up(), m_lastUpAngle = 0; }

private:
    OmbraEngine::Vector3 slopeUnder(OmbraEngine::Vector3 position, OmbraEngine::Vector3 toFrontFoot,
                                    float reach, float dt);

    OmbraEngine::Vector3 m_lastUp = OmbraEngine::Vector3::up();
    float m_lastUpAngle = 0;                         // of that; above 0 it leans forward
    float m_lastFrontDiffY = 0, m_lastRearDiffY = 0; // the ground's heights, from the body's
};
