/*
 * Gives a sphere collider its stored fields and builds its Solid from the node's current scale,
 * while a new radius is announced through reshaped().
 */
#include "engine/physics/SphereCollider.h"

#include "engine/Transform.h"
#include "util/math/Stored.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo SphereCollider::Type{describe<SphereCollider, Collider>("OmbraEngine.SphereCollider")};

std::span<const Field> SphereCollider::fields() {
    static constexpr Field all[]{
        stored<&SphereCollider::center, &SphereCollider::setCenter>("center"),
        stored<&SphereCollider::radius, &SphereCollider::setRadius>("radius"),
    };
    return all;
}

void SphereCollider::setRadius(float radius) {
    m_radius = radius;
    reshaped();
}

Solid SphereCollider::solidAt(Vector3 position, Quaternion rotation) const {
    // Absolute values let a mirrored node count by its size: a scale of (1, -3, 2) makes a radius
    // of 0.5 into 1.5.
    const Vector3 scale = transform()->lossyScale(), by = absolute(scale);
    return Solid::sphere(centerAt(position, rotation, scale), m_radius * std::max({by.x, by.y, by.z}));
}

} // namespace OmbraEngine
