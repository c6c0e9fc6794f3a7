/*
 * Plays clips on the materials of the model above its node: Play puts a clip on the node's
 * Animation, the clip drives MaterialParameters, and LateUpdate copies those values into the
 * materials. GetMats has to come before the first change, as it keeps the untouched copies from
 * which everything goes back. Several players may hold the same material, so they find each other
 * through a shared list: what one sets back, the others show again, and no copy takes another's
 * glow for the material's own look.
 */
#include "effects/materials/MaterialFxPlayer.h"

#include "engine/Engine.h"
#include "engine/LiveList.h"
#include "engine/Log.h"
#include "engine/rendering/ParticleSystemRenderer.h"
#include "host/scene/KZOmbraHelper.h"
#include "util/object/Field.h"

#include <fmt/format.h>

using namespace OmbraEngine;

constinit TypeInfo MaterialFxPlayer::Type{
    describe<MaterialFxPlayer, ScriptBehaviour, EndsWithEffect>("MaterialFxPlayer")};

std::span<const Field> MaterialFxPlayer::fields() {
    static constexpr Field all[]{stored<&MaterialFxPlayer::meshRenders>("meshRenders")};
    return all;
}

// Copies what it needs, so that a running effect can still be undone when its component is gone. A
// null name is skipped but keeps its place: names {A, null, B} with isColor {true, false, false}
// give A as a color and B as a float.
MaterialFxPlayer::Effect::Effect(MaterialFx& effect)
    : fx(&effect), clipName(effect.fxname().value_or("")), wrapMode(effect.wrapMode) {
    const std::size_t count = effect.propertyNames ? effect.propertyNames->size() : 0;
    if (count > (effect.isColor ? effect.isColor->size() : 0))
        throw ArgumentException(fmt::format(
            "The material effect \"{}\" needs an entry of isColor for each of its {} propertyNames.",
            clipName, count));
    for (std::size_t i = 0; i < count; ++i)
        if (const std::optional<std::string>& name = (*effect.propertyNames)[i])
            properties.push_back({*name, *name, (*effect.isColor)[i]});
}

bool MaterialFxPlayer::Effect::goesBack() const {
    return (fx ? fx->wrapMode : wrapMode) == MaterialFx::MaterialWrapMode::Once;
}

// Runs its body once. A part that is destroyed later is not made again, so the users of both check
// for null.
void MaterialFxPlayer::CheckAndInit() {
    if (m_parts.bInit) return;
    m_parts.materialParameters = sceneNode()->getOrAddComponent<MaterialParameters>();
    m_parts.ani = sceneNode()->getOrAddComponent<Animation>();
    m_parts.ani->playAutomatically = false;
    m_parts.bInit = true;
}

// ---- The materials

// Those that have collected materials.
static LiveList<MaterialFxPlayer>& collectors() { return enginePart<LiveList<MaterialFxPlayer>>(); }

// All properties go back here, also what a script has set since the copy was taken; then the other
// players' values are put on again.
void MaterialFxPlayer::restore(const Surface& surface) {
    if (!surface.working || !surface.untouched) return;
    surface.working->CopyPropertiesFromMaterial(*surface.untouched);
    showOthers(surface, nullptr);
}

// What went back may still be held by another player, as that of a sword that glows in a hero's hand.
void MaterialFxPlayer::showOthers(const Surface& surface, const Property* only) {
    collectors().each([&](const MaterialFxPlayer& other) {
        if (&other == this) return;
        for (const Surface& shared : other.m_state.surfaces)
            if (shared.working == surface.working)
                for (const Property& property : other.m_state.changed)
                    if (!only || property == *only) copyValue(property, *shared.working, other.m_state.shown);
    });
}

void MaterialFxPlayer::forget(const Surface& surface) {
    if (surface.effect) surface.effect->RemoveLeaveHandler(surface.onLeave);
}

// What leaves the model is restored: nobody would end a running effect on it any more.
template <class Which> void MaterialFxPlayer::leaveAlone(Which which) {
    std::erase_if(m_state.surfaces, [&](const Surface& surface) {
        if (!which(surface)) return false;
        restore(surface);
        forget(surface);
        return true;
    });
}

