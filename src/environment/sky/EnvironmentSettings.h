#pragma once

#include "engine/ScriptBehaviour.h"
#include "environment/posteffects/BloomSettings.h"
#include "environment/sky/SkySettings.h"
#include "util/object/OwnRef.h"

// A preset: one look of the sky together with one of the post effects, for EnvironmentUtility::AddSettings.
class EnvironmentSettings final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    using BloomSettings = OmbraStandardAssets::CinematicEffects::BloomSettings;
    OwnRef<SkySettings> skyboxAndFogSettings = SkySettings::defaultSettings();
    OwnRef<BloomSettings> bloomSettings = BloomSettings::defaultSettings();

    void CopySceneSettings(); // light and fog as they are now, into the sky's record

    // Kept for the scripts.
    bool ShouldBeDestroy() const { return m_bDestroySelf; }
    void SetDestroy(bool ifNeedDestroy) { m_bDestroySelf = ifNeedDestroy; }

private:
    bool m_bDestroySelf = false;
};
