#pragma once

#include "host/lua/LuaApi.h"
#include "util/object/Box.h"

#include <vector>

// Host objects in Lua. An object handed to Lua becomes one userdata, the same again as long as Lua holds it;
// null and destroyed objects become nil. The userdata is empty: a map from its address to the object stands
// behind it, so that a userdata of somebody else's fails politely. The map holds a reference to each object.
namespace LuaInterface::LuaStatic {

// Pushes one value and returns 1.
int AddSceneNode2Lua(lua_State* L, Object* object);

// An argument that must be a T, or something derived from it. What it returns lives as long as the call, even
// when the call takes the object out of the map.
template <class T> T* CheckObj(lua_State* L, int index);

// The same, but nil or no argument gives null.
template <class T> T* OptObj(lua_State* L, int index) {
    return lua_isnoneornil(L, index) ? nullptr : CheckObj<T>(L, index);
}

// A copy of the value in a boxed argument. There is no null of a value.
template <class V> const V& CheckValue(lua_State* L, int index);

Object* RawGetObj(const void* address);    // null when nothing is bound to it
void RemoveSceneNode(const void* address); // forgets the binding; the userdata then stands for nothing
void RemoveObjRefByObject(Object* object); // the same, by the object
void ModifyValue(lua_State* L, int index, Object* box); // puts another box behind a userdata
int GetObjCount();
std::vector<Object*> GetObjs();

// For each new state, and after closing one.
void MakeObjectReferenceTable(lua_State* L);
void Clear();

// The tables of a class: its members, and the metatable of its userdata. Each takes or pushes one table.
void RegisterClassTable(lua_State* L, const TypeInfo& type);
void RegisterUserdataMetatable(lua_State* L, const TypeInfo& type);
void GetClassTable(lua_State* L, const TypeInfo& type);
bool GetClassMetatable(lua_State* L, const TypeInfo& type); // of the nearest registered base; or nothing
const TypeInfo* TypeOfClassTable(lua_State* L, int index);
int SceneNodeGC(lua_State* L); // the __gc of all of them

// ---- In every wrapper, so here in the header

// From addresses to objects, by open addressing: this is looked at for every argument.
class ObjectMap {
public:
    Object* find(const void* address) const { // null has none
        for (std::size_t i = slotOf(address);; i = (i + 1) & m_mask) {
            if (m_entries[i].address == address) return m_entries[i].object;
            if (!m_entries[i].address) return nullptr;
        }
    }
    void insert(const void* address, Object* object);
    Object* erase(const void* address); // what it was, or null
    std::size_t size() const { return m_size; }

    struct Entry {
        const void* address = nullptr;
        Object* object = nullptr;
    };
    const std::vector<Entry>& entries() const { return m_entries; }

private:
    std::size_t slotOf(const void* address) const {
        return (reinterpret_cast<std::uintptr_t>(address) * 0x9E3779B97F4A7C15u) >> 40 & m_mask;
    }
    std::vector<Entry> m_entries = std::vector<Entry>(1024);
    std::size_t m_mask = 1023;
    std::size_t m_size = 0;
};
extern ObjectMap boundObjects;

// Raise the argument error that fits.
[[noreturn]] void wrongObject(lua_State* L, int index, const TypeInfo& expected);
[[noreturn]] void noValue(lua_State* L, int index, const TypeInfo& expected);

inline Object* objectAt(lua_State* L, int index) { return boundObjects.find(lua_touserdata(L, index)); }

template <class T> T* CheckObj(lua_State* L, int index) {
    Object* object = objectAt(L, index);
    if constexpr (std::is_base_of_v<Object, T>) {
        if (object && object->type().is(T::Type)) return static_cast<T*>(object);
    } else {
        if (T* offered = dynamic_cast<T*>(object)) return offered;
    }
    wrongObject(L, index, T::Type);
}

template <class V> const V& CheckValue(lua_State* L, int index) {
    if (lua_isnoneornil(L, index)) noValue(L, index, ValueType<V>::get());
    if (const V* value = unbox<V>(objectAt(L, index))) return *value;
    wrongObject(L, index, ValueType<V>::get());
}

} // namespace LuaInterface::LuaStatic
