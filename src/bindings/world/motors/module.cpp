/*
 * Lists the four motor classes of Motors.cpp in one module, which is built on the first call and
 * shared by later ones.
 */
#include "bindings/world/motors/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable linearMotor();
ClassTable motor();
ClassTable multiPointMotor();
ClassTable projectileMotor();

const Module& worldMotorsModule() {
    static const Module module{
        .classes{
            linearMotor(),
            motor(),
            multiPointMotor(),
            projectileMotor(),
        },
    };
    return module;
}

} // namespace Bindings
