/*
 * Describes lights to the type system and keeps the engine's list of the enabled ones. OnEnable
 * adds a light to that list, OnDisable takes it out, and GetLights filters it by kind and layer.
 * The list holds plain pointers, so a light has to be disabled before its memory goes.
 */
#include "engine/rendering/Light.h"

#include "engine/Engine.h"
#include "util/math/Stored.h"

namespace OmbraEngine {

namespace {

struct EnabledLights : std::vector<Light*> {};

} // namespace

constinit TypeInfo LightBakingOutput::Type{describeValue<LightBakingOutput>("OmbraEngine.LightBakingOutput")};
// Built at compile time, as constinit demands, so the start-up order of other statics doesn't
// matter to it.
constinit TypeInfo Light::Type{describe<Light, Behaviour>("OmbraEngine.Light")};

std::span<const Field> Light::fields() {
    static constexpr Field all[]{
        // The stored name differs from the member's here.
        stored<&Light::kind>("type"),
        stored<&Light::color>("color"),
        stored<&Light::colorTemperature>("colorTemperature"),
        stored<&Light::intensity>("intensity"),
        stored<&Light::bounceIntensity>("bounceIntensity"),
        stored<&Light::range>("range"),
        stored<&Light::spotAngle>("spotAngle"),
        stored<&Light::cullingMask>("cullingMask"),
        stored<&Light::renderMode>("renderMode"),
        stored<&Light::cookie>("cookie"),
        stored<&Light::cookieSize>("cookieSize"),
        stored<&Light::flare>("flare"),
        stored<&Light::shadows>("shadows"),
        stored<&Light::shadowStrength>("shadowStrength"),
        stored<&Light::shadowSoftness>("shadowSoftness"),
        stored<&Light::shadowSoftnessFade>("shadowSoftnessFade"),
        stored<&Light::shadowBias>("shadowBias"),
        stored<&Light::shadowNormalBias>("shadowNormalBias"),
        stored<&Light::shadowNearPlane>("shadowNearPlane"),
        stored<&Light::shadowResolution>("shadowResolution"),
        stored<&Light::customShadowResolution>("customShadowResolution"),
        stored<&Light::bakedIndex>("bakedIndex"),
    };
    return all;
}

std::vector<Light*> Light::GetLights(LightType kind, int layer) {
    std::vector<Light*> found;
    // Shifting an int by a negative count or by 32 and more is undefined, so such a layer finds
    // nothing.
    if (layer < 0 || layer > 31) return found;
    // The shift binds tighter than the &. With a mask of 8, layer 3 gives 8 >> 3 & 1 = 1 and layer
    // 2 gives 0; the default mask of -1 has each bit set and matches all 32 layers.
    for (Light* light : enginePart<EnabledLights>())
        if (light->kind == kind && (light->cullingMask >> layer & 1)) found.push_back(light);
    return found;
}

void Light::OnEnable() { enginePart<EnabledLights>().push_back(this); }
void Light::OnDisable() { std::erase(enginePart<EnabledLights>(), this); }

void Light::letGo() {
    cookie = nullptr;
    flare = nullptr;
}

} // namespace OmbraEngine
