/*
 * Lists the two utility classes in a module that is built once, on the first call.
 */
#include "bindings/world/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable kzUtility();
ClassTable kzUtilityForLua();

const Module& worldModule() {
    static const Module module{
        .classes{
            kzUtility(),
            kzUtilityForLua(),
        },
    };
    return module;
}

} // namespace Bindings
