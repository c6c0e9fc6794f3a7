#pragma once

#include "util/image/Image.h"
#include "util/math/Bounds.h"

#include <array>
#include <memory>

class btConcaveShape;
class btStridingMeshInterface;

namespace OmbraEngine {

class Mesh;

// A surface to collide with: a mesh as it was at one moment, or a grid of heights. It never changes, so that
// many colliders can share it.
class Triangles {
public:
    static std::shared_ptr<const Triangles> of(const Mesh& mesh); // the same ones until the mesh is changed
    explicit Triangles(const Mesh& mesh);
    Triangles(const GreyImage& heights, Vector3 size); // at least 2 by 2
    ~Triangles();

    bool empty() const { return m_indices.empty() && m_heights.empty(); }
    const Bounds& bounds() const { return m_bounds; }
    Vector3 origin() const { return m_origin; } // of a grid's own space, seen from its first corner

    // Where the way between two points first crosses it.
    struct Crossing {
        float fraction;
        Vector3 normal; // faces `from`
        int triangle;
    };
    std::optional<Crossing> cross(Vector3 from, Vector3 to) const;

    // Of a mesh only.
    bool isMesh() const { return !m_indices.empty(); }
    const std::vector<Vector3>& vertices() const { return m_vertices; }
    std::array<std::size_t, 3> cornersOf(int triangle) const;
    int count() const { return static_cast<int>(m_indices.size() / 3); }
    Vector3 barycentric(int triangle, Vector3 point) const;

    btConcaveShape& shape() const;

private:
    std::vector<Vector3> m_vertices;
    std::vector<int> m_indices;
    std::vector<float> m_heights;
    Bounds m_bounds;
    Vector3 m_origin;
    mutable std::unique_ptr<btStridingMeshInterface> m_view;
    mutable std::unique_ptr<btConcaveShape> m_shape; // a mesh's is made when something first comes near
};

} // namespace OmbraEngine
