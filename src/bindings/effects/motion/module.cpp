#include "bindings/effects/motion/module.h"

#include "effects/motion/Fx_Bonus.h"
#include "host/lua/Class.h"

using namespace LuaInterface;

namespace Bindings {

const Module& effectsMotionModule() {
    static const Module module{
        .storedOnly{
            &Fx_Bonus::Type,
        },
    };
    return module;
}

} // namespace Bindings
