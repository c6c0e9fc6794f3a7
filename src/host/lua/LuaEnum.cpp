#include "host/lua/LuaEnum.h"

#include "util/object/TypeInfo.h"

#include <charconv>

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

void LuaEnum::Register(lua_State* L, std::span<const EnumTable> enums) {
    for (const EnumTable& table : enums) {
        lua_newtable(L);
        for (const auto& [name, value] : table.list()) {
            pushText(L, name);
            lua_pushnumber(L, static_cast<lua_Number>(value));
            lua_rawset(L, -3);
        }
        lua_setglobal(L, std::string(shortNameOf(table.fullName)).c_str());
    }
}

} // namespace LuaInterface
