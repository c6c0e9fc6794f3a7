#pragma once

#include "engine/graphics/UIVertex.h"
#include "util/math/Rect.h"
#include "util/object/TypeInfo.h"

#include <span>
#include <vector>

namespace OmbraEngine {
class Mesh;
}

namespace OmbraEngine::UI {

// The mesh of a graphic while it is being built: positions, colours, texture coordinates and triangles.
class VertexHelper final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    VertexHelper() = default;
    explicit VertexHelper(const Mesh& mesh); // with its first sub-mesh

    int currentVertCount() const { return static_cast<int>(m_positions.size()); }
    int currentIndexCount() const { return static_cast<int>(m_indices.size()); }
    UIVertex GetUIVertext(int index) const; // both throw for a vertex that isn't there
    void SetUIVertex(const UIVertex& vertex, int index);

    void Clear();
    void AddVert(const UIVertex& vertex);
    void AddTriangle(int a, int b, int c);
    void AddUIVertexQuad(std::span<const UIVertex, 4> corners, float unitsPerPixel = 1);
    void addRectangle(Rect where, Color32 color, Rect uv = {0, 0, 1, 1});

    // In a triangle stream each three vertices are a triangle.
    void AddUIVertexStream(std::span<const UIVertex> vertices, std::span<const int> indices = {});
    void AddUIVertexTriangleStream(std::span<const UIVertex> vertices);
    std::vector<UIVertex> GetUIVertexStream() const;

    // For effects that work in place. They keep the first three equally long.
    std::vector<Vector3>& GetPositions() { return m_positions; }
    std::vector<Color32>& GetColors() { return m_colors; }
    std::vector<Vector2>& GetUV0s() { return m_uvs; }
    std::vector<int>& GetIndexs() { return m_indices; }
    void ReserveVertexByMultiplier(std::size_t multiplier); // throws when that would be too many

    void FillMesh(Mesh& mesh) const; // with too many vertices it throws, and leaves the mesh empty

private:
    std::size_t checked(int index) const;

    std::vector<Vector3> m_positions;
    std::vector<Color32> m_colors;
    std::vector<Vector2> m_uvs;
    std::vector<int> m_indices;
};

} // namespace OmbraEngine::UI
