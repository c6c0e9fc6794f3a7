#include "host/lua/Values.h"

#include "host/lua/LuaState.h"

#include <fmt/format.h>

namespace LuaInterface {

std::string_view checkText(lua_State* L, int index) {
    std::size_t length = 0;
    const char* text = luaL_checklstring(L, index, &length);
    return {text, length};
}

void CheckFunction(lua_State* L, int index) {
    if (!lua_isfunction(L, index)) luaL_typerror(L, index, "function");
}

void readFields(lua_State* L, int index, const ScriptClass& from, std::span<float> values) {
    if (const int kind = lua_type(L, index); kind != LUA_TTABLE) {
        if (from.nilIsZero && (kind == LUA_TNIL || kind == LUA_TNONE)) return;
        if (kind == LUA_TSTRING || kind == LUA_TNUMBER || kind == LUA_TBOOLEAN)
            luaL_typerror(L, index, "table");
    }
    // The fields pile up and go at once. An index that counts from the top has to follow them.
    const int count = static_cast<int>(values.size()), step = index < 0 && index > LUA_REGISTRYINDEX;
    for (int i = 0; i < count; ++i) {
        lua_getfield(L, index - i * step, from.fields[i]);
        values[static_cast<std::size_t>(i)] = static_cast<float>(lua_tonumber(L, -1));
    }
    lua_pop(L, count);
}

int pushNew(lua_State* L, const ScriptClass& of, std::span<const float> values) {
    const int count = static_cast<int>(values.size());
    luaL_checkstack(L, count + 1, nullptr);
    LuaState::pushRequired(L, of.constructor);
    for (const float value : values) lua_pushnumber(L, value);
    lua_call(L, count, 1); // its error is the caller's
    return 1;
}

int listLength(lua_State* L, int index) {
    constexpr std::size_t most = 1 << 24;
    const std::size_t length = lua_objlen(L, index);
    if (length > most) luaL_argerror(L, index, fmt::format("{} elements are too many", length).c_str());
    return static_cast<int>(length);
}

// ---- Callbacks

namespace {

class KeptValue final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};
constinit TypeInfo KeptValue::Type{describe<KeptValue, Object>("LuaInterface.LuaRegistryRef")};

} // namespace

int LuaValue<LuaRegistryRef>::push(lua_State* L, const LuaRegistryRef& ref) {
    return LuaStatic::AddSceneNode2Lua(L, ref.hasRef() ? new KeptValue : nullptr);
}
TypeInfo& LuaValue<LuaRegistryRef>::type() { return KeptValue::Type; }

// ---- Any value

namespace {

template <class V> int pushBoxed(lua_State* L, Object* value) {
    return LuaValue<V>::push(L, *unbox<V>(value));
}
template <> int pushBoxed<char16_t>(lua_State* L, Object* value) {
    return LuaValue<std::uint16_t>::push(L, *unbox<char16_t>(value));
}
template <> int pushBoxed<IntPtr>(lua_State* L, Object* value) {
    lua_pushlightuserdata(L, unbox<IntPtr>(value)->address);
    return 1;
}

// What crosses as a plain value; everything else is an object.
struct PlainType {
    TypeInfo& type;
    int (*push)(lua_State* L, Object* value);
};
template <class... V> const PlainType plainTypesOf[] = {{ValueType<V>::get(), pushBoxed<V>}...};
const std::span plainTypes =
    plainTypesOf<double, bool, std::string, std::int32_t, float, Vector3, Vector2, Vector4, Rect, std::int8_t,
                 std::uint8_t, std::int16_t, std::uint16_t, std::uint32_t, char16_t, IntPtr>;

template <class V> AnyValue boxed(V value) { return {make<Box<V>>(std::move(value))}; }

AnyValue tableValue(lua_State* L, int index) {
    std::string kind;
    if (luaL_getmetafield(L, index, "__wlua_sp_type")) {
        kind = textAt(L, -1);
        lua_pop(L, 1);
    }
    if (kind == "Vector2") {
        const Vector2 v = LuaValue<Vector2>::read(L, index);
        return boxed(Vector3{v.x, v.y, 0});
    }
    if (kind == "Vector3") return boxed(LuaValue<Vector3>::read(L, index));
    if (kind == "Vector4") return boxed(LuaValue<Vector4>::read(L, index));
    if (kind == "Rect") return boxed(LuaValue<Rect>::read(L, index));
    const std::string problem = kind.empty() ? "GetObj: table with no wlua special type"
                                             : "GetObj: table with invalid wlua special type: " + kind;
    luaL_argerror(L, index, problem.c_str());
    return {};
}

} // namespace

int AddValue(lua_State* L, Object* value) {
    if (value)
        for (const PlainType& plain : plainTypes)
            if (&value->type() == &plain.type) return plain.push(L, value);
    return LuaStatic::AddSceneNode2Lua(L, value);
}

AnyValue GetValue(lua_State* L, int index) {
    switch (lua_type(L, index)) {
    case LUA_TNIL:
        return {};
    case LUA_TBOOLEAN:
        return boxed<bool>(lua_toboolean(L, index));
    case LUA_TLIGHTUSERDATA:
        return boxed(IntPtr{lua_touserdata(L, index)});
    case LUA_TNUMBER:
        return boxed<double>(lua_tonumber(L, index));
    case LUA_TSTRING:
        return boxed(std::string(textAt(L, index)));
    case LUA_TTABLE:
        return tableValue(L, index);
    case LUA_TUSERDATA:
        if (Object* object = LuaStatic::objectAt(L, index)) return {object};
        luaL_argerror(L, index, "GetObj: obj not exist");
        break;
    default:
        luaL_argerror(L, index,
                      fmt::format("GetObj: has wrong value type: {}", luaL_typename(L, index)).c_str());
    }
    return {};
}

// ---- Collections

Hashtable LuaValue<Hashtable>::read(lua_State* L, int index) {
    if (lua_isnoneornil(L, index)) return {};
    luaL_checktype(L, index, LUA_TTABLE);
    index = absoluteIndex(L, index);
    Hashtable entries;
    luaL_checkstack(L, 4, nullptr);
    lua_pushnil(L);
    while (lua_next(L, index)) {
        entries.emplace_back(GetValue(L, -2), GetValue(L, -1));
        lua_pop(L, 1);
    }
    return entries;
}

int LuaValue<Hashtable>::push(lua_State* L, const Hashtable& entries) {
    luaL_checkstack(L, 4, nullptr);
    lua_createtable(L, 0, static_cast<int>(entries.size()));
    for (const auto& [key, value] : entries) {
        AddValue(L, key.object.get());
        AddValue(L, value.object.get());
        if (lua_isnil(L, -2))
            lua_pop(L, 2); // a key that was destroyed meanwhile
        else
            lua_rawset(L, -3);
    }
    return 1;
}

Bytes LuaValue<Bytes>::read(lua_State* L, int index) {
    if (lua_isuserdata(L, index)) {
        const AnyValue value = GetValue(L, index);
        const auto* array = as<ByteArray>(value.object.get());
        return array ? array->bytes : nullptr;
    }
    if (!lua_isstring(L, index)) return nullptr;
    const std::string_view text = textAt(L, index);
    return std::make_shared<std::vector<std::uint8_t>>(text.begin(), text.end());
}

int LuaValue<Bytes>::push(lua_State* L, const Bytes& bytes) {
    return LuaStatic::AddSceneNode2Lua(L, bytes ? new ByteArray(bytes) : nullptr);
}

} // namespace LuaInterface
