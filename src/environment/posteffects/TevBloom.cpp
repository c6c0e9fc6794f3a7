/*
 * Decides what the post effects of a node show and which of its two renderers does the work.
 * Blend() mixes the two queued records into the current one. Update() then masks that record with
 * the switches of this component, turns BloomRenderer and CcPsRenderer on or off, and hands the
 * latter its tables. The current record is held by BloomRenderer, so what is written to it here is
 * what that one draws with, and asking for it on a node without a BloomRenderer throws.
 */
#include "environment/posteffects/TevBloom.h"

#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "environment/posteffects/BloomRenderer.h"
#include "environment/posteffects/CcPsRenderer.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

namespace OmbraStandardAssets::CinematicEffects {

constinit TypeInfo TevBloom::Type{
    describe<TevBloom, ScriptBehaviour>("OmbraStandardAssets.CinematicEffects.TevBloom")};

std::span<const Field> TevBloom::fields() {
    static constexpr Field all[]{
        stored<&TevBloom::_light>("_light"),
        stored<&TevBloom::enableColorCC>("enableColorCC"),
        stored<&TevBloom::enableBloom>("enableBloom"),
        stored<&TevBloom::enableDistortion>("enableDistortion"),
        stored<&TevBloom::colorCCMode>("colorCCMode"),
        stored<&TevBloom::isOverrideLutTextureEnabled>("isOverrideLutTextureEnabled"),
        stored<&TevBloom::overrideLutTexture>("overrideLutTexture"),
        stored<&TevBloom::overrideLutCCAmount>("overrideLutCCAmount"),
        stored<&TevBloom::enableAltitudeFog>("enableAltitudeFog"),
        stored<&TevBloom::settingsA>("settingsA"),
        stored<&TevBloom::settingsB>("settingsB"),
    };
    return all;
}

BloomRenderer& TevBloom::bloomRenderer() const {
    BloomRenderer* renderer = sceneNode()->GetComponent<BloomRenderer>();
    return renderer ? *renderer : throw NullReferenceException("the node has no BloomRenderer");
}

Camera* TevBloom::cam() const { return sceneNode()->GetComponent<Camera>(); }
BloomSettings* TevBloom::currentSettings() const { return bloomRenderer().currentSettings.get(); }
void TevBloom::setCurrentSettings(Settings* settings) { bloomRenderer().currentSettings = settings; }
Light* TevBloom::sunLight() const { return _light.get(); }

// The renderer may have come after the light, so its own counts too.
void TevBloom::setSunLight(Light* light) {
    const Weak<Light> sun = light;
    const BloomRenderer* renderer = sceneNode()->GetComponent<BloomRenderer>();
    // With an unchanged light and no renderer this returns before bloomRenderer(), which would
    // throw.
    if (_light == sun && (!renderer || renderer->sunLight == sun)) return;
    _light = sun;
    bloomRenderer().sunLight = sun;
}

void TevBloom::fillQueue() {
    // Both places start with the current record, so a first AddSettings() of X blends from the
    // current one to X, and a following one of Y from X to Y.
    if (!m_queue.isFilled()) m_queue.fill(currentSettings(), currentSettings());
}

void TevBloom::AddSettings(Settings* settings) {
    fillQueue();
    m_queue.add(settings);
}

void TevBloom::ReplaceSettingsAtIndex(Settings* settings, int index) {
    fillQueue();
    m_queue.replace(settings, index);
}

bool TevBloom::queueHasTable() const {
    return m_queue.isFilled() && (m_queue.from()->correctsWithTable() || m_queue.to()->correctsWithTable());
}

void TevBloom::Blend(float t) {
    fillQueue();
    const Ref<Settings> from = m_queue.from(), to = m_queue.to(), current = currentSettings();
    if (!from || !to || !current) throw NullReferenceException("a record of the blend is missing");
    // The flags come first, because blendTables() reads enableColorCC of the current record.
    current->enableBloom = to->enableBloom && enableBloom;
    current->enableColorCC = enableColorCC && (queueHasTable() || overrides());
    const bool shows = current->enableBloom || current->enableColorCC;
    // Once this component is off, its Update() no longer switches the renderers, so they are
    // turned off right here.
    setEnabled(shows);
    if (!shows) return switchWorkers(false, false);
    current->blendTables(*from, *to, t);
    current->blendBloom(*from, *to, t);
}

void TevBloom::Update() {
    const Ref<Settings> current = currentSettings();
    // These can only clear a flag of the record. Bloom and colour correction come back when
    // Blend() sets their flags anew.
    current->enableColorCC &= enableColorCC;
    current->enableBloom &= enableBloom;
    current->enableDistortion &= enableDistortion;

    const auto correctsIn = [&](ColorCorrectMode mode) {
        return current->enableColorCC && colorCCMode == mode;
    };
    const bool renders = cam() && cam()->enabled();
    // Bloom and distortion need BloomRenderer, while colour correction goes to one renderer or the
    // other by colorCCMode. An override turns on CcPsRenderer whatever the mode, and without an
    // enabled camera both go off.
    switchWorkers(renders && (current->enableBloom || correctsIn(ColorCorrectMode::PostProcessing) ||
                              current->enableDistortion),
                  renders && (overrides() || (correctsIn(ColorCorrectMode::PixelShader) && queueHasTable())));
    // A renderer that is off is fed too, so that it has its tables by the time it is switched on
    // again.
    feedCorrection(*current);
}

void TevBloom::switchWorkers(bool bloom, bool correction) {
    if (auto* renderer = sceneNode()->GetComponent<BloomRenderer>()) renderer->setEnabled(bloom);
    if (auto* renderer = sceneNode()->GetComponent<CcPsRenderer>()) renderer->setEnabled(correction);
}

void TevBloom::feedCorrection(const Settings& current) {
    CcPsRenderer* renderer = sceneNode()->GetComponent<CcPsRenderer>();
    if (!renderer) return;
    renderer->lutTextureA = overrides() ? overrideLutTexture : current.lutTexture;
    renderer->lutTextureB = current.lutTextureB;
    renderer->lutAmount = overrides() ? overrideLutCCAmount : current.lutAmount;
    // With an override, 0 makes publish() take lutTextureA alone, so it doesn't matter which table
    // lutTextureB holds.
    renderer->lutBlend = overrides() ? 0 : current.lutBlend;
}

} // namespace OmbraStandardAssets::CinematicEffects
