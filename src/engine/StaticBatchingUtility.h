#pragma once

#include "engine/SceneNode.h"

namespace OmbraEngine {

// Makes one batch of nodes that will not move by themselves any more. Those given one by one move below the
// root and stay where they are in the world; null ones are passed over.
struct StaticBatchingUtility {
    static TypeInfo Type;
    static void Combine(SceneNode* staticBatchRoot); // all static nodes below it
    static void Combine(const std::vector<SceneNode*>& gos, SceneNode* staticBatchRoot);
};

} // namespace OmbraEngine
