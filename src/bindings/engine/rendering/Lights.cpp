#include "bindings/engine/rendering/CommandBufferRows.h"
#include "engine/QualitySettings.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Projector.h"
#include "engine/rendering/RenderSettings.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

int pixelLightCount() { return enginePart<QualitySettings>().current().pixelLightCount; }
void setPixelLightCount(int count) { enginePart<QualitySettings>().current().pixelLightCount = count; }

void addForShadowPasses(Light& light, int event, CommandBuffer& buffer, int /*passes*/) {
    light.commandBuffers.add(event, buffer);
}

} // namespace

ClassTable light() {
    EngineClass<Light> table;
    addCommandBuffers(table);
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
    return Class<Settings>()
        .staticProperty<getterOf<&Settings::ambientColor>, setterOf<&Settings::ambientColor>>("ambientColor")
        .staticProperty<getterOf<&Settings::flareFadeSpeed>, setterOf<&Settings::flareFadeSpeed>>(
            "flareFadeSpeed")
        .staticProperty<getterOf<&Settings::flareStrength>, setterOf<&Settings::flareStrength>>(
            "flareStrength")
        .staticProperty<getterOf<&Settings::fog>, setterOf<&Settings::fog>>("fog")
        .staticProperty<getterOf<&Settings::fogColor>, setterOf<&Settings::fogColor>>("fogColor")
        .staticProperty<getterOf<&Settings::fogDensity>, setterOf<&Settings::fogDensity>>("fogDensity")
        .staticProperty<getterOf<&Settings::fogEndDistance>, setterOf<&Settings::fogEndDistance>>(
            "fogEndDistance")
        .staticProperty<getterOf<&Settings::fogMode>, setterOf<&Settings::fogMode>>("fogMode")
        .staticProperty<getterOf<&Settings::fogStartDistance>, setterOf<&Settings::fogStartDistance>>(
            "fogStartDistance")
        .staticProperty<getterOf<&Settings::haloStrength>, setterOf<&Settings::haloStrength>>("haloStrength")
        .staticProperty<getterOf<&Settings::skybox>, setterOf<&Settings::skybox>>("skybox");
}

} // namespace Bindings
