#pragma once

#include "engine/rendering/Renderer.h"

// The look of the sea as it was last blended, and the renderers in view that get it. A game has one.
class Sea {
public:
    static Sea& current();

    void add(OmbraEngine::Renderer* renderer); // nothing for one without a material
    void remove(const OmbraEngine::Renderer* renderer);

    // One that is missing counts as the other; without both nothing changes.
    void blend(const OmbraEngine::Material* from, const OmbraEngine::Material* to, float t,
               OmbraEngine::Material* alsoInto);

private:
    void writeInto(OmbraEngine::Material* material) const;

    OmbraEngine::ShaderValues m_look; // empty until a blend had a material
    std::vector<Weak<OmbraEngine::Renderer>> m_renderers;
};
