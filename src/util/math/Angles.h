#pragma once

#include "util/math/Vector.h"

// Turning the shorter way round. Angles are in degrees, and t is held within 0 to 1.
namespace OmbraEngine {

float deltaAngle(float from, float to); // above -180, up to 180
float lerpAngle(float from, float to, float t);

// Turns evenly from one direction to the other, while the length changes evenly. Opposite directions turn
// about the upright axis, as far as they can.
Vector3 slerp(Vector3 from, Vector3 to, float t);

// Turns a direction towards another by an angle, never past it. A negative angle turns it away, at most to
// the opposite. It keeps its length, and stays as it is when one of the two has no direction.
Vector3 turnedTowards(Vector3 from, Vector3 to, float degrees);

} // namespace OmbraEngine
