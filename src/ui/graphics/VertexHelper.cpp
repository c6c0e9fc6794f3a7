/*
 * Builds a mesh in three parallel lists, of positions, colours and uvs, and a fourth of triangle
 * indices. The methods that add shapes append vertices and point indices at them, and FillMesh
 * writes the result into a Mesh. The three vertex lists must stay equally long, because one index
 * reads from all of them. Indices aren't checked when they are added, only when GetUIVertexStream
 * follows them.
 */
#include "ui/graphics/VertexHelper.h"

#include "engine/graphics/Mesh.h"

namespace OmbraEngine::UI {

constinit TypeInfo VertexHelper::Type{describe<VertexHelper, Object>("OmbraEngine.UI.VertexHelper")};

VertexHelper::VertexHelper(const Mesh& mesh)
    : m_positions(mesh.vertices()), m_colors(mesh.colors32()), m_uvs(mesh.uv) {
    // A mesh may come with fewer colours or uvs than positions. With 4 positions and no colours, 4
    // default colours are filled in.
    m_colors.resize(m_positions.size(), UIVertex{}.color);
    m_uvs.resize(m_positions.size());
    // Only the first submesh is taken over, and without one there are no triangles.
    if (!mesh.subMeshes.empty()) m_indices = mesh.subMeshes.front();
}

std::size_t VertexHelper::checked(int index) const {
    if (index < 0 || index >= currentVertCount())
        throw ArgumentOutOfRangeException("index", "there is no vertex " + std::to_string(index));
    return static_cast<std::size_t>(index);
}

UIVertex VertexHelper::GetUIVertext(int index) const {
    const std::size_t at = checked(index);
    return {m_positions[at], m_colors[at], m_uvs[at]};
}

void VertexHelper::SetUIVertex(const UIVertex& vertex, int index) {
    const std::size_t at = checked(index);
    m_positions[at] = vertex.position;
    m_colors[at] = vertex.color;
    m_uvs[at] = vertex.uv0;
}

void VertexHelper::Clear() {
    m_positions.clear();
    m_colors.clear();
    m_uvs.clear();
    m_indices.clear();
}

void VertexHelper::AddVert(const UIVertex& vertex) {
    m_positions.push_back(vertex.position);
    m_colors.push_back(vertex.color);
    m_uvs.push_back(vertex.uv0);
}

void VertexHelper::AddTriangle(int a, int b, int c) { m_indices.insert(m_indices.end(), {a, b, c}); }

void VertexHelper::AddUIVertexQuad(std::span<const UIVertex, 4> corners, float unitsPerPixel) {
    // Read before the corners are added. With 8 vertices present the corners become 8 to 11, and
    // the triangles 8, 9, 10 and 10, 11, 8.
    const int first = currentVertCount();
    for (const UIVertex& corner : corners)
        AddVert({corner.position * unitsPerPixel, corner.color, corner.uv0});
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first + 2, first + 3, first);
}

void VertexHelper::addRectangle(Rect where, Color32 color, Rect uv) {
    // The corners go round the edge from the lower left, as the two triangles of a quad need. In
    // another order they would overlap or leave a gap.
    const UIVertex corners[]{{{where.xMin(), where.yMin(), 0}, color, {uv.xMin(), uv.yMin()}},
                             {{where.xMin(), where.yMax(), 0}, color, {uv.xMin(), uv.yMax()}},
                             {{where.xMax(), where.yMax(), 0}, color, {uv.xMax(), uv.yMax()}},
                             {{where.xMax(), where.yMin(), 0}, color, {uv.xMax(), uv.yMin()}}};
    AddUIVertexQuad(corners);
}

void VertexHelper::AddUIVertexStream(std::span<const UIVertex> vertices, std::span<const int> indices) {
    for (const UIVertex& vertex : vertices) AddVert(vertex);
    // The indices are taken as they are. They count from the first vertex of the helper, not from
    // the first one added here.
    m_indices.insert(m_indices.end(), indices.begin(), indices.end());
}

void VertexHelper::AddUIVertexTriangleStream(std::span<const UIVertex> vertices) {
    for (const UIVertex& vertex : vertices) {
        // Stands before AddVert, while the count is still the index that the new vertex will get.
        m_indices.push_back(currentVertCount());
        AddVert(vertex);
    }
}

// Writes out shared vertices once for each use, so a quad of 4 vertices and 6 indices gives a
// stream of 6.
std::vector<UIVertex> VertexHelper::GetUIVertexStream() const {
    std::vector<UIVertex> stream;
    stream.reserve(m_indices.size());
    for (const int index : m_indices) stream.push_back(GetUIVertext(index));
    return stream;
}

static void checkVertexCount(std::size_t count) {
    if (count >= 65000) throw ArgumentException("Mesh can not have more than 65000 vertices");
}

void VertexHelper::ReserveVertexByMultiplier(std::size_t multiplier) {
    // Checked before anything is reserved: 10000 vertices with a multiplier of 7 would make 70000,
    // and that throws.
    checkVertexCount(m_positions.size() * multiplier);
    const auto reserve = [multiplier](auto&... lists) { (lists.reserve(lists.size() * multiplier), ...); };
    reserve(m_positions, m_uvs, m_colors, m_indices);
}

void VertexHelper::FillMesh(Mesh& mesh) const {
    mesh.Clear();
    // When this throws, the mesh has already been emptied, while the lists here are unchanged.
    checkVertexCount(m_positions.size());
    mesh.setVertices(m_positions);
    mesh.setColors32(m_colors);
    mesh.uv = m_uvs;
    mesh.setTriangles(m_indices);
    mesh.RecalculateBounds();
}

} // namespace OmbraEngine::UI
