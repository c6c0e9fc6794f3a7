/*
 * Builds the Lua class tables for sky, fog and the settings that drive them. Scripts fill a
 * SkySettings, which can be paired with bloom settings inside an EnvironmentSettings, and then
 * work either on a SkyBoxAndFog object or through the static functions of EnvironmentUtility.
 * Entries added with method need an object, while those added with function are called on the
 * class table alone. None of the builders holds state, so their order in this file doesn't matter.
 */
#include "environment/sky/EnvironmentUtility.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

// Assigning CurrentSettings runs setCurrentSettings, while IsFogAdjustDisabled is a bare field.
// The two seawater material functions are bound to the class, not to an object, so a script calls
// them without having a SkyBoxAndFog at hand. The misspelt names are the ones scripts call and
// must be kept.
ClassTable skyBoxAndFog() {
    return Class<SkyBoxAndFog>()
        .property<&SkyBoxAndFog::CurrentSettings, &SkyBoxAndFog::setCurrentSettings>("CurrentSettings")
        .field<&SkyBoxAndFog::IsFogAdjustDisabled>("IsFogAdjustDisabled")
        .method<&SkyBoxAndFog::SetPlayerHeight>("SetPlayerHeight")
        .method<&SkyBoxAndFog::ShouldBeDestroy>("ShouldBeDestroy")
        .method<&SkyBoxAndFog::SetDestroy>("SetDestroy")
        .method<&SkyBoxAndFog::GetBlend>("GetBlend")
        .method<&SkyBoxAndFog::GetMainLight>("GetMainLight")
        .method<&SkyBoxAndFog::SetBlend>("SetBlend")
        .method<&SkyBoxAndFog::ApplyCurrentSettings>("ApplyCurrentSettings")
        .method<&SkyBoxAndFog::AddSettings>("AddSettings")
        .method<&SkyBoxAndFog::ReplaceSettingsAtIndex>("ReplaceSettingsAtIndex")
        .method<&SkyBoxAndFog::SetDirty>("SetDirty")
        .function<&SkyBoxAndFog::RegistSeawaterMat>("RegistSeawaterMat")
        .function<&SkyBoxAndFog::UnRegistSeawaterMat>("UnRegistSeawaterMat");
}

// Apart from defaultSettings and CopySettings, these are bare fields: a write changes this object
// and runs no setter. Code that needs a sky to react has to go through SkyBoxAndFog or
// EnvironmentUtility. defaultSettings is read from the class and has no setter here.
ClassTable skySettings() {
    return Class<SkySettings>()
        .staticProperty<&SkySettings::defaultSettings>("defaultSettings")
        .field<&SkySettings::mats>("mats")
        .field<&SkySettings::ambientColor>("ambientColor")
        .field<&SkySettings::ambientIntensity>("ambientIntensity")
        .field<&SkySettings::lightRotationEuler>("lightRotationEuler")
        .field<&SkySettings::shadowStrength>("shadowStrength")
        .field<&SkySettings::lensFlareRotationEuler>("lensFlareRotationEuler")
        .field<&SkySettings::seawaterMat>("seawaterMat")
        .field<&SkySettings::tevLightMapMultiply>("tevLightMapMultiply")
        .field<&SkySettings::tevLightMapContrast>("tevLightMapContrast")
        .field<&SkySettings::fogColor>("fogColor")
        .field<&SkySettings::fogDistance>("fogDistance")
        .field<&SkySettings::fogChangeHeight>("fogChangeHeight")
        .field<&SkySettings::fogChangeMultiplier>("fogChangeMultiplier")
        .field<&SkySettings::altitudeFogEnabled>("altitudeFogEnabled")
        .field<&SkySettings::altitudeFogColor>("altitudeFogColor")
        .field<&SkySettings::altitudeFogParams>("altitudeFogParams")
        .field<&SkySettings::groundFogParams>("groundFogParams")
        .field<&SkySettings::mipFogTexture>("mipFogTexture")
        .field<&SkySettings::enableFlare>("enableFlare")
        .field<&SkySettings::flare>("flare")
        .field<&SkySettings::flareColor>("flareColor")
        .field<&SkySettings::flareBrightness>("flareBrightness")
        .field<&SkySettings::flareFadeSpeed>("flareFadeSpeed")
        .method<&SkySettings::CopySettings>("CopySettings");
}

// Bundles the sky and bloom halves, so one object can carry both sets of settings.
ClassTable environmentSettings() {
    return Class<EnvironmentSettings>()
        .field<&EnvironmentSettings::skyboxAndFogSettings>("skyboxAndFogSettings")
        .field<&EnvironmentSettings::bloomSettings>("bloomSettings");
}

// Holds data only: a script fills the fields in, and no method for playing the animation is bound
// on this table.
ClassTable environmentSettingsAnimation() {
    return Class<EnvironmentSettingsAnimation>()
        .field<&EnvironmentSettingsAnimation::aniMode>("aniMode")
        .field<&EnvironmentSettingsAnimation::clip>("clip")
        .field<&EnvironmentSettingsAnimation::layer>("layer")
        .field<&EnvironmentSettingsAnimation::controlledParam>("controlledParam")
        .field<&EnvironmentSettingsAnimation::scaleCurve>("scaleCurve");
}

// Several names, such as AddSettings, GetBlend and SetPlayerHeight, also exist on SkyBoxAndFog.
// These are separate C++ functions that take no object from the script, so an argument list
// written for one table may not fit the other.
ClassTable environmentUtility() {
    return Class<EnvironmentUtility>()
        .function<&EnvironmentUtility::ClearStaticState>("ClearStaticState")
        .function<&EnvironmentUtility::SetSkyboxAndFog>("SetSkyboxAndFog")
        .function<&EnvironmentUtility::SetBloom>("SetBloom")
        .function<&EnvironmentUtility::SetBloomCG>("SetBloomCG")
        .function<&EnvironmentUtility::SetPlayerHeight>("SetPlayerHeight")
        .function<&EnvironmentUtility::AddSettings>("AddSettings")
        .function<&EnvironmentUtility::Blend>("Blend")
        .function<&EnvironmentUtility::UpdateSettings>("UpdateSettings")
        .function<&EnvironmentUtility::AddAnimation>("AddAnimation")
        .function<&EnvironmentUtility::TriggerSettingsAnimation>("TriggerSettingsAnimation")
        .function<&EnvironmentUtility::SetOverrideCCTexture>("SetOverrideCCTexture")
        .function<&EnvironmentUtility::SetOverrideCCAmount>("SetOverrideCCAmount")
        .function<&EnvironmentUtility::EnableOverrideCC>("EnableOverrideCC")
        .function<&EnvironmentUtility::SetOverrideCC>("SetOverrideCC")
        .function<&EnvironmentUtility::ClearCC>("ClearCC")
        .function<&EnvironmentUtility::GetBlend>("GetBlend");
}

} // namespace Bindings
