/*
 * Sets glyphs side by side in rows on a square, each new row above the one before. place adds one
 * glyph to the current row, while pack starts over with the tallest first and doubles the side
 * until all fit or it is the largest.
 */
#include "engine/text/GlyphAtlas.h"

#include <algorithm>

namespace OmbraEngine {

namespace {

constexpr int gap = 1; // so that no glyph shines into its neighbour

} // namespace

bool GlyphAtlas::place(Entry& entry) {
    // On a side of 256, a glyph 20 wide at 240 would end at 260, so it opens a row.
    const bool needsRow = m_x + entry.width > m_side;
    const int x = needsRow ? 0 : m_x, y = needsRow ? m_y + m_rowHeight : m_y;
    // Nothing has changed yet, so after a refusal a smaller glyph may still find room.
    if (x + entry.width > m_side || y + entry.height > m_side) return false;
    m_rowHeight = std::max(needsRow ? 0 : m_rowHeight, entry.height + gap);
    m_x = x + entry.width + gap;
    m_y = y;
    const float side = float(m_side);
    entry.uv = {float(x) / side, float(y) / side, float(entry.width) / side, float(entry.height) / side};
    return true;
}

void GlyphAtlas::pack(std::vector<Entry*> entries) {
    std::ranges::stable_sort(entries, std::greater(), &Entry::height);
    std::int64_t area = 0;
    // A first guess saves vain attempts: 200 glyphs of 20 by 20 cover 80000, and twice that is
    // more than 256 squared, so packing begins at 512.
    for (const Entry* entry : entries) area += std::int64_t(entry->width) * entry->height;
    while (m_side < maxSide && 2 * area > m_side * m_side) m_side *= 2;
    while (!placeAll(entries) && m_side < maxSide) m_side *= 2;
}

bool GlyphAtlas::placeAll(std::span<Entry* const> entries) {
    m_x = m_y = m_rowHeight = 0;
    bool allFit = true;
    for (Entry* entry : entries) {
        // Otherwise a glyph that finds no room now would keep its place from an earlier attempt.
        entry->uv = {};
        allFit &= place(*entry);
    }
    return allFit;
}

} // namespace OmbraEngine
