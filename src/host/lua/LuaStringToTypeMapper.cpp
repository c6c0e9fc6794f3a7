/*
 * Keeps two tables of the classes that scripts can name, one by full name and one from a short
 * name to the full names that share it. AddClassType fills them until FinishAddingClassType closes
 * them; GetTypeByName refuses to work before that, and Clear empties them and opens them again.
 */
#include "host/lua/LuaStringToTypeMapper.h"

#include "engine/Log.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <map>

constinit TypeInfo LuaStringToTypeMapper::Type{describeStatic("LuaStringToTypeMapper")};

namespace {

std::map<std::string_view, TypeInfo*> byFullName;
std::map<std::string_view, std::vector<std::string_view>> fullNames; // by short name; repeated ones twice
bool finished = false;

const std::vector<std::string_view>* namesOf(std::string_view shortName) {
    if (!shortName.data()) throw ArgumentNullException("name");
    const auto found = fullNames.find(shortName);
    return found == fullNames.end() ? nullptr : &found->second;
}

} // namespace

void LuaStringToTypeMapper::AddClassType(TypeInfo& type) {
    if (finished) throw InvalidOperationException("can not AddClassType after FinishAddingClassType");
    // The tables hold views and a pointer, no copies, so the type and its names have to last until
    // Clear.
    byFullName[type.fullName] = &type;
    fullNames[type.shortName()].push_back(type.fullName);
}

bool LuaStringToTypeMapper::IsValidTypeShortName(std::string_view name) {
    const auto* names = namesOf(name);
    return names && names->size() == 1;
}

void LuaStringToTypeMapper::FinishAddingClassType() {
    if (finished) throw InvalidOperationException("can not FinishAddingClassType multiple times");
    finished = true;
}

TypeInfo* LuaStringToTypeMapper::GetTypeByName(std::string_view name) {
    if (!finished) throw InvalidOperationException("not all classes have been named yet");
    // A full name wins over an equal short one.
    if (const auto found = byFullName.find(name); found != byFullName.end()) return found->second;
    const auto* names = namesOf(name);
    if (!names) return nullptr;
    // With A.Item and B.Item added, "Item" has two entries: both are logged and the result is
    // null, which RequireTypeByName turns into an exception. "A.Item" is still found above.
    if (names->size() == 1) return byFullName.at(names->front());
    OmbraEngine::Log::error(
        fmt::format("LuaStringToTypeMapper::GetTypeByName\nThe class name is duplicated in "
                    "different namespaces!\nIncluding:\n{}",
                    fmt::join(*names, "\n")));
    return nullptr;
}

TypeInfo& LuaStringToTypeMapper::RequireTypeByName(std::string_view name) {
    if (TypeInfo* type = GetTypeByName(name)) return *type;
    throw ArgumentException(
        fmt::format("LuaStringToTypeMapper::RequireTypeByName\nThe class name {} is not found!", name));
}

void LuaStringToTypeMapper::Clear() {
    byFullName.clear();
    fullNames.clear();
    finished = false;
}
