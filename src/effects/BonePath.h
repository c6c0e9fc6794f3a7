#pragma once

#include "util/math/Vector.h"

#include <span>
#include <vector>

// The smooth way that a beam takes: its control points, turned and scaled to reach from one place to another,
// with a cubic curve from each to the next.
class BonePath {
public:
    using Vector3 = OmbraEngine::Vector3;

    struct BONE_DATA {
        Vector3 pos;
        Vector3 startTangent, endTangent; // its handles as places: towards the bone before, and the next
    };

    // There are at least two control points. Each is an offset from the origin.
    void place(std::span<const Vector3> controlPoints, Vector3 origin, Vector3 target);
    void bendLikeAThrow(Vector3 origin, Vector3 direction, Vector3 target); // between the first two bones

    const std::vector<BONE_DATA>& bones() const { return m_bones; }
    Vector3 pointAt(std::size_t step,
                    std::size_t steps) const; // even in the curves' parameter, not in length

private:
    void UpdateTangent(std::size_t index);

    std::vector<BONE_DATA> m_bones;
};
