/*
 * Lets Lua launch the motors that carry effects. The functions in the unnamed namespace read the
 * arguments from the Lua stack by hand, because some take several forms or may be left out, and
 * then call the C++ motor. Slot 1 holds the motor itself, so a script's first argument is in slot
 * 2.
 */
#include "host/lua/Class.h"
#include "world/motors/LinearMotor.h"
#include "world/motors/MultiPointMotor.h"
#include "world/motors/ProjectileMotor.h"

using namespace LuaInterface;
using OmbraEngine::SceneNode;

namespace Bindings {

namespace {

LuaRegistryRef flightCallback(lua_State* L, int index) { // a function, or none
    // A missing argument and nil both give an empty reference; anything else must be a function or
    // an error is raised.
    if (lua_isnoneornil(L, index)) return {};
    luaL_checktype(L, index, LUA_TFUNCTION);
    return argument<LuaRegistryRef>(L, index);
}

// (from, a position or a node, seconds, callback)
void flyToOne(Motor& motor, lua_State* L) {
    const auto from = argument<Vector3>(L, 2);
    // Generic, so that a position and a node's transform share the same checks and each reaches
    // the Fly that accepts it. The callback is required here, unlike those read by
    // flightCallback().
    const auto flyTo = [&](auto dest) {
        if (!lua_isfunction(L, 5)) raiseWithTraceback(L, "Motor.Fly #5 must be function");
        motor.Fly(from, dest, argument<Unchecked<float>>(L, 4), argument<LuaRegistryRef>(L, 5));
    };
    if (lua_istable(L, 3))
        flyTo(argument<Vector3>(L, 3));
    else if (lua_isuserdata(L, 3))
        flyTo(LuaStatic::CheckObj<SceneNode>(L, 3)->transform());
    else
        raiseWithTraceback(L, "Motor.Fly #3 must be KZ.Vector3 or SceneNode");
}

// (effect, from, direction, destination, seconds, anything, onFinish, onCleanup)
void throwEffect(ProjectileMotor& motor, lua_State* L) {
    FxOne& effect = *LuaStatic::CheckObj<FxOne>(L, 2);
    const auto from = argument<Vector3>(L, 3), forward = argument<Vector3>(L, 4),
               dest = argument<Vector3>(L, 5);
    const auto duration = argument<float>(L, 6);
    // Read ahead of the call because C++ leaves the order of a call's arguments open; this way
    // slot 8 is checked before slot 9. Slot 7 is skipped.
    LuaRegistryRef onFinish = flightCallback(L, 8);
    motor.Projectile(effect, from, forward, dest, duration, std::move(onFinish), flightCallback(L, 9));
}

// The points must be all positions or all nodes. An empty table gives an empty list.
std::vector<MultiPointMotor::Point> flightPoints(lua_State* L, int index) {
    luaL_checktype(L, index, LUA_TTABLE);
    std::vector<MultiPointMotor::Point> points;
    bool hasPositions = false, hasNodes = false;
    for (int i = 1, count = listLength(L, index); i <= count; ++i) {
        lua_rawgeti(L, index, i);
        (lua_istable(L, -1) ? hasPositions : hasNodes) = true;
        if (lua_istable(L, -1))
            points.push_back({argument<Vector3>(L, -1)});
        else
            points.push_back({{}, LuaStatic::CheckObj<SceneNode>(L, -1)->transform()});
        lua_pop(L, 1);
    }
    // With a vector and then a node, the first entry sets hasPositions and the second hasNodes, so
    // the list is refused here, after the loop.
    if (hasPositions && hasNodes) luaL_argerror(L, index, "can not be mixed Transform and Vector3");
    return points;
}

void flyThrough(MultiPointMotor& motor, lua_State* L) {
    // A braced list is evaluated in the order written, so the arguments are checked from slot 2 up
    // to slot 11.
    motor.Fly({
        .effect = EffectLife(*LuaStatic::CheckObj<FxOne>(L, 2)),
        .referenceObj = argument<SceneNode*>(L, 3),
        .from = argument<Vector3>(L, 4),
        .points = flightPoints(L, 5),
        .stopDistance = argument<float>(L, 6),
        .duration = argument<float>(L, 7),
        .stayTime = argument<float>(L, 8),
        .onArrivePoint = flightCallback(L, 9),
        .onFinish = flightCallback(L, 10),
        .onCleanup = flightCallback(L, 11),
    });
}

} // namespace

ClassTable motor() { return Class<Motor>().method<&flyToOne>("Fly"); }

ClassTable linearMotor() { return Class<LinearMotor>(); }

ClassTable projectileMotor() { return Class<ProjectileMotor>().method<&throwEffect>("Projectile"); }

ClassTable multiPointMotor() { return Class<MultiPointMotor>().method<&flyThrough>("Fly"); }

} // namespace Bindings
