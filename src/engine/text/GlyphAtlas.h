#pragma once

#include "engine/text/Typeface.h"
#include "util/math/Rect.h"

#include <span>

namespace OmbraEngine {

// Hands out places on a font's square texture, in rows from the bottom left.
class GlyphAtlas {
public:
    static constexpr int firstSide = 256, maxSide = 2048;

    struct Entry : Typeface::Glyph {
        Rect uv;          // from 0 to 1; empty while it has no place
        int askedIn = -1; // the frame
        bool needsPlace() const { return width > 0 && height > 0 && uv.width == 0; }
    };

    int side() const { return m_side; }
    bool place(Entry& entry); // false: there is no room

    // Begins anew with these, on twice the side as long as they fill more than half. On the largest, some may
    // stay without a place.
    void pack(std::vector<Entry*> entries);

private:
    bool placeAll(std::span<Entry* const> entries);

    int m_side = firstSide;
    int m_x = 0, m_y = 0, m_rowHeight = 0;
};

} // namespace OmbraEngine
