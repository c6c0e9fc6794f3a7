/*
 * Gathers the tables of the input classes into one module, built on the first call and shared by
 * later ones, with ShakeDetector listed as stored only.
 */
#include "bindings/host/input/module.h"

#include "host/input/ShakeDetector.h"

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
        .enums{},
        .storedOnly{
            &ShakeDetector::Type,
        },
    };
    return module;
}

} // namespace Bindings
