/*
 * Describes the sub-panel's fields and removes its generated panel.
 */
#include "ui/SubPanel.h"

#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo SubPanel::Type{describe<SubPanel, ScriptBehaviour>("OmbraEngine.UI.SubPanel")};

std::span<const Field> SubPanel::fields() {
    static constexpr Field all[]{
        stored<&SubPanel::panelGUID>("m_panelGUID"),
        stored<&SubPanel::generated>("m_generated"),
        stored<&SubPanel::panelInstance>("m_panelInstance"),
    };
    return all;
}

void SubPanel::Clear() {
    // The fields are reset before the destruction, so code that runs during it finds no instance
    // here.
    generated = false;
    DestroyImmediate(std::exchange(panelInstance, nullptr).get());
}

} // namespace OmbraEngine::UI
