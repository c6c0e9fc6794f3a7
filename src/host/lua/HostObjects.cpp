/*
 * Ties each userdata to a host object: boundObjects leads from the userdata's address to the
 * object, and the object's luaAddress leads back. Pushing an object looks in the weak wakeTable
 * first and makes a userdata only when none is left there. The collector hook, an explicit removal
 * or Clear undoes the binding and gives up the map's reference. The tables of each class sit in
 * the registry, found by type. MakeObjectReferenceTable comes first on each new state, since the
 * rest relies on the places it stores.
 */
#include "host/lua/HostObjects.h"

#include "host/lua/LuaRegistryRef.h"
#include "host/lua/ThreadJobForLua.h"
#include "util/object/ReleaseLater.h"

#include <fmt/format.h>

namespace LuaInterface::LuaStatic {

ObjectMap boundObjects;

namespace {

// Where the tables of the current state are in its registry.
int wakeTable, classTables, classMetatables, userdataMetatables;

int newTable(lua_State* L) {
    lua_newtable(L);
    return LuaRegistryRef::keepForGood(L);
}

// The address is the key, so a class is found only through the very same TypeInfo object.
void* keyOf(const TypeInfo& type) { return const_cast<TypeInfo*>(&type); }

// Pushes what a table has for a type.
bool getOf(lua_State* L, int table, const TypeInfo& type) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, table);
    lua_pushlightuserdata(L, keyOf(type));
    lua_rawget(L, -2);
    lua_remove(L, -2);
    return !lua_isnil(L, -1);
}

// Stores the value on top, and leaves it there.
void setOf(lua_State* L, int table, const TypeInfo& type) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, table);
    lua_pushlightuserdata(L, keyOf(type));
    lua_pushvalue(L, -3);
    lua_rawset(L, -3);
    lua_pop(L, 1);
}

void requireTable(lua_State* L) {
    if (!lua_istable(L, -1)) raiseAtCaller(L, "Lua state does not contain metatable!");
}

void unbind(Object* object, const void* address) {
    // Null comes from an erase that found nothing, and from the empty slots that Clear walks over.
    if (!object) return;
    // ModifyValue may have bound the object to another userdata since, and that newer link must
    // stay.
    if (object->luaAddress == address) object->luaAddress = nullptr;
    releaseLater(object); // it may be the receiver of the call that is running
    object->release();
}

void bind(const void* address, Object* object) {
    object->retain();
    object->luaAddress = const_cast<void*>(address);
    boundObjects.insert(address, object);
}

} // namespace

// ---- ObjectMap

void ObjectMap::insert(const void* address, Object* object) {
    // Doubles before more than half the slots are taken: with 1024 slots, the 513th insert grows
    // them to 2048. Searches end only at an empty slot, so some must always be left.
    if ((m_size + 1) * 2 > m_entries.size()) {
        const std::vector<Entry> old = std::exchange(m_entries, std::vector<Entry>(m_entries.size() * 2));
        m_mask = m_entries.size() - 1;
        // The inserts below count the entries again. They can't grow the map a second time, as the
        // old entries fill at most a quarter of it.
        m_size = 0;
        for (const Entry& entry : old)
            if (entry.address) insert(entry.address, entry.object);
    }
    // Doesn't look for an equal address, so an old binding must be erased first, as ModifyValue
    // does.
    std::size_t i = slotOf(address);
    while (m_entries[i].address) i = (i + 1) & m_mask;
    m_entries[i] = {address, object};
    ++m_size;
}

// The address must not be null, since that would match an empty slot and spoil the count;
// RemoveSceneNode checks it.
Object* ObjectMap::erase(const void* address) {
    std::size_t hole = slotOf(address);
    while (m_entries[hole].address != address) {
        if (!m_entries[hole].address) return nullptr;
        hole = (hole + 1) & m_mask;
    }
    Object* object = m_entries[hole].object;
    --m_size;
    // What follows moves up into the hole, unless that would put it before its own place.
    for (std::size_t i = (hole + 1) & m_mask; m_entries[i].address; i = (i + 1) & m_mask) {
        const std::size_t own = slotOf(m_entries[i].address);
        // Compares distances around the ring. With the hole at 5 and an entry at 7 whose own place
        // is 6, 1 < 2 and it stays; if its own place is 5, 2 is not less than 2, so it moves to 5
        // and the hole to 7.
        if (((i - own) & m_mask) < ((i - hole) & m_mask)) continue;
        m_entries[hole] = m_entries[i];
        hole = i;
    }
    m_entries[hole] = {};
    return object;
}

// ---- Pushing and forgetting

