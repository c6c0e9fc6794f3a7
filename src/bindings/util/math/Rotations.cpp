/*
 * Describes Quaternion to Lua, with rotation of vectors and composition of rotations. Products
 * come in two forms: the __mul metamethod, which takes objects and chooses by the type of its
 * right operand, and the raw functions that take every component as a separate number.
 */
#include "host/lua/Class.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

float Dot(Quaternion a, Quaternion b) { return dot(a, b); }
Quaternion Inverse(Quaternion q) { return q.inverse(); }
// LookRotation can be called without an up vector, but a function pointer carries no default
// arguments, so the short form needs a function of its own. LookRotationEx binds the full one.
Quaternion lookAlong(Vector3 forward) { return Quaternion::LookRotation(forward); }

void setEulerAngles(Quaternion& q, Vector3 degrees) { q = Quaternion::Euler(degrees); }
void Set(Quaternion& q, float x, float y, float z, float w) { q = {x, y, z, w}; }
void SetFromToRotation(Quaternion& q, Vector3 from, Vector3 to) { q = Quaternion::FromToRotation(from, to); }
void SetLookRotation(Quaternion& q, Vector3 forward) { q = lookAlong(forward); }
void SetLookRotationEx(Quaternion& q, Vector3 forward, Vector3 up) {
    q = Quaternion::LookRotation(forward, up);
}

// Tests the right operand in order: userdata is read as a quaternion and gives a quaternion, a
// table is read as a vector and gives the rotated vector. Anything else, nil included, raises an
// error, which is why no return follows.
int multiply(lua_State* L) {
    const Quaternion q = Wrapping::receivingValue<Quaternion>(L);
    if (lua_isuserdata(L, 2)) return LuaValue<Quaternion>::push(L, q * LuaValue<Quaternion>::read(L, 2));
    if (lua_istable(L, 2)) return LuaValue<Vector3>::push(L, q * LuaValue<Vector3>::read(L, 2));
    raiseWithTraceback(L, "Quaternion_mul #2 must be Quaternion or table");
}

// Like a twin, but none of its numbers may be missing.
template <class Factor> int multiplyNumbers(lua_State* L) {
    using Rotation = ExpandedValue<Quaternion>;
    using Other = ExpandedValue<Factor>;
    // Checks every number before any is read; luaL_checknumber raises an error naming the argument
    // that fails. With sizes 4 and 3, arguments 1 to 7 are checked and the vector starts at 5.
    for (int i = 1; i <= Rotation::size + Other::size; ++i) luaL_checknumber(L, i);
    return Other::push(L, Rotation::read(L, 1) * Other::read(L, 1 + Rotation::size));
}

} // namespace

ClassTable quaternion() {
    ClassTable table = Class<Quaternion>()
                           .constructor<float, float, float, float>()
                           .staticProperty<&Quaternion::identity>("identity")
                           .function<&Quaternion::Angle>("Angle")
                           .function<&Dot>("Dot")
                           .function<&Quaternion::AngleAxis>("AngleAxis")
                           .function<overload<Quaternion (*)(Vector3)>(&Quaternion::Euler)>("Euler")
                           .function<&Quaternion::FromToRotation>("FromToRotation")
                           .function<&Inverse>("Inverse")
                           .function<&Quaternion::Lerp>("Lerp")
                           .function<&Quaternion::Slerp>("Slerp")
                           .function<&Quaternion::RotateTowards>("RotateTowards")
                           .function<&lookAlong>("LookRotation")
                           .function<&Quaternion::LookRotation>("LookRotationEx")
                           .raw<&multiplyNumbers<Vector3>>("expand_MultiplyVector", true)
                           .raw<&multiplyNumbers<Quaternion>>("expand__MultiplyQuaternion", true)
                           .field<&Quaternion::x>("x")
                           .field<&Quaternion::y>("y")
                           .field<&Quaternion::z>("z")
                           .field<&Quaternion::w>("w")
                           .property<&Quaternion::eulerAngles, &setEulerAngles>("eulerAngles")
                           .method<&Set>("Set")
                           .method<&SetFromToRotation>("SetFromToRotation")
                           .method<&SetLookRotation>("SetLookRotation")
                           .method<&SetLookRotationEx>("SetLookRotationEx")
                           .method<&Quaternion::ToString>("ToString");
    // Added by hand because multiply works on the raw Lua state and picks its result type at run
    // time, which a row derived from one C++ signature could not express.
    table.add(Row::Metamethod, "__mul", true, LuaStatic::guarded<multiply>);
    // Has to run after the chain above, when the rows already exist; if no row has that name,
    // nothing is removed.
    std::erase_if(table.rows,
                  [](const Row& row) { return row.name == "expand_Quaternion"; }); // it has no twin
    return table;
}

} // namespace Bindings
