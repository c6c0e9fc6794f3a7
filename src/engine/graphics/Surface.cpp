#include "engine/graphics/Surface.h"

namespace OmbraEngine {

void Surface::resize(int width, int height) {
    if (width == m_width && height == m_height) return;
    checkImageSize(width, height);
    *this = {};
    m_width = width;
    m_height = height;
}

void Surface::clear(Color32 color, PixelRect part) {
    part = part.within(m_width, m_height);
    if (part == PixelRect{0, 0, m_width, m_height}) return clear(color);
    if (m_plain == color || part.width == 0 || part.height == 0) return;
    Image& image = write();
    for (int y = part.y; y < part.y + part.height; ++y) std::fill_n(&image.at(part.x, y), part.width, color);
}

const Image& Surface::read() const {
    if (!m_plain || m_plain == m_filledWith) return m_image;
    if (m_image.empty())
        m_image = Image(m_width, m_height, *m_plain);
    else
        std::ranges::fill(m_image.pixels, *m_plain);
    m_filledWith = m_plain;
    return m_image;
}

Image& Surface::write() {
    read();
    m_plain = m_filledWith = std::nullopt;
    return m_image;
}

void Surface::copyFrom(const Surface& source) {
    if (source.m_plain)
        clear(*source.m_plain);
    else if (&source != this)
        copyFrom(source.m_image);
}

void Surface::copyFrom(const Image& source) { scale(source, write()); }

} // namespace OmbraEngine
