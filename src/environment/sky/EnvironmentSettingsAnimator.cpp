#include "environment/sky/EnvironmentSettingsAnimator.h"

#include "engine/animation/Animation.h"
#include "environment/sky/EnvironmentUtility.h"
#include "host/scene/SoleComponent.h"
#include "util/math/Stored.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo EnvironmentSettingsAnimator::Type{
    describe<EnvironmentSettingsAnimator, ScriptBehaviour>("EnvironmentSettingsAnimator")};

std::span<const Field> EnvironmentSettingsAnimator::fields() {
    static constexpr Field all[]{
        stored<&EnvironmentSettingsAnimator::ambientColor>("ambientColor"),
        stored<&EnvironmentSettingsAnimator::ambientIntensity>("ambientIntensity"),
        stored<&EnvironmentSettingsAnimator::lightRotationEuler>("lightRotationEuler"),
        stored<&EnvironmentSettingsAnimator::shadowStrength>("shadowStrength"),
        stored<&EnvironmentSettingsAnimator::lensFlareRotationEuler>("lensFlareRotationEuler"),
        stored<&EnvironmentSettingsAnimator::tevLightMapContrast>("tevLightMapContrast"),
        stored<&EnvironmentSettingsAnimator::tevLightMapMultiply>("tevLightMapMultiply"),
        stored<&EnvironmentSettingsAnimator::fogColor>("fogColor"),
        stored<&EnvironmentSettingsAnimator::fogDistance>("fogDistance"),
        stored<&EnvironmentSettingsAnimator::altitudeFogEnabled>("altitudeFogEnabled"),
        stored<&EnvironmentSettingsAnimator::altitudeFogColor>("altitudeFogColor"),
        stored<&EnvironmentSettingsAnimator::altitudeFogParams>("altitudeFogParams"),
        stored<&EnvironmentSettingsAnimator::groundFogParams>("groundFogParams"),
        stored<&EnvironmentSettingsAnimator::flare>("flare"),
        stored<&EnvironmentSettingsAnimator::flareColor>("flareColor"),
        stored<&EnvironmentSettingsAnimator::flareBrightness>("flareBrightness"),
        stored<&EnvironmentSettingsAnimator::flareFadeSpeed>("flareFadeSpeed"),
    };
    return all;
}

EnvironmentSettingsAnimator& EnvironmentSettingsAnimator::Instance() {
    return SoleComponent<EnvironmentSettingsAnimator>::get();
}

Animation& EnvironmentSettingsAnimator::player() const {
    return *sceneNode()->getOrAddComponent<Animation>();
}

void EnvironmentSettingsAnimator::AddAnimation(EnvironmentSettingsAnimation& animation) {
    const std::string name = animation.name().value_or("");
    if (!animation.clip) throw ArgumentException(animation.ToString() + " has no clip");
    player().AddClip(animation.clip.get(), name);
    AnimationState& state = *player().State(name);
    state.wrapMode = WrapMode::Once;
    state.layer = animation.layer;
    removeGroupsOf(name);
    m_state.added[name] = {&animation, animation.controlledParam};
    AddControlledParams(animation.controlledParam);
}

void EnvironmentSettingsAnimator::RemoveAnimation(const std::string& aniName) {
    if (removeGroupsOf(aniName)) player().RemoveClip(aniName);
}

bool EnvironmentSettingsAnimator::removeGroupsOf(const std::string& aniName) {
    const auto removed = m_state.added.extract(aniName);
    if (!removed) return false;
    RemoveControlledParams(removed.mapped().controlled);
    for (const auto& [name, other] : m_state.added) AddControlledParams(other.controlled);
    return true;
}

void EnvironmentSettingsAnimator::TriggerSettingsAnimation(std::string_view aniName) {
    if (!player().GetClip(aniName)) return;
    player().Stop(aniName);
    player().Play(aniName);
    m_state.hasPlayed = true;
}

// A clip has stopped by the time that it has written its last values, so those need one more apply.
void EnvironmentSettingsAnimator::LateUpdate() {
    const bool plays = player().isPlaying(), ended = removeEnded();
    if (ended && m_state.added.empty()) SoleComponent<EnvironmentSettingsAnimator>::destroy();
    if (std::exchange(m_state.hasPlayed, plays) || plays || ended) EnvironmentUtility::UpdateSettings();
}

// Those that were destroyed with their map, or whose clip was.
bool EnvironmentSettingsAnimator::removeEnded() {
    std::vector<std::string> ended;
    for (const auto& [name, added] : m_state.added)
        if (!added.animation || !player().GetClip(name)) ended.push_back(name);
    for (const std::string& name : ended) RemoveAnimation(name);
    return !ended.empty();
}

const SkySettings& EnvironmentSettingsAnimator::BlendAnimateSettings(const SkySettings& currSettings) {
    using Group = EnvironmentSettingsAnimation::ControlledParam;
    const auto controls = [this](Group group) { return (m_state.controlled & group) == group; };
    SkySettings& look = *m_blendSettings;
    look.CopySettings(currSettings);
    if (controls(Group::AmbientColorAndIntensity)) {
        look.ambientColor = lerp(look.ambientColor, ambientColor, m_blend);
        look.ambientIntensity = lerp(look.ambientIntensity, ambientIntensity, m_blend);
    }
    if (controls(Group::Lightmap)) {
        look.tevLightMapContrast += tevLightMapContrast;
        look.tevLightMapMultiply += tevLightMapMultiply;
    }
    if (controls(Group::Fog)) {
        look.fogColor = lerp(look.fogColor, fogColor, m_blend);
        look.fogDistance = lerp(look.fogDistance, fogDistance, m_blend);
    }
    if (controls(Group::AltitudeFog)) {
        look.altitudeFogEnabled = altitudeFogEnabled >= 0.5f;
        look.altitudeFogColor = altitudeFogColor;
        look.altitudeFogParams = altitudeFogParams;
        look.groundFogParams = groundFogParams;
    }
    if (controls(Group::Flare)) {
        look.flareColor = flareColor;
        look.flareBrightness = flareBrightness;
        look.flareFadeSpeed = flareFadeSpeed;
    }
    if (controls(Group::LightRotationEuler)) look.lightRotationEuler = lightRotationEuler;
    if (controls(Group::LensFlareRotationEuler)) look.lensFlareRotationEuler = lensFlareRotationEuler;
    if (controls(Group::ShadowStrength)) look.shadowStrength = shadowStrength;
    return look;
}
