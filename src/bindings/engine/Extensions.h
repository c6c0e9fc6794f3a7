#pragma once

#include "host/lua/ClassTable.h"

namespace Bindings {

// The table of an engine class with the rows of its extensions, which refuse a destroyed receiver themselves,
// in their own words.
inline LuaInterface::ClassTable withExtensions(LuaInterface::ClassTable table,
                                               const LuaInterface::ClassTable& extensions) {
    table.rows.insert(table.rows.end(), extensions.rows.begin(), extensions.rows.end());
    return table;
}

} // namespace Bindings
