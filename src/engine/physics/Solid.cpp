/*
 * Builds the solids that queries test, finds their bounds, and answers rays and closest points. A
 * cast takes three steps: stretchOf() clips the ray to the bounds and turns that part into the
 * solid's own space, one of the rayAt functions finds the hit there, and inWorld() turns it back
 * and adds the distance skipped. What size means depends on the kind: half extents for a box,
 * radius and half axis for a capsule, and the scale for triangles, which are themselves kept
 * unscaled.
 */
#include "engine/physics/Solid.h"

#include "engine/physics/Triangles.h"
#include "util/math/Matrix4x4.h"
#include "util/math/Passage.h"

#include <algorithm>
#include <limits>

// Bullet's rays at convex shapes are approximations, so these are clipped here. Sweeps and contacts are in
// SolidContacts.cpp.
namespace OmbraEngine {

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();

Solid checked(Solid solid) {
    solid.rotation = solid.rotation.normalized();
    const Bounds bounds = solid.bounds();
    // A pose or size that leads out of the world gives a solid without shape, which queries pass
    // over.
    if (isInTheWorld(bounds.min()) && isInTheWorld(bounds.max())) return solid;
    return {.position = solid.position};
}

double exactDot(Vector3 a, Vector3 b) { return double(a.x) * b.x + double(a.y) * b.y + double(a.z) * b.z; }

// How far a line goes until it comes within a radius of the origin; infinity when it never does.
double distanceToBall(Vector3 from, Vector3 direction, double radius) {
    // Solves |from + t * direction| = radius for the smaller t. From (-5, 0, 0) along (1, 0, 0)
    // with radius 1: a = 1, b = -5, root = 25 - 24 = 1, distance = 5 - 1 = 4.
    const double a = exactDot(direction, direction), b = exactDot(from, direction);
    const double root = b * b - a * (exactDot(from, from) - radius * radius);
    // a is 0 when a ray runs along a capsule's axis and the part along it has been dropped; it
    // must not be divided by.
    if (a == 0 || root < 0) return infinity;
    const double distance = (-b - std::sqrt(root)) / a;
    return distance >= 0 ? distance : infinity;
}

} // namespace

// ---- The kinds

Solid Solid::box(Vector3 position, Quaternion rotation, Vector3 halfExtents) {
    return checked({Kind::Box, position, rotation, absolute(halfExtents)});
}

Solid Solid::capsule(Vector3 position, Quaternion rotation, float radius, float halfAxis) {
    // Written as a negation so that a NaN radius ends here too.
    if (!(radius > 0)) return {.position = position};
    return checked({Kind::Capsule, position, rotation, {radius, std::max(halfAxis, 0.0f), radius}});
}

Solid Solid::sphere(Vector3 position, float radius) {
    return capsule(position, Quaternion::identity(), radius, 0);
}

Solid Solid::of(std::shared_ptr<const Triangles> triangles, Vector3 position, Quaternion rotation,
                Vector3 scale, bool convex) {
    if (!triangles || triangles->empty() || !isInTheWorld(triangles->bounds().extents))
        return {.position = position};
    constexpr float thinnest = 1e-5f; // casts are divided by the scale
    for (int axis = 0; axis < 3; ++axis)
        if (std::abs(scale[axis]) < thinnest) scale[axis] = thinnest;
    return checked({convex ? Kind::Hull : Kind::Surface, position, rotation, scale, std::move(triangles)});
}

Bounds Solid::bounds() const {
    if (triangles) return triangles->bounds().transformed(Matrix4x4::TRS(position, rotation, size));
    // The turned half axis tells how far the end centres reach along each world axis, and the
    // radius is added: lying along x with half axis 1 and radius 0.5, the extents are 1.5, 0.5 and
    // 0.5.
    if (kind == Kind::Capsule)
        return {position, absolute(rotation * Vector3{0, size.y, 0}) + Vector3::one() * size.x};
    return Bounds{{}, size}.transformed(Matrix4x4::TRS(position, rotation, Vector3::one()));
}

// ---- Rays

std::optional<Solid::Stretch> Solid::stretchOf(const Ray& ray, float maxDistance, Vector3 reach) const {
    const bool goesSomewhere = maxDistance > 0 && ray.direction.lengthSquared() > 0;
    if (kind == Kind::None || !goesSomewhere || !isInTheWorld(ray.origin)) return {};
    Bounds near = bounds();
    // Without this, rounding could clip away a ray that grazes a face or meets a flat mesh, whose
    // bounds have no thickness.
    const float slack = 0.01f + 1e-5f * (near.center.length() + near.extents.length());
    near.extents += reach + Vector3::one() * slack;
    const auto passage = Passage::through(near.min(), near.max(), ray.origin, ray.direction);
    if (!passage || passage->leave < 0 || passage->enter > maxDistance) return {};

    const double start = std::max(passage->enter, 0.0);
    // The end may lie a little beyond maxDistance, so that rounding doesn't lose a hit right at
    // the limit; inWorld() makes the exact cut.
    const double end = std::min(passage->leave, double(maxDistance) + slack);
    // For a far origin the large terms cancel in double, and only the small remainder near the
    // solid is rounded to float.
    Vector3 from;
    for (int axis = 0; axis < 3; ++axis)
        from[axis] = float(double(ray.origin[axis]) - position[axis] + start * ray.direction[axis]);
    const Quaternion back = rotation.inverse();
    return Stretch{start, float(end - start), back * from, back * ray.direction};
}

