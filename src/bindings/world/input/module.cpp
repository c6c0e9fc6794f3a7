/*
 * Puts the two input classes and the InputType enum into one module.
 */
#include "bindings/world/input/module.h"

#include "world/input/KZHPInputFilter.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable kzHPInputFilter();
ClassTable kzUIFingerSimulateManager();

const Module& worldInputModule() {
    // The template argument is the last enumerator in the list of names, so a value added at the
    // end must change both.
    static const Module module{
        .classes{
            kzHPInputFilter(),
            kzUIFingerSimulateManager(),
        },
        .enums{
            enumeration<InputType::MouseMiddle>("InputType", "FingerTouch MouseLeft MouseRight MouseMiddle"),
        },
    };
    return module;
}

} // namespace Bindings
