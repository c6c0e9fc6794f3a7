#pragma once

#include "environment/sky/EnvironmentSettingsAnimation.h"
#include "environment/sky/SkySettings.h"

#include <map>

namespace OmbraEngine {
class Animation;
}

// Plays the environment's clips on itself, and lays what they drive over each look that the sky applies.
// There is one, on a node that goes with the active scene or with the game.
class EnvironmentSettingsAnimator final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static EnvironmentSettingsAnimator& Instance(); // made when there is none

    // An animation controls its groups for as long as it is added, playing or not, and its clip lives. An
    // unknown name does nothing.
    void AddAnimation(const EnvironmentSettingsAnimation& animation); // one without a clip is an error
    void RemoveAnimation(const std::string& aniName);
    void TriggerSettingsAnimation(std::string_view aniName); // once, from its start

    void AddControlledParams(int flags) { m_state.controlled |= flags; }
    void RemoveControlledParams(int flags) { m_state.controlled &= ~flags; }
    // How much the clips count for ambient light and fog.
    void SetBlend(float newBlend) { m_blend = newBlend; }

    const SkySettings& BlendAnimateSettings(const SkySettings& currSettings); // lasts until the next call

    // What the clips drive. The two values of the lightmaps are added to the look's own.
    OmbraEngine::Color ambientColor, fogColor, altitudeFogColor, flareColor;
    OmbraEngine::Vector3 lightRotationEuler, lensFlareRotationEuler;
    OmbraEngine::Vector2 fogDistance;
    OmbraEngine::Vector4 altitudeFogParams, groundFogParams;
    float ambientIntensity = 0, shadowStrength = 0, tevLightMapContrast = 0, tevLightMapMultiply = 0;
    float flareBrightness = 0, flareFadeSpeed = 0;
    float altitudeFogEnabled = 0;  // on from 0.5
    Ref<OmbraEngine::Flare> flare; // only kept

    void LateUpdate() override;

private:
    OmbraEngine::Animation& player() const;
    bool removeEnded();

    struct State {
        std::map<std::string, int> added; // what each controls, by its name
        int controlled = 0;
        bool hasPlayed = false; // since the last apply
    };
    NotCopied<State> m_state;
    OwnRef<SkySettings> m_blendSettings = SkySettings::defaultSettings();
    float m_blend = 1;
};
