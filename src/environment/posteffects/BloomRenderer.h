#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/rendering/CameraListener.h"
#include "environment/posteffects/BloomSettings.h"
#include "environment/posteffects/PostEffectAssets.h"
#include "util/object/OwnRef.h"

namespace OmbraEngine {
class Camera;
class Light;
} // namespace OmbraEngine

namespace OmbraStandardAssets::CinematicEffects {

// The image effect of a camera: a bloom that follows the sun, colour correction and distortion, all as passes
// of one shader.
class BloomRenderer final : public OmbraEngine::ScriptBehaviour, public OmbraEngine::ImageEffect {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    OwnRef<BloomSettings> currentSettings = BloomSettings::defaultSettings();
    Weak<OmbraEngine::Light> sunLight;

    std::string shaderPath = PostEffectAssets::bloomShader;
    std::string standardLUTPath = PostEffectAssets::standardTable;
    std::string distortionTexPath = PostEffectAssets::distortionTexture;
    OmbraEngine::RenderTextureFormat rtFormat = OmbraEngine::RenderTextureFormat::ARGB32; // of the stages
    OmbraEngine::Vector4 distortionParams{0.5f, 0.5f, 1, 0}, distortionAnimParams{0, 1, 0, 0};
    bool ccDisabled = true; // no colour correction in these passes

    // What the sun made of the settings in the last frame that had one.
    float horAngle = 0, vertAngle = 0;
    OmbraEngine::Vector3 posInScreen;
    float outPrecent = 0; // 0 with the sun in view, 1 with it away
    float outDirRate = 0, outHotSpotWeight = 0, outIntensity = 0, outThreshold = 0, outKnee = 0;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRenderImage(OmbraEngine::RenderTexture& source, OmbraEngine::RenderTexture* destination) override;

private:
    OmbraEngine::Material& material();
    void followSun(const OmbraEngine::Camera& camera, const BloomSettings& settings);
    void setThreshold(const BloomSettings& settings, float aspectRatio);
    void setBlurTaps(const BloomSettings& settings, int width, int height);
    void setCorrection(BloomSettings& settings);
    void setDistortion(const BloomSettings& settings);
    int selectTables(const BloomSettings& settings);
    int singlePass(const BloomSettings& settings, bool corrects);
    Ref<OmbraEngine::RenderTexture> blur(OmbraEngine::RenderTexture& source, int width, int height);

    Ref<Texture2D> m_standardTable;
    NotCopied<Ref<OmbraEngine::Material>> m_material;
};

} // namespace OmbraStandardAssets::CinematicEffects
