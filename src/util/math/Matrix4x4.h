#pragma once

#include "util/math/Quaternion.h"

namespace OmbraEngine {

// Takes column vectors: the translation is in column 3, and a * b applies b first.
struct Matrix4x4 {
    static TypeInfo Type;
    float cells[4][4] = {}; // [row][column]

    static constexpr Matrix4x4 identity() {
        return {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
    }
    static Matrix4x4 TRS(Vector3 position, Quaternion rotation, Vector3 scale); // scales first, moves last

    constexpr float& operator()(int row, int column) { return cells[row][column]; }
    constexpr float operator()(int row, int column) const { return cells[row][column]; }

    // For an affine matrix, one whose last row is 0 0 0 1. Axes that were scaled to nothing stay at 0.
    Matrix4x4 inverse() const;

    constexpr Vector3 MultiplyVector(Vector3 v) const { // turns and scales, doesn't move
        const auto row = [&](int r) { return cells[r][0] * v.x + cells[r][1] * v.y + cells[r][2] * v.z; };
        return {row(0), row(1), row(2)};
    }
    constexpr Vector3 MultiplyPoint3x4(Vector3 point) const { // for an affine matrix
        return MultiplyVector(point) + Vector3{cells[0][3], cells[1][3], cells[2][3]};
    }

    bool operator==(const Matrix4x4&) const = default;
    std::string ToString() const;
};

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b);

} // namespace OmbraEngine
