/*
 * Collides with the triangles taken from a mesh by setSharedMesh(), and shares them with the
 * solids made from them. solidAt() adds pose and scale, while textureCoordinate() leads from a
 * triangle back to the coordinates in the mesh.
 */
#include "engine/physics/MeshCollider.h"

#include "engine/Transform.h"
#include "engine/physics/Triangles.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo MeshCollider::Type{describe<MeshCollider, Collider>("OmbraEngine.MeshCollider")};

std::span<const Field> MeshCollider::fields() {
    static constexpr Field all[]{
        stored<&MeshCollider::m_mesh>("sharedMesh"),
        stored<&MeshCollider::setConvex>("convex"),
        stored<&MeshCollider::inflateMesh>("inflateMesh"),
        stored<&MeshCollider::smoothSphereCollisions>("smoothSphereCollisions"),
        stored<&MeshCollider::cookingOptions>("cookingOptions"),
        stored<&MeshCollider::skinWidth>("skinWidth"),
    };
    return all;
}

void MeshCollider::setSharedMesh(Mesh* mesh) {
    // Without a mesh there are no triangles, and Solid::of() then gives a solid without shape.
    m_triangles = isNull(mesh) ? nullptr : Triangles::of(*mesh);
    m_mesh = mesh;
    reshaped();
}

void MeshCollider::setConvex(bool convex) {
    m_convex = convex;
    reshaped();
}

Vector2 MeshCollider::textureCoordinate(Channel channel, int triangle, Vector3 barycentric) const {
    // The index may come from a hit older than the mesh set now, so it is checked against the
    // present triangles.
    if (!m_mesh || triangle < 0 || triangle >= m_triangles->count()) return {};
    const auto mix = [&](const auto& uv) -> Vector2 {
        // The mesh may lack this channel or have changed since it was set; the corner indices
        // could then run past the array.
        if (uv.size() != m_triangles->vertices().size()) return {};
        const auto [a, b, c] = m_triangles->cornersOf(triangle);
        const auto mixed = uv[a] * barycentric.x + uv[b] * barycentric.y + uv[c] * barycentric.z;
        return {mixed.x, mixed.y};
    };
    return channel == Channel::First ? mix(m_mesh->uv) : mix(m_mesh->secondCoordinates);
}

Solid MeshCollider::solidAt(Vector3 position, Quaternion rotation) const {
    return Solid::of(m_triangles, position, rotation, transform()->lossyScale(), m_convex);
}

void MeshCollider::letGo() {
    Collider::letGo();
    setSharedMesh(nullptr);
}

} // namespace OmbraEngine
