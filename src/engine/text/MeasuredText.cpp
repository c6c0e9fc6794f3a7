/*
 * Turns the spans of a text into cells and the cells into lines, without deciding where on screen
 * they go. The constructor fills the cells span by span, asks for the wrapping breaks if the
 * settings want them, and then walks the units once to close the lines. A line begins where the
 * one before it ended, so the lines cover the cells without gaps. Truncating cuts both lists at
 * the same unit, which keeps them in step.
 */
#include "engine/text/MeasuredText.h"

#include "util/ParseNumber.h"
#include "util/Utf8.h"
#include "util/text/LineBreaker.h"
#include "util/text/Utf16.h"

namespace OmbraEngine {

using RichTextHelper::Span;

namespace {

using Cell = MeasuredText::Cell;
using Line = MeasuredText::Line;

// "#RRGGBB", "#RRGGBBAA", or a name.
std::optional<Color32> colorOfTag(std::u16string_view value) {
    static constexpr std::pair<std::u16string_view, Color> names[]{
        {u"black", Color::black()},     {u"blue", Color::blue()},   {u"cyan", Color::cyan()},
        {u"gray", Color::gray()},       {u"green", Color::green()}, {u"grey", Color::gray()},
        {u"magenta", Color::magenta()}, {u"red", Color::red()},     {u"white", Color::white()},
        {u"yellow", Color::yellow()}};
    for (const auto& [name, color] : names)
        if (value == name) return color.toColor32();
    if ((value.size() != 7 && value.size() != 9) || value.front() != '#') return {};

    // Six digits get an opaque alpha appended, so that both forms are read as eight: #FF8000
    // becomes FF8000FF, and the shifts below give 255, 128, 0 and 255.
    const std::string digits = utf8::fromUtf16(value.substr(1)) + (value.size() == 7 ? "FF" : "");
    const std::optional<std::uint32_t> rgba = parseNumber<std::uint32_t>(digits, 16);
    if (!rgba) return {};
    return Color32{std::uint8_t(*rgba >> 24), std::uint8_t(*rgba >> 16), std::uint8_t(*rgba >> 8),
                   std::uint8_t(*rgba)};
}

// The cells start at the span's first unit. Those that are not written here stay Nothing with no
// width.
void fill(std::span<Cell> cells, const Span& span, const TextGenerationSettings& settings,
          const TextSizes& sizes) {
    const Color32 color = colorOfTag(span.color).value_or(settings.color.toColor32());
    // The first unit carries the whole quad. The rest of the tag keeps its default cells, so its
    // room isn't counted twice.
    if (span.kind == Span::Quad)
        cells[0] = {Cell::Quad, 0, sizes.quadHeight(span), sizes.quadWidth(span), color};
    if (span.kind != Span::Text) return;
    const int size = sizes.pixelsOf(span);
    for (std::size_t i = 0; i < span.text.size(); ++i) {
        // A line end shows nothing, but its character and size are stored all the same: the
        // constructor finds the end by the one and measures an empty line by the other.
        const bool shows = !takesNoRoom(span.text[i]) && !endsLine(span.text[i]);
        cells[i] = {shows ? Cell::Glyph : Cell::Nothing, utf16::characterAt(span.text, i), size,
                    advanceAt(*settings.font, span.text, i, size, span.style), color};
    }
}

// A line that shows nothing is as high as `emptySize` makes it.
Line lineOf(std::span<const Cell> cells, std::size_t begin, std::size_t end, int emptySize, Font& font) {
    Line line{begin, end};
    // Minus one means that no cell has shown anything yet.
    int highest = -1, highestQuad = 0;
    for (const Cell& cell : cells.subspan(begin, end - begin)) {
        if (cell.kind == Cell::Nothing) continue;
        highest = std::max(highest, cell.size);
        if (cell.kind == Cell::Quad) highestQuad = std::max(highestQuad, cell.size);
        line.width += float(cell.width);
        // Spaces add up until another visible cell resets the sum: a letter 5 wide and two spaces
        // of 3 give a width of 11, of which 6 trail. Nothing cells were skipped above, so a tag
        // between two spaces doesn't reset it.
        line.trailingSpaces = cell.character == ' ' ? line.trailingSpaces + float(cell.width) : 0;
    }
    if (highest < 0) highest = emptySize;
    line.height = std::max(font.lineHeight(highest), highestQuad);
    // Height beyond the font's own goes above the base line. If the font's line is 38 high with an
    // ascent of 30, a quad of 40 makes them 40 and 32.
    line.ascent = font.ascent(highest) + line.height - font.lineHeight(highest);
    return line;
}

} // namespace

MeasuredText::MeasuredText(std::span<const Span> spans, std::size_t length,
                           const TextGenerationSettings& settings, int fitSize)
    : cells(length) {
    Font& font = *settings.font.get();
    const TextSizes sizes = settings.sizesAt(fitSize);
    for (const Span& span : spans) fill(std::span(cells).subspan(span.begin), span, settings, sizes);

    const auto endLine = [&](std::size_t end, int emptySize) {
        // A copy, because push_back may move the lines. For the first line it is an empty one that
        // ends at 0.
        const Line last = lines.empty() ? Line() : lines.back();
        lines.push_back(lineOf(cells, last.end, end, emptySize, font));
        if (lines.size() > 1) lines.back().depth = last.depth + float(last.height) * settings.lineSpacing;
    };
    std::vector<std::size_t> breaks;
    if (settings.wraps())
        breaks = findLineBreaks(spans, font, sizes, pixelsOfRoom(settings.generationExtents.x, sizes.scale));
    auto nextBreak = breaks.begin();
    for (std::size_t i = 0; i < length; ++i) {
        // A break at i puts unit i on the next line. The breaks have to ascend, since one that is
        // passed over would hold up those behind it.
        for (; nextBreak != breaks.end() && *nextBreak == i; ++nextBreak) endLine(i, cells[i].size);
        // The character that ends a line still belongs to it, hence i + 1.
        if (endsLine(cells[i].character)) endLine(i + 1, cells[i].size);
    }
    endLine(length, sizes.pixelsOf({}));
    lines.back().trailingSpaces = 0; // somebody may be typing them
}

float MeasuredText::width() const {
    return lines.empty() ? 0 : std::ranges::max(lines, {}, &Line::width).width;
}

void MeasuredText::truncate(float room) {
    const auto sticksOut = [room](const Line& line) { return line.bottom() > room + sparePixel; };
    // Cuts at the first line that sticks out, together with whatever follows, so the remaining
    // lines are still the beginning of the text.
    lines.erase(std::ranges::find_if(lines, sticksOut), lines.end());
    cells.resize(lines.empty() ? 0 : lines.back().end);
}

} // namespace OmbraEngine
