#pragma once

#include "ui/text/Text.h"

namespace OmbraEngineEx {

// Moves a rectangle, such as an icon, up or down to the middle of a line of a text.
class TextLineAlign final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // By the text's last mesh. Without a text, or without that line, nothing moves.
    void AlignTextAtLine(int line);
    void AlignTextFirstLine() { AlignTextAtLine(0); }

private:
    Weak<OmbraEngine::RectTransform> m_alignTarget;
    Weak<OmbraEngine::UI::Text> m_referenceText;
    float m_alignOffset = 0;
};

} // namespace OmbraEngineEx
