/*
 * Describes the stored fields of a box and builds its solid from the node's scale each time it is
 * asked for.
 */
#include "engine/physics/BoxCollider.h"

#include "engine/Transform.h"
#include "util/math/Stored.h"

namespace OmbraEngine {

constinit TypeInfo BoxCollider::Type{describe<BoxCollider, Collider>("OmbraEngine.BoxCollider")};

std::span<const Field> BoxCollider::fields() {
    static constexpr Field all[]{
        stored<&BoxCollider::center, &BoxCollider::setCenter>("center"),
        stored<&BoxCollider::size, &BoxCollider::setSize>("size"),
    };
    return all;
}

void BoxCollider::setSize(Vector3 size) {
    m_size = size;
    reshaped();
}

Solid BoxCollider::solidAt(Vector3 position, Quaternion rotation) const {
    const Vector3 scale = transform()->lossyScale();
    // Size 2 under scale -3 gives -3 here, which Solid::box turns into a half extent of 3.
    return Solid::box(centerAt(position, rotation, scale), rotation, scaled(m_size, scale) / 2);
}

} // namespace OmbraEngine
