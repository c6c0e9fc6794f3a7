#pragma once

#include "engine/graphics/Material.h"
#include "engine/graphics/Texture2D.h"
#include "engine/rendering/LensFlare.h"

// One look of the sky and the air: SkyBoxAndFog.Settings. All who hold it see the same record.
class SkySettings final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static Ref<SkySettings> defaultSettings() { return make<SkySettings>(); }
    void CopySettings(const SkySettings& source) { *this = source; }

    using Materials = std::vector<Ref<OmbraEngine::Material>>;
    // Each has its sky in the slots of the target: "_MainTex2" and "_TargetCloudColor".
    Materials mats = Materials(8);
    Ref<OmbraEngine::Material> seawaterMat;

    OmbraEngine::Color ambientColor{0.1f, 0.7f, 0.9f, 1};
    float ambientIntensity = 1;
    OmbraEngine::Vector3 lightRotationEuler{40, -120, 0};
    float shadowStrength = 0.5f;
    float tevLightMapMultiply = 1, tevLightMapContrast = 0;

    OmbraEngine::Color fogColor{0.1f, 0.7f, 0.9f, 1};
    OmbraEngine::Vector2 fogDistance{0, 100}; // where it starts, and where it ends
    float fogChangeHeight = 150;              // of the player; above it the end comes nearer,
    float fogChangeMultiplier = 1.2f;         // by so much for each unit
    float fogEndAt(float playerHeight) const;
    Ref<OmbraEngine::Texture2D> mipFogTexture;

    bool altitudeFogEnabled = false;
    OmbraEngine::Color altitudeFogColor{0.5f, 0.7f, 0.7f, 1};
    OmbraEngine::Vector4 altitudeFogParams{110, 0, 0.001f, 1};
    OmbraEngine::Vector4 groundFogParams{25, 0, 100, 0}; // softness, offset, height

    bool enableFlare = false;
    Ref<OmbraEngine::Flare> flare;
    OmbraEngine::Vector3 lensFlareRotationEuler{40, -120, 0};
    OmbraEngine::Color flareColor{0, 0, 0, 0};
    float flareBrightness = 0, flareFadeSpeed = 0;

    // Either of the two may be this record itself.
    void blendLight(const SkySettings& from, const SkySettings& to, float t);
    void blendFlare(const SkySettings& from, const SkySettings& to, float t);
    void blendFogDistance(const SkySettings& from, const SkySettings& to, float t);
};
