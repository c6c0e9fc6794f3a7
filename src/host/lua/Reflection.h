#pragma once

#include "host/lua/Class.h"
#include "util/object/Array.h"
#include "util/object/Dictionary.h"
#include "util/object/List.h"

// Host classes by name, for what scripts need beyond the members they have: the class tables can be searched,
// and what stands there can be read, written and called. Values are converted to the types of the member
// first, and it is then called the way a script would.
namespace LuaReflection {

using LuaInterface::Row;
using Values = std::vector<Ref<Object>>;

// Arguments: a type by itself or by its name, the types from there on, and the values from there on.
struct TypeArgument {
    TypeInfo* type;
    operator TypeInfo&() const { return *type; }
};
struct TypeArguments : std::vector<TypeInfo*> {};
struct ValueArguments : Values {};
struct Results { // each as a result of its own
    Values values;
};

// A field or a property.
class LuaValueInfo final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    LuaValueInfo(std::string_view name, const Row* getter, const Row* setter)
        : m_name(name), m_getter(getter), m_setter(setter) {}

    bool IsStatic() const { return (m_getter ? m_getter : m_setter)->isStatic; }
    Ref<Object> GetValue(lua_State* L, Object* target) const;
    void SetValue(lua_State* L, Object* target, Ref<Object> value) const;

private:
    std::string m_name;
    const Row *m_getter, *m_setter; // one of them may be missing
};

class LuaMethodInfo final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    LuaMethodInfo(std::string_view name, const Row& row) : m_name(name), m_row(row) {}

    bool IsStatic() const { return m_row.isStatic; }
    bool IsMatch(const TypeArguments& types) const; // of all parameters but the output ones
    Values Invoke(lua_State* L, Object* target, Values arguments) const; // the result, then each reference

private:
    std::string m_name;
    const Row& m_row;
};

class LuaConstructorInfo final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    explicit LuaConstructorInfo(const Row& row) : m_row(row) {}

    Ref<Object> Invoke(lua_State* L, Values arguments) const;

private:
    const Row& m_row;
};

struct ReflectionUtils {
    static TypeInfo Type;

    // By its full name, or by the short one when only one class has it. With a reference type only by the
    // full one.
    static TypeInfo* ReflectionTryGetType(std::string_view name, const TypeArguments& reference);
    static TypeInfo& ReflectionGetType(std::string_view name, const TypeArguments& reference);

    // Numbers become what the type asks for; everything else stays as it is.
    static Ref<Object> Convert(Ref<Object> value, TypeInfo& destination);

    // Without types a method must be the only one of its name. What has the very types wins over what takes
    // them.
    static Ref<LuaValueInfo> TryGetValueInfo(TypeInfo& type, std::string_view name);
    static Ref<LuaValueInfo> GetValueInfo(TypeArgument type, std::string_view name);
    static std::vector<Ref<LuaMethodInfo>> TryGetMethodInfo(TypeInfo& type, std::string_view name);
    static Ref<LuaMethodInfo> GetMethodInfo(TypeArgument type, std::string_view name,
                                            const TypeArguments& types);
    static Ref<LuaConstructorInfo> GetConstructorInfo(TypeArgument type, const TypeArguments& types);

    static Ref<Object> ReflectionGetValue(lua_State* L, Object& target, std::string_view name);
    static void ReflectionSetValue(lua_State* L, Object& target, std::string_view name, Ref<Object> value);

    static Ref<Object> NewInstance(lua_State* L, TypeArgument type, const ValueArguments& arguments);
    static std::vector<std::int32_t> GetEnumValues(TypeArgument type); // in the order of the numbers
};

} // namespace LuaReflection

namespace LuaInterface {

template <> struct LuaValue<LuaReflection::TypeArgument> {
    static LuaReflection::TypeArgument read(lua_State* L, int index);
    static TypeInfo& type() { return TypeInfo::Type; }
};
template <> struct LuaValue<LuaReflection::TypeArguments> {
    static LuaReflection::TypeArguments read(lua_State* L, int index);
    static TypeInfo& type() { return TypeInfo::Type; }
};
template <> struct LuaValue<LuaReflection::ValueArguments> {
    static LuaReflection::ValueArguments read(lua_State* L, int index);
    static TypeInfo& type() { return Object::Type; }
};
template <> struct LuaValue<LuaReflection::Results> {
    static int push(lua_State* L, const LuaReflection::Results& results);
    static TypeInfo& type() { return Object::Type; }
};

} // namespace LuaInterface
