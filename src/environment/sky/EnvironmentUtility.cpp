/*
 * Passes changes of the environment on to the registered sky and up to two blooms, which one
 * Steered record holds weakly beside the last blend and the colour grading layers. AddSettings
 * queues a preset with them, Blend mixes it in, and UpdateSettings applies the same blend once
 * more. The colour grading calls change the layers and start a fade when the one on show is
 * affected; the component's Update then plays it.
 */
#include "environment/sky/EnvironmentUtility.h"

#include "environment/sky/EnvironmentSettingsAnimator.h"
#include "host/GamePart.h"
#include "host/scene/SoleComponent.h"

#include <map>

using namespace OmbraEngine;
using OmbraStandardAssets::CinematicEffects::TevBloom;

constinit TypeInfo EnvironmentUtility::Type{
    describe<EnvironmentUtility, ScriptBehaviour>("EnvironmentUtility")};

namespace {

struct Steered {
    Weak<SkyBoxAndFog> sky;
    Weak<TevBloom> bloom, bloomCG;
    float blend = 1;
    std::map<int, EnvironmentUtility::CCInfo> layers; // the enabled ones

    template <class Step> void eachBloom(Step step) const {
        for (TevBloom* each : {bloom.get(), bloomCG.get()})
            if (each) step(*each);
    }
    // The map is sorted by layer, so its last entry is the highest: of layers 1 and 5 only 5
    // shows.
    bool showsLayer(int layer) const { return !layers.empty() && layers.rbegin()->first == layer; }
};
Steered& steered() { return gamePart<Steered>(); }

// A destroyed object is ignored just as null is, so it can't push out one that is still in use.
template <class T> void rememberUnlessMissing(Weak<T>& known, T* given) {
    if (given && !given->destroyed()) known = given;
}

} // namespace

EnvironmentUtility& EnvironmentUtility::Instance() { return SoleComponent<EnvironmentUtility>::get(); }

void EnvironmentUtility::ClearStaticState() {
    // The component goes first, as its OnDestroy reaches the blooms through the record that is
    // emptied next.
    SoleComponent<EnvironmentUtility>::destroy();
    steered() = {};
}

void EnvironmentUtility::SetSkyboxAndFog(SkyBoxAndFog* skyboxAndFog) {
    rememberUnlessMissing(steered().sky, skyboxAndFog);
}
void EnvironmentUtility::SetBloom(TevBloom* bloom) { rememberUnlessMissing(steered().bloom, bloom); }
void EnvironmentUtility::SetBloomCG(TevBloom* bloom) { rememberUnlessMissing(steered().bloomCG, bloom); }

// ---- Looks

void EnvironmentUtility::SetPlayerHeight(float newHeight) {
    if (steered().sky) steered().sky->SetPlayerHeight(newHeight);
}

void EnvironmentUtility::AddSettings(const EnvironmentSettings* settings) {
    SkyBoxAndFog* sky = steered().sky.get();
    // The checks for the sky and the blooms come before the first add, so a throw leaves no target
    // with a preset that the others lack. With no sky and no bloom known, even a null preset
    // passes and nothing happens.
    if (sky && !(settings && settings->skyboxAndFogSettings))
        throw NullReferenceException("the preset is missing, or its skyboxAndFogSettings");
    steered().eachBloom([&](const TevBloom& bloom) {
        if (!(settings && settings->bloomSettings))
            throw NullReferenceException("the preset is missing, or its bloomSettings");
        bloom.currentSettings(); // throws for one that couldn't take it
    });
    if (sky) sky->AddSettings(*settings->skyboxAndFogSettings);
    steered().eachBloom([&](TevBloom& bloom) { bloom.AddSettings(settings->bloomSettings.get()); });
}

void EnvironmentUtility::Blend(float blend) {
    steered().blend = blend;
    if (steered().sky) steered().sky->SetBlend(blend);
    steered().eachBloom([&](TevBloom& bloom) { bloom.Blend(blend); });
}

float EnvironmentUtility::GetBlend() { return steered().blend; }

void EnvironmentUtility::UpdateSettings() {
    // The sky is told to apply rather than to blend, because its SetBlend returns early for a
    // value that it had last.
    if (steered().sky) steered().sky->ApplyCurrentSettings();
    steered().eachBloom([](TevBloom& bloom) { bloom.Blend(GetBlend()); });
}

