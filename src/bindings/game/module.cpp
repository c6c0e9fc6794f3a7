#include "bindings/game/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable idFilter();

const Module& gameModule() {
    static const Module module{
        .classes{
            idFilter(),
        },
        .enums{},
        .storedOnly{},
    };
    return module;
}

} // namespace Bindings
