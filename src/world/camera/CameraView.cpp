/*
 * Turns orbit angles into a direction, a direction into a yaw, and blends whole views.
 */
#include "world/camera/CameraView.h"

using namespace OmbraEngine;

Vector3 CameraOrbit::direction() const {
    // Yaw 0 with pitch 0 gives (1, 0, 0), and yaw 90 gives (0, 0, 1).
    const float around = toRadians(yaw), upwards = toRadians(pitch), level = std::cos(upwards);
    return {std::cos(around) * level, std::sin(upwards), std::sin(around) * level};
}

float CameraOrbit::yawOf(Vector3 direction) { return toDegrees(std::atan2(direction.z, direction.x)); }

CameraView CameraView::Lerp(const CameraView& from, const CameraView& to, float progress) {
    // Angles are mixed as plain numbers: halfway from 350 to 10 is 180, so who wants the shorter
    // way must adjust them first.
    const auto mix = [progress](auto a, auto b) { return lerp(a, b, progress); };
    return {.orbit{mix(from.orbit.distance, to.orbit.distance), mix(from.orbit.yaw, to.orbit.yaw),
                   mix(from.orbit.pitch, to.orbit.pitch)},
            .fov = mix(from.fov, to.fov),
            .position = mix(from.position, to.position),
            .angles = mix(from.angles, to.angles)};
}
