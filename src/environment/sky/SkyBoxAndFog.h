#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/rendering/Light.h"
#include "environment/posteffects/SettingsQueue.h"
#include "environment/sky/MipFog.h"
#include "environment/sky/Sea.h"
#include "environment/sky/SkySettings.h"
#include "util/object/OwnRef.h"

// The sky and the air of a map. It blends the last two looks that it was given into the current one, and
// gives that to the fog, the light, the flare, the sea and the shaders.
class SkyBoxAndFog final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Settings = SkySettings;
    static constexpr float minFogEndDistance = 60; // of the easing, not of an apply

    void AddSettings(Settings& settings); // one without a fog texture is given the default one
    void ReplaceSettingsAtIndex(Settings& settings, int index); // nothing outside of 0 and 1
    void SetBlend(float value);                                 // nothing when it is the last one again
    float GetBlend() const { return lastBlend; }                // -1 while it is dirty
    void SetDirty() { lastBlend = -1; }

    Settings& CurrentSettings() const { return *m_currSettings; }
    void setCurrentSettings(Settings& settings) { m_currSettings = &settings; }
    void ApplyCurrentSettings(); // under what the environment's animations control

    void SetPlayerHeight(float newHeight) { m_playerHeight = newHeight; }
    bool IsFogAdjustDisabled = false; // else the fog's end eases to where that height puts it

    Settings::Materials mats; // with which the sky is drawn; the first also shows the ground fog
    OmbraEngine::Light* GetMainLight() const { return m_mainLight.get(); }

    static void RegistSeawaterMat(OmbraEngine::Renderer* renderer) { Sea::current().add(renderer); }
    static void UnRegistSeawaterMat(OmbraEngine::Renderer* renderer) { Sea::current().remove(renderer); }

    // Kept for the scripts.
    bool ShouldBeDestroy() const { return m_bDestroySelf; }
    void SetDestroy(bool ifNeedDestroy) { m_bDestroySelf = ifNeedDestroy; }

    void Awake() override;
    void Start() override { ApplyCurrentSettings(); }
    void Update() override;

protected:
    void sayFarewell() override;

private:
    SettingsQueue<Settings>& queue();
    void takeSkies(const Settings& from, const Settings& to);
    void blendSkies(const Settings& from, const Settings& to, float t);
    void blendFog(Settings& from, Settings& to, float t);

    Weak<OmbraEngine::Light> m_mainLight; // both are looked for below its node, unless the scene names them
    Weak<OmbraEngine::LensFlare> m_lensFlare;
    OwnRef<Settings> m_currSettings = Settings::defaultSettings();
    NotCopied<SettingsQueue<Settings>> m_settingsQueue;
    NotCopied<MipFog> m_mipFog;
    float lastBlend = 0;
    float m_playerHeight = 0;
    bool m_bDestroySelf = false;
};
