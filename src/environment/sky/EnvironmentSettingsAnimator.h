#pragma once

#include "environment/sky/EnvironmentSettingsAnimation.h"
#include "environment/sky/SkySettings.h"

#include <map>

namespace OmbraEngine {
class Animation;
}

// Plays the environment's clips on itself, and lays what they drive over each look that the sky applies.
// There is one, which outlives scenes.
class EnvironmentSettingsAnimator final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    static EnvironmentSettingsAnimator& Instance(); // made when there is none

    // An animation controls its groups from its first trigger on, playing or not, for as long as it and its
    // clip live. Clones share their clip; another one takes the place of an earlier one of its name. An
    // unknown name does nothing.
    void AddAnimation(EnvironmentSettingsAnimation& animation); // one without a clip is an error
    void RemoveAnimation(const std::string& aniName);
    void TriggerSettingsAnimation(std::string_view aniName); // once, from its start

    // Groups that are controlled beside those of the animations.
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

    void Awake() override { DontDestroyOnLoad(this); }
    void LateUpdate() override;

private:
    OmbraEngine::Animation& player() const;
    int controlled() const; // all groups that are at present
    void clearValues();
    void removeEnded();

    struct Clone {
        Weak<EnvironmentSettingsAnimation> animation;
        int controlled = 0;
        bool isTriggered = false;
    };
    struct State {
        std::map<std::string, std::vector<Clone>> added; // by their names
        int controlled = 0;                              // beside them
        int applied = 0;                                 // the groups that were controlled at the last apply
        bool hasPlayed = false;                          // since then
    };
    NotCopied<State> m_state;
    OwnRef<SkySettings> m_blendSettings = SkySettings::defaultSettings();
    float m_blend = 1;
};
