/*
 * Takes the present look of the scene over into skyboxAndFogSettings. Ambient light and fog come
 * from the render settings, light map and altitude fog values from the shader globals, and
 * rotation and shadow strength from the main light. The bloom settings aren't touched.
 */
#include "environment/sky/EnvironmentSettings.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/RenderSettings.h"
#include "environment/sky/SkyNames.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo EnvironmentSettings::Type{
    describe<EnvironmentSettings, ScriptBehaviour>("EnvironmentSettings")};

std::span<const Field> EnvironmentSettings::fields() {
    static constexpr Field all[]{
        stored<&EnvironmentSettings::skyboxAndFogSettings>("skyboxAndFogSettings"),
        stored<&EnvironmentSettings::bloomSettings>("bloomSettings"),
    };
    return all;
}

void EnvironmentSettings::CopySceneSettings() {
    // Dereferenced without a test, so the settings object must exist.
    SkySettings& look = *skyboxAndFogSettings;
    const RenderSettings& air = enginePart<RenderSettings>();
    look.ambientColor = air.ambientColor;
    look.ambientIntensity = air.ambientIntensity;
    look.fogColor = air.fogColor;
    look.fogDistance = {air.fogStartDistance, air.fogEndDistance};

    const ShaderValues& globals = Shader::globals();
    look.tevLightMapMultiply = globals.GetFloat(SkyNames::lightMapMultiply);
    look.tevLightMapContrast = globals.GetFloat(SkyNames::lightMapContrast);
    look.altitudeFogColor = globals.GetColor(SkyNames::altitudeFogColor);
    look.altitudeFogParams = globals.GetVector(SkyNames::altitudeFogParams);

    const SceneNode* node = SceneNode::Find("MainLight");
    // Tried only if there is no node of the first name. A MainLight without a Light on or below it
    // doesn't lead here.
    if (!node) node = SceneNode::Find("Directional_Light_Realtime");
    const Light* light = node ? node->GetComponentInChildren<Light>() : nullptr;
    // All values above are already copied by now. Only the light's rotation and shadow strength
    // keep what they had.
    if (!light) return Log::warning("can't find mainLight");
    look.lightRotationEuler = light->transform()->eulerAngles();
    look.shadowStrength = light->shadowStrength;
}
