#include "engine/StaticBatchingUtility.h"

namespace OmbraEngine::StaticBatchingUtility {

void Combine(SceneNode* staticBatchRoot) {
    if (isNull(staticBatchRoot)) return;
    for (SceneNode* node : staticBatchRoot->branch())
        if (node->isStatic()) node->setPartOfStaticBatch(true);
}

void Combine(const std::vector<SceneNode*>& nodes, SceneNode* staticBatchRoot) {
    for (SceneNode* node : nodes) {
        if (isNull(node)) continue;
        if (!isNull(staticBatchRoot) && !node->transform()->IsChildOf(staticBatchRoot->transform()))
            node->transform()->setParent(staticBatchRoot->transform());
        node->setPartOfStaticBatch(true);
    }
}

} // namespace OmbraEngine::StaticBatchingUtility
