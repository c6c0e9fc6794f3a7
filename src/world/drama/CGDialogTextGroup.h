#pragma once

#include "ui/text/Text.h"

// The labels of a drama's dialog, by their numbers from 0.
class CGDialogTextGroup final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    OmbraEngine::UI::Text* GetTextComponentAt(int index) const; // null when there is none
    void SetTextAtIndex(int index, std::string_view text);      // and then this changes nothing

private:
    std::vector<Weak<OmbraEngine::UI::Text>> m_textGroup;
};
