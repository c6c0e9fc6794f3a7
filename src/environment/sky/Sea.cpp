/*
 * Keeps the last blended look of the sea as shader values and writes it into the materials of the
 * registered renderers. blend works the look out from two materials and spreads it; add also
 * writes it into a newcomer, so one that comes into view between two blends matches the rest.
 */
#include "environment/sky/Sea.h"

#include "host/GamePart.h"

using namespace OmbraEngine;

namespace {

const PropertyId seaFloats[]{"_Speed", "_FresnelScale", "_Shininess"};
const PropertyId seaVectors[]{"_DistortParams",   "_BumpDirection", "_InvRange", // the rest are colours
                              "_SandColor",       "_BaseColor",     "_ShallowColor",
                              "_ReflectionColor", "_SpecularColor"};

void blendSeaValues(const ShaderValues& from, const ShaderValues& to, float t, ShaderValues& into) {
    for (const PropertyId id : seaVectors) into.SetVector(id, lerp(from.GetVector(id), to.GetVector(id), t));
    for (const PropertyId id : seaFloats) into.SetFloat(id, lerp(from.GetFloat(id), to.GetFloat(id), t));
}

} // namespace

Sea& Sea::current() { return gamePart<Sea>(); }

void Sea::add(Renderer* renderer) {
    if (!renderer || renderer->destroyed() || !renderer->sharedMaterial()) return;
    // Prevents a second entry for the same renderer, and sweeps out those that are gone.
    remove(renderer);
    m_renderers.emplace_back(renderer);
    writeInto(renderer->sharedMaterial());
}

void Sea::remove(const Renderer* renderer) {
    std::erase_if(m_renderers,
                  [&](const Weak<Renderer>& known) { return !known || known.get() == renderer; });
}

void Sea::blend(const Material* from, const Material* to, float t, Material* alsoInto) {
    if (!from && !to) return;
    blendSeaValues(from ? *from : *to, to ? *to : *from, t, m_look);
    writeInto(alsoInto);
    for (const Weak<Renderer>& renderer : m_renderers)
        if (renderer) writeInto(renderer->sharedMaterial());
}

void Sea::writeInto(Material* material) const {
    // Blending the look with itself copies it. Until a first blend has filled it, materials keep
    // their own values.
    if (material && !m_look.isEmpty()) blendSeaValues(m_look, m_look, 1, *material);
}
