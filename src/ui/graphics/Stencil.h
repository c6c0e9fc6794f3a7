#pragma once

#include "engine/graphics/Material.h"

#include <compare>

namespace OmbraEngine::UI {

// What masks ask of a material. It is recorded there as "_StencilLevel", "_WritesStencil" and "_WritesColor".
struct Stencil {
    int level = 0; // how many masks must have let a pixel through
    bool writesStencil = false, writesColor = true;

    Ref<Material> applyTo(Material* base) const; // a copy, shared by all who hold it; null for null
    auto operator<=>(const Stencil&) const = default;
};

} // namespace OmbraEngine::UI
