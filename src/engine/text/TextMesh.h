#pragma once

#include "engine/Component.h"
#include "engine/text/Font.h"
#include "util/text/TextAlignment.h"
#include "util/text/TextAnchor.h"

namespace OmbraEngine {

// A text that stands in the scene. It only keeps what it is told.
class TextMesh final : public Component {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::optional<std::string> text = "";
    Ref<Font> font;
    int fontSize = 0; // 0: the font's own
    FontStyle fontStyle = FontStyle::Normal;
    float offsetZ = 0;
    TextAlignment alignment = TextAlignment::Left;
    TextAnchor anchor = TextAnchor::UpperLeft;
    float characterSize = 1, lineSpacing = 1, tabSize = 4;
    bool richText = true;
    Color color = Color::white();

protected:
    void letGo() override;
};

} // namespace OmbraEngine
