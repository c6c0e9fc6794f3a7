/*
 * Blends between the two looks of a settings queue and puts the result into the scene. SetBlend
 * mixes skies, sea, light, flare and fog into CurrentSettings; ApplyCurrentSettings then has the
 * EnvironmentSettingsAnimator lay its clips over that, and writes the outcome to the light, the
 * lens flare, the render settings and the global shader values. Awake fills the queue with
 * defaults for both ends. Between blends, Update moves the end of the fog towards its target at a
 * steady speed.
 */
#include "environment/sky/SkyBoxAndFog.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/rendering/RenderSettings.h"
#include "environment/sky/AltitudeFogSettings.h"
#include "environment/sky/EnvironmentSettingsAnimator.h"
#include "environment/sky/SkyNames.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo SkyBoxAndFog::Type{describe<SkyBoxAndFog, ScriptBehaviour>("SkyBoxAndFog")};

std::span<const Field> SkyBoxAndFog::fields() {
    static constexpr Field all[]{
        stored<&SkyBoxAndFog::mats>("mats"),
        stored<&SkyBoxAndFog::m_mainLight>("m_mainLight"),
        stored<&SkyBoxAndFog::m_lensFlare>("m_lensFlare"),
        stored<&SkyBoxAndFog::IsFogAdjustDisabled>("IsFogAdjustDisabled"),
    };
    return all;
}

namespace {

Material* livingMaterial(const Ref<Material>& material) { return material ? material.get() : nullptr; }

// A slot past the end counts as empty, so a look may have fewer materials than the sky.
Material* materialAt(const SkySettings::Materials& slots, std::size_t slot) {
    return slot < slots.size() ? livingMaterial(slots[slot]) : nullptr;
}

// The third parameter is 0 where the altitude fog begins, ends or changes its kind: half-way through a blend.
Vector4 withoutDensity(Vector4 parameters) { return {parameters.x, parameters.y, 0, parameters.w}; }

} // namespace

void SkyBoxAndFog::Awake() {
    // References that were stored with the component win; only a missing one is looked up among
    // the children.
    if (!m_mainLight) m_mainLight = sceneNode()->GetComponentInChildren<Light>();
    if (!m_lensFlare) m_lensFlare = sceneNode()->GetComponentInChildren<LensFlare>(true);
    const Ref<Settings> first = Settings::defaultSettings();
    first->mipFogTexture = m_mipFog.defaultMipfogTexture();
    // The two ends get separate objects, since blendFog writes into the looks that it blends.
    m_settingsQueue.fill(first, make<Settings>(*first));
    lastBlend = 0; // a clone has blended nothing yet
}

void SkyBoxAndFog::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    m_mipFog.destroyResult();
}

// ---- The queue

SettingsQueue<SkySettings>& SkyBoxAndFog::queue() {
    // Before the queue is filled, the current look stands at both ends, so callers find a from and
    // a to.
    if (!m_settingsQueue.isFilled()) m_settingsQueue.fill(m_currSettings, m_currSettings);
    return m_settingsQueue;
}

void SkyBoxAndFog::AddSettings(Settings& settings) {
    if (!settings.mats.empty() && !settings.mats.front()) Log::warning("Empty Skybox Material!");
    // The default texture goes into the caller's own record, not into a copy.
    if (!settings.mipFogTexture) settings.mipFogTexture = m_mipFog.defaultMipfogTexture();
    queue().add(&settings);
    SetDirty();
}

void SkyBoxAndFog::ReplaceSettingsAtIndex(Settings& settings, int index) {
    queue().replace(&settings, index);
}

// ---- Blending

