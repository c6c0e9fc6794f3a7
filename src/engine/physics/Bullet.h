#pragma once

#include "util/math/Quaternion.h"

#include <LinearMath/btTransform.h>

// Between our values and Bullet's. Only source files of this folder include it.
namespace OmbraEngine {

inline btVector3 toBullet(Vector3 v) { return {v.x, v.y, v.z}; }
inline Vector3 fromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btTransform toBullet(Quaternion turn, Vector3 position) {
    return btTransform({turn.x, turn.y, turn.z, turn.w}, toBullet(position));
}

} // namespace OmbraEngine
