/*
 * Reads glyph measures and pictures from font files with FreeType. Sizes are worked out from
 * unscaled font units, and a picture is drawn into exactly the box that the measuring gives, so
 * the two agree. Loading a glyph overwrites the one slot that a face has, even in const methods,
 * so calls on the same face must not overlap.
 */
#include "engine/text/Typeface.h"

#include "engine/text/FontFiles.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <cmath>

namespace OmbraEngine {

namespace {

// Outlines are measured as they were drawn and then scaled, without hinting: the same on every machine.
class FileTypeface final : public Typeface {
public:
    // The bytes are not copied, and FreeType goes on reading them, so they have to outlive the
    // face.
    explicit FileTypeface(std::span<const std::uint8_t> lastingFile) { open(lastingFile); }
    // Opens the member and not the parameter, which is empty after the move.
    explicit FileTypeface(std::vector<std::uint8_t> file) : m_file(std::move(file)) { open(m_file); }

    // Index 0 is FreeType's answer for a character that the font has no glyph for.
    bool has(char32_t character) const override { return FT_Get_Char_Index(m_face, character) != 0; }
    int lineHeight(int size) const override { return rounded(m_face->height, size); }
    int ascent(int size) const override { return rounded(m_face->ascender, size); }

    Glyph glyph(char32_t character, int size) const override {
        // Without scaling the measures come in font units. If the load fails, the glyph has
        // neither an advance nor a box.
        if (FT_Load_Char(m_face, character, FT_LOAD_NO_SCALE)) return {};
        const FT_Glyph_Metrics& shape = m_face->glyph->metrics;
        Glyph glyph{.advance = std::max(rounded(shape.horiAdvance, size), 0)};
        // A blank such as the space keeps its advance and gets no box.
        if (shape.width <= 0 || shape.height <= 0) return glyph;
        // The edges are rounded outward so that no ink is cut off. At size 16 and 1000 units to
        // the em, a shape from 130 to 630 spans 2.08 to 10.08, which gives left 2 and width 9.
        glyph.left = int(std::floor(scaled(shape.horiBearingX, size)));
        glyph.bottom = int(std::floor(scaled(shape.horiBearingY - shape.height, size)));
        glyph.width = int(std::ceil(scaled(shape.horiBearingX + shape.width, size))) - glyph.left;
        glyph.height = int(std::ceil(scaled(shape.horiBearingY, size))) - glyph.bottom;
        return glyph;
    }

    Raster<std::uint8_t> picture(char32_t character, int size) const override {
        const Glyph box = glyph(character, size); // which leaves its outline in the face
        Raster<std::uint8_t> pixels(box.width, box.height);
        FT_Outline& outline = m_face->glyph->outline;
        // A 16.16 factor: size 16 with 1024 units to the em gives 1.0, so 512 units become 512
        // sixty-fourths, or 8 pixels.
        const FT_Fixed scale = FT_DivFix(64 * size, m_face->units_per_EM); // to 64 units a pixel
        const FT_Matrix matrix{.xx = scale, .xy = 0, .yx = 0, .yy = scale};
        FT_Outline_Transform(&outline, &matrix);
        // Brings the box's lower left corner to the origin, where the bitmap begins. It comes
        // after the scaling because the shift is in sixty-fourths of a pixel.
        FT_Outline_Translate(&outline, -64 * box.left, -64 * box.bottom);
        const FT_Bitmap target{.rows = unsigned(box.height),
                               .width = unsigned(box.width),
                               .pitch = -box.width, // the bottom row comes first
                               .buffer = pixels.pixels.data(),
                               .num_grays = 256,
                               .pixel_mode = FT_PIXEL_MODE_GRAY,
                               .palette_mode = 0,
                               .palette = nullptr};
        FT_Outline_Get_Bitmap(m_library.get(), &outline, &target);
        return pixels;
    }

private:
    // Each has a library of its own, since one library belongs to one thread at a time.
    void open(std::span<const std::uint8_t> file) {
        FT_Library library = nullptr;
        if (FT_Init_FreeType(&library)) throw std::bad_alloc();
        // Owned from here on, so the throw below releases it.
        m_library.reset(library);
        // An em of zero units is refused because the scaling divides by it.
        if (FT_New_Memory_Face(library, file.data(), FT_Long(file.size()), 0, &m_face) ||
            !FT_IS_SCALABLE(m_face) || m_face->units_per_EM == 0)
            throw FormatException("the file is no font with outlines");
    }

    double scaled(FT_Pos units, int size) const {
        return std::clamp(double(units) * size / m_face->units_per_EM, -1e5, 1e5); // a file may say anything
    }
    // Halves go away from zero: 2.5 becomes 3 and -2.5 becomes -3.
    int rounded(FT_Pos units, int size) const { return int(std::lround(scaled(units, size))); }

    // Declared before the library so that it is destroyed after it: the face reads these bytes
    // until the library ends.
    std::vector<std::uint8_t> m_file;
    std::unique_ptr<FT_LibraryRec_, decltype(&FT_Done_FreeType)> m_library{nullptr, FT_Done_FreeType};
    FT_Face m_face = nullptr; // ends with the library
};

} // namespace

std::shared_ptr<Typeface> Typeface::read(std::vector<std::uint8_t> file) {
    return std::make_shared<FileTypeface>(std::move(file));
}

const std::shared_ptr<Typeface>& Typeface::standard() {
    // Made on the first call, and shared by all later ones.
    static const std::shared_ptr<Typeface> face = std::make_shared<FileTypeface>(FontFiles::standard());
    return face;
}

const Typeface& Typeface::fallback() {
    static const FileTypeface face(FontFiles::fallback());
    return face;
}

} // namespace OmbraEngine
