/*
 * Holds a model's vertex lists and index lists, and calculates its box, normals and tangents from
 * them. The lists may disagree in length, so the calculations for normals and tangents go through
 * soundTriangles(), which lets through only triangles whose corners can be read. The box is worked
 * out when first asked for and kept until the vertices change. Tangents are built on the normals,
 * so those must be there first.
 */
#include "engine/graphics/Mesh.h"

#include "util/math/Stored.h"
#include "util/object/Box.h"

#include <fmt/format.h>

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo BoneWeight::Type{describeValue<BoneWeight>("OmbraEngine.BoneWeight")};
constinit TypeInfo Mesh::Type{describe<Mesh, EngineObject>("OmbraEngine.Mesh")};

std::span<const Field> BoneWeight::fields() {
    static constexpr Field all[]{
        stored<&BoneWeight::boneIndex0>("boneIndex0"), stored<&BoneWeight::weight0>("weight0"),
        stored<&BoneWeight::boneIndex1>("boneIndex1"), stored<&BoneWeight::weight1>("weight1"),
        stored<&BoneWeight::boneIndex2>("boneIndex2"), stored<&BoneWeight::weight2>("weight2"),
        stored<&BoneWeight::boneIndex3>("boneIndex3"), stored<&BoneWeight::weight3>("weight3"),
    };
    return all;
}

std::span<const Field> Mesh::fields() {
    static constexpr Field all[]{
        // Goes through the setter, so that loading also drops a box calculated from earlier
        // vertices.
        stored<&Mesh::setVertices>("vertices"),
        stored<&Mesh::normals>("normals"),
        stored<&Mesh::tangents>("tangents"),
        stored<&Mesh::uv>("uv"),
        stored<&Mesh::setUv2>("uv2"),
        stored<&Mesh::uv3>("uv3"),
        stored<&Mesh::uv4>("uv4"),
        stored<&Mesh::colors>("colors"),
        stored<&Mesh::boneWeights>("boneWeights"),
        stored<&Mesh::bindposes>("bindposes"),
        stored<&Mesh::setTriangles>("triangles"),
        stored<&Mesh::subMeshes>("subMeshes"),
        stored<&Mesh::setBounds>("bounds"),
        stored<&Mesh::indexFormat>("indexFormat"),
        stored<&Mesh::blendShapeCount>("blendShapeCount"),
        stored<&Mesh::isReadable>("isReadable"),
    };
    return all;
}

void Mesh::setVertices(std::vector<Vector3> vertices) {
    m_vertices = std::move(vertices);
    // Only the calculated box depends on the vertices. One given by setBounds() stays in force.
    m_vertexBounds.reset();
}

void Mesh::refillVertices(std::span<const Vector3> vertices) {
    // Clearing keeps the capacity, so a refill with no more vertices than before allocates
    // nothing. The span must not point into this mesh's own vertices, which end here.
    m_vertices.clear();
    m_vertices.insert(m_vertices.end(), vertices.begin(), vertices.end());
    m_vertexBounds.reset();
}

std::vector<Vector2> Mesh::uv2() const {
    std::vector<Vector2> coordinates;
    for (const Vector4& each : secondCoordinates) coordinates.push_back({each.x, each.y});
    return coordinates;
}

void Mesh::setUv2(const std::vector<Vector2>& coordinates) {
    secondCoordinates.clear();
    // The third and fourth numbers become 0, so writing back what uv2() returned loses them.
    for (const Vector2& each : coordinates) secondCoordinates.push_back({each.x, each.y, 0, 0});
}

std::vector<Color32> Mesh::colors32() const {
    std::vector<Color32> bytes(colors.size());
    std::ranges::transform(colors, bytes.begin(), &Color::toColor32);
    return bytes;
}

void Mesh::setColors32(const std::vector<Color32>& bytes) {
    colors.resize(bytes.size());
    std::ranges::transform(bytes, colors.begin(), &Color32::toColor);
}

std::vector<int> Mesh::triangles() const {
    std::vector<int> all;
    // Indices are joined in the order of the sub-meshes and count from the start of the vertex
    // list, so none needs shifting.
    for (const std::vector<int>& indices : subMeshes) all.insert(all.end(), indices.begin(), indices.end());
    return all;
}

void Mesh::setTriangles(std::vector<int> indices) {
    // Drops every sub-mesh after the first, and makes one if there was none.
    subMeshes.resize(1);
    subMeshes.front() = std::move(indices);
}

void Mesh::setSubMeshCount(int count) {
    constexpr int most = 16384;
    if (count < 0 || count > most)
        throw ArgumentOutOfRangeException("subMeshCount", fmt::format("{} is not from 0 to {}", count, most));
    // A smaller count discards the indices of the last sub-meshes; a larger one adds empty ones.
    subMeshes.resize(static_cast<std::size_t>(count));
}

