/*
 * Builds, multiplies, inverts and takes apart 4x4 matrices for column vectors. Inversion has two
 * paths: affine matrices use cross products of their axes, others use cofactors over the
 * determinant. Both calculate in double and narrow to float at the end. GetRow, GetColumn and
 * their setters check the index, while operator() used in the inner loops does not.
 */
#include "util/math/Matrix4x4.h"

#include "util/Exceptions.h"
#include "util/math/Plane.h"

#include <fmt/format.h>

namespace OmbraEngine {
namespace {

// Needs a last row of 0 0 0 1, which it doesn't read. Each row of the inverse is the cross product
// of the two other axes over the volume, and the translation is minus that row times the position.
// With x scaled by 2 and a position of x = 6, row 0 becomes 0.5 0 0 -3.
Matrix4x4 affineInverse(const Matrix4x4& m) {
    struct Column {
        double x, y, z;
        double dot(const Column& o) const { return x * o.x + y * o.y + z * o.z; }
        Column cross(const Column& o) const {
            return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x};
        }
    };
    const auto column = [&](int c) { return Column{m(0, c), m(1, c), m(2, c)}; };
    const Column columns[] = {column(0), column(1), column(2)}, position = column(3);
    const double volume = columns[0].dot(columns[1].cross(columns[2]));
    // The volume the axes would span at right angles. Comparing with it makes the test independent
    // of scale: a uniform scale of 0.001 gives 1e-9 for both, which is not flat.
    const double box =
        std::sqrt(columns[0].dot(columns[0]) * columns[1].dot(columns[1]) * columns[2].dot(columns[2]));
    // Written as a negated > so that a NaN, or an axis of length 0, also counts as flat.
    const bool flat = !(std::abs(volume) > 1e-6 * box); // what is left of the volume is rounding errors

    Matrix4x4 result = Matrix4x4::identity();
    for (int i = 0; i < 3; ++i) {
        // A flat matrix has no inverse: undo each axis by itself, so that those with a length still work.
        const Column row = flat ? columns[i] : columns[(i + 1) % 3].cross(columns[(i + 2) % 3]);
        // Dividing an axis by its squared length undoes its scale: for (2, 0, 0) that is 2 / 4 =
        // 0.5. An axis of length 0 gets the factor 0 instead of a division by 0.
        const double size = flat ? row.dot(row) : volume;
        const double scale = size != 0 ? 1 / size : 0;
        result(i, 0) = float(row.x * scale);
        result(i, 1) = float(row.y * scale);
        result(i, 2) = float(row.z * scale);
        result(i, 3) = float(-row.dot(position) * scale);
    }
    return result;
}

// The determinant of what is left without this row and column, with its sign.
double cofactor(const Matrix4x4& m, int row, int column) {
    // Steps over the removed row and column: with row 1, the indices 0, 1, 2 read rows 0, 2, 3.
    const auto at = [&](int r, int c) -> double { return m(r + (r >= row), c + (c >= column)); };
    const double minor = at(0, 0) * (at(1, 1) * at(2, 2) - at(1, 2) * at(2, 1)) -
                         at(0, 1) * (at(1, 0) * at(2, 2) - at(1, 2) * at(2, 0)) +
                         at(0, 2) * (at(1, 0) * at(2, 1) - at(1, 1) * at(2, 0));
    return (row + column) % 2 ? -minor : minor;
}

// Expands along row 0. The cofactors already carry their signs, so a plain sum is enough.
double determinantOf(const Matrix4x4& m) {
    double sum = 0;
    for (int column = 0; column < 4; ++column) sum += m(0, column) * cofactor(m, 0, column);
    return sum;
}

void checkIndex(int index) {
    if (index < 0 || index > 3)
        throw ArgumentOutOfRangeException(
            "index", fmt::format("A matrix has rows and columns 0 to 3, not {}.", index));
}

} // namespace

// The columns are where the rotated and scaled axes end up. An all-zero quaternion leaves the axes
// as they are, just like the identity.
Matrix4x4 Matrix4x4::TRS(Vector3 position, Quaternion rotation, Vector3 scale) {
    const Vector3 x = rotation * Vector3::right() * scale.x;
    const Vector3 y = rotation * Vector3::up() * scale.y;
    const Vector3 z = rotation * Vector3::forward() * scale.z;
    return {{{x.x, y.x, z.x, position.x},
             {x.y, y.y, z.y, position.y},
             {x.z, y.z, z.z, position.z},
             {0, 0, 0, 1}}};
}

Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
    Matrix4x4 product;
    // The innermost loop adds to the cells, so it relies on a new matrix starting with all of them
    // at 0.
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            for (int i = 0; i < 4; ++i) product(row, column) += a(row, i) * b(i, column);
    return product;
}

