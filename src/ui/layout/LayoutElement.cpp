/*
 * Describes LayoutElement to the type system and ties its members to the names they are stored
 * under. The behaviour itself is in the header.
 */
#include "ui/layout/LayoutElement.h"

#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo LayoutElement::Type{
    describe<LayoutElement, EventSystems::UIBehaviour>("OmbraEngine.UI.LayoutElement")};

std::span<const Field> LayoutElement::fields() {
    using E = LayoutElement;
    // Static, because the returned span only points to the table and has to outlive the call.
    static constexpr Field all[]{
        stored<&E::m_ignoreLayout>("ignoreLayout"),
        stored<&E::m_minWidth>("minWidth"),
        stored<&E::m_minHeight>("minHeight"),
        stored<&E::m_preferredWidth>("preferredWidth"),
        stored<&E::m_preferredHeight>("preferredHeight"),
        stored<&E::m_flexibleWidth>("flexibleWidth"),
        stored<&E::m_flexibleHeight>("flexibleHeight"),
        stored<&E::m_layoutPriority>("layoutPriority"),
    };
    return all;
}

} // namespace OmbraEngine::UI
