#pragma once

#include "engine/physics/BoxCollider.h"

namespace OmbraExtensions::BoxColliderExtension {

// By its bounds in the world, which are larger than a box that is turned.
inline bool Contains(const OmbraEngine::BoxCollider& collider, OmbraEngine::Vector3 point) {
    return collider.bounds().Contains(point);
}

} // namespace OmbraExtensions::BoxColliderExtension
