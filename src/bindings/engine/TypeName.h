#pragma once

#include "host/lua/LuaStringToTypeMapper.h"
#include "host/lua/Values.h"

// An argument that names a bound class. Anything but a text is no name, and no class is an error.
struct TypeName {
    TypeInfo* type;
    operator TypeInfo&() const { return *type; }
};

template <> struct LuaInterface::LuaValue<TypeName> {
    static TypeName read(lua_State* L, int index) {
        return {&LuaStringToTypeMapper::RequireTypeByName(std::string(textAt(L, index)))};
    }
    static TypeInfo& type() { return LuaValue<std::string>::type(); }
};
