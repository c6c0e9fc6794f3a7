/*
 * Keeps one look of the altitude fog and writes it into the global shader values. ApplySettings
 * does so through the two free functions, which need no component. Nothing is restored afterwards,
 * so a look stays until something else is written.
 */
#include "environment/sky/AltitudeFogSettings.h"

#include "engine/SceneNode.h"
#include "engine/graphics/Shader.h"
#include "environment/sky/SkyNames.h"
#include "util/math/Stored.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo AltitudeFogSettings::Type{
    describe<AltitudeFogSettings, ScriptBehaviour>("AltitudeFogSettings")};

std::span<const Field> AltitudeFogSettings::fields() {
    // Static, because the returned span only points to it.
    static constexpr Field all[]{
        stored<&AltitudeFogSettings::isAltitudeFogEnabled>("isAltitudeFogEnabled"),
        stored<&AltitudeFogSettings::altitudeFogColor>("altitudeFogColor"),
        stored<&AltitudeFogSettings::altitudeFogParams>("altitudeFogParams"),
    };
    return all;
}

AltitudeFogSettings* AltitudeFogSettings::CreateAltitudeFogSettings() {
    SceneNode* node = SceneNode::Create("AltitudeFogSettings");
    node->setHideFlags(HideInHierarchy);
    return node->AddComponent<AltitudeFogSettings>();
}

// Colour and parameters are written even when the fog is off, so switching it on later finds this
// look.
void AltitudeFogSettings::ApplySettings() const {
    switchAltitudeFog(isAltitudeFogEnabled);
    setAltitudeFog(altitudeFogColor, altitudeFogParams);
}

// The opposite keyword goes off first, so this function never leaves both on.
void switchAltitudeFog(bool on) {
    Shader::globals().DisableKeyword(on ? "TEV_ALTITUDE_FOG_OFF" : "TEV_ALTITUDE_FOG_ON");
    Shader::globals().EnableKeyword(on ? "TEV_ALTITUDE_FOG_ON" : "TEV_ALTITUDE_FOG_OFF");
}

void setAltitudeFog(Color color, Vector4 parameters) {
    Shader::globals().SetColor(SkyNames::altitudeFogColor, color);
    Shader::globals().SetVector(SkyNames::altitudeFogParams, parameters);
}
