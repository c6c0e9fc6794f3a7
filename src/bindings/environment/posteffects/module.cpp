#include "bindings/environment/posteffects/module.h"

#include "environment/posteffects/BloomRenderer.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable bloomSettings();
ClassTable ccPsRenderer();
ClassTable mainPostCamera();
ClassTable tevBloom();

const Module& environmentPostEffectsModule() {
    static const Module module{
        .classes{
            bloomSettings(),
            bloomSettings(), // twice: "Settings" is no name for a global
            ccPsRenderer(),
            mainPostCamera(),
            tevBloom(),
        },
        .enums{},
        .storedOnly{
            &OmbraStandardAssets::CinematicEffects::BloomRenderer::Type,
        },
    };
    return module;
}

} // namespace Bindings
