#pragma once

#include "environment/posteffects/TevBloom.h"
#include "environment/sky/EnvironmentSettings.h"
#include "environment/sky/EnvironmentSettingsAnimation.h"
#include "environment/sky/SkyBoxAndFog.h"

// Where scripts steer the environment: each change goes to the sky and to the blooms of the scene's and the
// cut-scenes' cameras, as far as they are known. Its one component only plays the fades of the colour
// grading.
class EnvironmentUtility final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    using TevBloom = OmbraStandardAssets::CinematicEffects::TevBloom;
    using Texture2D = OmbraEngine::Texture2D;

    static EnvironmentUtility& Instance(); // made when there is none
    static void ClearStaticState();        // as a stop of the game does

    // With null the one before stays.
    static void SetSkyboxAndFog(SkyBoxAndFog* skyboxAndFog);
    static void SetBloom(TevBloom* bloom);
    static void SetBloomCG(TevBloom* bloom);

    static void SetPlayerHeight(float newHeight);
    static void AddSettings(const EnvironmentSettings* settings); // all of them get their record, or none
    static void Blend(float blend);
    static float GetBlend();
    static void UpdateSettings(); // applies the last blend again

    static void AddAnimation(EnvironmentSettingsAnimation& animation);
    static void TriggerSettingsAnimation(std::optional<std::string_view> aniName);

    // Colour grading in layers. The highest one shows, and a fade leads from one to the next.
    static void SetOverrideCC(int layer, Texture2D* texture, float amount, float transitionDuration);
    static void ClearCC(int layer, float transitionDuration);

    // What the fades write into both blooms.
    static void EnableOverrideCC(bool enabled);
    static void SetOverrideCCAmount(float amount);
    static void SetOverrideCCTexture(Texture2D* tex);

    struct CCInfo {
        bool isEnabled = false;
        Ref<Texture2D> tex; // a look-up table
        float amount = 0;
    };

    void Update() override;
    void OnDestroy() override;

private:
    static void show(const CCInfo& info);
    void fadeToTopLayer(float duration);

    CCInfo transStartInfo, transCurrentInfo, transDestInfo;
    double transStartTime = 0;
    float transDuration = 0;
    bool isTransiting = false;
};
