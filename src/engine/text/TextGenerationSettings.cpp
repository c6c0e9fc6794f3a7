/*
 * Compares and hashes the settings of a layout, and starts the search for the font size that fits.
 * Equality and hash both work on the font and one shared list of integers, so a change to that
 * list reaches both.
 */
#include "engine/text/TextGenerationSettings.h"

#include "util/object/Box.h"
#include "util/text/BestFit.h"
#include "util/text/LineBreaker.h"

namespace OmbraEngine {

constinit TypeInfo TextGenerationSettings::Type{
    describeValue<TextGenerationSettings>("OmbraEngine.TextGenerationSettings")};

namespace {

// A field that affects the layout has to be in this list, or settings that differ in it alone
// count as equal. Floats go in by their bits, so 0 and -0 are different here.
auto bitsOf(const TextGenerationSettings& s) {
    const auto bits = [](float value) { return std::bit_cast<int>(value); };
    return std::to_array<int>({bits(s.color.r),
                               bits(s.color.g),
                               bits(s.color.b),
                               bits(s.color.a),
                               s.fontSize,
                               bits(s.lineSpacing),
                               s.richText,
                               bits(s.scaleFactor),
                               int(s.fontStyle),
                               int(s.textAnchor),
                               s.alignByGeometry,
                               s.resizeTextForBestFit,
                               s.resizeTextMinSize,
                               s.resizeTextMaxSize,
                               s.updateBounds,
                               int(s.verticalOverflow),
                               int(s.horizontalOverflow),
                               bits(s.generationExtents.x),
                               bits(s.generationExtents.y),
                               bits(s.pivot.x),
                               bits(s.pivot.y),
                               s.generateOutOfBounds});
}

} // namespace

int TextGenerationSettings::bestFit(const std::function<float(int)>& pixelHeightAt) const {
    // The height of the room is scaled because pixelHeightAt answers in pixels, while the extents
    // are in units.
    const float room = float(pixelsOfRoom(generationExtents.y, scaleFactor));
    return findBestFit(fontSize, resizeTextMinSize, resizeTextMaxSize, room, pixelHeightAt);
}

bool TextGenerationSettings::operator==(const TextGenerationSettings& other) const {
    return font == other.font && bitsOf(*this) == bitsOf(other);
}

std::size_t TextGenerationSettings::hash() const {
    std::size_t hash = std::hash<const Font*>()(font.get());
    // Multiplying before adding makes the order count: from 0, the parts 1 and 2 give 33, but 2
    // and 1 give 63. Overflow and negative parts just wrap, as the sum is unsigned.
    for (const int part : bitsOf(*this)) hash = hash * 31 + std::size_t(part);
    return hash;
}

} // namespace OmbraEngine
