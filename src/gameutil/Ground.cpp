/*
 * Answers the scripts' questions about ground and movement by passing them to KZUtility. Points
 * come as Lua tables and are checked before they are read, so a wrong argument raises an error
 * that names it or its position. The two setters change static values of KZUtility, which thus
 * apply to all callers and not to one object.
 */
#include "engine/SceneNode.h"
#include "gameutil/GameUtil.h"
#include "world/KZUtility.h"

#include <fmt/format.h>

using namespace LuaInterface;

namespace GameUtil {

namespace {

template <int Count> std::array<Vector3, Count> vectors(lua_State* L, std::string_view function) {
    std::array<Vector3, Count> all;
    for (int index = 0; Vector3 & vector : all) {
        // The index is raised before use, since Lua counts arguments from 1. With a Count of 2,
        // arguments 1 and 2 are read.
        if (!lua_istable(L, ++index))
            raiseBare(L, fmt::format("{}: param {} must be vector3", function, index));
        vector = LuaValue<Vector3>::read(L, index);
    }
    return all;
}

float GetSupportPlaneHeight(const OmbraEngine::SceneNode* reference, lua_State* L) {
    luaL_checktype(L, 2, LUA_TTABLE);
    return KZUtility::GetSupportPlaneHeight(reference, LuaValue<Vector3>::read(L, 2));
}

bool CheckArcPointAvailable(lua_State* L) {
    const auto [start, end, axis] = vectors<3>(L, "CheckArcPointAvailable");
    return KZUtility::CheckArcPointAvailable(start, end, axis);
}

// Wide selects both the name in the complaint and the mode of the test.
template <bool Wide> bool checkLine(lua_State* L, Out<float>& stopX, Out<float>& stopZ) {
    const auto [start, end] =
        vectors<2>(L, Wide ? "CheckLinePointAvailable" : "CheckLinePointAvailableInThinMode");
    // Begins at the start, so the results are defined even if the test leaves it alone. Only x and
    // z go back to the script.
    Vector3 stop = start;
    const bool available = KZUtility::CheckLinePointAvailableRaw(start, end, stop, Wide);
    stopX.value = stop.x;
    stopZ.value = stop.z;
    return available;
}

bool CheckLineCrossTerrainHeightMap(lua_State* L) {
    const auto [from, to] = vectors<2>(L, "CheckLineCrossTerrainHeightMap");
    return KZUtility::CheckLineCrossTerrainHeightMap(from, to);
}

void SetMoveIgnoreHeight(Unchecked<float> height) { KZUtility::ignoreHeight = height; }
// Scripts give degrees, but the value is kept in radians: 45 becomes about 0.785.
void SetMoveClimbAngle(Unchecked<float> degrees) { KZUtility::climbAngle = OmbraEngine::toRadians(degrees); }

} // namespace

Family groundFunctions() {
    static constexpr Function all[]{
        entry<&GetSupportPlaneHeight>("GetSupportPlaneHeight"),
        entry<&CheckArcPointAvailable>("CheckArcPointAvailable"),
        entry<&checkLine<true>>("CheckLinePointAvailable"),
        entry<&checkLine<false>>("CheckLinePointAvailableInThinMode"),
        entry<&CheckLineCrossTerrainHeightMap>("CheckLineCrossTerrainHeightMap"),
        entry<&SetMoveIgnoreHeight>("SetMoveIgnoreHeight"),
        entry<&SetMoveClimbAngle>("SetMoveClimbAngle"),
    };
    return all;
}

} // namespace GameUtil