// Takes off a copy of a material what effects show on that, also those of another player, as that of a mount
// does on its rider. Where a script has set something else since, that is the material's own.
void MaterialFxPlayer::takeOffEffects(Material& copy, const Material& working, bool onlyPassing) {
    // A value counts as an effect's while the material still has what that player last showed.
    // With 0.2 untouched and 0.8 shown, a material at 0.8 gives the copy 0.2, but one that a
    // script has put to 0.5 leaves it at 0.5.
    collectors().each([&](const MaterialFxPlayer& other) {
        for (const Surface& surface : other.m_state.surfaces)
            if (surface.working.get() == &working && surface.untouched)
                for (const Property& property : other.m_state.changed)
                    if ((!onlyPassing || other.isPassing(property)) &&
                        haveSameValue(property, working, other.m_state.shown))
                        setBack(property, copy, *surface.untouched);
    });
}

void MaterialFxPlayer::takeOffPassing(Material& own, const Material& shared) {
    takeOffEffects(own, shared, true);
}

// Clamped effects are taken off too, so a player that starts amid another's glow does not keep
// that as the original.
Ref<Material> MaterialFxPlayer::untouchedCopyOf(const Material& working) {
    const Ref<Material> copy = make<Material>(working);
    copy->setHideFlags(DontSave | NotEditable);
    takeOffEffects(*copy, working, false);
    return copy;
}

// Without a parent nothing is found, and the surfaces collected before are left alone. Renderers
// listed in meshRenders are taken without the search's check for activity.
void MaterialFxPlayer::GetMats() {
    std::vector<Weak<Renderer>> renderers;
    if (const SceneNode* model = sceneNode()->parent(); model && meshRenders)
        renderers = *meshRenders;
    else if (model)
        for (Renderer* renderer : model->GetComponentsInChildren<Renderer>(true)) // it may itself be hidden
            if (KZOmbraHelper::isActiveIn(*model, *renderer->sceneNode())) renderers.emplace_back(renderer);

    const FxOne* own = sceneNode()->GetComponentInParent<FxOne>(true); // the model may itself be an effect
    std::vector<Surface> found;
    for (const Weak<Renderer>& renderer : renderers) {
        if (!renderer || as<ParticleSystemRenderer>(renderer.get())) continue;
        FxOne* effect = renderer->sceneNode()->GetComponentInParent<FxOne>(true);
        for (const Ref<Material>& working : renderer->materials())
            if (working) found.push_back({working, nullptr, effect == own ? nullptr : effect});
    }

    std::vector<Surface>& surfaces = m_state.surfaces;
    leaveAlone([&](const Surface& surface) {
        return std::ranges::count(found, surface.working, &Surface::working) == 0;
    });
    for (Surface& surface : found) {
        if (std::ranges::count(surfaces, surface.working, &Surface::working) > 0) continue;
        surface.untouched = untouchedCopyOf(*surface.working);
        // Restores the materials of a foreign effect before its instance serves somebody else;
        // otherwise they would go there with this glow on.
        if (surface.effect)
            surface.onLeave = surface.effect->AddLeaveHandler([self = Weak(this), effect = surface.effect] {
                if (self) self->leaveAlone([&](const Surface& other) { return other.effect == effect; });
            });
        surfaces.push_back(std::move(surface));
    }
    collectors().add(*this);
}

void MaterialFxPlayer::ReleaseMats() {
    for (const Surface& surface : std::exchange(m_state.surfaces, {})) forget(surface);
    collectors().remove(*this);
}

void MaterialFxPlayer::OnModelChanged() {
    if (hasLeft()) return;
    CheckAndInit();
    std::vector<Surface>& surfaces = m_state.surfaces;
    // Renewed before GetMats, which restores what has left the model: from the old copies it would
    // undo a script's changes. Each new copy still needs the old one, from which the effects'
    // values are taken back.
    for (Surface& surface : surfaces)
        if (surface.working) surface.untouched = untouchedCopyOf(*surface.working);
    GetMats();
    // The player of a mount has its rider's materials too, and must not bring their former look back.
    collectors().each([&](MaterialFxPlayer& other) {
        for (Surface& shared : other.m_state.surfaces)
            if (const auto own = std::ranges::find(surfaces, shared.working, &Surface::working);
                own != surfaces.end())
                shared.untouched = own->untouched;
    });
}

