/*
 * Lets scripts find types, properties, methods and constructors by name and use them at run time.
 * ReflectionUtils searches the rows of the class tables, from a class up through its bases, and
 * wraps what it finds in an info object. Getting, setting and invoking all end in call, which
 * passes boxed values over the Lua stack to the row's bound function and reads back what it
 * returns. The readers at the end turn a script's arguments into types and values.
 */
#include "host/lua/Reflection.h"

#include "host/lua/ClassLookup.h"
#include "host/lua/LuaStringToTypeMapper.h"
#include "util/object/Convert.h"

#include <fmt/format.h>

#include <algorithm>

using namespace LuaInterface;
using OmbraEngine::Vector2;
using OmbraEngine::Vector3;

namespace LuaReflection {

constinit TypeInfo LuaValueInfo::Type{describe<LuaValueInfo, Object>("LuaReflection.LuaValueInfo")};
constinit TypeInfo LuaMethodInfo::Type{describe<LuaMethodInfo, Object>("LuaReflection.LuaMethodInfo")};
constinit TypeInfo LuaConstructorInfo::Type{
    describe<LuaConstructorInfo, Object>("LuaReflection.LuaConstructorInfo")};
constinit TypeInfo ReflectionUtils::Type{describeStatic("LuaReflection.ReflectionUtils")};

namespace {

using Parameter = Shape::Parameter;

// A parameter that is neither In nor Out is both given and returned, so it counts in both tests.
bool isGiven(const Parameter& parameter) { return parameter.way != Parameter::Out; }
bool isReturned(const Parameter& parameter) { return parameter.way != Parameter::In; }
TypeInfo& typeOf(const Parameter& parameter) {
    // What comes back is known by its by-reference type, so a script that picks an overload has to
    // name such a parameter as "T&".
    return isReturned(parameter) ? parameter.type().MakeByRefType() : parameter.type();
}

// ---- Values on their way into a member and out again

bool isTypedArray(const TypeInfo& type) { return type.element && type.is(Array::Type); }

// Brings a boxed value to the type that a parameter or an array element wants. A Vector3 loses its
// z for a Vector2: (3, 4, 5) becomes (3, 4). A List is let through for an array, since push writes
// either out as the same table.
Ref<Object> fit(Ref<Object> value, const TypeInfo& type) {
    if (const Vector3* vector = unbox<Vector3>(value.get()); vector && &type == &Vector2::Type)
        return make<Box<Vector2>>(Vector2{vector->x, vector->y}); // as scripts' vectors arrive
    if (isTypedArray(type) && as<List>(value.get())) return value;
    return fitInto(type, std::move(value));
}

// Members take arrays and lists as tables, and "any object", characters and pointers in their boxes.
void push(lua_State* L, const Ref<Object>& value, const TypeInfo& type) {
    luaL_checkstack(L, 3, nullptr);
    // Elements go to 1, 2, 3 and so on, each pushed by its element type, so arrays of arrays
    // become nested tables. A null array is no table, but goes through the branches below.
    if (value.get() && isTypedArray(type)) {
        lua_newtable(L);
        int i = 0;
        const List* list = as<List>(value.get());
        for (const Ref<Object>& element : list ? list->elements() : static_cast<Array&>(*value).elements()) {
            push(L, element, *type.element);
            lua_rawseti(L, -2, ++i);
        }
    } else if (&type == &Object::Type || &type == &ValueType<char16_t>::get() || &type == &IntPtr::Type) {
        LuaStatic::AddSceneNode2Lua(L, value.get());
    } else {
        AddValue(L, value.get());
    }
}

// The reverse of push. index has to be absolute, because elements are pushed while the table is
// read; the recursive call passes lua_gettop for that reason. A table {7, 8} becomes an array with
// 7 at 0 and 8 at 1. Null is returned as it is, without being fitted.
Ref<Object> read(lua_State* L, int index, TypeInfo& type) {
    if (!isTypedArray(type) || !lua_istable(L, index)) {
        const Ref<Object> value = GetValue(L, index).object;
        return value.get() ? fit(value, type) : value;
    }
    const auto length = static_cast<std::int32_t>(lua_objlen(L, index));
    Ref<Array> array = make<Array>(*type.element, std::vector{length});
    for (std::int32_t i = 0; i < length; ++i) {
        lua_rawgeti(L, index, i + 1);
        array->SetValue(std::array{i}, read(L, lua_gettop(L), *type.element));
        lua_pop(L, 1);
    }
    return array;
}

// The result, then what came back in each parameter by reference.
Values call(lua_State* L, std::string_view name, const Row& row, Object* target, Values arguments) {
    // Out parameters are not passed, but they do come back. A member with a result and the
    // parameters In a, Ref b and Out c expects two arguments and gives three values: the result, b
    // and c.
    const auto& parameters = row.shape->parameters;
    const auto expected =
        static_cast<std::size_t>(std::count_if(parameters.begin(), parameters.end(), isGiven));
    if (arguments.size() != expected)
        throw ArgumentException(fmt::format("'{}' arguments number mismatch, {} expected, got {}", name,
                                            expected, arguments.size()));
    const int top = lua_gettop(L);
    lua_pushcfunction(L, row.function);
    if (!row.isStatic) LuaStatic::AddSceneNode2Lua(L, target);
    auto argument = arguments.begin();
    for (const Parameter& parameter : parameters)
        if (isGiven(parameter)) push(L, fit(*argument++, parameter.type()), parameter.type());
    // With a top of 5 before, the function is at 6, the target at 7 and two arguments at 8 and 9,
    // so 9 - 5 - 1 = 3 values are passed, the target among them. A static row has no target. The
    // call takes off the function and its arguments, so the results start at top + 1.
    lua_call(L, lua_gettop(L) - top - 1, LUA_MULTRET);

    Values results;
    // Results are told apart by position alone: the bound function has to return its result first,
    // if it has one, then the returned parameters in the order of the shape.
    int index = top + 1;
    if (row.shape->result) results.push_back(read(L, index++, row.shape->result()));
    for (const Parameter& parameter : parameters)
        if (isReturned(parameter)) results.push_back(read(L, index++, parameter.type()));
    lua_settop(L, top);
    return results;
}

// ---- Searching the tables

bool haveSameParameters(const Row& a, const Row& b) {
    // Types are compared by address, as there is one TypeInfo for each. Giving both ends makes
    // lists of different lengths unequal.
    return std::equal(a.shape->parameters.begin(), a.shape->parameters.end(), b.shape->parameters.begin(),
                      b.shape->parameters.end(), [](const Parameter& x, const Parameter& y) {
                          return &x.type() == &y.type() && x.way == y.way;
                      });
}

// Those of the class and then of its bases, without what a nearer one hides.
template <class Which> std::vector<const Row*> membersOf(const TypeInfo& type, Which isWanted) {
    // The order matters: a row is left out when one with the same parameters has been found
    // already, so the class itself has to come before its bases. Names are not compared here, as
    // isWanted has chosen them. The pointers lead into the class tables, which last as long as the
    // process. A row without a shape can't be called this way and is skipped.
    std::vector<const Row*> found;
    const auto add = [&](const Row& row) {
        if (row.shape && isWanted(row) && std::none_of(found.begin(), found.end(), [&](const Row* nearer) {
                return haveSameParameters(*nearer, row);
            }))
            found.push_back(&row);
    };
    // A class without a table adds nothing, but the walk goes on to its base.
    for (const TypeInfo* owner = &type; owner; owner = owner->base)
        if (const ClassTable* table = LuaStatic::tableOf(*owner)) {
            for (const Row& row : table->rows) add(row);
            for (const Row& row : table->reflectOnlyRows) add(row);
        }
    return found;
}

// Scripts know further methods of the same name as Name_2, Name_3 and so on.
bool isNamed(const Row& row, std::string_view name) {
    // For "Move" this takes "Move" and "Move_2", but not "MoveTo", "Move_" or "Move_2b". The test
    // for more than one character is what refuses the bare underscore.
    std::string_view rest = row.name;
    if (row.kind == Row::Constructor || !rest.starts_with(name)) return false;
    rest.remove_prefix(name.size());
    return rest.empty() ||
           (rest.size() > 1 && rest[0] == '_' && rest.find_first_not_of("0123456789", 1) == rest.npos);
}

const Row* select(const std::vector<const Row*>& rows, const TypeArguments& types) {
    // Takes the rows in order. One whose types are exactly those given ends the search; one that
    // they merely fit, as a derived class fits its base, is kept, and a second such row raises an
    // exception. Null means that nothing fits. Out parameters count here too, unlike in IsMatch.
    const Row* fitting = nullptr;
    for (const Row* row : rows) {
        const auto& parameters = row->shape->parameters;
        const auto matches = [&](auto test) {
            return std::equal(types.begin(), types.end(), parameters.begin(), parameters.end(), test);
        };
        if (matches([](const TypeInfo* type, const Parameter& taken) { return type == &typeOf(taken); }))
            return row;
        if (!matches([](const TypeInfo* type, const Parameter& taken) { return type->is(typeOf(taken)); }))
            continue;
        if (fitting) throw HostException("AmbiguousMatchException", "several take these types");
        fitting = row;
    }
    return fitting;
}

const Row* accessor(const TypeInfo& type, Row::Kind kind, const std::string& name) {
    const auto rows = membersOf(type, [&](const Row& row) { return row.kind == kind && row.name == name; });
    // The first row is that of the nearest class, so a property declared again in a derived class
    // wins over the inherited one.
    return rows.empty() ? nullptr : rows.front();
}

std::vector<const Row*> constructorsOf(const TypeInfo& type) {
    // membersOf walks the bases as well, and their constructors make another type. Comparing the
    // result with the type asked for keeps those out.
    return membersOf(
        type, [&](const Row& row) { return row.kind == Row::Constructor && &row.shape->result() == &type; });
}

} // namespace

// ---- Members

Ref<Object> LuaValueInfo::GetValue(lua_State* L, Object* target) const {
    if (!m_getter) throw ArgumentException("Can not get write-only property: " + m_name);
    // A getter's row has to have a result, or front would have nothing to give.
    return call(L, m_name, *m_getter, target, {}).front();
}

void LuaValueInfo::SetValue(lua_State* L, Object* target, Ref<Object> value) const {
    if (!m_setter) throw ArgumentException("Can not set read-only property: " + m_name);
    call(L, m_name, *m_setter, target, {std::move(value)});
}

bool LuaMethodInfo::IsMatch(const TypeArguments& types) const {
    auto type = types.begin();
    for (const Parameter& parameter : m_row.shape->parameters) {
        // Out parameters take no argument, so they use up no type. Too few types fail in the loop,
        // too many at the end.
        if (!isGiven(parameter)) continue;
        if (type == types.end() || !(*type)->is(typeOf(parameter))) return false;
        ++type;
    }
    return type == types.end();
}

Values LuaMethodInfo::Invoke(lua_State* L, Object* target, Values arguments) const {
    return call(L, m_name, m_row, target, std::move(arguments));
}

Ref<Object> LuaConstructorInfo::Invoke(lua_State* L, Values arguments) const {
    return call(L, ".ctor", m_row, nullptr, std::move(arguments)).front();
}

// ---- ReflectionUtils

TypeInfo* ReflectionUtils::ReflectionTryGetType(std::string_view name, const TypeArguments& reference) {
    // With reference types given, the mapper's short and full names are passed over, and the
    // search starts with the suffixes and the fixed list below.
    if (reference.empty())
        if (TypeInfo* type = LuaStringToTypeMapper::GetTypeByName(name)) return type;
    for (const auto& [suffix, derive] :
         {std::pair{"&", +[](TypeInfo& type) { return &type.MakeByRefType(); }},
          std::pair{"[]", +[](TypeInfo& type) { return &type.MakeArrayType(); }}})
        if (name.ends_with(suffix)) {
            // Takes off one suffix and looks up the rest, then derives on the way back. "X[]&"
            // becomes "X[]", then "X"; the array type is made first and the by-reference type of
            // it last. An unknown X gives null at each step.
            name.remove_suffix(std::string_view(suffix).size());
            TypeInfo* type = ReflectionTryGetType(name, reference);
            return type ? derive(*type) : nullptr;
        }
    // These are found by full name alone. The class tables and then the enums are asked after
    // them.
    for (TypeInfo* type : {&Object::Type,
                           &TypeInfo::Type,
                           &Array::Type,
                           &List::Type,
                           &Dictionary::Type,
                           &LuaEnum::Type,
                           &ValueType<std::string>::get(),
                           &ValueType<bool>::get(),
                           &ValueType<std::int8_t>::get(),
                           &ValueType<std::uint8_t>::get(),
                           &ValueType<std::int16_t>::get(),
                           &ValueType<std::uint16_t>::get(),
                           &ValueType<std::int32_t>::get(),
                           &ValueType<std::uint32_t>::get(),
                           &ValueType<std::int64_t>::get(),
                           &ValueType<std::uint64_t>::get(),
                           &ValueType<float>::get(),
                           &ValueType<double>::get(),
                           &ValueType<char16_t>::get(),
                           &IntPtr::Type})
        if (type->fullName == name) return type;
    TypeInfo* type = LuaStatic::typeNamed(name);
    return type ? type : LuaEnum::typeNamed(name);
}

TypeInfo& ReflectionUtils::ReflectionGetType(std::string_view name, const TypeArguments& reference) {
    if (TypeInfo* type = ReflectionTryGetType(name, reference)) return *type;
    throw ArgumentException(fmt::format("Can not find type: {}", name));
}

Ref<Object> ReflectionUtils::Convert(Ref<Object> value, TypeInfo& destination) {
    // Just a boxed double is converted; other values come back unchanged. For a by-reference
    // destination the number is fitted to the type it refers to, while an array type has an
    // element too and must stay whole.
    if (!unbox<double>(value.get())) return value;
    return fit(std::move(value),
               isTypedArray(destination) || !destination.element ? destination : *destination.element);
}

Ref<LuaValueInfo> ReflectionUtils::TryGetValueInfo(TypeInfo& type, std::string_view name) {
    const Row* getter = accessor(type, Row::Getter, fmt::format("get_{}", name));
    const Row* setter = accessor(type, Row::Setter, fmt::format("set_{}", name));
    // Either accessor may be missing: the info object then refuses to read or to write. Null means
    // that there is neither.
    return getter || setter ? make<LuaValueInfo>(name, getter, setter) : nullptr;
}

Ref<LuaValueInfo> ReflectionUtils::GetValueInfo(TypeArgument type, std::string_view name) {
    if (Ref<LuaValueInfo> info = TryGetValueInfo(type, name)) return info;
    throw ArgumentException(fmt::format("Can not find field or property: {}", name));
}

std::vector<Ref<LuaMethodInfo>> ReflectionUtils::TryGetMethodInfo(TypeInfo& type, std::string_view name) {
    std::vector<Ref<LuaMethodInfo>> methods;
    for (const Row* row : membersOf(type, [&](const Row& row) { return isNamed(row, name); }))
        methods.push_back(make<LuaMethodInfo>(name, *row));
    return methods;
}

Ref<LuaMethodInfo> ReflectionUtils::GetMethodInfo(TypeArgument type, std::string_view name,
                                                  const TypeArguments& types) {
    const auto rows = membersOf(type, [&](const Row& row) { return isNamed(row, name); });
    // No types means that the script did not choose, which is fine for a single method, whatever
    // its parameters. With several it is an error, even if one of them takes no parameters.
    if (types.empty() && rows.size() > 1)
        throw HostException("AmbiguousMatchException", fmt::format("there are several methods {}", name));
    const Row* row = !types.empty() ? select(rows, types) : rows.empty() ? nullptr : rows.front();
    if (!row) throw ArgumentException(fmt::format("Can not find method: {}", name));
    return make<LuaMethodInfo>(name, *row);
}

Ref<LuaConstructorInfo> ReflectionUtils::GetConstructorInfo(TypeArgument type, const TypeArguments& types) {
    // Here no types do mean the constructor without parameters, because select compares the empty
    // list like any other.
    if (const Row* row = select(constructorsOf(type), types)) return make<LuaConstructorInfo>(*row);
    std::string names;
    for (const TypeInfo* parameter : types) names += parameter->ToString() + ",";
    throw ArgumentException(fmt::format("Can not find constructor: {}({})", type.type->shortName(), names));
}

Ref<Object> ReflectionUtils::ReflectionGetValue(lua_State* L, Object& target, std::string_view name) {
    // Starts from the object's own type, so members of a derived class are found through a
    // reference to its base.
    return GetValueInfo({&target.type()}, name)->GetValue(L, &target);
}

void ReflectionUtils::ReflectionSetValue(lua_State* L, Object& target, std::string_view name,
                                         Ref<Object> value) {
    GetValueInfo({&target.type()}, name)->SetValue(L, &target, std::move(value));
}

Ref<Object> ReflectionUtils::NewInstance(lua_State* L, TypeArgument type, const ValueArguments& arguments) {
    // Null fits a parameter whose type is no value type. Other arguments must already have a
    // fitting type, since nothing is converted for the choice.
    const auto fits = [](const Ref<Object>& argument, const Parameter& parameter) {
        return argument.get() ? argument->type().is(parameter.type()) : !parameter.type().isValue;
    };
    // The first constructor that fits is used, in the order of the table; unlike select, this does
    // not look for a second one.
    for (const Row* row : constructorsOf(type))
        if (std::equal(arguments.begin(), arguments.end(), row->shape->parameters.begin(),
                       row->shape->parameters.end(), fits))
            return call(L, ".ctor", *row, nullptr, arguments).front();
    // Reached when no listed constructor takes an empty list; the type's own create function then
    // makes the instance.
    if (arguments.empty() && type.type->create) return type.type->create();
    throw HostException("MissingMethodException",
                        fmt::format("{} has no constructor for these arguments", type.type->fullName));
}

std::vector<std::int32_t> ReflectionUtils::GetEnumValues(TypeArgument type) {
    std::vector<std::int32_t> values;
    LuaEnum::tableOf(type).forEach(
        [&](std::string_view, std::int64_t value) { values.push_back(static_cast<std::int32_t>(value)); });
    // Sorts the values as unsigned, so negative ones come last: -1, 0 and 2 end up as 0, 2 and -1.
    std::sort(values.begin(), values.end(), [](std::uint32_t a, std::uint32_t b) { return a < b; });
    return values;
}

} // namespace LuaReflection

