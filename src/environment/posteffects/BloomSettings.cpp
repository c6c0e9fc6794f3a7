/*
 * Blends two records of settings into a third and lists the fields that are stored. blendTables
 * settles the look-up tables with their amount and blend, blendBloom mixes the other numbers, and
 * neither touches the switches or the distortion texture. The caller therefore has to set
 * enableColorCC before blendTables, which without it takes over the tables but leaves amount and
 * blend as they were.
 */
#include "environment/posteffects/BloomSettings.h"

#include "util/object/Field.h"

namespace OmbraStandardAssets::CinematicEffects {

using OmbraEngine::lerp;
using Settings = BloomSettings;

constinit TypeInfo BloomSettings::Type{
    describe<BloomSettings, Object>("OmbraStandardAssets.CinematicEffects.TevBloom+Settings")};

std::span<const Field> BloomSettings::fields() {
    static constexpr Field all[]{
        stored<&Settings::enableColorCC>("enableColorCC"),
        stored<&Settings::enableBloom>("enableBloom"),
        stored<&Settings::enableDistortion>("enableDistortion"),
        stored<&Settings::distortionTex>("distortionTex"),
        stored<&Settings::lutTexture>("lutTexture"),
        stored<&Settings::lutTextureB>("lutTextureB"),
        stored<&Settings::lutBlend>("lutBlend"),
        stored<&Settings::lutAmount>("lutAmount"),
        stored<&Settings::sunRate>("sunRate"),
        stored<&Settings::sunIntensity>("sunIntensity"),
        stored<&Settings::sunThresholdLinear>("sunThresholdLinear"),
        stored<&Settings::sunSoftKnee>("sunSoftKnee"),
        stored<&Settings::sunRangeThresholdLow>("sunRangeThresholdLow"),
        stored<&Settings::sunRangeThresholdHi>("sunRangeThresholdHi"),
        stored<&Settings::bloomIntensity>("bloomIntensity"),
        stored<&Settings::bloomThresholdLinear>("bloomThresholdLinear"),
        stored<&Settings::bloomSoftKnee>("bloomSoftKnee"),
        stored<&Settings::blurPixel>("blurPixel"),
        stored<&Settings::edgeFadeWidth>("edgeFadeWidth"),
        stored<&Settings::blurStepA>("blurStepA"),
        stored<&Settings::blurStepB>("blurStepB"),
    };
    return all;
}

// With one table alone, the correction fades out or in.
void BloomSettings::blendTables(const Settings& from, const Settings& to, float t) {
    lutTexture = from.lutTexture;
    lutTextureB = to.lutTexture;
    if (!enableColorCC) return;
    if (lutTexture && lutTextureB) {
        lutAmount = lerp(from.lutAmount, to.lutAmount, t);
        lutBlend = t;
    } else {
        // A lutBlend of 1 makes the renderers take lutTextureB, so a table that only the first
        // record has is copied there. With an amount of 0.8 and t at 0.25, such a table has faded
        // to 0.6, and one that only the second record has has risen to 0.2.
        if (lutTexture) lutTextureB = lutTexture;
        lutAmount = lutTexture ? from.lutAmount * (1 - t) : to.lutAmount * t;
        lutBlend = 1;
    }
}

void BloomSettings::blendBloom(const Settings& from, const Settings& to, float t) {
    // A new number takes part in the blend only if it is added here, besides its entry in
    // fields().
    static constexpr float Settings::*numbers[]{
        &Settings::sunRate,        &Settings::sunIntensity,         &Settings::sunThresholdLinear,
        &Settings::sunSoftKnee,    &Settings::sunRangeThresholdLow, &Settings::sunRangeThresholdHi,
        &Settings::bloomIntensity, &Settings::bloomThresholdLinear, &Settings::bloomSoftKnee,
        &Settings::blurPixel,      &Settings::edgeFadeWidth,        &Settings::blurStepA,
        &Settings::blurStepB,
    };
    // Each number is read from both records before it is written, so this record may be either of
    // them.
    for (const auto number : numbers) this->*number = lerp(from.*number, to.*number, t);
}

} // namespace OmbraStandardAssets::CinematicEffects
