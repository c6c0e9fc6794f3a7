/*
 * Builds the class tables for lights, lens flares, projectors and the global render settings as
 * Lua scripts see them. Rows on an object bind its fields directly, while pixelLightCount and the
 * render settings are static properties, made of a getter and a setter that take no object. Light
 * also takes in the rows from addCommandBuffers.
 */
#include "bindings/engine/rendering/CommandBufferRows.h"
#include "engine/QualitySettings.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Projector.h"
#include "engine/rendering/RenderSettings.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

// Short names for the accessors made from a field pointer, since staticProperty is given a pair of
// functions and not the field.
template <auto Field> constexpr auto get = getterOf<Field>;
template <auto Field> constexpr auto set = setterOf<Field>;

// Asks for the current quality settings on each call and keeps no reference, so the answer follows
// whatever current() returns at that moment.
int pixelLightCount() { return enginePart<QualitySettings>().current().pixelLightCount; }
// The count goes into the settings that are current at the time of the call, with no range check
// here.
void setPixelLightCount(int count) { enginePart<QualitySettings>().current().pixelLightCount = count; }

// Serves the form of AddCommandBuffer that also names shadow passes. The passes are accepted and
// ignored, so the buffer is added for the event just as without them.
void addForShadowPasses(Light& light, int event, CommandBuffer& buffer, int /*passes*/) {
    light.commandBuffers.add(event, buffer);
}

} // namespace

ClassTable light() {
    EngineClass<Light> table;
    // Needs a named table, because the rows are added through a non-const reference, to which a
    // temporary can't bind. The chain below goes on with the same table.
    addCommandBuffers(table);
    // The field kind is published as type, so the names on the two sides differ in that row.
    return table.method<&addForShadowPasses>("AddCommandBuffer_2")
        .field<&Light::shadowStrength>("shadowStrength")
        .field<&Light::shadowSoftness>("shadowSoftness")
        .field<&Light::shadowSoftnessFade>("shadowSoftnessFade")
        .field<&Light::cookieSize>("cookieSize")
        .field<&Light::spotAngle>("spotAngle")
        .field<&Light::colorTemperature>("colorTemperature")
        .field<&Light::intensity>("intensity")
        .field<&Light::bounceIntensity>("bounceIntensity")
        .field<&Light::shadowBias>("shadowBias")
        .field<&Light::shadowNormalBias>("shadowNormalBias")
        .field<&Light::shadowNearPlane>("shadowNearPlane")
        .field<&Light::range>("range")
        .field<&Light::shadows>("shadows")
        .field<&Light::shadowResolution>("shadowResolution")
        .field<&Light::renderMode>("renderMode")
        .field<&Light::bakedIndex>("bakedIndex")
        .field<&Light::kind>("type")
        .field<&Light::customShadowResolution>("customShadowResolution")
        .field<&Light::cullingMask>("cullingMask")
        .field<&Light::color>("color")
        .field<&Light::cookie>("cookie")
        .field<&Light::flare>("flare")
        .field<&Light::bakingOutput>("bakingOutput")
        .staticProperty<&pixelLightCount, &setPixelLightCount>("pixelLightCount")
        .function<&Light::GetLights>("GetLights");
}

ClassTable lightBakingOutput() {
    return Class<LightBakingOutput>()
        .reflectOnly()
        .field<&LightBakingOutput::isBaked>("isBaked")
        .field<&LightBakingOutput::lightmapBakeType>("lightmapBakeType")
        .field<&LightBakingOutput::mixedLightingMode>("mixedLightingMode")
        .field<&LightBakingOutput::probeOcclusionLightIndex>("probeOcclusionLightIndex")
        .field<&LightBakingOutput::occlusionMaskChannel>("occlusionMaskChannel");
}

ClassTable lensFlare() {
    return EngineClass<LensFlare>()
        .field<&LensFlare::brightness>("brightness")
        .field<&LensFlare::fadeSpeed>("fadeSpeed")
        .field<&LensFlare::color>("color")
        .field<&LensFlare::flare>("flare");
}

// Has no rows of its own, yet the class needs a table to be listed in the module.
ClassTable flareLayer() { return EngineClass<FlareLayer>(); }

ClassTable projector() {
    return EngineClass<Projector>()
        .field<&Projector::nearClipPlane>("nearClipPlane")
        .field<&Projector::farClipPlane>("farClipPlane")
        .field<&Projector::fieldOfView>("fieldOfView")
        .field<&Projector::aspectRatio>("aspectRatio")
        .field<&Projector::orthographic>("orthographic")
        .field<&Projector::orthographicSize>("orthographicSize")
        .field<&Projector::ignoredLayers>("ignoredLayers")
        .field<&Projector::material>("material");
}

ClassTable renderSettings() {
    using Settings = RenderSettings;
    // Every row is static, so scripts read and write the settings without holding an instance. A
    // row names its field twice, once for get and once for set, and the two must agree, or a
    // script would read one setting and write another.
    return Class<Settings>()
        .staticProperty<get<&Settings::ambientColor>, set<&Settings::ambientColor>>("ambientColor")
        .staticProperty<get<&Settings::flareFadeSpeed>, set<&Settings::flareFadeSpeed>>("flareFadeSpeed")
        .staticProperty<get<&Settings::flareStrength>, set<&Settings::flareStrength>>("flareStrength")
        .staticProperty<get<&Settings::fog>, set<&Settings::fog>>("fog")
        .staticProperty<get<&Settings::fogColor>, set<&Settings::fogColor>>("fogColor")
        .staticProperty<get<&Settings::fogDensity>, set<&Settings::fogDensity>>("fogDensity")
        .staticProperty<get<&Settings::fogEndDistance>, set<&Settings::fogEndDistance>>("fogEndDistance")
        .staticProperty<get<&Settings::fogMode>, set<&Settings::fogMode>>("fogMode")
        .staticProperty<get<&Settings::fogStartDistance>, set<&Settings::fogStartDistance>>(
            "fogStartDistance")
        .staticProperty<get<&Settings::haloStrength>, set<&Settings::haloStrength>>("haloStrength")
        .staticProperty<get<&Settings::skybox>, set<&Settings::skybox>>("skybox");
}

} // namespace Bindings
