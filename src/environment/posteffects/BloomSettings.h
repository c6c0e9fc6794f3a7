#pragma once

#include "engine/graphics/Texture2D.h"

namespace OmbraStandardAssets::CinematicEffects {

using OmbraEngine::Texture2D;

// One look of the post effects: TevBloom.Settings. All who hold it see the same record.
class BloomSettings final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static Ref<BloomSettings> defaultSettings() { return make<BloomSettings>(); }

    bool enableColorCC = false, enableBloom = false, enableDistortion = false;
    Ref<Texture2D> distortionTex;

    // Colour correction, by one look-up table or between two.
    Ref<Texture2D> lutTexture, lutTextureB;
    float lutBlend = 0, lutAmount = 1;
    bool correctsWithTable() const { return enableColorCC && lutTexture; }

    // The bloom while the sun is in view, and while it isn't.
    float sunRate = 1;
    float sunIntensity = 1, sunThresholdLinear = 0.9f, sunSoftKnee = 0.4f;
    float sunRangeThresholdLow = 0.5f, sunRangeThresholdHi = 0.7f;
    float bloomIntensity = 0.5f, bloomThresholdLinear = 0.9f, bloomSoftKnee = 0.1f;
    float blurPixel = 1;
    float edgeFadeWidth = 25; // degrees beyond the edge of the view, over which the sun fades out
    float blurStepA = 0.985f, blurStepB = 0.93f;

    // Either of the two may be this record itself.
    void blendTables(const BloomSettings& from, const BloomSettings& to, float t);
    void blendBloom(const BloomSettings& from, const BloomSettings& to, float t);
};

} // namespace OmbraStandardAssets::CinematicEffects
