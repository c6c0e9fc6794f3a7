#pragma once

#include "engine/ScriptBehaviour.h"
#include "environment/posteffects/BloomSettings.h"
#include "environment/posteffects/SettingsQueue.h"
#include "util/object/OwnRef.h"

namespace OmbraEngine {
class Camera;
class Light;
} // namespace OmbraEngine

namespace OmbraStandardAssets::CinematicEffects {

class BloomRenderer;

// The front of a camera's post effects. It blends the last two settings that it was given, and switches the
// BloomRenderer and the CcPsRenderer on its node as the result needs them. What goes through the
// BloomRenderer throws when there is none.
class TevBloom final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using Settings = BloomSettings;
    enum class ColorCorrectMode { PostProcessing, PixelShader };

    // Until two have come, the current record stands in for the missing ones.
    void AddSettings(Settings* settings);
    void ReplaceSettingsAtIndex(Settings* settings, int index); // nothing outside of 0 and 1
    void Blend(float t); // into the current record; switches itself off when that shows nothing

    Settings* currentSettings() const;
    void setCurrentSettings(Settings* settings);
    OmbraEngine::Camera* cam() const;
    OmbraEngine::Light* sunLight() const;
    void setSunLight(OmbraEngine::Light* light); // hands it on to the BloomRenderer
    Weak<OmbraEngine::Light> _light;

    // What is off here is off, whatever the settings say.
    bool enableColorCC = false, enableBloom = false, enableDistortion = false;
    ColorCorrectMode colorCCMode = ColorCorrectMode::PixelShader;

    // A table that goes before those of the settings.
    bool isOverrideLutTextureEnabled = false;
    Ref<Texture2D> overrideLutTexture;
    float overrideLutCCAmount = 1;

    // Kept for the scripts.
    bool enableAltitudeFog = false;
    OwnRef<Settings> settingsA = Settings::defaultSettings(), settingsB = Settings::defaultSettings();

    void Awake() override { switchWorkers(false, false); }
    void Start() override { fillQueue(); }
    void Update() override;
    void OnDisable() override { switchWorkers(false, false); }

private:
    BloomRenderer& bloomRenderer() const;
    void fillQueue();
    bool overrides() const { return isOverrideLutTextureEnabled && overrideLutTexture; }
    bool queueHasTable() const;
    void switchWorkers(bool bloom, bool correction);
    void feedCorrection(const Settings& current);

    NotCopied<SettingsQueue<Settings>> m_queue;
};

} // namespace OmbraStandardAssets::CinematicEffects
