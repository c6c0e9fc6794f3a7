/*
 * Makes copies of a material with the stencil settings written into them, and shares one copy
 * among all who ask with the same base and settings. The table holds copies weakly, so a copy
 * lives only as long as someone else holds it.
 */
#include "ui/graphics/Stencil.h"

#include "engine/Engine.h"

#include <map>

namespace OmbraEngine::UI {

namespace {

struct StencilMaterials : std::map<std::pair<std::int32_t, Stencil>, Weak<Material>> {}; // by the base's id

} // namespace

Ref<Material> Stencil::applyTo(Material* base) const {
    if (isNull(base)) return nullptr;
    StencilMaterials& shared = enginePart<StencilMaterials>();
    const std::pair key(base->GetInstanceID(), *this);
    if (const auto found = shared.find(key); found != shared.end() && found->second)
        return found->second.get();

    // Entries whose copy is gone are swept out only here, when a new copy is needed.
    std::erase_if(shared, [](const auto& entry) { return !entry.second; });
    const Ref<Material> copy = make<Material>(*base);
    copy->setHideFlags(EngineObject::HideAndDontSave);
    copy->SetInt("_StencilLevel", level);
    copy->SetInt("_WritesStencil", writesStencil);
    copy->SetInt("_WritesColor", writesColor);
    shared[key] = copy;
    return copy;
}

} // namespace OmbraEngine::UI
