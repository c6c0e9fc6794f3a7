#pragma once

#include "util/text/GlyphMetrics.h"

#include <string>
#include <vector>

// Reads the markup of texts: <b>, <i>, <size=20>, <color=red> and <quad size=20 width=1.5 />, which keeps
// room for a picture. What is malformed, or isn't closed in the right order, is text like any other.
namespace RichTextHelper {

enum class Markup {
    None,
    Source,  // as scripts write it: "\n" and "\t", and a backslash before anything else gives just that
    Escaped, // as the wrap leaves it: a backslash is a backslash, and <material> around a "<" is a tag too
};

// A piece of the text. Backslashes and the self-closing tags other than quads belong to none.
struct Span {
    enum Kind { Text, Open, Close, Quad } kind = Text;
    std::u16string_view text; // what it shows; or the whole tag
    std::size_t begin = 0;    // in the source

    // What holds from here on.
    OmbraEngine::FontStyle style{};
    int size = -1;             // -1: no tag says
    std::u16string_view color; // as the innermost tag has it

    int quadSize = 0;
    float quadWidth = 0; // in quad sizes

    std::size_t end() const { return begin + text.size(); }
};

// The spans look into the text. `style` holds outside of all tags.
std::vector<Span> ParseRichText(std::u16string_view text, Markup markup, OmbraEngine::FontStyle style = {});

// Where the characters and quads stand that a text shows. It can be cut at the end of each.
struct Shown {
    std::size_t begin, end;
    char16_t first;
};
std::vector<Shown> shownParts(std::u16string_view text, Markup markup);

// The text up to `end`, the tail, and the closing tags of all that is open there.
std::u16string cut(std::u16string_view text, Markup markup, std::size_t end, std::u16string_view tail);

} // namespace RichTextHelper
