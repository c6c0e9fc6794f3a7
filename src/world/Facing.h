/*
 * Turns nodes towards a direction, in the world with turn() and relative to the parent with
 * turnLocally(). Both leave the node as it is when the direction is not longer than
 * shortestDirection, for such a vector gives no usable heading.
 */
#pragma once

#include "engine/Transform.h"

// Turning a node to a direction. One without length turns nothing.
namespace Facing {

using OmbraEngine::Transform;
using OmbraEngine::Vector3;

inline Vector3 level(Vector3 direction) { return Vector3{direction.x, 0, direction.z}.normalized(); }
inline Vector3 localForward(const Transform& node) { return node.localRotation() * Vector3::forward(); }

inline void turn(Transform& node, Vector3 direction) {
    if (direction.length() > OmbraEngine::shortestDirection) node.setForward(direction);
}
inline void turnLocally(Transform& node, Vector3 direction) {
    if (direction.length() > OmbraEngine::shortestDirection)
        node.setLocalRotation(OmbraEngine::Quaternion::LookRotation(direction));
}

} // namespace Facing
