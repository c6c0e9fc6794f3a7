#include "engine/StaticBatchingUtility.h"

namespace OmbraEngine {

constinit TypeInfo StaticBatchingUtility::Type{describeStatic("OmbraEngine.StaticBatchingUtility")};

void StaticBatchingUtility::Combine(SceneNode* staticBatchRoot) {
    if (isNull(staticBatchRoot)) return;
    for (SceneNode* node : staticBatchRoot->branch())
        if (node->isStatic()) node->setPartOfStaticBatch(true);
}

void StaticBatchingUtility::Combine(const std::vector<SceneNode*>& gos, SceneNode* staticBatchRoot) {
    for (SceneNode* node : gos) {
        if (isNull(node)) continue;
        if (!isNull(staticBatchRoot) && !node->transform()->IsChildOf(staticBatchRoot->transform()))
            node->transform()->setParent(staticBatchRoot->transform());
        node->setPartOfStaticBatch(true);
    }
}

} // namespace OmbraEngine