std::vector<Mesh::Triangle> Mesh::soundTriangles() const {
    // A negative index turns into a huge unsigned number, so the one comparison with the size
    // refuses -1 as well.
    const auto isSound = [this](std::size_t i) { return i < m_vertices.size() && isFinite(m_vertices[i]); };
    // One or two indices left over at the end of a sub-mesh are ignored: 7 indices give at most
    // two triangles.
    std::vector<Triangle> sound;
    for (const std::vector<int>& indices : subMeshes)
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
            Triangle triangle;
            std::copy_n(&indices[i], 3, triangle.begin());
            if (std::ranges::all_of(triangle, isSound)) sound.push_back(triangle);
        }
    return sound;
}

// ---- What is calculated

Bounds Mesh::bounds() const {
    if (m_givenBounds) return *m_givenBounds;
    // Filled in by a const method, so the first call after a change of vertices writes to the
    // mesh.
    if (!m_vertexBounds) m_vertexBounds = Bounds::around(m_vertices);
    return *m_vertexBounds;
}

void Mesh::setBounds(Bounds bounds) { m_givenBounds = bounds; }
// The calculated box needs no reset, since each change of the vertices has already dropped it.
void Mesh::RecalculateBounds() { m_givenBounds.reset(); }

// However short: the triangles of a small model are tiny, and have a direction all the same.
static Vector3 unit(Vector3 v) {
    // hypot doesn't lose tiny numbers by squaring them: 1e-30 squared would be 0 as a float.
    const float length = std::hypot(v.x, v.y, v.z);
    return length > 0 && std::isfinite(length) ? v / length : Vector3{};
}

void Mesh::RecalculateNormals() {
    normals.assign(m_vertices.size(), {});
    for (const Triangle& triangle : soundTriangles()) {
        const auto [a, b, c] = triangle;
        // Its length is twice the triangle's area, so adding it up unscaled lets large triangles
        // count for more. Corners (0,0,0), (0,1,0), (1,0,0) give (0,0,-1).
        const Vector3 normal = cross(m_vertices[b] - m_vertices[a], m_vertices[c] - m_vertices[a]);
        // Finite corners far apart can still overflow in the product, and one such sum would spoil
        // the whole normal.
        if (!isFinite(normal)) continue;
        for (const std::size_t corner : triangle) normals[corner] += normal;
    }
    // A vertex that no triangle uses keeps a zero normal.
    std::ranges::transform(normals, normals.begin(), unit);
}

void Mesh::RecalculateTangents() {
    // Where each of the two texture coordinates grows.
    std::vector<Vector3> alongU(m_vertices.size()), alongV(m_vertices.size());
    for (const Triangle& triangle : soundTriangles()) {
        // The largest index decides: all three corners need a texture coordinate, or the triangle
        // is passed over.
        if (std::ranges::max(triangle) >= uv.size()) continue;
        const auto [a, b, c] = triangle;
        const Vector3 edge1 = m_vertices[b] - m_vertices[a], edge2 = m_vertices[c] - m_vertices[a];
        const Vector2 step1 = uv[b] - uv[a], step2 = uv[c] - uv[a];
        // Twice the signed area in texture space. At 0 the coordinates give no direction, and the
        // divisions below would fail. For steps (1,0) and (0,1) it is 1, and u and v follow edge1
        // and edge2.
        const float area = step1.x * step2.y - step2.x * step1.y;
        if (area == 0) continue;
        const Vector3 u = unit((edge1 * step2.y - edge2 * step1.y) / area);
        const Vector3 v = unit((edge2 * step1.x - edge1 * step2.x) / area);
        for (const std::size_t corner : triangle) {
            alongU[corner] += u;
            alongV[corner] += v;
        }
    }

    // The shorter list sets the count, which keeps every index below in range and gives no
    // tangents when there are no normals.
    tangents.resize(std::min(m_vertices.size(), normals.size()));
    for (std::size_t i = 0; i < tangents.size(); ++i) {
        const Vector3 normal = unit(normals[i]);
        // Takes away the part that runs along the normal, so the tangent is at right angles to it:
        // (1,1,0) with normal (0,1,0) becomes (1,0,0).
        const Vector3 tangent = unit(alongU[i] - normal * dot(normal, alongU[i]));
        // The fourth number tells on which side the second texture direction lies; it is -1 where
        // the texture is mirrored.
        const float side = dot(cross(normal, tangent), alongV[i]) < 0 ? -1 : 1;
        tangents[i] = {tangent.x, tangent.y, tangent.z, side};
    }
}

void Mesh::Clear() {
    // Assigning fresh empty values, rather than calling clear(), also gives up the lists' memory,
    // and it works for the optional boxes too.
    const auto free = [](auto&... lists) { ((lists = std::remove_cvref_t<decltype(lists)>()), ...); };
    free(m_vertices, normals, tangents, uv, secondCoordinates, uv3, uv4, colors, boneWeights, bindposes,
         m_givenBounds, m_vertexBounds);
    // Leaves one empty sub-mesh, as a new mesh has.
    setTriangles({});
}

void Mesh::die() {
    EngineObject::die();
    Clear();
}

} // namespace OmbraEngine