void MaterialFxPlayer::SetMaterialToOris(bool bRelease) {
    for (const Surface& surface : m_state.surfaces) restore(surface);
    m_state.changed.clear();
    if (!bRelease) return;
    ReleaseMats();
    setEnabled(false);
}

// ---- Their properties

void MaterialFxPlayer::RemoveProperities(const Effect& gone, bool forceStop) {
    // The effect must be out of currentFxs by now, or it would count as a user of its own
    // properties and none would go back. If two effects drive one property, it stays when the
    // first ends, and the mode of the last one decides.
    for (const Property& property : gone.properties) {
        if (IsUsedByOtherFx(property)) continue;
        if (forceStop || gone.goesBack()) SetPropertyBack(property);
    }
}

bool MaterialFxPlayer::IsUsedByOtherFx(const Property& property) const {
    return std::ranges::any_of(m_state.currentFxs, [&](const Effect& effect) {
        return std::ranges::count(effect.properties, property) > 0;
    });
}

bool MaterialFxPlayer::isPassing(const Property& property) const {
    return std::ranges::any_of(m_state.currentFxs, [&](const Effect& effect) {
        return effect.goesBack() && std::ranges::count(effect.properties, property) > 0;
    });
}

void MaterialFxPlayer::SetPropertyBack(const Property& property) {
    std::erase(m_state.changed, property);
    for (const Surface& surface : m_state.surfaces) {
        if (!surface.working || !surface.untouched) continue;
        setBack(property, *surface.working, *surface.untouched);
        showOthers(surface, &property);
    }
}

void MaterialFxPlayer::setBack(const Property& property, Material& working, const Material& untouched) {
    if (working.HasProperty(property.id) && untouched.HasProperty(property.id))
        copyValue(property, working, untouched);
}

void MaterialFxPlayer::copyValue(const Property& property, Values& to, const Values& from) {
    const PropertyId id = property.id;
    property.isColor ? to.SetColor(id, from.GetColor(id)) : to.SetFloat(id, from.GetFloat(id));
}

bool MaterialFxPlayer::haveSameValue(const Property& property, const Values& one, const Values& other) {
    const PropertyId id = property.id;
    return property.isColor ? one.GetColor(id) == other.GetColor(id) : one.GetFloat(id) == other.GetFloat(id);
}

// The values are kept in m_state.shown as well: from there showOthers can put them on again, and
// takeOffEffects can tell them from a script's.
void MaterialFxPlayer::show(const Property& property) {
    MaterialParameters* animated = m_parts.materialParameters.get();
    if (!animated) return;
    const auto& [name, id, isColor] = property;
    isColor ? m_state.shown.SetColor(id, animated->GetColor(name))
            : m_state.shown.SetFloat(id, animated->GetValue(name));
    for (const Surface& surface : m_state.surfaces)
        if (surface.working) copyValue(property, *surface.working, m_state.shown);
    if (std::ranges::count(m_state.changed, property) == 0) m_state.changed.push_back(property);
}

// ---- Playing

