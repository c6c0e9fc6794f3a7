#pragma once

#include "util/math/Plane.h"

#include <optional>

namespace OmbraEngine {

// Half of a line. Its direction has length 1, or is zero when it was given none.
struct Ray {
    static TypeInfo Type;
    Vector3 origin, direction;

    Ray() = default;
    Ray(Vector3 from, Vector3 along) : origin(from), direction(along.normalized()) {}
    void setDirection(Vector3 along) { direction = along.normalized(); }

    Vector3 GetPoint(float distance) const { return origin + direction * distance; }

    std::optional<float> distanceTo(const Plane& plane) const { // none: it never gets there
        const float distance = -plane.distanceTo(origin) / dot(plane.normal, direction);
        return distance >= 0 && std::isfinite(distance) ? std::optional(distance) : std::nullopt;
    }

    std::string ToString() const;
};

} // namespace OmbraEngine
