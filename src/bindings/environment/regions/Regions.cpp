/*
 * Lets scripts draw region borders, above all by turning a Lua table into a typed shape. setShape
 * reads the kind code and offers it to each of the three shape types; the one that matches reads
 * its own keys, then the shared ones, and moves the result into the effect. The readers expect the
 * shape table at stack index 2, after the effect itself.
 */
#include "environment/regions/DynamicRegionEffect.h"
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace MapEditor;

namespace Bindings {

namespace {

// Reads one key of the table at index 2. A number goes through the unchecked reader, while a
// vector or list that isn't a table stays value-initialised, so a polygon without vertices gets an
// empty list.
template <class V> V shapeKey(lua_State* L, const char* key) {
    lua_getfield(L, 2, key);
    V value{};
    if constexpr (std::is_arithmetic_v<V>)
        value = argument<Unchecked<V>>(L, -1);
    else if (lua_istable(L, -1))
        value = argument<V>(L, -1);
    // Drops the value pushed by lua_getfield, so the stack is level again before the next key is
    // read.
    lua_pop(L, 1);
    return value;
}

void readShape(lua_State* L, RectData& rect) {
    rect.center = shapeKey<Vector3>(L, "center");
    rect.width = shapeKey<float>(L, "width");
    rect.length = shapeKey<float>(L, "length");
}

void readShape(lua_State* L, CircleData& circle) {
    circle.center = shapeKey<Vector3>(L, "center");
    circle.radius = shapeKey<float>(L, "radius");
    circle.precision = shapeKey<float>(L, "precision");
}

void readShape(lua_State* L, PolygonData& polygon) {
    polygon.vertices = shapeKey<std::vector<Vector3>>(L, "vertices");
}

template <class Data> void setShapeOfKind(RegionEffect& effect, lua_State* L, int code) {
    // Script codes are one above the C++ enumerators: code 1 selects the kind whose shapeType is
    // 0. Since the kinds differ, at most one of the three calls in setShape passes this test.
    if (code != int(Data::shapeType) + 1) return;
    Data data;
    readShape(L, data);
    data.shapeIndex = shapeKey<std::int32_t>(L, "shapeIndex");
    data.height = shapeKey<float>(L, "height");
    effect.SetShape(std::move(data));
}

// A table with a "shapeType" from 1 to 3; any other does nothing. A key that is missing reads as 0.
void setShape(RegionEffect& effect, lua_State* L) {
    luaL_checktype(L, 2, LUA_TTABLE);
    const int code = shapeKey<int>(L, "shapeType");
    setShapeOfKind<RectData>(effect, L, code);
    setShapeOfKind<CircleData>(effect, L, code);
    setShapeOfKind<PolygonData>(effect, L, code);
}

} // namespace

ClassTable regionEffect() {
    return Class<RegionEffect>()
        .function<&RegionEffect::RegisterEffect>("RegisterEffect")
        .method<&RegionEffect::SetVisible>("SetVisible")
        .method<&RegionEffect::ClearShapes>("ClearShapes")
        .method<&setShape>("SetShape");
}

ClassTable dynamicRegionEffect() {
    return Class<DynamicRegionEffect>().method<&DynamicRegionEffect::SetEffectScale>("SetEffectScale");
}

} // namespace Bindings
