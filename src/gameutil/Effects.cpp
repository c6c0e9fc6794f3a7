#include "effects/EffectLife.h"
#include "effects/FxCacheMan.h"
#include "effects/FxOne.h"
#include "engine/rendering/TrailRenderer.h"
#include "files/AFileWrapper.h"
#include "gameutil/GameUtil.h"
#include "host/scene/KZOmbraHelper.h"

using namespace LuaInterface;
using OmbraEngine::SceneNode;

namespace GameUtil {

namespace {

// (path, priority): the player's node, and whether the pool knew the path
SceneNode* RequestFx(lua_State* L, Out<bool>& inCache) {
    const std::string path = AFileWrapper::checkAndUnifyPath(L, 1);
    const int priority = argument<int>(L, 2);
    const FxOne* player = FxCacheMan::Instance().RequestFxEx(path, priority, inCache.value);
    return player ? player->sceneNode() : nullptr;
}

// The effects that a node hangs on.
std::vector<EffectLife> effectsAbove(const SceneNode& node) {
    std::vector<EffectLife> effects;
    for (FxOne* player : node.GetComponentsInParent<FxOne>(true)) effects.emplace_back(*player);
    return effects;
}

// (path, parent, position, rotation, duration, priority, level, flags): the player's node, unless it is
// refused or its life is over already. All is read first, so that a wrong argument costs no player.
template <bool AsChild> SceneNode* playFx(lua_State* L) {
    const std::string path = AFileWrapper::checkAndUnifyPath(L, 1);
    const auto parent = argument<Ref<SceneNode>>(L, 2);
    const auto position = argument<Vector3>(L, 3);
    const auto rotation = argument<Quaternion>(L, 4);
    const float duration = argument<Unchecked<float>>(L, 5);
    const int priority = argument<int>(L, 6), lodLevel = argument<int>(L, 7);
    const auto flags = argument<FxPlayFlags>(L, 8);

    const auto hosts = parent ? effectsAbove(*parent) : std::vector<EffectLife>();
    FxCacheMan& pool = FxCacheMan::Instance();
    bool inCache;
    FxOne* player = pool.RequestFxEx(path, priority, inCache, parent.get());
    if (!player) return nullptr;
    const bool hasPlace = std::ranges::all_of(hosts, &EffectLife::player); // the request may end effects
    if (!hasPlace || (parent && parent->isDying())) {
        pool.GiveBack(*player);
        return nullptr;
    }
    if (AsChild && !parent) return player->sceneNode();
    OmbraEngine::Transform& place = *player->transform();
    if (parent) place.SetParent(parent->transform(), false);
    place.setLocalPosition(position);
    place.setLocalRotation(rotation);

    const EffectLife life(*player);
    player->Play2(duration, lodLevel, flags);
    return life.player() ? player->sceneNode() : nullptr;
}

void CreateUnusedFxCache(int count) { FxCacheMan::Instance().CreateUnusedFxCache(count); }

void SetAllTrailRendererLayer(Checked<SceneNode> tree, int layer) {
    KZOmbraHelper::SetComponentsLayer<OmbraEngine::TrailRenderer>(tree, layer);
}

} // namespace

Family effectFunctions() {
    static constexpr Function all[]{
        entry<&RequestFx>("RequestFx"),
        entry<&playFx<false>>("PlayFx"),
        entry<&playFx<true>>("PlayFxAsChild"),
        entry<&CreateUnusedFxCache>("CreateUnusedFxCache"),
        entry<&SetAllTrailRendererLayer>("SetAllTrailRendererLayer"),
    };
    return all;
}

} // namespace GameUtil
