/*
 * Lets scripts attach a KZObjectComponent to a scene node and then work its timers, regions and
 * HUD text. Apart from AddKZObjectComponent, the functions for one object look the component up on
 * the node at each call through objectOn, and raise an error if it isn't there. SetSkinRenderBones
 * stands apart and rebinds a renderer to the bones of a model. EnableHudText sets one static
 * switch for all objects.
 */
#include "engine/Log.h"
#include "engine/rendering/SkinnedMeshRenderer.h"
#include "gameutil/GameUtil.h"
#include "host/scene/OmbraDebugHelper.h"
#include "ui/hud/HUDTextItem.h"
#include "world/objects/KZModelConfig.h"
#include "world/objects/KZObjectComponent.h"

#include <fmt/format.h>

using namespace LuaInterface;
using OmbraEngine::SceneNode;

namespace GameUtil {

namespace {

KZObjectComponent& objectOn(const SceneNode& node, lua_State* L, std::string_view complaint) {
    // The reference is always valid, because a node without the component ends in the error below
    // and never returns to the caller.
    if (KZObjectComponent* object = node.GetComponent<KZObjectComponent>()) return *object;
    raiseWithTraceback(L, complaint);
}

// The component on the node that is the first argument.
KZObjectComponent& objectArgument(lua_State* L) {
    return objectOn(boundArgument<SceneNode>(L), L, "Lua traceback:");
}

// (table, node, isHost): always a new one
KZObjectComponent* AddKZObjectComponent(LuaRegistryRef table, lua_State* L) {
    auto* object = boundArgument<SceneNode>(L, 2).AddComponent<KZObjectComponent>();
    // A missing third argument counts as false.
    object->InitObjRef(std::move(table), lua_toboolean(L, 3));
    return object;
}

void SetKZObjectComponentFourfeet(lua_State* L) {
    // Tested first so that the script gets a message naming the parameter, where objectArgument
    // would give only a traceback.
    if (!lua_isuserdata(L, 1)) raiseBare(L, "SetKZObjectComponentFourfeet: param 1 must be scenenode");
    KZObjectComponent& object = objectArgument(L);
    if (!lua_isboolean(L, 2)) raiseBare(L, "SetKZObjectComponentFourfeet: param 2 must be boolean");
    object.IsFourfeet = lua_toboolean(L, 2);
}

// (node, seconds, once, callback, parameter): its id
int addTimerOfObject(Checked<SceneNode> node, lua_State* L) {
    // The name may be absent, in which case the complaint starts with an empty one.
    KZObjectComponent& object = objectOn(node, L, node->name().value_or("") + "has no KZObjectComponent");
    const float ttl = argument<float>(L, 2);
    // Without a fifth argument, or with nil, the timer gets an empty reference as its parameter.
    return object.AddTimer(ttl, lua_toboolean(L, 3), argument<LuaRegistryRef>(L, 4),
                           lua_isnoneornil(L, 5) ? LuaRegistryRef() : argument<LuaRegistryRef>(L, 5));
}

void removeTimerOfObject(Checked<SceneNode> node, Unchecked<int> id, lua_State* L) {
    objectOn(node, L, "param 1 has no KZObjectComponent").RemoveTimer(id);
}

void resetTimerOfObject(lua_State* L) { objectArgument(L).ResetTimer(argument<Unchecked<int>>(L, 2)); }

// (node, id, left, top, right, bottom)
void AddRegion(lua_State* L) {
    // Lets the four edges, arguments 3 to 6, be read alike.
    const auto edge = [L](int index) -> float { return argument<Unchecked<float>>(L, index); };
    objectArgument(L).AddRegion(argument<Unchecked<int>>(L, 2), edge(3), edge(4), edge(5), edge(6));
}

void ClearRegions(lua_State* L) { objectArgument(L).ClearRegions(); }

// The fourth argument lists the names of the bones. Those that the model lacks are left out.
void SetSkinRenderBones(Checked<OmbraEngine::SkinnedMeshRenderer> renderer, Checked<SceneNode> model,
                        lua_State* L) {
    const std::string rootName = luaL_checkstring(L, 3);
    // The entries are optional, so one without a name doesn't spoil the list; it is passed over
    // below.
    const auto names = argument<std::vector<std::optional<std::string>>>(L, 4);
    const OmbraEngine::Transform* root = model->transform()->Find(rootName);
    if (!root) {
        const std::string complaint = fmt::format("root_bone '{}' not found on: {}", rootName,
                                                  OmbraDebugHelper::FormatSceneNodePath(model));
        // A missing root is logged with the script's traceback but raises no error, and the
        // renderer keeps its bones.
        return OmbraEngine::Log::error("LuaError:" + LuaStatic::GetTraceBack(L, complaint));
    }
    // The bones follow the order of the names, not that of the map. If b is lacking, the names a,
    // b, c give a, c, and c moves to index 1.
    const auto takeFrom = [&](const KZModelConfig::Bones& bones) {
        renderer->bones.clear();
        for (const std::optional<std::string>& name : names)
            if (const auto bone = name ? bones.find(*name) : bones.end(); bone != bones.end())
                renderer->bones.push_back(bone->second);
    };
    // A model with a KZModelConfig supplies the map itself; for others it is gathered from below
    // the root.
    if (KZModelConfig* config = model->GetComponent<KZModelConfig>())
        takeFrom(config->TransformMap(*root->sceneNode()));
    else
        takeFrom(KZModelConfig::bonesBelow(*root->sceneNode()));
}

void SetHudText(lua_State* L) {
    if (!lua_isuserdata(L, 1)) raiseBare(L, "SetHudText: param 1 must be scenenode");
    KZObjectComponent& object = objectArgument(L);
    if (!lua_isuserdata(L, 2)) raiseBare(L, "SetHudText: param 2 must be HUDTextCfg");
    object.SetHudTextString(&boundArgument<HUDTextItem>(L, 2));
}

void EnableHudText(bool on) { KZObjectComponent::EnableHudText = on; }

} // namespace

Family objectFunctions() {
    static constexpr Function all[]{
        // Scripts know the functions by the quoted names, which for the timers differ from those
        // in C++.
        entry<&AddKZObjectComponent>("AddKZObjectComponent"),
        entry<&SetKZObjectComponentFourfeet>("SetKZObjectComponentFourfeet"),
        entry<&addTimerOfObject>("AddTimer"),
        entry<&removeTimerOfObject>("RemoveTimer"),
        entry<&resetTimerOfObject>("ResetTimer"),
        entry<&AddRegion>("AddRegion"),
        entry<&ClearRegions>("ClearRegions"),
        entry<&SetSkinRenderBones>("SetSkinRenderBones"),
        entry<&SetHudText>("SetHudText"),
        entry<&EnableHudText>("EnableHudText"),
    };
    return all;
}

} // namespace GameUtil
