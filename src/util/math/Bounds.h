#pragma once

#include "util/math/Vector.h"

#include <optional>
#include <span>

struct Field;

namespace OmbraEngine {

struct Matrix4x4;
struct Ray;

// A box along the axes. Its faces belong to it.
struct Bounds {
    static TypeInfo Type;
    static std::span<const Field> fields();
    Vector3 center, extents; // extents: half of its size

    static constexpr Bounds fromSize(Vector3 center, Vector3 size) { return {center, size / 2}; }
    static constexpr Bounds fromCorners(Vector3 min, Vector3 max) {
        return {min / 2 + max / 2, max / 2 - min / 2};
    }
    static Bounds around(std::span<const Vector3> points); // those that are finite; of none, the origin

    constexpr Vector3 size() const { return extents * 2; }
    constexpr Vector3 min() const { return center - extents; }
    constexpr Vector3 max() const { return center + extents; }
    void setSize(Vector3 size) { extents = size / 2; }
    void setMin(Vector3 corner) { SetCorners(corner, max()); }
    void setMax(Vector3 corner) { SetCorners(min(), corner); }
    void SetCorners(Vector3 min, Vector3 max) { *this = fromCorners(min, max); }

    void Include(Vector3 point);
    void Include(const Bounds& other);
    void Expand(Vector3 amount) { extents += amount / 2; } // its size grows by so much
    void Expand(float amount) { Expand(Vector3::one() * amount); }
    Bounds transformed(const Matrix4x4& placement) const; // the smallest box around its corners there

    bool Contains(Vector3 point) const { return Intersects({point, {}}); }
    bool Intersects(const Bounds& other) const;
    Vector3 ClosestPoint(Vector3 point) const { return minimum(maximum(point, min()), max()); }
    float SquaredDistance(Vector3 point) const { return (point - ClosestPoint(point)).lengthSquared(); }
    std::optional<float> distanceAlong(const Ray& ray) const; // 0 from inside, none on a miss
    bool IntersectsRay(const Ray& ray) const { return distanceAlong(ray).has_value(); }

    bool operator==(const Bounds&) const = default; // nearly, like vectors
    std::string ToString() const;
};

} // namespace OmbraEngine
