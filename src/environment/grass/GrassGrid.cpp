/*
 * Works out which cells of a patch hold a blade and what number that blade has, from the bits of
 * the mask. The numbers rest on GetGrassCount: rowOffsets adds it up row by row, and GetIDByCoord
 * takes the sum for its row and counts only the cells to the left. So the offsets must be made
 * again whenever a count of cells or the mask changes.
 */
#include "environment/grass/GrassGrid.h"

#include "engine/Log.h"

#include <algorithm>
#include <bit>

std::int64_t GrassGrid::cellCount() const { return std::int64_t{std::max(xCount, 0)} * std::max(zCount, 0); }

bool GrassGrid::checkMask(std::int64_t cells) const {
    if (mask && cells <= 8 * std::ssize(*mask)) return true;
    OmbraEngine::Log::error(mask ? "Length not match" : "isGrassError");
    return false;
}

bool GrassGrid::IsGrass(std::int64_t cell) const { return !mask || GetGrassCount(cell, 1) == 1; }

int GrassGrid::GetGrassCount(std::int64_t start, std::int64_t length) const {
    const std::int64_t end = std::min(start + length, 8 * std::ssize(*mask));
    int count = 0;
    for (std::int64_t cell = std::max<std::int64_t>(start, 0); cell < end;) {
        // For cells 6 to 10 the first turn takes 2 bits of byte 0, the second 3 bits of byte 1.
        const std::int64_t bits = std::min(8 - cell % 8, end - cell); // those of this byte
        count += std::popcount(unsigned{(*mask)[cell / 8]} >> cell % 8 & ((1u << bits) - 1));
        cell += bits;
    }
    return count;
}

std::vector<int> GrassGrid::rowOffsets() const {
    std::vector<int> offsets;
    // Without a mask the list stays empty: GetIDByCoord then takes the cell's number for the
    // blade's.
    const std::int64_t cells = mask ? std::min(cellCount(), 8 * std::ssize(*mask)) : 0;
    int blades = 0;
    for (std::int64_t rowStart = 0; rowStart < cells; rowStart += xCount) {
        offsets.push_back(blades);
        blades += GetGrassCount(rowStart, xCount);
    }
    return offsets;
}

int GrassGrid::GetIDByCoord(int x, int z, std::span<const int> rowOffsets) const {
    if (x < 0 || z < 0 || x >= xCount || z >= zCount) return -1;
    const std::int64_t rowStart = std::int64_t{z} * xCount, cell = rowStart + x;
    if (!mask) return cell <= INT32_MAX ? static_cast<int>(cell) : -1;
    return IsGrass(cell) && z < std::ssize(rowOffsets) ? rowOffsets[z] + GetGrassCount(rowStart, x) : -1;
}
