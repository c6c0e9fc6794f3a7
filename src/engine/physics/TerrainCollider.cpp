/*
 * Offers the triangles of a TerrainData as a surface to collide with, at the node's position and
 * without its rotation or scale.
 */
#include "engine/physics/TerrainCollider.h"

#include "engine/physics/Triangles.h"
#include "util/object/Field.h"

namespace OmbraEngine {

constinit TypeInfo TerrainCollider::Type{describe<TerrainCollider, Collider>("OmbraEngine.TerrainCollider")};

std::span<const Field> TerrainCollider::fields() {
    static constexpr Field all[]{stored<&TerrainCollider::m_data>("terrainData")};
    return all;
}

void TerrainCollider::setTerrainData(TerrainData* data) {
    m_data = data;
    reshaped();
}

Solid TerrainCollider::solidAt(Vector3 position, Quaternion) const {
    // Without data or a grid the solid is of no kind, which nothing meets.
    if (!m_data || !m_data->triangles()) return {.position = position};
    const auto& ground = m_data->triangles();
    // The grid's shape is centred on its own middle, so adding its origin puts the first corner at
    // the node.
    return Solid::of(ground, position + ground->origin(), Quaternion::identity(), Vector3::one(), false);
}

void TerrainCollider::letGo() {
    Collider::letGo();
    m_data = nullptr;
}

} // namespace OmbraEngine
