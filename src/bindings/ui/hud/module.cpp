/*
 * Joins the three tables for overhead texts into one module, built on the first call of
 * uiHudModule(); HUDText2 is listed by its Type only.
 */
#include "bindings/ui/hud/module.h"

#include "ui/hud/HUDText2.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable hudFollowTarget();
ClassTable hudTextItem();
ClassTable kzPateTextComponent();

const Module& uiHudModule() {
    static const Module module{
        .classes{
            hudFollowTarget(),
            hudTextItem(),
            kzPateTextComponent(),
        },
        .enums{},
        .storedOnly{
            &HUDText2::Type,
        },
    };
    return module;
}

} // namespace Bindings
