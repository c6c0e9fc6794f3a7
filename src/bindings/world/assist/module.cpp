/*
 * Collects the tables of these components into one module description, built on first use and
 * shared from then on.
 */
#include "bindings/world/assist/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable hangPointInfo();
ClassTable hangPointList();
ClassTable helpPath();
ClassTable nestedPrefab();
ClassTable playGfx();
ClassTable playSound();
ClassTable playToggleSound();
ClassTable rectTransformDebugger();
ClassTable screenOrientationSelector();
ClassTable syncCanvasVisibility();

// A new class needs both a declaration above and an entry in this list; with the declaration alone
// it compiles but stays out of the module.
const Module& worldAssistModule() {
    static const Module module{
        .classes{
            hangPointInfo(),
            hangPointList(),
            helpPath(),
            nestedPrefab(),
            playGfx(),
            playSound(),
            playToggleSound(),
            rectTransformDebugger(),
            screenOrientationSelector(),
            syncCanvasVisibility(),
        },
        .enums{},
        .storedOnly{},
    };
    return module;
}

} // namespace Bindings
