/*
 * Gathers the six class tables of the camera into one module for the Lua host. The path types are
 * listed under storedOnly instead, by their type records, and get no class table here.
 */
#include "bindings/world/camera/module.h"

#include "world/paths/CGPath.h"
#include "world/paths/CGPathPoint.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable follow();
ClassTable lookAndTransform();
ClassTable mainCamera();
ClassTable parameterizedCameraShake();
ClassTable springArm();
ClassTable walkingTarget();

const Module& worldCameraModule() {
    // Built on the first call; later calls return the same object.
    static const Module module{
        .classes{
            follow(),
            lookAndTransform(),
            mainCamera(),
            parameterizedCameraShake(),
            springArm(),
            walkingTarget(),
        },
        .enums{},
        .storedOnly{
            &CGPath::Type,
            &CGPathPoint::Type,
            &WDE::WPath::Type,
            &WDE::WPathPoint::Type,
        },
    };
    return module;
}

} // namespace Bindings
