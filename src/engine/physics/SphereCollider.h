#pragma once

#include "engine/physics/Collider.h"

namespace OmbraEngine {

// Stays round: it grows with the largest of its node's scales.
class SphereCollider final : public CenteredCollider {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float radius() const { return m_radius; }
    void setRadius(float radius);

    Solid solidAt(Vector3 position, Quaternion rotation) const override;

private:
    float m_radius = 0.5f;
};

} // namespace OmbraEngine