// ---- Arguments

namespace LuaInterface {

using namespace LuaReflection;

TypeArgument LuaValue<TypeArgument>::read(lua_State* L, int index) {
    // A script may give a type by its name or as a type object. An unknown name raises an
    // exception here, before the member is called.
    if (lua_isstring(L, index)) return {&ReflectionUtils::ReflectionGetType(textAt(L, index), {})};
    return {LuaStatic::CheckObj<TypeInfo>(L, index)};
}

TypeArguments LuaValue<TypeArguments>::read(lua_State* L, int index) {
    TypeArguments types;
    // Takes all arguments from index to the top, so this has to be a member's last parameter. With
    // none left the list is empty, which GetMethodInfo and GetConstructorInfo treat differently.
    for (const int top = lua_gettop(L); index <= top; ++index)
        types.push_back(LuaValue<TypeArgument>::read(L, index).type);
    return types;
}

ValueArguments LuaValue<ValueArguments>::read(lua_State* L, int index) {
    ValueArguments values;
    for (const int top = lua_gettop(L); index <= top; ++index) values.push_back(GetValue(L, index).object);
    return values;
}

int LuaValue<Results>::push(lua_State* L, const Results& results) {
    // One slot is needed for each value, and the number of values may exceed what Lua keeps free
    // for a function. The count returned tells how many were pushed.
    luaL_checkstack(L, static_cast<int>(results.values.size()), nullptr);
    for (const Ref<Object>& value : results.values) AddValue(L, value.get());
    return static_cast<int>(results.values.size());
}

} // namespace LuaInterface
