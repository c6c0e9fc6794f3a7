#pragma once

#include "util/image/Image.h"
#include "util/object/StoredForm.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace OmbraEngine {

// The shapes of a font, measured in whole pixels at a size.
class Typeface {
public:
    struct Glyph {
        int advance = 0;
        int left = 0, bottom = 0, width = 0, height = 0; // its box, from the pen on the base line
    };

    virtual ~Typeface() = default;
    virtual bool has(char32_t character) const = 0;
    virtual Glyph glyph(char32_t character, int size) const = 0; // or the box for those that it lacks
    virtual Raster<std::uint8_t> picture(char32_t character, int size) const = 0; // its box; 255 is ink
    virtual int lineHeight(int size) const = 0;
    virtual int ascent(int size) const = 0; // from the top of a line to its base line

    // Of a font file with outlines; throws for all else. On any thread.
    static std::shared_ptr<Typeface> read(std::vector<std::uint8_t> file);

    // The two that the program brings along: a Latin one, and one for what others lack.
    static const std::shared_ptr<Typeface>& standard();
    static const Typeface& fallback();
};

} // namespace OmbraEngine

template <>
struct StoredForm<std::shared_ptr<OmbraEngine::Typeface>>
    : StoredContent<std::shared_ptr<OmbraEngine::Typeface>, OmbraEngine::Typeface::read> {};
