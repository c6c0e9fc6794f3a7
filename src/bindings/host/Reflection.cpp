/*
 * Lets scripts find types, methods, constructors and values by name and then use them, and binds
 * the generic containers for the same purpose. ReflectionUtils yields info objects; their Invoke,
 * GetValue and SetValue entries go through adapters here that separate the object worked on from
 * the remaining arguments. These adapters are bound as functions whose first parameter is the info
 * object, so a colon call in Lua supplies it.
 */
#include "host/lua/Reflection.h"
#include "host/lua/Class.h"
#include "host/lua/LuaUInt64.h"

using namespace LuaInterface;
using namespace LuaReflection;

namespace Bindings {

namespace {

// ---- Types and new objects

TypeInfo& makeArrayType(TypeArgument element) { return element.type->MakeArrayType(); }
// The element type travels in a one-entry array, as MakeGenericType takes a list of type
// arguments; the dictionary version passes the key first and then the value.
TypeInfo& makeListType(TypeArgument element) { return List::Type.MakeGenericType(std::array{element.type}); }
TypeInfo& makeDictionaryType(TypeArgument key, TypeArgument value) {
    return Dictionary::Type.MakeGenericType(std::array{key.type, value.type});
}
// The length is read straight from stack index 2, after the element type. lua_tointeger gives 0
// for something that isn't a number, so a missing length asks for an empty array. The single entry
// in the vector makes it one-dimensional.
Ref<Array> newArray(lua_State* L, TypeArgument element) {
    return make<Array>(element, std::vector{static_cast<std::int32_t>(lua_tointeger(L, 2))});
}
Ref<List> newList(TypeArgument element) { return make<List>(element); }
Ref<Dictionary> newDictionary(TypeArgument key, TypeArgument value) { return make<Dictionary>(key, value); }

// nil, one, or a table of several
int tryGetMethodInfo(lua_State* L) {
    // This function reads the stack itself, with the type at 1 and the method name at 2, because
    // the form of its result depends on how many methods match.
    const TypeArgument type = LuaValue<TypeArgument>::read(L, 1);
    const auto methods = ReflectionUtils::TryGetMethodInfo(type, textAt(L, 2));
    // Two or more overloads go out as a list; a single match goes out bare, so a script must
    // handle both forms.
    if (methods.size() > 1) return LuaValue<std::vector<Ref<LuaMethodInfo>>>::push(L, methods);
    return LuaStatic::AddSceneNode2Lua(L, methods.empty() ? nullptr : methods.front().get());
}

// ---- Calls. An object that is worked on stands before the arguments.

Results invokeMethod(Required<LuaMethodInfo> method, lua_State* L, ValueArguments arguments) {
    Ref<Object> target;
    // An instance method takes its object from the front: Invoke(obj, 5) calls on obj with the one
    // argument 5. A static method keeps the whole list and a null target. An instance method
    // called without arguments also passes a null target.
    if (!method->IsStatic() && !arguments.empty()) {
        target = arguments.front();
        // The target has been copied out first, since erasing shifts the remaining arguments down
        // over it.
        arguments.erase(arguments.begin());
    }
    return {method->Invoke(L, target.get(), std::move(arguments))};
}
bool isMatch(Required<LuaMethodInfo> method, const TypeArguments& types) { return method->IsMatch(types); }

// No target is split off here, so all the arguments go to the constructor.
Ref<Object> invokeConstructor(Required<LuaConstructorInfo> constructor, lua_State* L,
                              ValueArguments arguments) {
    return constructor->Invoke(L, std::move(arguments));
}

// The first argument is the object to read from; without one, null is passed, as suits a static
// value. Further arguments are ignored.
AnyValue getValue(Required<LuaValueInfo> info, lua_State* L, const ValueArguments& target) {
    return {info->GetValue(L, target.empty() ? nullptr : target.front().get())};
}
void setValue(Required<LuaValueInfo> info, lua_State* L, const ValueArguments& arguments) {
    // The count decides the meaning: two arguments are the object and the new value, and one is
    // the value alone with a null object. With any other count, both are passed as null.
    const bool hasTarget = arguments.size() == 2, hasValue = hasTarget || arguments.size() == 1;
    info->SetValue(L, hasTarget ? arguments.front().get() : nullptr, hasValue ? arguments.back() : nullptr);
}

// Wraps the integer in Boxed, so the binding pushes a boxed value instead of a bare std::uint64_t.
Boxed<std::uint64_t> bytesToUInt64(std::string_view bytes) { return {LuaUInt64::BytesToUInt64(bytes)}; }

} // namespace

// The adapters above are published under the names that scripts expect. TryGetMethodInfo is bound
// raw because it handles the Lua stack itself.
ClassTable reflectionUtils() {
    return Class<ReflectionUtils>()
        .function<&ReflectionUtils::Convert>("Convert")
        .function<&ReflectionUtils::ReflectionGetValue>("ReflectionGetValue")
        .function<&ReflectionUtils::ReflectionSetValue>("ReflectionSetValue")
        .function<&ReflectionUtils::TryGetValueInfo>("TryGetValueInfo")
        .function<&ReflectionUtils::GetValueInfo>("GetValueInfo")
        .function<&ReflectionUtils::GetMethodInfo>("GetMethodInfo")
        .function<&ReflectionUtils::GetConstructorInfo>("GetConstructorInfo")
        .function<&ReflectionUtils::ReflectionGetType>("ReflectionGetType")
        .function<&ReflectionUtils::ReflectionTryGetType>("ReflectionTryGetType")
        .function<&makeArrayType>("MakeArrayType")
        .function<&makeListType>("MakeListType")
        .function<&makeDictionaryType>("MakeDictionaryType")
        .function<&ReflectionUtils::NewInstance>("NewInstance")
        .function<&newArray>("NewArray")
        .function<&newList>("NewList")
        .function<&newDictionary>("NewDictionary")
        .function<&ReflectionUtils::GetEnumValues>("GetEnumValues")
        .raw<&tryGetMethodInfo>("TryGetMethodInfo", true);
}

// IsStatic lets a script find out whether Invoke will treat its first argument as the object.
ClassTable luaMethodInfo() {
    return Class<LuaMethodInfo>()
        .property<&LuaMethodInfo::IsStatic>("IsStatic")
        .function<&invokeMethod>("Invoke")
        .function<&isMatch>("IsMatch");
}

ClassTable luaConstructorInfo() { return Class<LuaConstructorInfo>().function<&invokeConstructor>("Invoke"); }

// GetValue and SetValue differ in argument order only by the value at the end: GetValue(obj) and
// SetValue(obj, value).
ClassTable luaValueInfo() {
    return Class<LuaValueInfo>()
        .property<&LuaValueInfo::IsStatic>("IsStatic")
        .function<&getValue>("GetValue")
        .function<&setValue>("SetValue");
}

// ---- What scripts reach by reflection only

ClassTable luaUInt64() {
    return Class<LuaUInt64>()
        .reflectOnly()
        .function<&LuaUInt64::UInt64ToBytes>("UInt64ToBytes")
        .function<&bytesToUInt64>("BytesToUInt64")
        .function<&LuaUInt64::Make>("Make")
        .function<&LuaUInt64::FromString>("FromString")
        .function<&LuaUInt64::FromDouble>("FromDouble")
        .function<&LuaUInt64::ToDouble>("ToDouble")
        .function<&LuaUInt64::ToString>("ToString")
        .function<&LuaUInt64::And>("And")
        .function<&LuaUInt64::Or>("Or")
        .function<&LuaUInt64::Xor>("Xor")
        .function<&LuaUInt64::Not>("Not");
}

// Item access is bound as the methods get_Item and set_Item, so a script names the accessor it
// wants instead of indexing the list.
ClassTable list() {
    return Class<List>()
        .reflectOnly()
        .property<&List::Count>("Count")
        .method<&List::Item>("get_Item")
        .method<&List::setItem>("set_Item")
        .method<&List::Add>("Add")
        .method<&List::RemoveAt>("RemoveAt")
        .method<&List::Clear>("Clear");
}

// Offers Add next to set_Item, and ContainsKey so that a script can test for a key before it calls
// get_Item.
ClassTable dictionary() {
    return Class<Dictionary>()
        .reflectOnly()
        .property<&Dictionary::Count>("Count")
        .method<&Dictionary::Item>("get_Item")
        .method<&Dictionary::setItem>("set_Item")
        .method<&Dictionary::Add>("Add")
        .method<&Dictionary::ContainsKey>("ContainsKey")
        .method<&Dictionary::Remove>("Remove")
        .method<&Dictionary::Clear>("Clear");
}

} // namespace Bindings
