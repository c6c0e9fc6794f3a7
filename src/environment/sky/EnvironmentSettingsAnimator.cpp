/*
 * Clips write into this component's fields, and BlendAnimateSettings lays those fields over a copy
 * of the sky's current look. AddAnimation registers a clip under its node's name,
 * TriggerSettingsAnimation starts it and marks its groups as controlled, and LateUpdate asks
 * EnvironmentUtility for a new apply while a clip plays or when the controlled groups change.
 * Groups stay controlled after a clip ends, so its last values hold until the animation or its
 * clip is gone.
 */
#include "environment/sky/EnvironmentSettingsAnimator.h"

#include "engine/animation/Animation.h"
#include "environment/sky/EnvironmentUtility.h"
#include "host/scene/SoleComponent.h"
#include "util/math/Stored.h"
#include "util/object/Field.h"

#include <algorithm>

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

// The Animation is added to the node at first use, so callers need no check for a missing one.
Animation& EnvironmentSettingsAnimator::player() const {
    return *sceneNode()->getOrAddComponent<Animation>();
}

void EnvironmentSettingsAnimator::AddAnimation(EnvironmentSettingsAnimation& animation) {
    const std::string name = animation.name().value_or("");
    if (!animation.clip) throw ArgumentException(animation.ToString() + " has no clip");
    // A different clip under the same name drops the earlier one with its clones and their
    // triggers. The same clip keeps them, so the clones of one animation gather under one name.
    if (player().GetClip(name) != animation.clip) RemoveAnimation(name);
    player().AddClip(animation.clip.get(), name);
    AnimationState& state = *player().State(name);
    state.wrapMode = WrapMode::Once;
    state.layer = animation.layer;
    std::vector<Clone>& clones = m_state.added[name];
    // An animation that is added again keeps its entry and its trigger; only its groups are read
    // anew.
    auto known = std::ranges::find_if(clones, [&](const Clone& one) { return one.animation == &animation; });
    if (known == clones.end()) known = clones.insert(known, {&animation});
    known->controlled = animation.controlledParam;
}

void EnvironmentSettingsAnimator::RemoveAnimation(const std::string& aniName) {
    // A clip that the player has from elsewhere, and that was not added here, is left alone.
    if (m_state.added.erase(aniName)) player().RemoveClip(aniName);
}

void EnvironmentSettingsAnimator::TriggerSettingsAnimation(std::string_view aniName) {
    if (!player().GetClip(aniName)) return;
    // While a group is still controlled its values are on show, and clearing them would make the
    // look jump.
    if (!controlled()) clearValues();
    for (auto& [name, clones] : m_state.added)
        for (Clone& clone : clones) clone.isTriggered |= name == aniName;
    // Stopped first, so that a clip that is already running begins again at its start.
    player().Stop(aniName);
    player().Play(aniName);
    player().Sample(); // for an apply that comes before the animation pass
    m_state.hasPlayed = true;
}

// So that nothing shows of an earlier storm that the next one doesn't drive.
void EnvironmentSettingsAnimator::clearValues() {
    // Four zeros are enough for the widest of the fields, the colours and the Vector4s. A field
    // without a float setter keeps its value.
    constexpr float zeros[4]{};
    for (const Field& field : fields())
        if (field.setFloats) field.setFloats(this, zeros);
}

// A clip has stopped by the time that it has written its last values, so those need one more apply.
void EnvironmentSettingsAnimator::LateUpdate() {
    // Comes first, so that the groups compared below no longer count animations that are gone.
    removeEnded();
    const bool plays = player().isPlaying(), hasPlayed = std::exchange(m_state.hasPlayed, plays);
    // A change of groups needs an apply even when nothing plays: after AddControlledParams(4),
    // groups is 4 and before is 0, which gives one update, and in the next frame both are 4.
    const int groups = controlled(), before = std::exchange(m_state.applied, groups);
    if (plays || hasPlayed || groups != before) EnvironmentUtility::UpdateSettings();
}

// Those that were destroyed with their map, or whose clip was. A storm breaks off with the last for which it
// was triggered, though the next map may have the same one ready.
void EnvironmentSettingsAnimator::removeEnded() {
    // The names are collected first, because RemoveAnimation erases from the map that the loop
    // walks.
    std::vector<std::string> ended;
    for (auto& [name, clones] : m_state.added) {
        const auto gone = std::erase_if(clones, [](const Clone& clone) { return !clone.animation; });
        if (gone > 0 && std::ranges::none_of(clones, &Clone::isTriggered)) player().Stop(name);
        if (clones.empty() || !player().GetClip(name)) ended.push_back(name);
    }
    for (const std::string& name : ended) RemoveAnimation(name);
}

// An animation that was destroyed after the last clean-up stops counting here at once, before its
// entry is removed.
int EnvironmentSettingsAnimator::controlled() const {
    int groups = m_state.controlled;
    for (const auto& [name, clones] : m_state.added)
        for (const Clone& clone : clones)
            if (clone.isTriggered && clone.animation) groups |= clone.controlled;
    return groups;
}

const SkySettings& EnvironmentSettingsAnimator::BlendAnimateSettings(const SkySettings& currSettings) {
    using Group = EnvironmentSettingsAnimation::ControlledParam;
    // A group needs each of its bits. LightRotationEuler is 17, so 16 alone gives the flare
    // without the light's rotation, while 17 also brings in the ambient light. Two animations with
    // 1 and 16 add up to 17 as well.
    const auto controls = [all = controlled()](Group group) { return (all & group) == group; };
    SkySettings& look = *m_blendSettings;
    // Works on a copy, so the current look stays free of the clips' values. Otherwise the lightmap
    // values, which are added, would pile up with each apply.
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
    // From here on the driven values replace the look's outright, whatever m_blend is.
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
