/*
 * Binds the press controls to Lua: holds, long presses, clicks on disabled controls, key bindings
 * and the virtual joystick. Scripts may forward pointer events with nil in place of the record,
 * and two adapters deal with that. Handlers that ignore the record get a fresh one through
 * withoutRecord. Four joystick handlers that do read it go through a guard that first asks the
 * stick whether it takes the event at all.
 */
#include "bindings/ui/NilRecord.h"
#include "host/lua/Class.h"
#include "ui/controls/Hold.h"
#include "ui/controls/KeyBinding.h"
#include "ui/controls/LongPress.h"
#include "ui/controls/UninteractableClick.h"
#include "ui/controls/VirtualJoystick.h"

using namespace LuaInterface;
using namespace OmbraEngine::UI;
using OmbraEngine::EventSystems::PointerEventData;

namespace Bindings {

namespace {

// The joystick needs a record only while it heeds the event.
template <auto Handler, auto Heeds> void whileHeeded(VirtualJoystick& stick, PointerEventData* pointer) {
    // This test must stay ahead of the nil check, so that a stick which ignores the event accepts
    // nil without an error. For OnDrag with nil, an unpressed stick returns here, while a pressed
    // one goes on and throws. An unheeded event is dropped even when it has a record.
    if (!(stick.*Heeds)()) return;
    // Past this line the pointer is dereferenced, so nil has to leave as an exception.
    if (!pointer) throw Wrapping::nilFor(PointerEventData::Type);
    (stick.*Handler)(*pointer);
}

} // namespace

ClassTable hold() {
    // The three handlers accept nil, which holds only as long as none of them starts to read its
    // record.
    return Class<Hold>()
        .field<&Hold::onHold>("onHold")
        .method<withoutRecord<&Hold::OnPointerDown>>("OnPointerDown")
        .method<withoutRecord<&Hold::OnPointerUp>>("OnPointerUp")
        .method<withoutRecord<&Hold::OnPointerExit>>("OnPointerExit");
}

ClassTable hold2() {
    // Differs from the table above by onEnter and OnPointerEnter, so entering can be told apart
    // from holding.
    return Class<Hold2>()
        .field<&Hold2::onHold>("onHold")
        .field<&Hold2::onEnter>("onEnter")
        .method<withoutRecord<&Hold2::OnPointerDown>>("OnPointerDown")
        .method<withoutRecord<&Hold2::OnPointerUp>>("OnPointerUp")
        .method<withoutRecord<&Hold2::OnPointerEnter>>("OnPointerEnter")
        .method<withoutRecord<&Hold2::OnPointerExit>>("OnPointerExit");
}

ClassTable longPress() {
    // onPress and onClick are separate events on one control, and delay is a plain field that
    // scripts can set for each object.
    return Class<LongPress>()
        .field<&LongPress::delay>("delay")
        .field<&LongPress::onPress>("onPress")
        .field<&LongPress::onClick>("onClick")
        .method<withoutRecord<&LongPress::OnPointerDown>>("OnPointerDown")
        .method<withoutRecord<&LongPress::OnPointerUp>>("OnPointerUp")
        .method<withoutRecord<&LongPress::OnPointerExit>>("OnPointerExit");
}

ClassTable uninteractableClick() {
    using C = UninteractableClick;
    // Both press and click can be forwarded with nil, like the handlers of the hold controls.
    return Class<C>()
        .field<&C::onClick>("onClick")
        .method<withoutRecord<&C::OnPointerClick>>("OnPointerClick")
        .method<withoutRecord<&C::OnPointerDown>>("OnPointerDown");
}

ClassTable keyBinding() {
    // IsBound is registered as a function and needs no binding object, while the three methods
    // after it work on a particular one.
    return Class<KeyBinding>()
        .field<&KeyBinding::keyCode>("keyCode")
        .field<&KeyBinding::modifier>("modifier")
        .field<&KeyBinding::action>("action")
        .function<&KeyBinding::IsBound>("IsBound")
        .reflectOnly()
        .method<&KeyBinding::IsModifierActive>("IsModifierActive")
        .method<&KeyBinding::OnBindingClick>("OnBindingClick")
        .method<&KeyBinding::OnBindingSubmit>("OnBindingSubmit");
}

ClassTable virtualJoystick() {
    using J = VirtualJoystick;
    // Each guarded handler names its own condition: takesPress for a new press, IsPressed for
    // release and drag, and IsActive for the potential drag. OnBeginDrag and OnEndDrag have no
    // condition and take nil through withoutRecord. Assigning JoystickAxis and calling SetAxis run
    // the same C++ method, so a change to SetAxis affects both. The Lua name rectTransform is
    // served by referenceRect and is read-only, as is IsPressed.
    return Class<J>()
        .field<&J::IsRelocation>("IsRelocation")
        .field<&J::IsAutoHide>("IsAutoHide")
        .field<&J::JoystickGroup>("JoystickGroup")
        .property<&J::JoystickGraphic, &J::setJoystickGraphic>("JoystickGraphic")
        .field<&J::Spring>("Spring")
        .field<&J::ClickRadius>("ClickRadius")
        .property<&J::IsPressed>("IsPressed")
        .field<&J::ForwardAngle>("ForwardAngle")
        .field<&J::ForwardTime>("ForwardTime")
        .field<&J::CancelAutoFwdDist>("CancelAutoFwdDist")
        .property<&J::EnableAutoForward, &J::setEnableAutoForward>("EnableAutoForward")
        .property<&J::IsAutoForward, &J::setIsAutoForward>("IsAutoForward")
        .property<&J::JoystickAxis, &J::SetAxis>("JoystickAxis")
        .property<&J::referenceRect>("rectTransform")
        .field<&J::outputCurve>("outputCurve")
        .field<&J::onValueChange>("onValueChange")
        .field<&J::onPress>("onPress")
        .field<&J::onContinueForward>("onContinueForward")
        .field<&J::onSetAutoForward>("onSetAutoForward")
        .field<&J::onClick>("onClick")
        .method<&J::SetHotkey>("SetHotkey")
        .method<&whileHeeded<&J::OnPointerDown, &J::takesPress>>("OnPointerDown")
        .method<&whileHeeded<&J::OnPointerUp, &J::IsPressed>>("OnPointerUp")
        .method<&whileHeeded<&J::OnInitializePotentialDrag, &J::IsActive>>("OnInitializePotentialDrag")
        .method<withoutRecord<&J::OnBeginDrag>>("OnBeginDrag")
        .method<withoutRecord<&J::OnEndDrag>>("OnEndDrag")
        .method<&whileHeeded<&J::OnDrag, &J::IsPressed>>("OnDrag")
        .method<&J::SetAxis>("SetAxis");
}

} // namespace Bindings
