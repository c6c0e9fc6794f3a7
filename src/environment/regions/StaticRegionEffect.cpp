/*
 * Turns a shape into an upright band of meshes. An overload of outlineOf lists the points at its
 * foot, SetShape cuts them into pieces, and bandAlong makes a mesh for each, which gets a child
 * node of its own. Neighbouring pieces share a point, so the band has no gaps. A shape without
 * points leaves the effect with no children, which is how ClearShapes works.
 */
#include "environment/regions/StaticRegionEffect.h"

#include "engine/SceneNode.h"
#include "engine/graphics/Mesh.h"

#include <algorithm>

using namespace OmbraEngine;

namespace MapEditor {

constinit TypeInfo StaticRegionEffect::Type{
    describe<StaticRegionEffect, RegionEffect>("MapEditor.StaticRegionEffect")};

namespace {

// The foot of a band. Its last point is its first again, and u runs from 0 to 1 along it.
struct Outline {
    struct Point {
        Vector3 place;
        float u;
    };
    std::vector<Point> points;
    // At least 1, or the loop in SetShape would never advance.
    std::size_t segmentsPerPiece = 1;
    float height = 0;
};

Outline outlineThrough(std::span<const Vector3> corners, float height) {
    Outline outline{{{corners[0], 0}}, 1, height};
    float way = 0;
    for (std::size_t i = 1; i <= corners.size(); ++i) {
        const Vector3 corner = corners[i % corners.size()];
        way += distanceBetween(corners[i - 1], corner);
        outline.points.push_back({corner, way});
    }
    // The way is 0 if all corners coincide, and then u stays 0 instead of dividing by zero.
    for (Outline::Point& point : outline.points) point.u = way > 0 ? point.u / way : 0;
    return outline;
}

Outline outlineOf(const RectData& rect) {
    const Vector3 a{rect.length / 2, 0, 0}, b{0, 0, rect.width / 2}, middle = rect.center;
    return outlineThrough(std::array{middle - a - b, middle + a - b, middle + a + b, middle - a + b},
                          rect.height);
}

Outline outlineOf(const PolygonData& polygon) {
    if (polygon.vertices.size() < 2) throw ArgumentException("a polygon needs two vertices or more");
    return outlineThrough(polygon.vertices, polygon.height);
}

Outline outlineOf(const CircleData& circle) {
    // Refuses NaN too, and limits the outline to about 36000 segments.
    if (!(circle.precision >= 0.01f)) throw ArgumentException("a circle needs a precision of 0.01 or more");
    // Rounds up, so that no segment exceeds the precision. 10 degrees give 36 segments in pieces
    // of (36 + 3) / 4 = 9, thus four pieces. The lower limit of 1 matters for an infinite
    // precision, where the quotient is 0.
    const auto segments = std::size_t(std::max(1.0f, std::ceil(360 / circle.precision)));
    Outline outline{{}, (segments + 3) / 4, circle.height};
    for (std::size_t i = 0; i <= segments; ++i) {
        // The remainder turns the last point back to angle 0, so it meets the first exactly, while
        // its u still becomes 1.
        const Quaternion turn =
            Quaternion::AngleAxis(360 * float(i % segments) / float(segments), Vector3::up());
        outline.points.push_back(
            {circle.center + turn * Vector3{0, 0, -circle.radius}, float(i) / float(segments)});
    }
    return outline;
}

Outline outlineOf(const RingData&) { return {}; }
Outline outlineOf(std::monostate) { return {}; }

// Each point adds a vertex at the foot and one above it. From the second point on, two triangles
// join the last four vertices: 0, 1, 2 and 1, 3, 2 for the first segment.
Ref<Mesh> bandAlong(std::span<const Outline::Point> points, float height) {
    const Ref<Mesh> mesh = make<Mesh>();
    std::vector<Vector3> vertices;
    std::vector<int> triangles;
    for (const auto& [place, u] : points) {
        vertices.insert(vertices.end(), {place, place + Vector3::up() * height});
        mesh->uv.insert(mesh->uv.end(), {Vector2{u, 0}, Vector2{u, 1}});
        if (const int n = int(vertices.size()); n >= 4)
            triangles.insert(triangles.end(), {n - 4, n - 3, n - 2, n - 3, n - 1, n - 2});
    }
    mesh->setVertices(std::move(vertices));
    mesh->setTriangles(std::move(triangles));
    mesh->isReadable = false;
    return mesh;
}

} // namespace

void StaticRegionEffect::SetShape(Shape shape) {
    // Must stay ahead of the destruction below, because outlineOf can throw and the old pieces
    // have to survive that.
    const Outline outline = std::visit([](const auto& data) { return outlineOf(data); }, shape);

    // At once: a map goes behind the frame's Destroy, and its border must not be seen in the next one.
    for (const Ref<SceneNode>& child : std::vector(transform()->children())) DestroyImmediate(child.get());
    m_childMesheRenderers.clear();
    keepShapeWithMap();

    // Takes one point more than it advances, since the last point of a piece is the first of the
    // next. Of 37 points with 9 segments to a piece, the first takes points 0 to 9 and the second
    // starts at 9. A single point left over ends the loop.
    for (std::span rest(outline.points); rest.size() > 1;) {
        const std::size_t segments = std::min(outline.segmentsPerPiece, rest.size() - 1);
        // The old children are gone by now, so the names count from edge_0 again.
        MeshRenderer& piece = addPiece("edge_" + std::to_string(transform()->childCount()),
                                       *bandAlong(rest.first(segments + 1), outline.height));
        piece.setSharedMaterial(m_material.get());
        m_childMesheRenderers.emplace_back(&piece);
        rest = rest.subspan(segments);
    }
}

void StaticRegionEffect::SetVisible(bool visible) {
    for (const Weak<MeshRenderer>& renderer : m_childMesheRenderers)
        if (renderer) renderer->setEnabled(visible);
}

} // namespace MapEditor
