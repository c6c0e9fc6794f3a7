/*
 * Makes the errors for objects that are nil or destroyed, and turns each member of a class into
 * the named rows that scripts find.
 */
#include "host/lua/Class.h"

namespace LuaInterface {

NullReferenceException Wrapping::nilFor(const TypeInfo& type) {
    return NullReferenceException("nil was given where a " + type.ToString() + " is needed");
}

void Wrapping::refuseDestroyed(const Object& object) {
    throw NullReferenceException("the " + object.type().ToString() + " was destroyed");
}

void ClassTable::add(Row::Kind kind, std::string_view name, bool isStatic, lua_CFunction function,
                     lua_CFunction twin, const Shape* shape) {
    const char* prefix = kind == Row::Getter ? "get_" : kind == Row::Setter ? "set_" : "";
    const std::string full = prefix + std::string(name);
    auto& to = addsReflectOnly ? reflectOnlyRows : rows;
    to.push_back({full, kind, isStatic, function, shape});
    // The getter of "color" is "get_color"; its twin is the method "expand_get_color", which
    // carries no shape and goes to the same list.
    if (twin) to.push_back({"expand_" + full, Row::Method, isStatic, twin, nullptr});
}

} // namespace LuaInterface