void SkyBoxAndFog::SetBlend(float value) {
    const float t = clamp01(value);
    // A negative lastBlend can't equal the clamped t, so it forces a full pass, in which the skies
    // are taken as well.
    if (t == lastBlend) return;
    Settings &from = *queue().from(), &to = *queue().to(), &current = CurrentSettings();
    if (lastBlend < 0) takeSkies(from, to);
    blendSkies(from, to, t);
    Sea::current().blend(livingMaterial(from.seawaterMat), livingMaterial(to.seawaterMat), t,
                         livingMaterial(current.seawaterMat));
    Shader::globals().SetFloat(SkyNames::dayNight, t);
    current.blendLight(from, to, t);
    current.blendFlare(from, to, t);
    current.blendFogDistance(from, to, t);
    blendFog(from, to, t);
    ApplyCurrentSettings();
    lastBlend = t;
}

// A look's material holds its sky as a target. The one of from is copied to the source properties
// of the sky's own materials, and the one of to to their target properties, slot by slot. A slot
// that lacks a material on either side is left as it was.
void SkyBoxAndFog::takeSkies(const Settings& from, const Settings& to) {
    for (std::size_t slot = 0; slot < mats.size(); ++slot) {
        const auto take = [&](const Settings& look, PropertyId sky, PropertyId clouds) {
            const Material* given = materialAt(look.mats, slot);
            if (!given || !mats[slot]) return;
            mats[slot]->SetTexture(sky, given->GetTexture(SkyNames::targetSky));
            // Without a colour for the clouds in the given material, the one from before stays.
            if (given->has(SkyNames::targetClouds) || given->HasProperty(SkyNames::targetClouds))
                mats[slot]->SetColor(clouds, given->GetColor(SkyNames::targetClouds));
        };
        take(from, SkyNames::sourceSky, SkyNames::sourceClouds);
        take(to, SkyNames::targetSky, SkyNames::targetClouds);
    }
}

void SkyBoxAndFog::blendSkies(const Settings& from, const Settings& to, float t) {
    if (mats.empty()) return;
    for (const Ref<Material>& material : mats)
        if (material) material->SetFloat(SkyNames::blend, t);
    // The blended ground fog is also kept in the current look. Only the first sky material gets
    // its values, and without materials it isn't blended at all.
    const Vector4 ground = CurrentSettings().groundFogParams =
        lerp(from.groundFogParams, to.groundFogParams, t);
    if (Material* first = materialAt(mats, 0)) {
        first->SetFloat(SkyNames::softness, ground.x);
        first->SetFloat(SkyNames::altitudeOffset, ground.y);
        first->SetFloat(SkyNames::overrideY, ground.z);
    }
}

