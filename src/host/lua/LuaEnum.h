#pragma once

#include "host/lua/LuaApi.h"
#include "util/object/TypeInfo.h"

#include <cstdint>
#include <span>
#include <typeinfo>
#include <vector>

namespace LuaInterface {

// An enumeration as scripts see it: a global table of its members' numbers, named by its short name. The
// members are written as in C++, with blanks between them: one without a value counts on from the one before.
struct EnumTable {
    std::string_view fullName;
    std::string_view members;

    std::vector<std::pair<std::string_view, std::int64_t>> list() const;
};

namespace LuaEnum {

void Register(lua_State* L, std::span<const EnumTable> enums);

// The types by which reflection knows them. All derive from Type, which itself stands for those without a
// table.
extern TypeInfo Type;
TypeInfo& typeOf(const std::type_info& cppType);
TypeInfo* typeNamed(std::string_view fullName); // null when there is none
const EnumTable& tableOf(const TypeInfo& type); // throws when it is no enumeration

} // namespace LuaEnum

} // namespace LuaInterface
