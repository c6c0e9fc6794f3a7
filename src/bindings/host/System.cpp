/*
 * Exposes base types in the manner of .NET to Lua: objects, types, arrays, byte arrays, wait
 * handles, time spans and directories. Most keys lead straight to a native member, while the free
 * functions adapt calls whose shape differs, such as a varying number of indices or a wait without
 * a time. Overloads can't share a key, so further ones carry a number, as in WaitAll_2.
 */
#include "host/Directory.h"
#include "host/lua/Class.h"
#include "host/lua/Reflection.h"
#include "host/tasks/WaitHandle.h"
#include "util/object/Array.h"
#include "util/object/Convert.h"

using namespace LuaInterface;
using LuaReflection::ReflectionUtils;

namespace Bindings {

namespace {

// ---- Object

bool areEqual(Object* a, Object* b) { return a == b || (a && b && a->Equals(b)); }
// Compares addresses and never asks Equals, so two equal but separate objects differ, while two
// nulls are the same.
bool areSame(Object* a, Object* b) { return a == b; }
// Accepts the call and does nothing, so a script that calls it goes on undisturbed.
void unbind() {}
bool isNil(lua_State* L) { return isNull(LuaStatic::objectAt(L, 1)); } // of any value

// ---- Type

using Types = std::vector<TypeInfo*>;

std::string_view fullName(const TypeInfo& type) { return type.fullName; }
// The base type Array itself is not an array type, just as in .NET; the types made from it are.
bool isArray(const TypeInfo& type) { return type.is(Array::Type) && &type != &Array::Type; }
// Whatever is neither a value nor an interface counts, so array types are classes too.
bool isClass(const TypeInfo& type) { return !type.isValue && !type.isInterface; }
TypeInfo& arrayTypeOf(TypeInfo& type) { return type.MakeArrayType(); }
TypeInfo& makeGenericType(TypeInfo& type, const Types& arguments) { return type.MakeGenericType(arguments); }

// ---- Array

using Indices = std::vector<std::int32_t>;

// Both ends are included, and the order on the stack is the order of the dimensions. If first is
// greater than last, the list is empty.
Indices indicesAt(lua_State* L, int first, int last) {
    Indices indices;
    for (int i = first; i <= last; ++i) indices.push_back(LuaValue<std::int32_t>::read(L, i));
    return indices;
}

AnyValue getElement(const Array& array, lua_State* L) {
    // Slot 1 holds the array itself, so the indices start at 2: with 5 and 7 as arguments the top
    // is 3 and the indices are {5, 7}.
    return {array.GetValue(indicesAt(L, 2, lua_gettop(L)))};
}

// The last argument is the value, those between are indices. Up to three dimensions, the value is converted
// to the type of the one it replaces.
void setElement(Array& array, lua_State* L) {
    const int last = lua_gettop(L);
    Ref<Object> value = GetValue(L, last).object;
    // With the array, 1, 2 and a value on the stack, last is 4 and slots 2 to 3 give the indices
    // {1, 2}.
    const Indices indices = indicesAt(L, 2, last - 1);
    const Ref<Object>& present = array.GetValue(indices);
    // A null value, or an element that is null so far, offers no type to convert from or to; then
    // the value is stored as it came, as it is with four or more indices.
    if (value.get() && present.get() && indices.size() <= 3) value = convertTo(present->type(), *value);
    array.SetValue(indices, value);
}

// ---- ByteArray

const std::vector<std::uint8_t>& bytesOfArray(ByteArray& array) {
    return array.bytes ? *array.bytes : throw NullReferenceException();
}
// Both iterators must belong to one vector; they do, because bytesOfArray returns a reference and
// no copy. Zero bytes are kept, as the length comes from the range.
std::string textOfArray(ByteArray& array) { return {bytesOfArray(array).begin(), bytesOfArray(array).end()}; }

// ---- WaitHandle

using Handles = WaitHandle::Handles;

// A function pointer carries no default arguments, so the forms without a time need wrappers of
// their own.
bool waitForAll(const Handles& handles) { return WaitHandle::WaitAll(handles); }
int waitForAny(const Handles& handles) { return WaitHandle::WaitAny(handles); }
bool waitForOne(WaitHandle& handle) { return handle.WaitOne(); }
bool signalAndWait(WaitHandle* toSignal, WaitHandle* toWaitOn) {
    return WaitHandle::SignalAndWait(toSignal, toWaitOn);
}

struct TimeSpan {
    static TypeInfo Type;
    double milliseconds = 0;
    static TimeSpan FromMilliseconds(double value) { return {value}; }
    // Lets a TimeSpan stand where a wait expects whole milliseconds. Exactly -1 stays -1, which
    // waits in .NET take as no limit; any other negative becomes 0. So 250 gives 250, and -5 gives
    // 0 rather than an endless wait.
    operator int() const { return milliseconds == -1 ? -1 : toInteger<int>(std::max(milliseconds, 0.0)); }
};
constinit TypeInfo TimeSpan::Type{describeValue<TimeSpan>("System.TimeSpan")};

bool waitForAllIn(const Handles& handles, TimeSpan time) { return WaitHandle::WaitAll(handles, time); }
int waitForAnyIn(const Handles& handles, TimeSpan time) { return WaitHandle::WaitAny(handles, time); }
bool waitForOneIn(WaitHandle& handle, TimeSpan time) { return handle.WaitOne(time); }
bool signalAndWaitIn(WaitHandle* toSignal, WaitHandle* toWaitOn, TimeSpan time) {
    return WaitHandle::SignalAndWait(toSignal, toWaitOn, time);
}

} // namespace

ClassTable systemObject() {
    return Class<Object>()
        .method<&Object::Equals>("Equals")
        .function<&areEqual>("Equals_2")
        .method<&Object::GetHashCode>("GetHashCode")
        .method<&Object::type>("GetType")
        .method<&Object::ToString>("ToString")
        .function<&areSame>("ReferenceEquals")
        .function<&unbind>("unbind")
        .function<&LuaStatic::RemoveObjRefByObject>("unlink")
        .function<&ReflectionUtils::ReflectionGetValue>("_Get_")
        .function<&ReflectionUtils::ReflectionSetValue>("_Set_")
        .staticProperty<&isNil>("isnil");
}

ClassTable systemType() {
    return Class<TypeInfo>()
        .readOnlyField<&TypeInfo::base>("BaseType")
        .property<&fullName>("FullName")
        .property<&TypeInfo::shortName>("Name")
        .property<&isArray>("IsArray")
        .property<&isClass>("IsClass")
        .readOnlyField<&TypeInfo::isValue>("IsValueType")
        .method<&arrayTypeOf>("MakeArrayType")
        .method<&TypeInfo::MakeByRefType>("MakeByRefType")
        .method<&makeGenericType>("MakeGenericType");
}

ClassTable systemArray() {
    return Class<Array>().method<&getElement>("GetValue").method<&setElement>("SetValue");
}

ClassTable byteArray() {
    return Class<ByteArray>().property<&bytesOfArray>("bytes").property<&textOfArray>("string");
}

// Where a wait also takes a flag after its time, it has no meaning here.
ClassTable waitHandle() {
    // The numbers don't follow one pattern: for WaitAll and WaitAny, 2 and 4 take milliseconds
    // while 3 and 5 take a TimeSpan, but for WaitOne 2 and 3 take milliseconds and 4 and 5 a
    // TimeSpan. Handle and SafeWaitHandle are two keys for the same property.
    return Class<WaitHandle>()
        .property<&WaitHandle::SafeWaitHandle, &WaitHandle::setSafeWaitHandle>("Handle")
        .property<&WaitHandle::SafeWaitHandle, &WaitHandle::setSafeWaitHandle>("SafeWaitHandle")
        .readOnlyStaticField<&WaitHandle::WaitTimeout>("WaitTimeout")
        .function<&waitForAll>("WaitAll")
        .function<&WaitHandle::WaitAll>("WaitAll_2")
        .function<&waitForAllIn>("WaitAll_3")
        .function<&WaitHandle::WaitAll>("WaitAll_4")
        .function<&waitForAllIn>("WaitAll_5")
        .function<&waitForAny>("WaitAny")
        .function<&WaitHandle::WaitAny>("WaitAny_2")
        .function<&waitForAnyIn>("WaitAny_3")
        .function<&WaitHandle::WaitAny>("WaitAny_4")
        .function<&waitForAnyIn>("WaitAny_5")
        .method<&waitForOne>("WaitOne")
        .method<&WaitHandle::WaitOne>("WaitOne_2")
        .method<&WaitHandle::WaitOne>("WaitOne_3")
        .method<&waitForOneIn>("WaitOne_4")
        .method<&waitForOneIn>("WaitOne_5")
        .function<&signalAndWait>("SignalAndWait")
        .function<&WaitHandle::SignalAndWait>("SignalAndWait_2")
        .function<&signalAndWaitIn>("SignalAndWait_3")
        .method<&WaitHandle::Close>("Close");
}

ClassTable timeSpan() {
    return Class<TimeSpan>().reflectOnly().function<&TimeSpan::FromMilliseconds>("FromMilliseconds");
}

ClassTable directory() {
    return Class<Directory>().function<&Directory::Exists>("Exists").function<&Directory::GetFiles>(
        "GetFiles");
}

} // namespace Bindings
