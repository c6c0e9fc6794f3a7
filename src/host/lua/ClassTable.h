#pragma once

#include "host/lua/LuaApi.h"
#include "util/object/TypeInfo.h"

#include <vector>

// What a class's table (Class.h) comes to: the functions that Lua calls, and their types.
namespace LuaInterface {

// What reflection knows of a member: the types of its parameters without the receiver, and of its result.
struct Shape {
    struct Parameter {
        TypeInfo& (*type)();
        enum Way : char { In, Ref, Out } way;
    };
    std::span<const Parameter> parameters;
    TypeInfo& (*result)(); // null: none
};

// One function of a class as Lua knows it.
struct Row {
    enum Kind { Method, Getter, Setter, Constructor, Metamethod };
    std::string name; // get_loop, expand_set_color, Simplify
    Kind kind;
    bool isStatic;
    lua_CFunction function;
    const Shape* shape; // null: reflection can't use it
};

struct ClassTable {
    TypeInfo& type;
    std::vector<Row> rows;
    std::vector<Row> reflectOnlyRows; // found by reflection, and no members for scripts

    // `twin` takes and gives vectors and the like as plain numbers; null: there are none.
    void add(Row::Kind kind, std::string_view name, bool isStatic, lua_CFunction function,
             lua_CFunction twin = nullptr, const Shape* shape = nullptr);
    bool addsReflectOnly = false;
};

} // namespace LuaInterface