void EnvironmentUtility::AddAnimation(EnvironmentSettingsAnimation& animation) {
    EnvironmentSettingsAnimator::Instance().AddAnimation(animation);
}

void EnvironmentUtility::TriggerSettingsAnimation(std::optional<std::string_view> aniName) {
    if (aniName) EnvironmentSettingsAnimator::Instance().TriggerSettingsAnimation(*aniName);
}

// ---- Colour grading

void EnvironmentUtility::SetOverrideCC(int layer, Texture2D* texture, float amount,
                                       float transitionDuration) {
    // A layer below the highest is stored without a fade and shows once those above it are
    // cleared. With layer 3 on show, setting layer 1 changes nothing yet; ClearCC for 3 then fades
    // to 1.
    steered().layers[layer] = {true, texture, amount};
    if (steered().showsLayer(layer)) Instance().fadeToTopLayer(transitionDuration);
}

void EnvironmentUtility::ClearCC(int layer, float transitionDuration) {
    // Asked before the erase, since an erased layer can no longer be the highest.
    const bool showed = steered().showsLayer(layer);
    steered().layers.erase(layer);
    if (showed) Instance().fadeToTopLayer(transitionDuration);
}

void EnvironmentUtility::fadeToTopLayer(float duration) {
    isTransiting = true;
    transDuration = duration;
    transStartTime = Engine::current().time.time;
    // Starts from what shows now, so a fade that interrupts another doesn't jump. Without layers
    // it leads to an empty CCInfo: no table and an amount of 0.
    transStartInfo = transCurrentInfo;
    transDestInfo = steered().layers.empty() ? CCInfo() : steered().layers.rbegin()->second;
}

void EnvironmentUtility::Update() {
    if (!isTransiting) return;
    const CCInfo &from = transStartInfo, &to = transDestInfo;
    CCInfo& now = transCurrentInfo;
    const auto elapsed = static_cast<float>(Engine::current().time.time - transStartTime);
    const float t = elapsed / transDuration;
    // With a duration of 0 the first Update ends the fade here, and t, a division by zero, is not
    // used. The negated form also ends it when the duration is not a number.
    if (!(elapsed < transDuration)) {
        now = to;
        isTransiting = false;
    } else if (from.isEnabled && to.isEnabled && from.tex != to.tex) {
        // One table goes before the other comes.
        now.amount = t < 0.5f ? lerp(from.amount, 0.f, 2 * t) : lerp(0.f, to.amount, 2 * t - 1);
        // At t = 0.25 the old table is at half its amount, at 0.5 the amount is 0 and the tables
        // change places unseen, and at 0.75 the new one is at half.
        now.tex = t < 0.5f ? from.tex : to.tex;
    } else {
        now.amount = lerp(from.amount, to.amount, t);
        // A fade-out has no table to go to, so the old one stays while its amount sinks and is
        // dropped when the fade ends.
        now.tex = to.tex ? to.tex : from.tex;
    }
    show(now);
}

// The cameras outlive it when its scene goes, and a fade must not stop half-way.
void EnvironmentUtility::OnDestroy() {
    if (isTransiting) show(transDestInfo);
}

void EnvironmentUtility::show(const CCInfo& info) {
    EnableOverrideCC(info.tex != nullptr);
    SetOverrideCCAmount(info.amount);
    SetOverrideCCTexture(info.tex.get());
}

void EnvironmentUtility::EnableOverrideCC(bool enabled) {
    steered().eachBloom([&](TevBloom& bloom) {
        // Turning the override on also enables the bloom component; turning it off leaves that
        // component as it is.
        if (enabled) bloom.setEnabled(true);
        bloom.isOverrideLutTextureEnabled = enabled;
    });
}

void EnvironmentUtility::SetOverrideCCAmount(float amount) {
    steered().eachBloom([&](TevBloom& bloom) { bloom.overrideLutCCAmount = amount; });
}

void EnvironmentUtility::SetOverrideCCTexture(Texture2D* tex) {
    steered().eachBloom([&](TevBloom& bloom) { bloom.overrideLutTexture = tex; });
}
