#include "bindings/environment/posteffects/module.h"

#include "environment/posteffects/BloomRenderer.h"
#include "environment/posteffects/MainPostCamera.h"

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
        .storedOnly{
            &OmbraStandardAssets::CinematicEffects::BloomRenderer::Type,
            &MainPostCamera::Type,
        },
    };
    return module;
}

} // namespace Bindings
