/*
 * Offers scripts the clear-water functions: whether a node is in it or may enter it, its entering
 * and leaving, and the height calculation. The wrappers take the nodes out of their Checked
 * arguments and pass the rest on unchanged, while two entries point straight at
 * CommandBuffer_ClearWater.
 */
#include "environment/water/CommandBuffer_ClearWater.h"
#include "environment/water/KZClearWaterUtility.h"
#include "gameutil/GameUtil.h"

using namespace LuaInterface;
using OmbraEngine::SceneNode;

namespace GameUtil {

namespace {

bool InClearWater(Checked<SceneNode> node) { return KZClearWaterUtility::InClearWater(node.object); }

bool CanEnterClearWater(Checked<SceneNode> node, Checked<SceneNode> host) {
    return KZClearWaterUtility::CanEnterClearWater(node.object, host.object);
}

// One body serves both directions: Enter is fixed at compile time, so the table can hold the two
// instances as separate functions with the same arguments.
template <bool Enter> void crossShore(Checked<SceneNode> node, bool recursive) {
    KZClearWaterUtility::RendererEnterOrExit(node.object, Enter, recursive);
}

void CalcClearWaterHeight(Checked<SceneNode> node, int tryCount, int xzOffset, float yDistance,
                          float maxDistance, int layerMask) {
    KZClearWaterUtility::CalcClearWaterHeight(node.object, tryCount, xzOffset, yDistance, maxDistance,
                                              layerMask);
}

} // namespace

Family waterFunctions() {
    static constexpr Function all[]{
        entry<&InClearWater>("InClearWater"),
        entry<&CanEnterClearWater>("CanEnterClearWater"),
        entry<&crossShore<true>>("EnterClearWater"),
        entry<&crossShore<false>>("ExitClearWater"),
        entry<&CommandBuffer_ClearWater::RendererClear>("ExitClearWaterAll"),
        entry<&CommandBuffer_ClearWater::RendererCheckAll>("CheckClearWater"),
        entry<&CalcClearWaterHeight>("CalcClearWaterHeight"),
    };
    return all;
}

} // namespace GameUtil
