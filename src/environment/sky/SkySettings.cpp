/*
 * Blends two looks of the sky into the record on which a method is called, one group of values at
 * a time, so that light, flare and fog distance can be blended apart. Each value is read from both
 * sources before it is overwritten, which is why that record may be a source as well. The
 * materials, the fog's color and texture, and the altitude and ground fog are left as they were.
 */
#include "environment/sky/SkySettings.h"

#include "util/math/Stored.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo SkySettings::Type{describe<SkySettings, Object>("SkyBoxAndFog+Settings")};

std::span<const Field> SkySettings::fields() {
    static constexpr Field all[]{
        stored<&SkySettings::mats>("mats"),
        stored<&SkySettings::ambientColor>("ambientColor"),
        stored<&SkySettings::ambientIntensity>("ambientIntensity"),
        stored<&SkySettings::lightRotationEuler>("lightRotationEuler"),
        stored<&SkySettings::shadowStrength>("shadowStrength"),
        stored<&SkySettings::lensFlareRotationEuler>("lensFlareRotationEuler"),
        stored<&SkySettings::seawaterMat>("seawaterMat"),
        stored<&SkySettings::tevLightMapMultiply>("tevLightMapMultiply"),
        stored<&SkySettings::tevLightMapContrast>("tevLightMapContrast"),
        stored<&SkySettings::fogColor>("fogColor"),
        stored<&SkySettings::fogDistance>("fogDistance"),
        stored<&SkySettings::fogChangeHeight>("fogChangeHeight"),
        stored<&SkySettings::fogChangeMultiplier>("fogChangeMultiplier"),
        stored<&SkySettings::altitudeFogEnabled>("altitudeFogEnabled"),
        stored<&SkySettings::altitudeFogColor>("altitudeFogColor"),
        stored<&SkySettings::altitudeFogParams>("altitudeFogParams"),
        stored<&SkySettings::groundFogParams>("groundFogParams"),
        stored<&SkySettings::mipFogTexture>("mipFogTexture"),
        stored<&SkySettings::enableFlare>("enableFlare"),
        stored<&SkySettings::flare>("flare"),
        stored<&SkySettings::flareColor>("flareColor"),
        stored<&SkySettings::flareBrightness>("flareBrightness"),
        stored<&SkySettings::flareFadeSpeed>("flareFadeSpeed"),
    };
    return all;
}

// With the defaults, a player at 200 is 50 above the change height, so the end comes in by 50 *
// 1.2 from 100 to 40.
float SkySettings::fogEndAt(float playerHeight) const {
    // Written as a negation so that a height that is NaN also gets the plain distance.
    if (!(playerHeight > fogChangeHeight)) return fogDistance.y;
    // The end stays at least 10 behind the start; with the defaults that limit is reached at a
    // height of 225.
    return std::max(fogDistance.y - (playerHeight - fogChangeHeight) * fogChangeMultiplier,
                    fogDistance.x + 10);
}

// Blends turns and not numbers: 350 and 10 degrees are 20 apart as turns, but 340 as numbers. The
// angles that come back may be another triple for the same turn.
static Vector3 lerpAsRotation(Vector3 from, Vector3 to, float t) {
    return Quaternion::Lerp(Quaternion::Euler(from), Quaternion::Euler(to), t).eulerAngles();
}

void SkySettings::blendLight(const SkySettings& from, const SkySettings& to, float t) {
    ambientColor = lerp(from.ambientColor, to.ambientColor, t);
    ambientIntensity = lerp(from.ambientIntensity, to.ambientIntensity, t);
    lightRotationEuler = lerpAsRotation(from.lightRotationEuler, to.lightRotationEuler, t);
    shadowStrength = lerp(from.shadowStrength, to.shadowStrength, t);
    tevLightMapMultiply = lerp(from.tevLightMapMultiply, to.tevLightMapMultiply, t);
    tevLightMapContrast = lerp(from.tevLightMapContrast, to.tevLightMapContrast, t);
}

void SkySettings::blendFlare(const SkySettings& from, const SkySettings& to, float t) {
    lensFlareRotationEuler = lerpAsRotation(from.lensFlareRotationEuler, to.lensFlareRotationEuler, t);
    // A flare that was off has no look worth blending from, so color, brightness and fade speed
    // are at once those of the target. The rotation above still uses the real t. This has to be
    // read before the next line, which overwrites it when from is this record.
    if (!from.enableFlare) t = 1;
    enableFlare = to.enableFlare;
    // A flare can't be mixed, so it changes over at once, even at t = 0.
    flare = to.flare;
    flareColor = lerp(from.flareColor, to.flareColor, t);
    flareBrightness = lerp(from.flareBrightness, to.flareBrightness, t);
    flareFadeSpeed = lerp(from.flareFadeSpeed, to.flareFadeSpeed, t);
}

void SkySettings::blendFogDistance(const SkySettings& from, const SkySettings& to, float t) {
    fogDistance = lerp(from.fogDistance, to.fogDistance, t);
    fogChangeHeight = lerp(from.fogChangeHeight, to.fogChangeHeight, t);
    fogChangeMultiplier = lerp(from.fogChangeMultiplier, to.fogChangeMultiplier, t);
}
