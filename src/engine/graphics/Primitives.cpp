/*
 * Builds the meshes of the basic shapes. A table maps the number of a type to its name and its
 * build function, which fills a Builder with vertices, normals, uv and triangle indices;
 * makePrimitive then moves these lists into a new mesh. Flat shapes go through addRectangle and
 * round ones through addTurned, and both end in addGrid, which may run several times for one
 * Builder.
 */
#include "engine/graphics/Primitives.h"

#include "engine/graphics/Mesh.h"

#include <fmt/format.h>

namespace OmbraEngine {

namespace {

constexpr float radius = 0.5f;
constexpr int segments = 24; // around the Y axis
constexpr int rings = 8;     // from a pole to the equator

struct Builder {
    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> uv;
    std::vector<int> triangles;

    // A grid of cells, seen from its front: columns go to the right, rows up. `at` gives a vertex and its
    // normal.
    template <class At> void addGrid(int columns, int rows, At at) {
        // Indices count from here, so that a further grid doesn't point into the vertices of an
        // earlier one.
        const int first = static_cast<int>(vertices.size());
        for (int row = 0; row <= rows; ++row)
            for (int column = 0; column <= columns; ++column) {
                const Vector2 place{static_cast<float>(column) / static_cast<float>(columns),
                                    static_cast<float>(row) / static_cast<float>(rows)};
                const auto [vertex, normal] = at(place, row);
                vertices.push_back(vertex);
                normals.push_back(normal);
                uv.push_back(place);
            }
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) {
                // A row holds columns + 1 vertices. In a quad, with its one cell, below is 0 and
                // above is 2, which gives the triangles 0 2 3 and 0 3 1, both clockwise from the
                // front.
                const int below = first + row * (columns + 1) + column, above = below + columns + 1;
                addTriangle(below, above, above + 1);
                addTriangle(below, above + 1, below + 1);
            }
    }

    void addTriangle(int a, int b, int c) { // unless it has shrunk to a line, at a pole
        // Compares places, not indices: the bottom of the cylinder starts at x 0, so its first 25
        // vertices share the centre, and the second triangle of each cell is left out.
        const auto same = [this](std::size_t i, std::size_t k) { return vertices[i] == vertices[k]; };
        if (!same(a, b) && !same(b, c) && !same(a, c)) triangles.insert(triangles.end(), {a, b, c});
    }

    void addRectangle(Vector3 center, Vector3 right, Vector3 up, int cells = 1) {
        addGrid(cells, cells, [&](Vector2 place, int) {
            return std::pair(center + right * (place.x - 0.5f) + up * (place.y - 0.5f),
                             cross(up, right).normalized());
        });
    }

    // An outline in the XY plane, from the bottom up, turned around the Y axis.
    struct Point {
        Vector2 position, normal;
    };
    // The last column repeats the first at 360 degrees, with u 1 instead of 0, so that a picture
    // closes around the shape. The outline needs at least two points, since addGrid divides by the
    // rows between them.
    void addTurned(const std::vector<Point>& outline) {
        addGrid(segments, static_cast<int>(outline.size()) - 1, [&](Vector2 place, std::size_t row) {
            const float angle = toRadians(360 * place.x);
            const auto turn = [&](Vector2 v) {
                return Vector3{v.x * std::cos(angle), v.y, v.x * std::sin(angle)};
            };
            return std::pair(turn(outline[row].position), turn(outline[row].normal));
        });
    }

    void addHalfSpheres(float apart) {
        std::vector<Point> outline;
        const auto add = [&](int ring, float height) {
            const float angle = toRadians(90 * static_cast<float>(ring) / rings);
            const Vector2 normal{std::cos(angle), std::sin(angle)};
            outline.push_back({normal * radius + Vector2{0, height}, normal});
        };
        for (int ring = -rings; ring <= 0; ++ring) add(ring, -apart / 2);
        // A sphere skips the second equator: 9 + 8 points make 16 rows. A capsule, 1 apart, keeps
        // both, at y -0.5 and 0.5, and the row between them is its straight side.
        for (int ring = apart > 0 ? 0 : 1; ring <= rings; ++ring) add(ring, apart / 2);
        addTurned(outline);
    }
};

void sphere(Builder& builder) { builder.addHalfSpheres(0); }
void capsule(Builder& builder) { builder.addHalfSpheres(1); }

// Three outlines, so that cap and side have separate vertices at the rim and the edge stays sharp.
// The lower cap runs from the centre out and the upper one from the rim in, which keeps their
// triangles facing outward.
void cylinder(Builder& builder) {
    builder.addTurned({{{0, -1}, {0, -1}}, {{radius, -1}, {0, -1}}});
    builder.addTurned({{{radius, -1}, {1, 0}}, {{radius, 1}, {1, 0}}});
    builder.addTurned({{{radius, 1}, {0, 1}}, {{0, 1}, {0, 1}}});
}

void cube(Builder& builder) {
    for (const Vector3 axis : {Vector3::right(), Vector3::up(), Vector3::forward()})
        for (const Vector3 normal : {axis, -axis}) {
            // Up must not be parallel to the normal, or the cross product that gives right would
            // be zero; the top and bottom faces therefore take forward.
            const Vector3 up = normal.y == 0 ? Vector3::up() : Vector3::forward();
            builder.addRectangle(normal / 2, cross(normal, up), up);
        }
}

void plane(Builder& builder) { builder.addRectangle({}, {10, 0, 0}, {0, 0, 10}, 10); }
void quad(Builder& builder) { builder.addRectangle({}, Vector3::right(), Vector3::up()); }

struct Kind {
    std::string_view name;
    void (*build)(Builder&);
};

const Kind& kindOf(PrimitiveType type) {
    // In the order of the enum, whose number is the index.
    static constexpr Kind kinds[]{{"Sphere", sphere}, {"Capsule", capsule}, {"Cylinder", cylinder},
                                  {"Cube", cube},     {"Plane", plane},     {"Quad", quad}};
    const int index = static_cast<int>(type);
    if (index < 0 || index >= std::ssize(kinds))
        throw ArgumentOutOfRangeException("type", fmt::format("{} is no kind of primitive", index));
    return kinds[index];
}

} // namespace

std::string_view nameOf(PrimitiveType type) { return kindOf(type).name; }

Ref<Mesh> makePrimitive(PrimitiveType type) {
    Builder builder;
    kindOf(type).build(builder);
    const Ref<Mesh> mesh = make<Mesh>();
    mesh->setName(std::string(nameOf(type)));
    mesh->setVertices(std::move(builder.vertices));
    mesh->setTriangles(std::move(builder.triangles));
    mesh->normals = std::move(builder.normals);
    mesh->uv = std::move(builder.uv);
    mesh->RecalculateTangents();
    return mesh;
}

} // namespace OmbraEngine
