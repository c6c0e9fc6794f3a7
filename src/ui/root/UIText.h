#pragma once

#include "ui/root/UIMath.h"

#include <optional>
#include <string_view>

// Colours as hexadecimal digits: red, green, blue, alpha.
class UIText {
public:
    static TypeInfo Type;

    using Color = OmbraEngine::Color;
    using Text = std::optional<std::string_view>;

    // Offsets count UTF-16 units. They throw when the text is nil or ends too early.
    static float ReadAlpha(Text text, int offset);
    static Color ReadOpaqueColor(Text text, int offset);
    static Color ReadColorWithAlpha(Text text, int offset);

    static std::string WriteAlpha(float alpha);
    static std::string WriteOpaqueColor(Color color);
    static std::string WriteColorWithAlpha(Color color);
    static std::string colored(std::string_view text, Color color); // in a colour tag
};
