/*
 * Lists the post effect class tables in one module that is built once and handed out by reference.
 */
#include "bindings/environment/posteffects/module.h"

#include "environment/posteffects/BloomRenderer.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable bloomSettings();
ClassTable ccPsRenderer();
ClassTable mainPostCamera();
ClassTable tevBloom();

const Module& environmentPostEffectsModule() {
    // The designated initialisers must follow the order in which Module declares its members.
    // BloomRenderer is given by the address of its type description, with no class table in this
    // list.
    static const Module module{
        .classes{
            bloomSettings(),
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
