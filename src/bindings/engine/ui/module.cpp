/*
 * Puts the canvas and rectangle tables and the RenderMode enum into one module for Lua, built on
 * the first call.
 */
#include "bindings/engine/ui/module.h"

#include "engine/ui/Canvas.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

ClassTable canvas();
ClassTable canvasGroup();
ClassTable canvasRenderer();
ClassTable rectTransformUtility();

const Module& engineUiModule() {
    // storedOnly isn't named here, so that member of Module gets its default value.
    static const Module module{
        .classes{
            canvas(),
            canvasGroup(),
            canvasRenderer(),
            rectTransformUtility(),
        },
        .enums{
            enumeration<RenderMode::WorldSpace>("OmbraEngine.RenderMode",
                                                "ScreenSpaceOverlay ScreenSpaceCamera WorldSpace"),
        },
    };
    return module;
}

} // namespace Bindings
