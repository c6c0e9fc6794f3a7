/*
 * Gathers the class tables of the controls into one Module, which is built on the first call of
 * uiControlsModule() and handed out by reference from then on. A control reaches Lua through this
 * module only if its function is both declared and called here.
 */
#include "bindings/ui/controls/module.h"

#include "ui/controls/CoolDownComponet.h"
#include "ui/controls/OtherEventListenner.h"
#include "ui/controls/ToggledObjects.h"

using namespace LuaInterface;

namespace Bindings {

// Defined in other source files of this namespace. Name and signature must match the definition,
// or the link fails.
ClassTable autoResizeScrollText();
ClassTable button();
ClassTable centerOnChild();
ClassTable cooldownButton();
ClassTable dropDown();
ClassTable hold();
ClassTable hold2();
ClassTable inputField();
ClassTable keyBinding();
ClassTable longPress();
ClassTable progressBarSlowDecrease();
ClassTable scrollArrow();
ClassTable scrollBar();
ClassTable scrollRect();
ClassTable selectable();
ClassTable slider();
ClassTable toggle();
ClassTable toggleGroup();
ClassTable uninteractableClick();
ClassTable virtualJoystick();

const Module& uiControlsModule() {
    // Designators must keep the order in which Module declares its members; enums is simply left
    // out and gets its default. The storedOnly types are listed by their Type alone, without a
    // table of rows.
    static const Module module{
        .classes{
            autoResizeScrollText(),
            button(),
            centerOnChild(),
            cooldownButton(),
            dropDown(),
            hold(),
            hold2(),
            inputField(),
            keyBinding(),
            longPress(),
            progressBarSlowDecrease(),
            scrollArrow(),
            scrollBar(),
            scrollRect(),
            selectable(),
            slider(),
            toggle(),
            toggleGroup(),
            uninteractableClick(),
            virtualJoystick(),
        },
        .storedOnly{
            &CoolDownComponet::Type,
            &OtherEventListenner::Type,
            &OmbraEngine::UI::ToggledObjects::Type,
        },
    };
    return module;
}

} // namespace Bindings
