#pragma once

#include "engine/physics/Collider.h"

namespace OmbraEngine {

// Stays round: its radius grows with the larger of the scales across its axis.
class CapsuleCollider final : public CenteredCollider {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float radius() const { return m_radius; }
    void setRadius(float radius);
    float height() const { return m_height; } // with both caps
    void setHeight(float height);
    int direction() const { return m_direction; } // its axis: 0 is x, 1 is y, 2 is z
    void setDirection(int axis);

    Solid solidAt(Vector3 position, Quaternion rotation) const override;

private:
    float m_radius = 0.5f, m_height = 2;
    int m_direction = 1;
};

} // namespace OmbraEngine
