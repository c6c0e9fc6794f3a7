/*
 * Keeps an image together with a list of clears not yet painted into it. read() paints them but
 * keeps the list, so plainColor() can still answer; write() also empties it, as the caller may
 * then change any pixel.
 */
#include "engine/graphics/Surface.h"

#include <ranges>

namespace OmbraEngine {

void Surface::resize(int width, int height) {
    if (width == this->width() && height == this->height()) return;
    checkImageSize(width, height);
    *this = {};
    m_whole = {0, 0, width, height};
    m_clears = {{m_whole, Color32{}}};
    m_isFilled = false;
}

void Surface::clear(Color32 color, PixelRect part) {
    part = part.within(width(), height());
    if (part.empty() || plainColor(part) == color) return;
    std::erase_if(m_clears, [part](const Clear& earlier) { return part.covers(earlier.part); });
    constexpr std::size_t mostNoted = 32; // a viewport that wanders would leave ever more
    // The list is painted and emptied before the new clear is added, which keeps the order of
    // painting.
    if (m_clears.size() == mostNoted) write();
    m_clears.push_back({part, color});
    m_isFilled = false;
}

std::optional<Color32> Surface::plainColor(PixelRect part) const {
    for (const Clear& clear : std::views::reverse(m_clears)) {
        // The latest clear that touches the part decides. After red everywhere and blue on the
        // left half, the right half is red, but the whole has no single colour.
        if (clear.part.covers(part)) return clear.color;
        if (clear.part.overlaps(part)) break;
    }
    return std::nullopt;
}

const ColorImage& Surface::read() const {
    if (m_isFilled) return m_image;
    if (m_image.empty()) m_image = ColorImage(width(), height());
    for (const Clear& clear : m_clears) fill(m_image, clear.part, clear.color);
    m_isFilled = true;
    return m_image;
}

ColorImage& Surface::write() {
    read();
    m_clears.clear();
    return m_image;
}

void Surface::copyFrom(const Surface& source) {
    if (const std::optional<Color32> color = source.plainColor())
        clear(*color);
    else if (&source != this)
        copyFrom(source.read());
}

void Surface::copyFrom(const ColorImage& source) { scale(source, write()); }

} // namespace OmbraEngine