int AddSceneNode2Lua(lua_State* L, Object* object) {
    if (isNull(object)) {
        lua_pushnil(L);
        return 1;
    }
    lua_rawgeti(L, LUA_REGISTRYINDEX, wakeTable);
    if (object->luaAddress) {
        lua_pushlightuserdata(L, object->luaAddress);
        lua_rawget(L, -2);
        if (!lua_isnil(L, -1)) {
            lua_remove(L, -2);
            return 1;
        }
        lua_pop(L, 1);
        // When that hook runs, it finds nothing under the old address, so the new binding made
        // below is untouched.
        RemoveSceneNode(object->luaAddress); // Lua has dropped it, and its collector hook is still to come
    }
    void* address = lua_newuserdata(L, 0);
    bind(address, object);
    lua_pushlightuserdata(L, address);
    lua_pushvalue(L, -2);
    lua_rawset(L, -4);
    lua_remove(L, -2);
    // A type without a metatable of its own gets that of its nearest base that has one.
    for (const TypeInfo* type = &object->type(); type; type = type->base) {
        if (getOf(L, userdataMetatables, *type)) {
            lua_setmetatable(L, -2);
            return 1;
        }
        lua_pop(L, 1);
    }
    return 1;
}

Object* RawGetObj(const void* address) { return address ? boundObjects.find(address) : nullptr; }

void RemoveSceneNode(const void* address) {
    if (address) unbind(boundObjects.erase(address), address);
}

void RemoveObjRefByObject(Object* object) {
    ThreadJobForLua::waitForLua(); // callers that recycle objects need no state
    if (object) RemoveSceneNode(object->luaAddress);
}

void ModifyValue(lua_State* L, int index, Object* box) {
    const void* address = lua_touserdata(L, index);
    RemoveSceneNode(address);
    bind(address, box);
}

int SceneNodeGC(lua_State* L) {
    RemoveSceneNode(lua_touserdata(L, 1));
    return 0;
}

int GetObjCount() { return static_cast<int>(boundObjects.size()); }

std::vector<Object*> GetObjs() {
    std::vector<Object*> objects;
    for (const ObjectMap::Entry& entry : boundObjects.entries())
        if (entry.object) objects.push_back(entry.object);
    return objects;
}

void wrongObject(lua_State* L, int index, const TypeInfo& expected) {
    // Anything but a full userdata ends here with Lua's own type error, so the message below only
    // has to tell userdata apart.
    luaL_checktype(L, index, LUA_TUSERDATA);
    const Object* object = objectAt(L, index);
    const std::string_view got = object ? object->type().fullName : "invalid userdata";
    luaL_argerror(L, index, fmt::format("{} expected, got {}", expected.fullName, got).c_str());
    std::abort(); // luaL_argerror never returns
}

void noValue(lua_State* L, int index, const TypeInfo& expected) {
    luaL_argerror(L, index, fmt::format("{} expected, got nil", expected.fullName).c_str());
    std::abort();
}

// ---- Tables

void MakeObjectReferenceTable(lua_State* L) {
    wakeTable = newTable(L);
    lua_rawgeti(L, LUA_REGISTRYINDEX, wakeTable);
    lua_newtable(L);
    // Weak values: otherwise this table would keep each userdata alive, and the collector hook
    // would never release its object.
    lua_pushliteral(L, "v");
    lua_setfield(L, -2, "__mode");
    lua_setmetatable(L, -2);
    lua_pop(L, 1);
    classTables = newTable(L);
    classMetatables = newTable(L);
    userdataMetatables = newTable(L);
}

void Clear() {
    // The map is swapped out first, so that whatever a release sets off meets an empty map and not
    // the one being walked.
    const ObjectMap old = std::exchange(boundObjects, {});
    for (const ObjectMap::Entry& entry : old.entries()) unbind(entry.object, entry.address);
    wakeTable = classTables = classMetatables = userdataMetatables = 0;
}

void RegisterClassTable(lua_State* L, const TypeInfo& type) {
    requireTable(L);
    setOf(L, classTables, type);
    // The metatable for the tables of derived classes: a name missing there is looked up in this
    // class's table, and so on up the bases.
    lua_newtable(L);
    lua_pushvalue(L, -2);
    lua_setfield(L, -2, "__index");
    setOf(L, classMetatables, type);
    lua_pop(L, 1);
}

void RegisterUserdataMetatable(lua_State* L, const TypeInfo& type) {
    requireTable(L);
    setOf(L, userdataMetatables, type);
}

// Pushes nil for a type that has no table.
void GetClassTable(lua_State* L, const TypeInfo& type) { getOf(L, classTables, type); }

bool GetClassMetatable(lua_State* L, const TypeInfo& type) {
    // Starts at the base, because a table whose __index is itself would send Lua round in a loop
    // for a missing name.
    for (const TypeInfo* base = type.base; base; base = base->base) {
        if (getOf(L, classMetatables, *base)) return true;
        lua_pop(L, 1);
    }
    return false;
}

const TypeInfo* TypeOfClassTable(lua_State* L, int index) {
    const StackGuard stack(L);
    // A negative index would mean another slot after the pushes below.
    index = absoluteIndex(L, index);
    lua_rawgeti(L, LUA_REGISTRYINDEX, classTables);
    lua_pushnil(L);
    while (lua_next(L, -2)) {
        if (lua_rawequal(L, -1, index)) return static_cast<const TypeInfo*>(lua_touserdata(L, -2));
        lua_pop(L, 1);
    }
    return nullptr;
}

} // namespace LuaInterface::LuaStatic