void MaterialFxPlayer::Play(MaterialFx* matFx) {
    CheckAndInit();
    Animation* ani = m_parts.ani.get();
    if (!ani || !sceneNode()->activeInHierarchy() || hasLeft()) return;
    if (isNull(matFx)) throw NullReferenceException();
    // Built before any effect is touched: if its lists don't match it throws, and what plays goes
    // on.
    Effect effect(*matFx);
    // A clip already there under this name is used again, even if the component has another one by
    // now; Stop removes it.
    if (!ani->GetClip(effect.clipName)) ani->AddClip(matFx->clip.get(), effect.clipName);
    setEnabled(true);
    if (m_state.surfaces.empty()) GetMats();
    collectors().remove(*this);
    collectors().add(*this); // the last one, whose glow lies over all others

    if (matFx->mode == MaterialFx::Mode::StopOther) {
        m_state.currentFxs.clear();
        ani->Stop();
        SetMaterialToOris(false);
    } else {
        // Each Normal play gets a layer above the earlier ones, also when the same effect starts
        // over: two plays from 0 use 1 and 2. Cleanup goes back to 0.
        ++m_state.currentLayer;
    }
    AnimationState& state = *ani->State(effect.clipName);
    // Once also for Clamp: the clip has to end for LateUpdate to drop the effect, and the look
    // stays because RemoveProperities leaves it.
    state.wrapMode = WrapMode::Once;
    state.layer = m_state.currentLayer;
    state.blendMode = AnimationBlendMode::Blend;

    const auto running = std::ranges::find(m_state.currentFxs, effect.fx, &Effect::fx);
    if (running != m_state.currentFxs.end()) ani->Rewind(effect.clipName);
    ani->Play(effect.clipName);
    // The new entry takes the old one's place first, so the properties that both name count as
    // used and are not set back.
    if (running == m_state.currentFxs.end())
        m_state.currentFxs.push_back(std::move(effect));
    else
        RemoveProperities(std::exchange(*running, std::move(effect)), false); // those that it no longer names
    m_state.isPlaying = true;
}

void MaterialFxPlayer::Stop(MaterialFx* fx, bool resetProperties) {
    CheckAndInit();
    const Weak<Animation>& ani = m_parts.ani;
    if (isNull(fx)) {
        if (ani) ani->Stop();
        Cleanup();
        SetMaterialToOris(true);
        const SceneNode* model = sceneNode()->parent();
        if (!ani)
            Log::warning(fmt::format("animation destroyed {}", model ? model->name().value_or("") : ""));
        return;
    }
    const std::string clipName = fx->fxname().value_or("");
    const auto running = std::ranges::find(m_state.currentFxs, Weak(fx), &Effect::fx);
    const bool isRunning = running != m_state.currentFxs.end();
    // A Clamp effect may have ended and still show, so its properties are read from the component
    // then. They go back only with resetProperties, while those of a Once effect go back anyway.
    if (isRunning || fx->wrapMode == MaterialFx::MaterialWrapMode::Clamp) {
        Effect effect(*fx);
        if (isRunning) {
            effect = std::move(*running);
            m_state.currentFxs.erase(running);
        }
        RemoveProperities(effect, resetProperties);
    }
    if (ani) ani->RemoveClip(clipName);
}

// The materials and the list of changed properties stay, so that a clamped look can still be taken
// off later.
void MaterialFxPlayer::Cleanup() {
    m_state.currentFxs.clear();
    m_state.currentLayer = 0;
    m_state.isPlaying = false;
}

// In this order an effect that has just ended still shows its last key, or goes back.
void MaterialFxPlayer::LateUpdate() {
    if (!IsPlaying()) return;
    std::vector<Effect>& effects = m_state.currentFxs;
    for (const Effect& effect : effects)
        for (const Property& property : effect.properties) show(property);
    // Backwards, as erase returns the element after the gone one, which has been checked already.
    for (auto effect = effects.end(); effect != effects.begin();) {
        if (plays((--effect)->clipName)) continue;
        const Effect ended = std::move(*effect);
        effect = effects.erase(effect);
        RemoveProperities(ended, false);
    }
    if (m_parts.ani && m_parts.ani->isPlaying()) return;
    Cleanup();
    setEnabled(false);
}

// Switching off at the end of LateUpdate must not stop anything, or a clamped look would vanish.
// So only an inactive node, or leaving in the middle of playing, does.
void MaterialFxPlayer::OnDisable() {
    if (!sceneNode()->activeInHierarchy() || (hasLeft() && IsPlaying())) Stop(nullptr, false);
}

void MaterialFxPlayer::sayFarewell() {
    ScriptBehaviour::sayFarewell();
    // Only the materials of foreign effects are restored, as their instances may serve others
    // later; this leaves the model's own as they are.
    leaveAlone([](const Surface& surface) { return bool(surface.effect); });
    ReleaseMats();
}
