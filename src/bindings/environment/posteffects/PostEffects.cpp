/*
 * Builds the Lua class tables for bloom, its settings, the colour lookup blend and the post
 * camera. Each function returns a fresh table description and keeps no state, and the module that
 * lists these functions calls them while it is being built. Settings are plain fields that scripts
 * fill in, and TevBloom takes them through currentSettings, AddSettings and
 * ReplaceSettingsAtIndex. The strings are what scripts look up, so changing one breaks its callers
 * without any compile error.
 */
#include "bindings/Via.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "environment/posteffects/CcPsRenderer.h"
#include "environment/posteffects/MainPostCamera.h"
#include "environment/posteffects/TevBloom.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraStandardAssets::CinematicEffects;

namespace Bindings {

// sunLight and currentSettings go through setters, so assigning them runs code in TevBloom,
// whereas the enable switches, settingsA and settingsB are written straight into the object. cam
// has a getter alone and can't be assigned through this table.
ClassTable tevBloom() {
    return Class<TevBloom>()
        .property<&TevBloom::sunLight, &TevBloom::setSunLight>("sunLight")
        .property<&TevBloom::cam>("cam")
        .property<&TevBloom::currentSettings, &TevBloom::setCurrentSettings>("currentSettings")
        .field<&TevBloom::isOverrideLutTextureEnabled>("isOverrideLutTextureEnabled")
        .field<&TevBloom::overrideLutTexture>("overrideLutTexture")
        .field<&TevBloom::overrideLutCCAmount>("overrideLutCCAmount")
        .field<&TevBloom::_light>("_light")
        .field<&TevBloom::enableColorCC>("enableColorCC")
        .field<&TevBloom::colorCCMode>("colorCCMode")
        .field<&TevBloom::enableBloom>("enableBloom")
        .field<&TevBloom::enableDistortion>("enableDistortion")
        .field<&TevBloom::enableAltitudeFog>("enableAltitudeFog")
        .field<&TevBloom::settingsA>("settingsA")
        .field<&TevBloom::settingsB>("settingsB")
        .method<&TevBloom::Blend>("Blend")
        .method<&TevBloom::AddSettings>("AddSettings")
        .method<&TevBloom::ReplaceSettingsAtIndex>("ReplaceSettingsAtIndex");
}

// defaultSettings belongs to the class and is read without an instance. The other entries are
// per-object fields, and writing one runs no setter, so nothing here checks a range or tells a
// renderer of the change.
ClassTable bloomSettings() {
    return Class<BloomSettings>()
        .staticProperty<&BloomSettings::defaultSettings>("defaultSettings")
        .field<&BloomSettings::enableColorCC>("enableColorCC")
        .field<&BloomSettings::enableBloom>("enableBloom")
        .field<&BloomSettings::enableDistortion>("enableDistortion")
        .field<&BloomSettings::distortionTex>("distortionTex")
        .field<&BloomSettings::lutTexture>("lutTexture")
        .field<&BloomSettings::lutTextureB>("lutTextureB")
        .field<&BloomSettings::lutBlend>("lutBlend")
        .field<&BloomSettings::lutAmount>("lutAmount")
        .field<&BloomSettings::sunRate>("sunRate")
        .field<&BloomSettings::sunIntensity>("sunIntensity")
        .field<&BloomSettings::sunThresholdLinear>("sunThresholdLinear")
        .field<&BloomSettings::sunSoftKnee>("sunSoftKnee")
        .field<&BloomSettings::sunRangeThresholdLow>("sunRangeThresholdLow")
        .field<&BloomSettings::sunRangeThresholdHi>("sunRangeThresholdHi")
        .field<&BloomSettings::bloomIntensity>("bloomIntensity")
        .field<&BloomSettings::bloomThresholdLinear>("bloomThresholdLinear")
        .field<&BloomSettings::bloomSoftKnee>("bloomSoftKnee")
        .field<&BloomSettings::blurPixel>("blurPixel")
        .field<&BloomSettings::edgeFadeWidth>("edgeFadeWidth")
        .field<&BloomSettings::blurStepA>("blurStepA")
        .field<&BloomSettings::blurStepB>("blurStepB");
}

// Two pairs of names share storage: a script that writes _lutTextureA reads the same value back
// through lutTextureA, and likewise for B. The blended texture differs, because BlendedLutTexture
// has a getter alone while _BlendedLutTexture reads blendTarget and writes through setBlendTarget.
ClassTable ccPsRenderer() {
    // The pointer must be constexpr because it is passed as a template argument to getterOf and
    // setterOf below.
    constexpr auto path = &CcPsRenderer::Shared::blendShaderPath;
    return Class<CcPsRenderer>()
        .field<&CcPsRenderer::lutTextureA>("lutTextureA")
        .field<&CcPsRenderer::lutTextureB>("lutTextureB")
        .property<&CcPsRenderer::BlendedLutTexture>("BlendedLutTexture")
        .field<&CcPsRenderer::lutAmount>("lutAmount")
        .field<&CcPsRenderer::lutBlend>("lutBlend")
        .field<&CcPsRenderer::lutTextureA>("_lutTextureA")
        .field<&CcPsRenderer::lutTextureB>("_lutTextureB")
        .property<&CcPsRenderer::blendTarget, &CcPsRenderer::setBlendTarget>("_BlendedLutTexture")
        .staticProperty<getterOf<path>, setterOf<path>>("blendShaderPath");
}

// PostCullMask and CullMask are separate fields, and setting one leaves the other as it was.
ClassTable mainPostCamera() {
    return Class<MainPostCamera>()
        .field<&MainPostCamera::postShader>("postShader")
        .field<&MainPostCamera::PostCullMask>("PostCullMask")
        .field<&MainPostCamera::CullMask>("CullMask")
        .field<&MainPostCamera::postCam>("postCam");
}

} // namespace Bindings
