#pragma once

#include "host/lua/ByHand.h"
#include "host/lua/Class.h"

#include <span>

class EntryPoint;

// The scripts' table "GameUtil": services of the host that belong to no class. Each family of functions has a
// source file of its own, and a line in module.cpp.
namespace GameUtil {

struct Function {
    const char* name;
    lua_CFunction call;
};

// A plain C++ function as one of them. Its arguments and results cross as those of a class's members do.
template <auto F> constexpr Function entry(const char* name) {
    return {name, LuaInterface::LuaStatic::guarded<LuaInterface::Wrapping::callFunction<F, false>>};
}

// For the functions that read their arguments themselves. A text is a string or a number.
using LuaInterface::raiseBare;
std::string_view testedText(lua_State* L, int index, std::string_view complaint); // or that bare error
std::string_view requiredBytes(lua_State* L, int index,
                               std::string_view parameter); // or a failure of the host

// The object behind a userdata. Without one it is an error of nothing but a traceback.
Object& boundObject(lua_State* L, int index, const TypeInfo& type);
template <class T> T& boundArgument(lua_State* L, int index = 1) {
    return static_cast<T&>(boundObject(L, index, T::Type));
}

// Puts all of them into the table, which is made when there is none. What else scripts have in it stays.
void Register(lua_State* L);

EntryPoint& entryPoint(); // for the families; throws before the application has started

using Family = std::span<const Function>;
std::vector<Family> families();

} // namespace GameUtil
