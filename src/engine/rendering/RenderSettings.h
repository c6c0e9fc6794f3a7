#pragma once

#include "engine/graphics/Material.h"

namespace OmbraEngine {

enum class FogMode { Linear, Exponential, ExponentialSquared };

// The air and the sky of the world, a part of the engine. Whoever builds a scene sets them.
struct RenderSettings {
    static TypeInfo Type;

    Color ambientColor{0.2f, 0.2f, 0.2f, 1};
    float ambientIntensity = 1;
    Ref<Material> skybox;

    bool fog = false;
    FogMode fogMode = FogMode::ExponentialSquared;
    Color fogColor = Color::gray();
    float fogDensity = 0.01f;
    float fogStartDistance = 0, fogEndDistance = 300;

    float flareStrength = 1, flareFadeSpeed = 3, haloStrength = 0.5f;
};

} // namespace OmbraEngine
