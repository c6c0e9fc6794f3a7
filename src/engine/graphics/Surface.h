#pragma once

#include "util/image/Image.h"

#include <optional>
#include <vector>

namespace OmbraEngine {

// The pixels of something that is drawn into: a render texture, or the screen. A clear only notes its colour
// until somebody reads or writes, and a copy takes the note over; so a frame that nobody looks at fills
// nothing.
class Surface {
public:
    int width() const { return m_whole.width; }
    int height() const { return m_whole.height; }
    void resize(int width, int height); // another size is transparent

    void clear(Color32 color) { clear(color, m_whole); }
    void clear(Color32 color, PixelRect part);

    // The colour of all of it, or of a part, if one clear gave it that and nobody has written since.
    std::optional<Color32> plainColor() const { return plainColor(m_whole); }
    std::optional<Color32> plainColor(PixelRect part) const;

    const ColorImage& read() const;
    ColorImage& write(); // its size must stay

    void copyFrom(const Surface& source); // scaled
    void copyFrom(const ColorImage& source);

private:
    struct Clear {
        PixelRect part;
        Color32 color;
    };

    PixelRect m_whole;
    std::vector<Clear> m_clears;    // since the last write, the latest last
    mutable bool m_isFilled = true; // the image shows them all
    mutable ColorImage m_image;
};

} // namespace OmbraEngine
