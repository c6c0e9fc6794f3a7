#pragma once

#include "util/math/Vector.h"

// Where a camera stands around its pivot. Angles are in degrees. The heading is 90 - yaw, so yaw runs against
// a node's y angle; a positive pitch looks up from below.
struct CameraOrbit {
    float distance = 8, yaw = 0, pitch = 0;

    OmbraEngine::Vector3 direction() const; // from the camera to the pivot
    bool isFinite() const { return std::isfinite(distance) && std::isfinite(yaw) && std::isfinite(pitch); }

    static float yawOf(OmbraEngine::Vector3 direction); // from -180 to 180
};

// All that a shot decides: the orbit, the field of view, and the pose of what the camera turns around.
struct CameraView {
    CameraOrbit orbit;
    float fov = 0;
    OmbraEngine::Vector3 position, angles;

    static CameraView Lerp(const CameraView& from, const CameraView& to, float progress); // number by number
};

// Unlike std::clamp it takes limits that contradict each other, as scripts may set them.
constexpr float withinLimits(float value, float min, float max) {
    return value < min ? min : value > max ? max : value;
}
