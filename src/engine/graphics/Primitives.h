#pragma once

#include "util/object/Ref.h"

#include <string_view>

namespace OmbraEngine {

class Mesh;

// All lie around the origin. Sphere and cube are 1 across; capsule and cylinder too, and 2 high. The plane is
// 10 by 10 and faces up, the quad 1 by 1 and faces -Z.
enum class PrimitiveType { Sphere, Capsule, Cylinder, Cube, Plane, Quad };

// Both throw for a number that is none of them.
std::string_view nameOf(PrimitiveType type);
Ref<Mesh> makePrimitive(PrimitiveType type);

} // namespace OmbraEngine
