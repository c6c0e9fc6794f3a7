#pragma once

#include "engine/SceneNode.h"

namespace OmbraEngine::StaticBatchingUtility {

// Makes one batch of nodes that will not move by themselves any more. Those given one by one move below the
// root, where they stand in the world; null ones are passed over.
void Combine(SceneNode* staticBatchRoot); // all static nodes below it
void Combine(const std::vector<SceneNode*>& nodes, SceneNode* staticBatchRoot);

} // namespace OmbraEngine::StaticBatchingUtility
