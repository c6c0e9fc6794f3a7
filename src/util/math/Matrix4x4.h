#pragma once

#include "util/math/Quaternion.h"

namespace OmbraEngine {

struct FrustumPlanes;
struct Plane;

// Takes column vectors: the translation is in column 3, and a * b applies b first.
struct Matrix4x4 {
    static TypeInfo Type;
    float cells[4][4] = {}; // [row][column]

    static constexpr Matrix4x4 zero() { return {}; }
    static constexpr Matrix4x4 identity() {
        return {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
    }

    // Placements.
    static Matrix4x4 TRS(Vector3 position, Quaternion rotation, Vector3 scale); // scales first, moves last
    static Matrix4x4 Translate(Vector3 by) { return TRS(by, Quaternion::identity(), Vector3::one()); }
    static Matrix4x4 Rotate(Quaternion by) { return TRS({}, by, Vector3::one()); }
    static Matrix4x4 Scale(Vector3 by) { return TRS({}, Quaternion::identity(), by); }
    static Matrix4x4 LookAt(Vector3 from, Vector3 to, Vector3 up); // stands at `from`, its +Z towards `to`

    // Projections look along +Z. After them x/w, y/w and z/w run from -1 (left, bottom, near) to 1, and w of
    // a perspective is the depth in front. The field of view is in degrees, from bottom to top.
    static Matrix4x4 Orthographic(float left, float right, float bottom, float top, float near, float far);
    static Matrix4x4 Frustum(float left, float right, float bottom, float top, float near, float far);
    static Matrix4x4 Perspective(float fieldOfView, float aspectRatio, float near, float far);
    FrustumPlanes frustumPlanes() const; // what a projection was made from

    constexpr float& operator()(int row, int column) { return cells[row][column]; }
    constexpr float operator()(int row, int column) const { return cells[row][column]; }
    Vector4 GetRow(int index) const; // these four throw outside of 0 to 3
    Vector4 GetColumn(int index) const;
    void SetRow(int index, Vector4 row);
    void SetColumn(int index, Vector4 column);

    // Of an affine matrix, axes that were scaled to nothing stay at 0. Any other without an inverse gives
    // zero.
    Matrix4x4 inverse() const;
    Matrix4x4 transpose() const;
    float determinant() const;

    constexpr bool isAffine() const {
        return cells[3][0] == 0 && cells[3][1] == 0 && cells[3][2] == 0 && cells[3][3] == 1;
    }
    bool IsValidTRS() const; // affine, with axes that have a length and stand at right angles
    Quaternion rotation() const;
    Vector3 lossyScale() const; // a mirror shows as a negative x

    constexpr Vector3 MultiplyVector(Vector3 v) const { // turns and scales, doesn't move
        const auto row = [&](int r) { return cells[r][0] * v.x + cells[r][1] * v.y + cells[r][2] * v.z; };
        return {row(0), row(1), row(2)};
    }
    constexpr Vector3 MultiplyPoint3x4(Vector3 point) const { // for an affine matrix
        return MultiplyVector(point) + Vector3{cells[0][3], cells[1][3], cells[2][3]};
    }
    Vector3 MultiplyPoint(Vector3 point) const; // for any: divides by w
    Plane TransformPlane(const Plane& plane) const;

    bool operator==(const Matrix4x4&) const = default; // exactly
    std::string ToString() const;
};

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b);
Vector4 operator*(const Matrix4x4& m, Vector4 v);
bool approximately(const Matrix4x4& a, const Matrix4x4& b); // their columns are equal as vectors

} // namespace OmbraEngine