std::optional<Impact> Solid::inWorld(std::optional<Impact> hit, const Stretch& way, float maxDistance) const {
    if (!hit) return {};
    hit->distance = float(way.start + hit->distance);
    if (!(hit->distance <= maxDistance)) return {};
    // The weights need the point in the solid's own space, so they are taken before it is turned
    // into the world.
    if (triangles && triangles->isMesh() && hit->triangleIndex >= 0)
        hit->barycentricCoordinate = triangles->barycentric(hit->triangleIndex, unscaled(hit->point));
    else
        hit->triangleIndex = -1;
    hit->point = position + rotation * hit->point;
    hit->normal = rotation * hit->normal;
    return hit;
}

std::optional<Impact> Solid::castRay(const Ray& ray, float maxDistance) const {
    const std::optional<Stretch> way = stretchOf(ray, maxDistance, {});
    if (!way) return {};
    return inWorld(triangles           ? rayAtTriangles(*way)
                   : kind == Kind::Box ? rayAtBox(*way)
                                       : rayAtCapsule(*way),
                   *way, maxDistance);
}

std::optional<Impact> Solid::rayAtBox(const Stretch& way) const {
    const auto passage = Passage::through(-size, size, way.from, way.direction);
    // stretchOf() leaves a margin around the box, so a clipped start is still outside. A negative
    // value means that the ray began inside the box or past it.
    if (!passage || passage->enter < 0) return {};
    const int axis = passage->axis;
    Impact hit{.point = way.at(float(passage->enter)), .distance = float(passage->enter)};
    hit.normal[axis] = way.direction[axis] > 0 ? -1 : 1;
    hit.point[axis] = hit.normal[axis] * size[axis];
    return hit;
}

std::optional<Impact> Solid::rayAtCapsule(const Stretch& way) const {
    const float radius = size.x;
    if (distanceBetween(way.from, closestOnAxis(way.from)) < radius) return {};
    constexpr Vector3 acrossAxis{1, 0, 1};
    // Without y, the side of the capsule becomes a circle around the origin, and the ball test
    // finds where the ray enters it.
    double nearest = distanceToBall(scaled(way.from, acrossAxis), scaled(way.direction, acrossAxis), radius);
    // Beyond the ends of the axis there is no side to hit. Infinity times 0 is NaN, which the
    // negated comparison rejects as well.
    if (!(std::abs(way.from.y + nearest * way.direction.y) <= size.y)) nearest = infinity;
    for (const float end : {-size.y, size.y})
        nearest = std::min(nearest, distanceToBall(way.from - Vector3{0, end, 0}, way.direction, radius));
    if (nearest == infinity) return {};
    const Vector3 point = way.at(float(nearest));
    return Impact{
        .point = point, .normal = (point - closestOnAxis(point)) / radius, .distance = float(nearest)};
}

std::optional<Impact> Solid::rayAtTriangles(const Stretch& way) const {
    // The fraction along the stretch is the same with and without the scale, so it can be applied
    // to the scaled length below.
    const auto crossing = triangles->cross(unscaled(way.from), unscaled(way.at(way.length)));
    if (!crossing) return {};
    // A clipped start lies outside the hull, so only a cast that starts at 0 can begin inside,
    // where a point is its own closest.
    if (kind == Kind::Hull && way.start == 0 && closestOnHull(way.from) == way.from) return {};
    const float distance = crossing->fraction * way.length;
    // Dividing by the scale keeps a normal at right angles to its surface: under scale (2, 1, 1)
    // the normal (1, 1, 0) becomes (0.5, 1, 0), and the edge (1, -1, 0) becomes (2, -1, 0).
    const Vector3 normal = unscaled(crossing->normal);
    return Impact{.point = way.at(distance),
                  .normal = normal / normal.length(),
                  .distance = distance,
                  .triangleIndex = crossing->triangle};
}

// ---- Closest points

Vector3 Solid::closestOnAxis(Vector3 point) const { return {0, std::clamp(point.y, -size.y, size.y), 0}; }

std::optional<Vector3> Solid::closestPoint(Vector3 point, float within) const {
    if (kind == Kind::None || !isInTheWorld(point)) return {};
    const Vector3 local = rotation.inverse() * (point - position);
    std::optional<Vector3> closest;
    switch (kind) {
    case Kind::Box:
        closest = Bounds{{}, size}.ClosestPoint(local);
        break;
    case Kind::Capsule:
        closest = moveTowards(closestOnAxis(local), local, size.x);
        break;
    case Kind::Hull:
        closest = closestOnHull(local);
        break;
    default:
        closest = closestOnSurface(local, within);
    }
    if (!closest || !(distanceBetween(*closest, local) <= within)) return {};
    // A point that is its own closest is returned unchanged, since turning it there and back would
    // shift it by rounding.
    return *closest == local ? point : position + rotation * *closest;
}

} // namespace OmbraEngine
