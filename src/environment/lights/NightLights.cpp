/*
 * Finds the lamps of one kind and switches them by the hour. The constructor pairs renderers and
 * particles by their place in two sorted lists, so one index stands for a whole lamp. follow goes
 * through the day's events and calls toggle, which switches the particles at once and starts a
 * SetEmissive routine to fade the glow. beginDay has to be called for each new day, or follow
 * stops after the last lamp has come on.
 */
#include "environment/lights/NightLights.h"

#include "effects/ParticleToggle.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"

using namespace OmbraEngine;

namespace {

// For each active node of the branch whose name begins so, in the order of the names: its component of that
// type, or one below it, or null.
std::vector<Component*> FindByName(const SceneNode* parent, std::string_view prefix, const TypeInfo& type) {
    if (!parent) return {};
    std::vector<Transform*> named = parent->GetComponentsInChildren<Transform>();
    std::erase_if(named,
                  [&](const Transform* each) { return !each->name().value_or("").starts_with(prefix); });
    // This order decides both which lamp is next and which particles belong to which renderer.
    // Names are compared as text, so one ending in 10 comes before one ending in 2.
    std::ranges::stable_sort(named, {}, &Transform::name);
    std::vector<Component*> found;
    // A node without the component still adds a null, or the lamps after it would get the wrong
    // partner.
    for (const Transform* each : named) found.push_back(each->sceneNode()->GetComponentInChildren(type));
    return found;
}

// The parameters are copies because the routine outlives the call that starts it. It ends early if
// the renderer goes away.
Routine SetEmissive(Weak<Renderer> renderer, Color fromColor, Color targetColor, float duration) {
    const Time& clock = Engine::current().time;
    for (const double start = clock.time; renderer;) {
        const float t = static_cast<float>(clock.time - start) / duration;
        renderer->emissiveColor = lerp(fromColor, targetColor, t);
        if (t >= 1) break;
        co_await nextFrame();
    }
}

} // namespace

NightLights::NightLights(const Kind& kind, ScriptBehaviour& owner, const SceneNode* surface,
                         const SceneNode* moving)
    : m_kind(kind), m_owner(owner) {
    for (Component* found : FindByName(surface, kind.rendererPrefix, Renderer::Type)) {
        Renderer* renderer = as<Renderer>(found);
        const Material* material = renderer ? renderer->material() : nullptr;
        m_glows.push_back({renderer, material ? material->GetColor("_EmissionColor") : Color::black()});
    }
    for (Component* found :
         FindByName(kind.particlesAreOnSurface ? surface : moving, kind.particlePrefix, kind.particleType))
        m_particles.emplace_back(found);
}

void NightLights::turnAllOff() {
    // The two lists may differ in length; toggle skips the half that an index doesn't have.
    const std::size_t count = m_kind.countsByParticles ? m_particles.size() : m_glows.size();
    for (std::size_t index = 0; index < count; ++index) toggle(index, false);
}

void NightLights::follow(float hour) {
    const std::size_t count = m_glows.size();
    // This also catches a kind without renderers, before the division by count.
    if (m_nextEvent >= 2 * count) return;
    const bool on = m_nextEvent >= count;
    const std::size_t index = m_nextEvent % count;
    // With 4 lamps, event 6 is the coming on of lamp 2, with a share of 0.5: between 18 and 21 it
    // waits until the hour is past 19.5.
    const float share = static_cast<float>(index) / static_cast<float>(count);
    if (hour <=
        (on ? lerp(m_kind.onStart, m_kind.onEnd, share) : lerp(m_kind.offStart, m_kind.offEnd, share)))
        return;
    // One event for each call: if several are due, the next calls catch up.
    ++m_nextEvent;
    toggle(index, on);
}

void NightLights::toggle(std::size_t index, bool on) {
    Component* particles = index < m_particles.size() ? m_particles[index].get() : nullptr;
    if (auto* group = as<ParticleToggle>(particles)) group->TurnOn(on);
    if (auto* system = as<ParticleSystem>(particles)) system->emissionEnabled = on;

    // A glow that is already in that state starts no second fade, though its particles have been
    // told again.
    if (index >= m_glows.size() || std::exchange(m_glows[index].isOn, on) == on) return;
    const Color dark = Color::black(), lit = m_glows[index].color;
    m_owner.StartRoutine(
        SetEmissive(m_glows[index].renderer, on ? dark : lit, on ? lit : dark, m_kind.fadeSeconds));
}
