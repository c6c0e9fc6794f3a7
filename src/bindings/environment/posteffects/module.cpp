#include "bindings/environment/posteffects/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable bloomSettings();
ClassTable ccPsRenderer();
ClassTable tevBloom();

const Module& environmentPostEffectsModule() {
    static const Module module{
        .classes{
            bloomSettings(),
            bloomSettings(), // twice: "Settings" is no name for a global
            ccPsRenderer(),
            tevBloom(),
        },
        .enums{},
    };
    return module;
}

} // namespace Bindings
