#include "host/lua/ClassLookup.h"

#include "host/lua/BaseFunctions.h"
#include "host/lua/HostObjects.h"
#include "host/lua/LuaStringToTypeMapper.h"

#include <fmt/format.h>

#include <algorithm>
#include <unordered_map>

namespace LuaInterface::LuaStatic {

namespace {

std::unordered_map<const TypeInfo*, const ClassTable*> tables;

// ---- Names to members
//
// One flat table for each class and use: methods as they are, and behind each property name the address of
// its getter or setter; a static setter is a function there. The nearest class wins, and a method wins over a
// property. It is made when a script first asks for a member, since the bases are not linked before.

enum Use { OfObject, OfClass };

void pushFlatTable(lua_State* L, const TypeInfo* of, Row::Kind accessor, Use use) {
    lua_newtable(L);
    const auto addIfNew = [L](std::string_view name, const auto& push) {
        pushText(L, name);
        lua_rawget(L, -2);
        const bool isNew = lua_isnil(L, -1);
        lua_pop(L, 1);
        if (!isNew) return;
        pushText(L, name);
        push();
        lua_rawset(L, -3);
    };
    const auto eachRow = [&](const auto& visit) {
        for (const TypeInfo* type = of; type; type = type->base)
            if (const ClassTable* table = tableOf(*type))
                for (const Row& row : table->rows) visit(*type, row);
    };
    if (accessor == Row::Getter) {
        eachRow([&](const TypeInfo& type, const Row& row) {
            if (row.kind == Row::Metamethod) return;
            addIfNew(row.name, [&] {
                GetClassTable(L, type);
                lua_getfield(L, -1, row.name.c_str());
                lua_remove(L, -2);
            });
        });
    }
    eachRow([&](const TypeInfo&, const Row& row) {
        if (row.kind != accessor || (use == OfClass && !row.isStatic)) return;
        addIfNew(std::string_view(row.name).substr(4), [&] { // behind "get_" or "set_"
            if (row.kind == Row::Setter && row.isStatic)
                lua_pushcfunction(L, row.function);
            else
                lua_pushlightuserdata(L, reinterpret_cast<void*>(row.function));
        });
    });
}

// (object or class, name): a method, the value of a property, or nil. Upvalue: the flat table.
int index(lua_State* L) {
    lua_rawget(L, lua_upvalueindex(1));
    if (lua_type(L, -1) != LUA_TLIGHTUSERDATA) return 1;
    const auto getter = reinterpret_cast<lua_CFunction>(lua_touserdata(L, -1));
    return getter(L); // which looks at nothing but its receiver
}

struct Assignment {
    std::string_view type, property;

