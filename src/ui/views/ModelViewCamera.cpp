/*
 * Gives the model's camera neutral lighting for the length of its own rendering. OnPreRender saves
 * the global lightmap values and both kinds of fog and replaces them; OnPostRender puts them back,
 * so other cameras see no change. The two must alternate, since a second OnPreRender would save
 * the neutral values as the defaults.
 */
#include "ui/views/ModelViewCamera.h"

#include "engine/Engine.h"
#include "engine/rendering/RenderSettings.h"

namespace OmbraEngine::UI {

constinit TypeInfo ModelViewCamera::Type{
    describe<ModelViewCamera, ScriptBehaviour>("OmbraEngine.UI.ModelViewCamera")};

namespace {

constexpr std::string_view altitudeFogOn = "TEV_ALTITUDE_FOG_ON", altitudeFogOff = "TEV_ALTITUDE_FOG_OFF";
constexpr std::string_view lightmapMultiply = "tevLightMapMultiply", lightmapContrast = "tevLightMapContrast";

float exchangeGlobal(PropertyId id, float value) {
    const float before = Shader::globals().GetFloat(id);
    Shader::globals().SetFloat(id, value);
    return before;
}

void switchAltitudeFog(bool on) {
    // One keyword goes off before the other comes on, so the two are never on together.
    Shader::globals().DisableKeyword(on ? altitudeFogOff : altitudeFogOn);
    Shader::globals().EnableKeyword(on ? altitudeFogOn : altitudeFogOff);
}

} // namespace

void ModelViewCamera::OnPreRender() {
    m_defaultLightmapMultiply = exchangeGlobal(lightmapMultiply, 1);
    m_defaultLightmapContrast = exchangeGlobal(lightmapContrast, 0);
    m_isFogEnabled = std::exchange(enginePart<RenderSettings>().fog, false);
    // Asked before the switch below, which would make the answer false.
    m_isAltitudeFogOn = Shader::globals().IsKeywordEnabled(altitudeFogOn);
    switchAltitudeFog(false);
}

void ModelViewCamera::OnPostRender() {
    exchangeGlobal(lightmapMultiply, m_defaultLightmapMultiply);
    exchangeGlobal(lightmapContrast, m_defaultLightmapContrast);
    enginePart<RenderSettings>().fog = m_isFogEnabled;
    // Fog that was off needs no step here, as OnPreRender has left it off.
    if (m_isAltitudeFogOn) switchAltitudeFog(true);
}

} // namespace OmbraEngine::UI
