#include "ui/text/Text.h"

#include "util/object/Field.h"

namespace OmbraEngine::UI {

constinit TypeInfo Text::Type{describe<Text, MaskableGraphic>("OmbraEngine.UI.Text")};

std::span<const Field> Text::fields() {
    static constexpr Field all[]{
        stored<&Text::m_text>("m_Text"),
    };
    return all;
}

void Text::setText(std::string_view text) {
    if (text == m_text) return;
    m_text = text;
    SetVerticesDirty();
    if (!m_text.empty()) SetLayoutDirty();
}

} // namespace OmbraEngine::UI
