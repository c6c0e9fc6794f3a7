#include "util/math/Matrix4x4.h"

namespace OmbraEngine {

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
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            for (int i = 0; i < 4; ++i) product(row, column) += a(row, i) * b(i, column);
    return product;
}

Matrix4x4 Matrix4x4::inverse() const {
    struct Column {
        double x, y, z;
        double dot(const Column& o) const { return x * o.x + y * o.y + z * o.z; }
        Column cross(const Column& o) const {
            return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x};
        }
    };
    const auto column = [&](int c) { return Column{cells[0][c], cells[1][c], cells[2][c]}; };
    const Column columns[] = {column(0), column(1), column(2)}, position = column(3);
    const double volume = columns[0].dot(columns[1].cross(columns[2]));
    const double box =
        std::sqrt(columns[0].dot(columns[0]) * columns[1].dot(columns[1]) * columns[2].dot(columns[2]));
    const bool flat = !(std::abs(volume) > 1e-6 * box); // what is left of the volume is rounding errors

    Matrix4x4 result = identity();
    for (int i = 0; i < 3; ++i) {
        // A flat matrix has no inverse: undo each axis by itself, so that those with a length still work.
        const Column row = flat ? columns[i] : columns[(i + 1) % 3].cross(columns[(i + 2) % 3]);
        const double size = flat ? row.dot(row) : volume;
        const double scale = size != 0 ? 1 / size : 0;
        result(i, 0) = float(row.x * scale);
        result(i, 1) = float(row.y * scale);
        result(i, 2) = float(row.z * scale);
        result(i, 3) = float(-row.dot(position) * scale);
    }
    return result;
}

} // namespace OmbraEngine
