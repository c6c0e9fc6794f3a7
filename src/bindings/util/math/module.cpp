/*
 * Gathers the math class tables and the WrapMode enumeration into one module description. The
 * tables are built by functions declared below, whose signatures must match their definitions or
 * the program will not link.
 */
#include "bindings/util/math/module.h"

#include "util/math/WrapMode.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable animationCurve();
ClassTable bounds();
ClassTable color();
ClassTable color32();
ClassTable frustumPlanes();
ClassTable keyframe();
ClassTable matrix4x4();
ClassTable plane();
ClassTable quaternion();
ClassTable ray();
ClassTable rectOffset();

// The static is built on the first call, once even if threads race, and every later call returns
// the same object.
const Module& utilMathModule() {
    static const Module module{
        .classes{
            animationCurve(),
            bounds(),
            color(),
            color32(),
            frustumPlanes(),
            keyframe(),
            matrix4x4(),
            plane(),
            quaternion(),
            ray(),
            rectOffset(),
        },
        .enums{
            enumeration<WrapMode::ClampForever>("OmbraEngine.WrapMode",
                                                "Default Once Clamp=1 Loop PingPong=4 ClampForever=8"),
        },
    };
    return module;
}

} // namespace Bindings
