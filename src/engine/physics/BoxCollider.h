/*
 * Holds a box as a centre and full edge lengths, 1 by default, and leaves placing it in the world
 * to solidAt().
 */
#pragma once

#include "engine/physics/Collider.h"

namespace OmbraEngine {

class BoxCollider final : public CenteredCollider {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Vector3 size() const { return m_size; }
    void setSize(Vector3 size);

    Solid solidAt(Vector3 position, Quaternion rotation) const override;

private:
    Vector3 m_size = Vector3::one();
};

} // namespace OmbraEngine
