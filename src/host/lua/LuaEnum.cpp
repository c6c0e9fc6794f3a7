#include "host/lua/LuaEnum.h"

#include <fmt/format.h>

#include <charconv>
#include <cxxabi.h>
#include <map>
#include <memory>

namespace LuaInterface {

std::vector<std::pair<std::string_view, std::int64_t>> EnumTable::list() const {
    std::vector<std::pair<std::string_view, std::int64_t>> list;
    std::int64_t value = -1;
    for (std::string_view rest = members; !rest.empty();) {
        const std::string_view member = rest.substr(0, rest.find(' '));
        rest.remove_prefix(std::min(member.size() + 1, rest.size()));
        const std::size_t equals = member.find('=');
        ++value;
        if (equals != member.npos)
            std::from_chars(member.data() + equals + 1, member.data() + member.size(), value);
        list.emplace_back(member.substr(0, equals), value);
    }
    return list;
}

namespace LuaEnum {

constinit TypeInfo Type{TypeRecord{.fullName = "System.Enum", .base = &Object::Type, .isValue = true}};

static auto& types = *new std::map<const EnumTable*, TypeInfo>; // for good, as all types are

void Register(lua_State* L, std::span<const EnumTable> enums) {
    for (const EnumTable& table : enums) {
        types.try_emplace(&table, TypeRecord{.fullName = table.fullName, .base = &Type, .isValue = true});
        lua_newtable(L);
        for (const auto& [name, value] : table.list()) {
            pushText(L, name);
            lua_pushnumber(L, static_cast<lua_Number>(value));
            lua_rawset(L, -3);
        }
        lua_setglobal(L, std::string(shortNameOf(table.fullName)).c_str());
    }
}

TypeInfo& typeOf(const std::type_info& cppType) {
    const std::unique_ptr<char, decltype(&std::free)> cppName(
        abi::__cxa_demangle(cppType.name(), nullptr, nullptr, nullptr), std::free);
    for (auto& [table, type] : types) {
        std::string name;
        for (const char c : table->fullName) c == '.' || c == '+' ? name += "::" : name += c;
        if (name == cppName.get()) return type;
    }
    return Type;
}

TypeInfo* typeNamed(std::string_view fullName) {
    for (auto& [table, type] : types)
        if (table->fullName == fullName) return &type;
    return nullptr;
}

const EnumTable& tableOf(const TypeInfo& enumeration) {
    for (const auto& [table, type] : types)
        if (&type == &enumeration) return *table;
    throw ArgumentException(fmt::format("{} is no enumeration", enumeration.fullName));
}

} // namespace LuaEnum
} // namespace LuaInterface