void SkyBoxAndFog::blendFog(Settings& from, Settings& to, float t) {
    Settings& current = CurrentSettings();
    const Texture2D* fromTexture = m_mipFog.usable(from.mipFogTexture.get());
    const Texture2D* toTexture = m_mipFog.usable(to.mipFogTexture.get());
    const auto blendTextures = [&](std::optional<float> alphaToOne) {
        m_mipFog.BlendMipFogTexture(fromTexture, toTexture, t, alphaToOne);
        // With no usable texture on either side the fog is its plain colour, at full alpha.
        if (!fromTexture && !toTexture) current.fogColor.a = 1;
    };

    // The two halves of the blend, each from 0 to 1.
    const float leaving = clamp01(2 * t), coming = clamp01(2 * (t - 0.5f));
    const bool isFirstHalf = t < 0.5f;
    const Vector4 a = from.altitudeFogParams, b = to.altitudeFogParams;
    // The third parameter of from sinks to 0 by the middle, where the others switch to those of
    // to, and then rises to that of to. The switch thus falls where the density is 0.
    const Vector4 handedOver =
        isFirstHalf ? lerp(a, withoutDensity(a), leaving) : lerp(withoutDensity(b), b, coming);

    if (from.altitudeFogEnabled != to.altitudeFogEnabled) { // the two kinds of fog take turns
        const bool leaves = from.altitudeFogEnabled;
        Settings& foggy = leaves ? from : to;
        // This changes the queued look itself, not only the current one.
        foggy.fogColor.a = 1;
        // The colour moves only in the half in which the altitude fog is off: the second when it
        // leaves, the first when it comes.
        current.fogColor = lerp(from.fogColor, to.fogColor, leaves ? coming : leaving);
        current.altitudeFogColor = foggy.altitudeFogColor;
        // On in the half that lies nearer to the foggy look: the first when it leaves, the second
        // when it comes.
        current.altitudeFogEnabled = leaves == isFirstHalf;
        if (current.altitudeFogEnabled) current.altitudeFogParams = handedOver;
        // The texture's alpha is pulled fully to 1 while the altitude fog is on. When that leaves,
        // the pull is 1 up to the middle, 0.5 at t = 0.75 and 0 at the end.
        return blendTextures(leaves ? 1 - coming : leaving);
    }

    Color fromColor = from.fogColor, toColor = to.fogColor;
    if (!fromTexture) fromColor.a = 1;
    if (!toTexture) toColor.a = 1;
    current.fogColor = lerp(fromColor, toColor, t);
    current.altitudeFogEnabled = to.altitudeFogEnabled;
    // Both looks agree on the altitude fog here. The fog texture is blended only when neither has
    // it; otherwise it stays as last blended.
    if (!current.altitudeFogEnabled) return blendTextures(std::nullopt);
    current.altitudeFogColor = lerp(from.altitudeFogColor, to.altitudeFogColor, t);
    // Opposite signs of w mean two kinds of altitude fog, which must not be mixed: w of 1 and -1
    // gives -1, so the density passes through 0 instead. With equal signs, or a w of 0, the
    // parameters are blended directly.
    current.altitudeFogParams = a.w * b.w < 0 ? handedOver : lerp(a, b, t);
}

// ---- Into the scene

void SkyBoxAndFog::ApplyCurrentSettings() {
    const Settings& look = EnvironmentSettingsAnimator::Instance().BlendAnimateSettings(CurrentSettings());
    RenderSettings& air = enginePart<RenderSettings>();
    air.ambientColor = look.ambientColor;
    air.ambientIntensity = look.ambientIntensity;
    if (m_mainLight) {
        m_mainLight->transform()->setEulerAngles(look.lightRotationEuler);
        m_mainLight->shadowStrength = look.shadowStrength;
    }
    if (m_lensFlare) {
        m_lensFlare->transform()->setEulerAngles(look.lensFlareRotationEuler);
        m_lensFlare->setEnabled(look.enableFlare);
        m_lensFlare->flare = look.flare;
        m_lensFlare->brightness = look.flareBrightness;
        m_lensFlare->color = look.flareColor;
        m_lensFlare->fadeSpeed = look.flareFadeSpeed;
    }
    Shader::globals().SetFloat(SkyNames::lightMapMultiply, look.tevLightMapMultiply);
    Shader::globals().SetFloat(SkyNames::lightMapContrast, look.tevLightMapContrast);
    air.fogColor = look.fogColor;
    air.fogStartDistance = look.fogDistance.x;
    air.fogEndDistance = look.fogEndAt(m_playerHeight);
    switchAltitudeFog(look.altitudeFogEnabled);
    if (look.altitudeFogEnabled) setAltitudeFog(look.altitudeFogColor, look.altitudeFogParams);
}

void SkyBoxAndFog::Update() {
    if (IsFogAdjustDisabled) return;
    constexpr float unitsPerSecond = 10;
    float& end = enginePart<RenderSettings>().fogEndDistance;
    const float target = std::max(minFogEndDistance, CurrentSettings().fogEndAt(m_playerHeight));
    const float away = std::abs(target - end);
    // Dividing by the distance makes the step constant: 50 units away and with a deltaTime of
    // 0.02, the share is 0.2 / 50 = 0.004, which is 0.2 units. Within 0.001 it takes the target
    // itself, which also avoids a division by 0.
    end =
        away > 0.001f ? lerp(end, target, Engine::current().time.deltaTime * unitsPerSecond / away) : target;
}
