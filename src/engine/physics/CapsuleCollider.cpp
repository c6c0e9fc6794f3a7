/*
 * Turns a radius, a height and an axis into a capsule in the world. The setters store a value and
 * then call reshaped(), so that an active collider is placed anew before the next query.
 */
#include "engine/physics/CapsuleCollider.h"

#include "engine/Transform.h"
#include "util/math/Stored.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo CapsuleCollider::Type{describe<CapsuleCollider, Collider>("OmbraEngine.CapsuleCollider")};

std::span<const Field> CapsuleCollider::fields() {
    static constexpr Field all[]{
        stored<&CapsuleCollider::center, &CapsuleCollider::setCenter>("center"),
        stored<&CapsuleCollider::radius, &CapsuleCollider::setRadius>("radius"),
        stored<&CapsuleCollider::height, &CapsuleCollider::setHeight>("height"),
        stored<&CapsuleCollider::setDirection>("direction"),
    };
    return all;
}

void CapsuleCollider::setRadius(float radius) {
    m_radius = radius;
    reshaped();
}

void CapsuleCollider::setHeight(float height) {
    m_height = height;
    reshaped();
}

void CapsuleCollider::setDirection(int axis) {
    if (axis < 0 || axis > 2)
        throw ArgumentOutOfRangeException("direction", std::to_string(axis) + " is no axis");
    m_direction = axis;
    reshaped();
}

Solid CapsuleCollider::solidAt(Vector3 position, Quaternion rotation) const {
    const Vector3 scale = transform()->lossyScale(), by = absolute(scale);
    // Modulo 3 finds the two axes across: for direction 1 they are 2 and 0. With scales 2 and 3
    // there, a radius of 0.5 becomes 1.5.
    const float radius = m_radius * std::max(by[(m_direction + 1) % 3], by[(m_direction + 2) % 3]);
    Vector3 axis;
    axis[m_direction] = 1;
    // The half axis leaves out the caps: height 2 and radius 0.5 give 2 / 2 - 0.5 = 0.5.
    // Solid::capsule raises a negative one to 0, which makes a ball.
    return Solid::capsule(centerAt(position, rotation, scale),
                          rotation * Quaternion::FromToRotation(Vector3::up(), axis), radius,
                          m_height * by[m_direction] / 2 - radius);
}

} // namespace OmbraEngine
