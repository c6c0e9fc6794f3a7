#pragma once

#include "util/object/TypeInfo.h"

// The classes that scripts can name: by their full name, or by the short one when no other has it.
struct LuaStringToTypeMapper {
    static TypeInfo Type;

    static void AddClassType(TypeInfo& type);
    static bool IsValidTypeShortName(std::string_view name);
    static void FinishAddingClassType(); // from now on names can be looked up, and none can be added

    // Without such a class null, or an exception. An ambiguous name is logged.
    static TypeInfo* GetTypeByName(std::string_view name);
    static TypeInfo& RequireTypeByName(std::string_view name);

    static void Clear();
};
