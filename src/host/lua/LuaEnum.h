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
    const std::type_info* cppType = nullptr; // null: the host has no use for it itself

    template <class Visit> constexpr void forEach(Visit visit) const { // (name, value)
        std::int64_t value = -1;
        for (std::string_view rest = members; !rest.empty();) {
            const std::string_view member = rest.substr(0, rest.find(' '));
            rest.remove_prefix(std::min(member.size() + 1, rest.size()));
            const std::size_t equals = member.find('=');
            value = equals == member.npos ? value + 1 : numberOf(member.substr(equals + 1));
            visit(member.substr(0, equals), value);
        }
    }

private:
    static constexpr std::int64_t numberOf(std::string_view digits) {
        if (digits.starts_with('-')) return -numberOf(digits.substr(1));
        std::int64_t number = 0;
        for (const char digit : digits) number = number * 10 + (digit - '0');
        return number;
    }
};

// The table of a C++ enumeration, which is named by its last member. It compiles only if the text comes to
// the same value there:
//
//     enumeration<Space::Self>("OmbraEngine.Space", "World Self")
template <auto Last> consteval EnumTable enumeration(std::string_view fullName, std::string_view members) {
    const EnumTable table{fullName, members, &typeid(decltype(Last))};
    std::int64_t last = 0;
    table.forEach([&](std::string_view, std::int64_t value) { last = value; });
    if (last != static_cast<std::int64_t>(Last)) throw "the last member has another value in C++";
    return table;
}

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
