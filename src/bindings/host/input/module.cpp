#include "bindings/host/input/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable inputEx();
ClassTable simuTouch();
ClassTable touchEx();

const Module& hostInputModule() {
    static const Module module{
        .classes{
            inputEx(),
            simuTouch(),
            touchEx(),
        },
    };
    return module;
}

} // namespace Bindings
