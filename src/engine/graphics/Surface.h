#pragma once

#include "util/image/Image.h"

#include <optional>

namespace OmbraEngine {

// The pixels of something that is drawn into: a render texture, or the screen. A clear only notes its colour
// until somebody reads or writes, and a copy takes the note over; so a frame that nobody looks at fills
// nothing.
class Surface {
public:
    int width() const { return m_width; }
    int height() const { return m_height; }
    void resize(int width, int height); // another size is transparent

    void clear(Color32 color) { m_plain = color; }
    void clear(Color32 color, PixelRect part);
    std::optional<Color32> plainColor() const { return m_plain; } // of all pixels, while nobody has written

    const Image& read() const;
    Image& write(); // its size must stay

    void copyFrom(const Surface& source); // scaled
    void copyFrom(const Image& source);

private:
    int m_width = 0, m_height = 0;
    std::optional<Color32> m_plain = Color32{};
    mutable std::optional<Color32> m_filledWith; // the image holds nothing but this colour
    mutable Image m_image;
};

} // namespace OmbraEngine
