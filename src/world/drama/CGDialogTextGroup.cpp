/*
 * Looks up a dialog label by its number and sets its text, where a fading label gets it through
 * its own setter.
 */
#include "world/drama/CGDialogTextGroup.h"

#include "ui/text/FadeText.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo CGDialogTextGroup::Type{describe<CGDialogTextGroup, ScriptBehaviour>("CGDialogTextGroup")};

std::span<const Field> CGDialogTextGroup::fields() {
    static constexpr Field all[]{stored<&CGDialogTextGroup::m_textGroup>("m_textGroup")};
    return all;
}

UI::Text* CGDialogTextGroup::GetTextComponentAt(int index) const {
    // A negative index turns into a huge unsigned one, so this one comparison rejects both ends.
    return std::size_t(index) < m_textGroup.size() ? m_textGroup[std::size_t(index)].get() : nullptr;
}

void CGDialogTextGroup::SetTextAtIndex(int index, std::string_view text) {
    UI::Text* label = GetTextComponentAt(index);
    if (auto* fading = as<UI::FadeText>(label))
        fading->setOriginText(text);
    else if (label)
        label->setText(text);
}
