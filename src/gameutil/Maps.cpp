/*
 * Lets scripts control a map's lightmaps, fog, terrain detail, presets, batching and fence meshes.
 * Most functions check their arguments and then change an engine setting or call a map helper.
 * Switching presets and batching take a script callback, which reportingTo wraps so that it
 * receives whether the work succeeded.
 */
#include "engine/Engine.h"
#include "engine/rendering/LightmapSettings.h"
#include "engine/rendering/RenderSettings.h"
#include "environment/map/KZFenceingMesh.h"
#include "environment/map/MapPresetsHelper.h"
#include "environment/map/StaticBatching.h"
#include "gameutil/GameUtil.h"
#include "host/lua/Callback.h"
#include "host/tasks/TaskQueue.h"

#include <fmt/format.h>

using namespace LuaInterface;
using namespace OmbraEngine;

namespace GameUtil {

namespace {

void ClearLightmaps() { enginePart<LightmapSettings>().lightmaps.clear(); }

void SetLightmaps(lua_State* L) {
    if (lua_isnoneornil(L, 1)) return ClearLightmaps();
    if (!lua_istable(L, 1)) raiseBare(L, "SetLightmaps: param 1 must be table");
    std::vector<LightmapData> lightmaps;
    int count = 0;
    // lua_next needs the last key, so only the value is popped in each round. The new list
    // replaces the old one after the loop, so an error on the way leaves the old lightmaps in
    // place.
    for (lua_pushnil(L); lua_next(L, 1); lua_pop(L, 1)) {
        ++count;
        if (Texture2D* texture = as<Texture2D>(&boundArgument<Object>(L, -1)))
            lightmaps.push_back({texture});
        else
            Log::info(fmt::format("SetLightmaps #{} must be a Texture2D", count));
    }
    enginePart<LightmapSettings>().lightmaps = std::move(lightmaps);
}

// Shaders find it in the alpha of the fog's colour.
void SetLightmapsDayNightBlend(lua_State* L) {
    if (!lua_isnumber(L, 1)) raiseBare(L, "SetLightmapsDayNightBlend: param 1 must be number");
    // Values outside 0 to 1 are clamped, so 1.5 becomes 1.
    enginePart<RenderSettings>().fogColor.a = clamp01(argument<float>(L, 1));
}

void SetTerrainPixelError(Unchecked<float> pixels) {
    // Without an active terrain the call does nothing.
    if (Terrain* terrain = Terrain::activeTerrain()) terrain->heightmapPixelError = pixels;
}

std::function<void(bool)> reportingTo(LuaRegistryRef callback) {
    // A std::function must be copyable, so its copies share one reference to the callback.
    return [kept = std::make_shared<LuaRegistryRef>(std::move(callback))](bool succeeded) {
        callBack(*kept, succeeded);
    };
}

void SwitchMapPreset(Checked<SceneNode> map, lua_State* L) {
    luaL_checkstring(L, 2);
    // Fills a missing callback with nil, so that index 3 exists.
    lua_settop(L, 3);
    MapPresetsHelper::SwitchPreset(map, argument<std::string_view>(L, 2),
                                   reportingTo(argument<LuaRegistryRef>(L, 3)));
}

void StaticBatching(lua_State* L) {
    SceneNode& map = boundArgument<SceneNode>(L);
    TaskQueue::Instance().ScheduleCoroutine(
        KZOmbraHelper::StaticBatching(&map, reportingTo(argument<LuaFunction>(L, 2))));
}

void CreateFencingMesh(lua_State* L) {
    SceneNode& fence = boundArgument<SceneNode>(L);
    KZFenceingMesh::CreateMesh(fence, argument<std::vector<Vector3>>(L, 2));
}

} // namespace

Family mapFunctions() {
    static constexpr Function all[]{
        entry<&SetLightmaps>("SetLightmaps"),
        entry<&ClearLightmaps>("ClearLightmaps"),
        entry<&SetLightmapsDayNightBlend>("SetLightmapsDayNightBlend"),
        entry<&SwitchMapPreset>("SwitchMapPreset"),
        entry<&SetTerrainPixelError>("SetTerrainPixelError"),
        entry<&StaticBatching>("StaticBatching"),
        entry<&CreateFencingMesh>("CreateFencingMesh"),
    };
    return all;
}

} // namespace GameUtil
