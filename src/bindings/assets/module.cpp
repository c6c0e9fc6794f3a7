#include "bindings/assets/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable resourceManager();

const Module& assetsModule() {
    static const Module module{
        .classes{
            resourceManager(),
        },
    };
    return module;
}

} // namespace Bindings
