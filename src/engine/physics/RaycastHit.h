#pragma once

#include "engine/physics/Collider.h"

namespace OmbraEngine {

// What a cast has hit, and where. The normal faces the caster. Only a mesh has triangles and coordinates: on
// other shapes the index is -1 and they are 0.
struct RaycastHit : Impact {
    static TypeInfo Type;
    Ref<Collider> collider;

    // Both null once the collider was destroyed.
    RigidBody* rigidBody() const;
    Transform* transform() const; // the rigid body's, if there is one

    Vector2 textureCoordinate() const;
    Vector2 textureCoordinate2() const;
    Vector2 lightmapCoordinate() const; // the second one, where the node's renderer has it in its lightmap
};

} // namespace OmbraEngine