Matrix4x4 Matrix4x4::LookAt(Vector3 from, Vector3 to, Vector3 up) {
    return TRS(from, Quaternion::LookRotation(to - from, up), Vector3::one());
}

Vector4 Matrix4x4::GetRow(int index) const {
    checkIndex(index);
    return {cells[index][0], cells[index][1], cells[index][2], cells[index][3]};
}

Vector4 Matrix4x4::GetColumn(int index) const {
    checkIndex(index);
    return {cells[0][index], cells[1][index], cells[2][index], cells[3][index]};
}

void Matrix4x4::SetRow(int index, Vector4 row) {
    checkIndex(index);
    for (int column = 0; column < 4; ++column) cells[index][column] = row[column];
}

void Matrix4x4::SetColumn(int index, Vector4 column) {
    checkIndex(index);
    for (int row = 0; row < 4; ++row) cells[row][index] = column[row];
}

Matrix4x4 Matrix4x4::inverse() const {
    if (isAffine()) return affineInverse(*this);
    const double determinant = determinantOf(*this);
    Matrix4x4 result;
    if (determinant == 0) return result;
    // Writing to (column, row) transposes the cofactors, which the inverse needs.
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            result(column, row) = float(cofactor(*this, row, column) / determinant);
    return result;
}

Matrix4x4 Matrix4x4::transpose() const {
    Matrix4x4 result;
    for (int i = 0; i < 4; ++i) result.SetRow(i, GetColumn(i));
    return result;
}

float Matrix4x4::determinant() const { return float(determinantOf(*this)); }

bool Matrix4x4::IsValidTRS() const {
    // Only the translation needs a check of its own: a NaN or infinite axis fails the comparison
    // below.
    if (!isAffine() || !isFinite(GetColumn(3))) return false;
    for (int i = 0; i < 3; ++i) {
        const Vector3 axis = GetColumn(i).xyz(), next = GetColumn((i + 1) % 3).xyz();
        // Relative to the lengths, so scale doesn't matter: the cosine between two axes must stay
        // below 1e-4. The strict < also turns down an axis of length 0, as 0 < 0 is false.
        if (!(std::abs(dot(axis, next)) < 1e-4f * axis.length() * next.length())) return false;
    }
    return true;
}

// Reads only the Y and Z axes, so a mirrored X goes unnoticed here. lossyScale puts the mirror on
// x to match.
Quaternion Matrix4x4::rotation() const {
    return Quaternion::LookRotation(GetColumn(2).xyz(), GetColumn(1).xyz());
}

Vector3 Matrix4x4::lossyScale() const {
    // This cofactor is the determinant of the upper left 3x3 part, negative when the axes are
    // mirrored. A scale of (1, -1, 1) therefore reads as (-1, 1, 1), with a half turn about Z in
    // rotation().
    const float mirror = cofactor(*this, 3, 3) < 0 ? -1 : 1;
    return {mirror * GetColumn(0).xyz().length(), GetColumn(1).xyz().length(), GetColumn(2).xyz().length()};
}

Vector4 operator*(const Matrix4x4& m, Vector4 v) {
    return {dot(m.GetRow(0), v), dot(m.GetRow(1), v), dot(m.GetRow(2), v), dot(m.GetRow(3), v)};
}

Vector3 Matrix4x4::MultiplyPoint(Vector3 point) const {
    const Vector4 moved = *this * point.withW(1);
    return moved.xyz() / moved.w;
}

// A plane's factors go through the inverse transpose, so that moved points still satisfy the
// equation. With x scaled by 2, the plane x = 1 is (1, 0, 0, -1), becomes (0.5, 0, 0, -1), and
// fromEquation brings it to (1, 0, 0, -2), which is x = 2.
Plane Matrix4x4::TransformPlane(const Plane& plane) const {
    return Plane::fromEquation(inverse().transpose() * plane.normal.withW(plane.distance));
}

bool approximately(const Matrix4x4& a, const Matrix4x4& b) {
    for (int i = 0; i < 4; ++i)
        if (a.GetColumn(i) != b.GetColumn(i)) return false;
    return true;
}

} // namespace OmbraEngine
