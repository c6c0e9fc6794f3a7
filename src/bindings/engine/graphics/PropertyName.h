#pragma once

#include "engine/graphics/PropertyId.h"
#include "host/lua/Values.h"

// Scripts give a property of shaders by its name.
template <> struct LuaInterface::LuaValue<OmbraEngine::PropertyId> {
    static OmbraEngine::PropertyId read(lua_State* L, int index) {
        return LuaValue<std::string_view>::read(L, index);
    }
    static TypeInfo& type() { return LuaValue<std::string_view>::type(); }
};