    // Lua knows no name for a handler, and says "bad argument #2 to '?'".
    void nameInError(lua_State* L) const {
        if (lua_type(L, -1) != LUA_TSTRING) return;
        const std::string_view error = textAt(L, -1);
        const std::size_t begin = error.find("bad argument #"), end = error.find(" (", begin);
        if (end == error.npos) return;
        pushText(L, fmt::format("{}bad value for {}.{}{}", error.substr(0, begin), shortNameOf(type),
                                property, error.substr(end)));
        lua_remove(L, -2);
    }
};

// (object or class, name, value). Upvalues: the flat table, and the type's name.
int newIndex(lua_State* L) {
    lua_pushvalue(L, 2);
    lua_rawget(L, lua_upvalueindex(1));
    const lua_CFunction ofClass = lua_tocfunction(L, -1);
    const auto ofObject = reinterpret_cast<lua_CFunction>(lua_touserdata(L, -1));
    if (!ofClass && !ofObject)
        raiseAtCaller(L, fmt::format("{} has no property {} that can be set", textAt(L, lua_upvalueindex(2)),
                                     textAt(L, 2)));
    lua_settop(L, 3);
    const Assignment assignment{textAt(L, lua_upvalueindex(2)),
                                textAt(L, 2)}; // the flat table keeps the name
    lua_remove(L, 2);
    if (ofClass) lua_remove(L, 1);
    try {
        return ofObject ? ofObject(L) : ofClass(L);
    } catch (...) { // an error of Lua, with its text on the stack: it must go on its way
        assignment.nameInError(L);
        throw;
    }
}

// Stands in for a handler until it is first called, and then puts the real one in its place. Upvalues: the
// class table and the info table, whose own handlers serve objects and whose metatable's handlers serve the
// class. From then on they are the real one's, so that an error finds the script line that called.
template <Row::Kind accessor, Use use> int firstCall(lua_State* L) {
    constexpr lua_CFunction handler = accessor == Row::Getter ? index : newIndex;
    if (lua_istable(L, lua_upvalueindex(2))) {
        const StackGuard stack(L);
        const TypeInfo* type = TypeOfClassTable(L, lua_upvalueindex(1));
        lua_pushvalue(L, lua_upvalueindex(2));
        if (use == OfClass) lua_getmetatable(L, -1);
        pushFlatTable(L, type, accessor, use);
        lua_pushvalue(L, -1);
        lua_replace(L, lua_upvalueindex(1));
        pushText(L, type ? type->fullName : "?");
        lua_pushvalue(L, -1);
        lua_replace(L, lua_upvalueindex(2));
        lua_pushcclosure(L, handler, 2);
        lua_setfield(L, -2, accessor == Row::Getter ? "__index" : "__newindex");
    }
    return handler(L);
}

// (class table, info table): the handler
template <Row::Kind accessor, Use use> int makeHandler(lua_State* L) {
    luaL_checktype(L, 1, LUA_TTABLE);
    luaL_checktype(L, 2, LUA_TTABLE);
    lua_settop(L, 2);
    lua_pushcclosure(L, guarded<firstCall<accessor, use>>, 2);
    return 1;
}

// ---- The tables of a class

void registerMembers(lua_State* L, const ClassTable& table) {
    lua_createtable(L, 0, static_cast<int>(table.rows.size()));
    for (const Row& row : table.rows) {
        if (row.kind == Row::Metamethod) continue;
        pushText(L, row.name);
        lua_pushcfunction(L, row.function);
        lua_rawset(L, -3);
    }
    RegisterClassTable(L, table.type);
    lua_pop(L, 1);
}

// The info table is three things at once: the metatable of the class's userdata, its module, and its global.
void publish(lua_State* L, const ClassTable& table) {
    const StackGuard stack(L);
    const std::string shortName(table.type.shortName());
    std::string moduleName(table.type.fullName);
    std::replace(moduleName.begin(), moduleName.end(), '+', '.');
    GetClassTable(L, table.type);
    const int members = lua_gettop(L);
    if (GetClassMetatable(L, table.type)) lua_setmetatable(L, members);

    lua_newtable(L);
    const int info = lua_gettop(L);
    pushText(L, shortName);
    lua_setfield(L, info, "name");
    for (const Row& row : table.rows) {
        if (row.kind != Row::Metamethod) continue;
        lua_pushcfunction(L, row.function);
        lua_setfield(L, info, row.name.c_str());
    }
    lua_pushcfunction(L, guarded<SceneNodeGC>);
    lua_setfield(L, info, "__gc");

    lua_newtable(L);
    const int infoMetatable = lua_gettop(L);
    lua_getglobal(L, "createcstable");
    for (const int argument : {members, info, infoMetatable}) lua_pushvalue(L, argument);
    lua_call(L, 3, 0);
    lua_setmetatable(L, info);

    lua_getglobal(L, "package");
    lua_getfield(L, -1, "loaded");
    lua_pushvalue(L, info);
    lua_setfield(L, -2, moduleName.c_str());
    if (LuaStringToTypeMapper::IsValidTypeShortName(shortName)) {
        lua_pushvalue(L, info);
        lua_setglobal(L, shortName.c_str());
    }
    lua_pushvalue(L, info);
    RegisterUserdataMetatable(L, table.type);
}

TypeInfo* typeNamedIn(const Shape& shape, std::string_view fullName) {
    const auto orItsElement = [&](TypeInfo* type) {
        while (type && type->fullName != fullName) type = type->element;
        return type;
    };
    for (const Shape::Parameter& parameter : shape.parameters)
        if (TypeInfo* type = orItsElement(&parameter.type())) return type;
    return shape.result ? orItsElement(&shape.result()) : nullptr;
}

} // namespace

void registerClassLookup(lua_State* L) {
    lua_register(L, "cs_index", (makeHandler<Row::Getter, OfObject>));
    lua_register(L, "cs_newindex", (makeHandler<Row::Setter, OfObject>));
    lua_register(L, "csmt_index", (makeHandler<Row::Getter, OfClass>));
    lua_register(L, "csmt_newindex", (makeHandler<Row::Setter, OfClass>));
}

void registerClasses(lua_State* L, std::span<const Module* const> modules) {
    tables.clear();
    std::vector<const ClassTable*> published;
    for (const Module* module : modules)
        for (const ClassTable& table : module->classes) {
            tables[&table.type] = &table;
            if (table.rows.empty() && !table.reflectOnlyRows.empty()) continue;
            LuaStringToTypeMapper::AddClassType(table.type);
            published.push_back(&table);
        }
    for (const ClassTable* table : published) registerMembers(L, *table);
    for (const ClassTable* table : published) publish(L, *table); // links to bases, which may stand anywhere
    LuaStringToTypeMapper::FinishAddingClassType();
}

const ClassTable* tableOf(const TypeInfo& type) {
    const auto table = tables.find(&type);
    return table == tables.end() ? nullptr : table->second;
}

TypeInfo* typeNamed(std::string_view fullName) {
    for (const auto& [type, table] : tables)
        if (type->fullName == fullName) return &table->type;
    for (const auto& [type, table] : tables)
        for (const auto* rows : {&table->rows, &table->reflectOnlyRows})
            for (const Row& row : *rows)
                if (TypeInfo* used = row.shape ? typeNamedIn(*row.shape, fullName) : nullptr) return used;
    return nullptr;
}

} // namespace LuaInterface::LuaStatic
