#pragma once

#include "engine/SceneNode.h"

namespace KZFenceingMesh {

// The node's own mesh becomes an upright band through the points and back to the first, from 1 below them to
// 2 above. Its texture repeats every 5 units. Fewer than two points change nothing.
void CreateMesh(OmbraEngine::SceneNode& node, std::span<const OmbraEngine::Vector3> points);

} // namespace KZFenceingMesh
