#pragma once

#include "ui/graphics/MaskableGraphic.h"

namespace OmbraEngine::UI {

// A graphic that holds a text.
class Text : public MaskableGraphic {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    virtual const std::string& text() const { return m_text; }
    virtual void setText(std::string_view text);

private:
    std::string m_text;
};

} // namespace OmbraEngine::UI
