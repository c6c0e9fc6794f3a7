#pragma once

#include "util/math/Bounds.h"
#include "util/math/Quaternion.h"
#include "util/math/Ray.h"

#include <memory>

namespace OmbraEngine {

class Triangles;

// What lies farther out than this, or is no number, takes no part in collisions.
inline constexpr float edgeOfTheWorld = 1e9f;
inline bool isInTheWorld(Vector3 point) { return point.length() <= edgeOfTheWorld; }

// Where a cast meets a solid.
struct Impact {
    Vector3 point, normal, barycentricCoordinate;
    float distance = 0;
    int triangleIndex = 0;
};

// A shape at its place in the world, and the geometry that can be asked of one.
struct Solid {
    enum class Kind { None, Box, Capsule, Surface, Hull };
    Kind kind = Kind::None;
    Vector3 position;
    Quaternion rotation = Quaternion::identity();
    Vector3 size; // a box's half; a capsule's radius in x and half of its axis in y; the scale of triangles
    std::shared_ptr<const Triangles> triangles;

    // What is no shape, or isn't in the world, becomes one of no kind, which nothing meets.
    static Solid box(Vector3 position, Quaternion rotation, Vector3 halfExtents);
    static Solid capsule(Vector3 position, Quaternion rotation, float radius, float halfAxis);
    static Solid sphere(Vector3 position, float radius);
    static Solid of(std::shared_ptr<const Triangles> triangles, Vector3 position, Quaternion rotation,
                    Vector3 scale, bool convex);

    Bounds bounds() const;

    // Neither hits what it starts inside of. `moving` is a box or a capsule at the ray's origin.
    std::optional<Impact> castRay(const Ray& ray, float maxDistance) const;
    std::optional<Impact> sweep(const Solid& moving, const Ray& ray, float maxDistance) const;

    // A point inside is its own closest. A surface has no inside.
    std::optional<Vector3> closestPoint(Vector3 point, float within) const;

    // The shortest move that takes it out of the other; none when they are apart, or both are surfaces.
    std::optional<Vector3> wayOutOf(const Solid& other) const;

private:
    // The part of a cast that comes near, in the solid's own frame: there the numbers are small and exact.
    struct Stretch {
        double start;
        float length;
        Vector3 from, direction;
        Vector3 at(float distance) const { return from + direction * distance; }
    };
    std::optional<Stretch> stretchOf(const Ray& ray, float maxDistance, Vector3 reach) const;
    std::optional<Impact> inWorld(std::optional<Impact> local, const Stretch& way, float maxDistance) const;

    // All in its own frame.
    std::optional<Impact> rayAtBox(const Stretch& way) const;
    std::optional<Impact> rayAtCapsule(const Stretch& way) const;
    std::optional<Impact> rayAtTriangles(const Stretch& way) const;
    Vector3 closestOnAxis(Vector3 point) const;
    Vector3 closestOnHull(Vector3 point) const;
    std::optional<Vector3> closestOnSurface(Vector3 point, float within) const;
    Vector3 unscaled(Vector3 v) const { return {v.x / size.x, v.y / size.y, v.z / size.z}; }
};

} // namespace OmbraEngine
