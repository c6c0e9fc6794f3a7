#pragma once

#include "engine/rendering/CommandBuffer.h"
#include "engine/rendering/LensFlare.h"

namespace OmbraEngine {

enum class LightType { Directional, Point, Spot, Area };
enum class LightRenderMode { Automatic, PerPixel, PerVertex };
enum class LightShadows { None, Hard, Soft };

// What of a light is in the lightmaps already.
struct LightBakingOutput {
    static TypeInfo Type;
    bool isBaked = false;
    int lightmapBakeType = 0, mixedLightingMode = 0;
    int probeOcclusionLightIndex = -1, occlusionMaskChannel = -1;

    bool operator==(const LightBakingOutput&) const = default;
};

// Shines along the +Z of its node, or from its place. All of it is only recorded.
class Light final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static std::vector<Light*> GetLights(LightType kind, int layer); // the enabled ones that shine on it

    LightType kind = LightType::Point;
    Color color = Color::white();
    float colorTemperature = 6500;
    float intensity = 1, bounceIntensity = 1;
    float range = 10, spotAngle = 30;
    int cullingMask = -1;
    LightRenderMode renderMode = LightRenderMode::Automatic;
    Ref<Texture> cookie;
    float cookieSize = 10;
    Ref<Flare> flare;

    LightShadows shadows = LightShadows::None;
    float shadowStrength = 1, shadowSoftness = 4, shadowSoftnessFade = 1;
    float shadowBias = 0.05f, shadowNormalBias = 0.4f, shadowNearPlane = 0.2f;
    int shadowResolution = -1, customShadowResolution = -1; // -1: as the quality settings say

    int bakedIndex = -1;
    LightBakingOutput bakingOutput;
    NotCopied<CommandBuffers> commandBuffers;

    void OnEnable() override;
    void OnDisable() override;

protected:
    void letGo() override;
};

} // namespace OmbraEngine
