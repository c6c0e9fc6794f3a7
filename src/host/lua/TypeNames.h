#pragma once

#include "util/object/TypeInfo.h"

// The classes that scripts can name: by their full name, or by the short one when no other has it.
namespace LuaStringToTypeMapper {

void AddClassType(TypeInfo& type);
bool IsValidTypeShortName(std::string_view name);
void FinishAddingClassType(); // from now on names can be looked up, and none can be added

TypeInfo* GetTypeByName(std::string_view name);     // null when there is none; an ambiguous name is logged
TypeInfo& RequireTypeByName(std::string_view name); // throws

void Clear();

} // namespace LuaStringToTypeMapper
