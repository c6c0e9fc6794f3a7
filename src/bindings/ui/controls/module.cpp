#include "bindings/ui/controls/module.h"

using namespace LuaInterface;

namespace Bindings {

ClassTable button();
ClassTable cooldownButton();
ClassTable hold();
ClassTable hold2();
ClassTable keyBinding();
ClassTable longPress();
ClassTable selectable();
ClassTable slider();
ClassTable toggle();
ClassTable toggleGroup();
ClassTable uninteractableClick();
ClassTable virtualJoystick();

const Module& controlsModule() {
    static const Module module{
        .classes{
            button(),
            cooldownButton(),
            hold(),
            hold2(),
            keyBinding(),
            longPress(),
            selectable(),
            slider(),
            toggle(),
            toggleGroup(),
            uninteractableClick(),
            virtualJoystick(),
        },
    };
    return module;
}

} // namespace Bindings
