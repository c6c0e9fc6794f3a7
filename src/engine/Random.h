#pragma once

#include "util/math/Vector.h"

#include <cstdint>

// The engine's chance: one even sequence for all on the main thread, another in each run unless it is seeded.
namespace OmbraEngine::Random {

void InitState(std::uint32_t seed);

float value();                     // from 0 to 1
float Range(float from, float to); // either may be the greater
int Range(int from, int to);       // never `to` itself, unless that is `from`
Vector3 insideUnitSphere();

} // namespace OmbraEngine::Random
