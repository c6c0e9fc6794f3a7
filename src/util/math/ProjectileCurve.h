#pragma once

#include "util/math/Vector.h"

// A cubic curve that looks like the flight of something thrown. A throw that can't reach its target, or that
// starts straight up or down, is a straight line.
class ProjectileCurve {
public:
    using Vector3 = OmbraEngine::Vector3;

    ProjectileCurve() = default;
    ProjectileCurve(Vector3 origin, Vector3 direction, Vector3 target) {
        CalculateCurve(origin, direction, target);
    }
    void CalculateCurve(Vector3 origin, Vector3 direction, Vector3 target);

    // The two inner control points, as places.
    Vector3 GetStartTangent() const { return startTangent; }
    Vector3 GetEndTangent() const { return endTangent; }

    // t is held within 0 to 1. The direction is as long as the curve is fast there.
    void GetCurvePositionDirection(float t, Vector3& position, Vector3& direction) const;

    Vector3 startPos, startTangent, endPos, endTangent;
    float m_smoothLevel = 0.5f; // the length of the handles, as a share of the distance
    float gravityAcceleration = 9.8f;
};
