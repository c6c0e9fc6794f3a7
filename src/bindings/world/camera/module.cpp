#include "bindings/world/camera/module.h"

#include "world/paths/CGPath.h"
#include "world/paths/CGPathPoint.h"

using namespace LuaInterface;

namespace Bindings {

const Module& worldCameraModule() {
    static const Module module{
        .classes{},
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
