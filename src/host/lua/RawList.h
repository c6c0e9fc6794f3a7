#pragma once

#include "host/lua/Values.h"
#include "util/object/Array.h"

namespace LuaInterface {

// A list that scripts hand over often, to the members whose names end in "NoAlloc". It is read with raw gets,
// straight into a vector of its length, which the member takes over. nil and false are an empty one.
//
// A list of objects, RawList<Ref<T>>, has no empty places, and may also come as a host array of T.
template <class Element> struct RawList { std::vector<Element> elements; };

template <class Element, class Read> std::vector<Element> readRaw(lua_State* L, int index, Read read) {
    index = absoluteIndex(L, index);
    if (!lua_toboolean(L, index)) return {};
    luaL_checktype(L, index, LUA_TTABLE);
    const int count = listLength(L, index);
    std::vector<Element> elements;
    elements.reserve(static_cast<std::size_t>(count));
    for (int i = 1; i <= count; ++i) {
        lua_rawgeti(L, index, i);
        elements.push_back(read(L, -1));
        lua_pop(L, 1);
    }
    return elements;
}

template <class Element> struct LuaValue<RawList<Element>> {
    using Form = LuaValue<std::conditional_t<std::integral<Element>, Unchecked<Element>, Element>>;
    static RawList<Element> read(lua_State* L, int index) { // what is no number is 0
        return {readRaw<Element>(L, index, [](lua_State* L, int at) { return Form::read(L, at); })};
    }
    static TypeInfo& type() { return LuaValue<std::vector<Element>>::type(); }
};

template <class T> struct LuaValue<RawList<Ref<T>>> {
    static RawList<Ref<T>> read(lua_State* L, int index) {
        if (!lua_isuserdata(L, index)) return {readRaw<Ref<T>>(L, index, LuaStatic::CheckObj<T>)};
        if (const Object* object = LuaStatic::objectAt(L, index))
            if (auto elements = Array::elementsOf<T>(*object)) return {std::move(*elements)};
        LuaStatic::wrongObject(L, index, type());
    }
    static TypeInfo& type() { return T::Type.MakeArrayType(); }
};

} // namespace LuaInterface
