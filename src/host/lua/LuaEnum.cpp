/*
 * Gives each enumeration two faces: a global table of numbers for scripts and a TypeInfo for
 * reflection. Register makes both from the same EnumTable, and the lookups search the types it has
 * collected, by C++ type, by full name or by the TypeInfo itself.
 */
#include "host/lua/LuaEnum.h"

#include "util/object/Box.h"

#include <fmt/format.h>

#include <map>

namespace LuaInterface {

namespace LuaEnum {

// Its values are plain numbers.
static Ref<Object> zero() { return make<Box<std::int32_t>>(0); }
constinit TypeInfo Type{
    TypeRecord{.fullName = "System.Enum", .base = &Object::Type, .create = zero, .isValue = true}};

// Keyed by address, so the EnumTables must live as long as the process. A map's nodes stay in
// place, which keeps the references handed out below valid.
static auto& types = *new std::map<const EnumTable*, TypeInfo>; // for good, as all types are

void Register(lua_State* L, std::span<const EnumTable> enums) {
    for (const EnumTable& table : enums) {
        // When a later Lua state registers the same tables, the types already there are kept; only
        // the Lua tables are made anew.
        types.try_emplace(
            &table, TypeRecord{.fullName = table.fullName, .base = &Type, .create = zero, .isValue = true});
        lua_newtable(L);
        // Members "A B=5 C" give A = 0, B = 5 and C = 6. The table lies at -3, below name and
        // value, and rawset pops those two.
        table.forEach([L](std::string_view name, std::int64_t value) {
            pushText(L, name);
            lua_pushnumber(L, static_cast<lua_Number>(value));
            lua_rawset(L, -3);
        });
        lua_setglobal(L, std::string(shortNameOf(table.fullName)).c_str());
    }
}

TypeInfo& typeOf(const std::type_info& cppType) {
    for (auto& [table, type] : types)
        if (table->cppType && *table->cppType == cppType) return type;
    return Type;
}

TypeInfo* typeNamed(std::string_view fullName) {
    for (auto& [table, type] : types)
        if (table->fullName == fullName) return &type;
    return nullptr;
}

const EnumTable& tableOf(const TypeInfo& enumeration) {
    // Compares addresses, so the common base Type, which has no entry in the map, ends in the
    // exception.
    for (const auto& [table, type] : types)
        if (&type == &enumeration) return *table;
    throw ArgumentException(fmt::format("{} is no enumeration", enumeration.fullName));
}

} // namespace LuaEnum
} // namespace LuaInterface
