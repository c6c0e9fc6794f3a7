#include "engine/Random.h"

#include "engine/Engine.h"

#include <random>

namespace OmbraEngine::Random {
namespace {

struct Sequence {
    std::minstd_rand numbers{std::random_device()()};
};

std::minstd_rand& numbers() { return enginePart<Sequence>().numbers; }

} // namespace

// Stirred first, or small seeds would all begin with a small number.
void InitState(std::uint32_t seed) {
    std::seed_seq stirred{seed};
    numbers().seed(stirred);
}

float value() { return std::uniform_real_distribution<float>()(numbers()); }
float Range(float from, float to) { return lerp(from, to, value()); }

int Range(int from, int to) {
    if (from == to) return from;
    using Whole = std::uniform_int_distribution<int>;
    return (from < to ? Whole(from, to - 1) : Whole(to + 1, from))(numbers());
}

Vector3 insideUnitSphere() {
    while (true) {
        const Vector3 inCube{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
        if (inCube.lengthSquared() <= 1) return inCube;
    }
}

} // namespace OmbraEngine::Random
