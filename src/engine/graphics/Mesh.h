#pragma once

#include "engine/EngineObject.h"
#include "util/math/Bounds.h"

#include <array>

namespace OmbraEngine {

// Which bones move a vertex, and how much each. The heaviest comes first.
struct BoneWeight {
    static TypeInfo Type;
    static std::span<const Field> fields();

    int boneIndex0 = 0, boneIndex1 = 0, boneIndex2 = 0, boneIndex3 = 0;
    float weight0 = 0, weight1 = 0, weight2 = 0, weight3 = 0;

    bool operator==(const BoneWeight&) const = default;
};

// The shape of a model: vertices, what belongs to each, and triangles in one or more sub-meshes. The front of
// a triangle is where its corners go round clockwise.
//
// It keeps whatever it is given. Lists of other lengths, indices that lead nowhere and numbers that are none
// are passed over in every calculation.
class Mesh final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    const std::vector<Vector3>& vertices() const { return m_vertices; }
    void setVertices(std::vector<Vector3> vertices);
    void refillVertices(std::span<const Vector3> vertices); // in the room that it has
    int vertexCount() const { return static_cast<int>(m_vertices.size()); }
    int vertexBufferCount() const { return m_vertices.empty() ? 0 : 1; }

    std::vector<Vector3> normals;
    std::vector<Vector4> tangents;
    std::vector<Vector2> uv, uv3, uv4;
    std::vector<Vector4> secondCoordinates;
    std::vector<Vector2> uv2() const; // the first two numbers of each of those
    void setUv2(const std::vector<Vector2>& coordinates);
    std::vector<Color> colors;
    std::vector<Color32> colors32() const; // the same colours
    void setColors32(const std::vector<Color32>& colors);
    std::vector<BoneWeight> boneWeights;
    std::vector<Matrix4x4> bindposes;

    // Three indices a triangle, of all sub-meshes. Setting them leaves one sub-mesh.
    std::vector<int> triangles() const;
    void setTriangles(std::vector<int> indices);
    int subMeshCount() const { return static_cast<int>(subMeshes.size()); }
    void setSubMeshCount(int count);
    std::vector<std::vector<int>> subMeshes = std::vector<std::vector<int>>(1);

    using Triangle = std::array<std::size_t, 3>;
    std::vector<Triangle> soundTriangles() const; // those with three corners that exist and are finite

    // The box around the vertices. One that was set stays until it is recalculated.
    Bounds bounds() const;
    void setBounds(Bounds bounds);
    void RecalculateBounds();
    void RecalculateNormals();  // of the triangles around a vertex, by their areas
    void RecalculateTangents(); // along the first texture coordinate; none without normals

    void Clear(); // all lists, and the bounds
    void MarkDynamic() { isDynamic = true; }

    int indexFormat = 0;
    int blendShapeCount = 0;
    bool isReadable = true;
    bool isDynamic = false;

protected:
    void die() override;

private:
    std::vector<Vector3> m_vertices;
    std::optional<Bounds> m_givenBounds;
    mutable std::optional<Bounds> m_vertexBounds;
};

} // namespace OmbraEngine
