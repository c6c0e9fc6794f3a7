#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

// The cells of a grass patch, row by row, and which of them hold a blade. Blades are numbered in that order.
struct GrassGrid {
    // A bit for each cell, the lowest first. Without a mask every cell holds a blade; beyond its end none
    // does.
    using Mask = std::shared_ptr<std::vector<std::uint8_t>>;

    int xCount, zCount;
    const Mask& mask;

    std::int64_t cellCount() const;
    bool checkMask(std::int64_t cells) const; // whether it has a bit for so many; if not, an error in the log
    bool IsGrass(std::int64_t cell) const;
    int GetGrassCount(std::int64_t start, std::int64_t length) const; // of the mask, which must be there

    std::vector<int> rowOffsets() const; // the blades before each row that the mask reaches
    int GetIDByCoord(int x, int z, std::span<const int> rowOffsets) const; // -1: no blade
};
