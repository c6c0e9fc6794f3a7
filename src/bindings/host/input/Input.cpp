/*
 * Gives Lua scripts the host's input: mouse, keys and touches, including simulated ones. Keys can
 * be asked for by name or by code; a name is first resolved, by a route that depends on whether
 * the input assistant is active. Real touches are read-only to scripts, while simulated ones can
 * be built by them.
 */
#include "bindings/engine/InputRows.h"
#include "host/input/InputAssistant.h"
#include "host/input/InputEx.h"

using namespace LuaInterface;

namespace Bindings {

// The engine refuses a name that it doesn't know; with the assistant, that is only an error in the log.
template <auto Ask> static bool byKeyName(std::string_view name) {
    // The assistant is checked on each call, so a change of its state counts from the next query
    // on. Ask is the query by key code, fixed at compile time, which gives GetKey, GetKeyDown and
    // GetKeyUp an instance each.
    return InputAssistant::active() ? Ask(InputEx::TryGetKeyCode(name)) : InputRows::byName<Ask>(name);
}

ClassTable inputEx() {
    using namespace InputRows;
    // For the key queries the plain name takes a key name and the one ending in _2 takes a key
    // code.
    return shared<InputEx>()
        .staticProperty<&inSpace<&InputEx::mousePosition>>("mousePosition")
        .staticProperty<&InputEx::mouseScrollDelta>("mouseScrollDelta")
        .staticProperty<&InputEx::anyKey>("anyKey")
        .staticProperty<&InputEx::anyKeyDown>("anyKeyDown")
        .staticProperty<&InputEx::touches>("touches")
        .staticProperty<&InputEx::touchCount>("touchCount")
        .staticProperty<&InputEx::touchCountWithOutSimu>("touchCountWithOutSimu")
        .staticProperty<&InputEx::MouseControlledTouchFingerId>("MouseControlledTouchFingerId")
        .function<&byKeyName<&InputEx::GetKey>>("GetKey")
        .function<&InputEx::GetKey>("GetKey_2")
        .function<&byKeyName<&InputEx::GetKeyDown>>("GetKeyDown")
        .function<&InputEx::GetKeyDown>("GetKeyDown_2")
        .function<&byKeyName<&InputEx::GetKeyUp>>("GetKeyUp")
        .function<&InputEx::GetKeyUp>("GetKeyUp_2")
        .function<&InputEx::GetMouseButton>("GetMouseButton")
        .function<&InputEx::GetMouseButtonDown>("GetMouseButtonDown")
        .function<&InputEx::GetMouseButtonUp>("GetMouseButtonUp")
        .function<&InputEx::GetTouch>("GetTouch")
        .function<&InputEx::SetSimuTouches>("SetSimuTouches")
        .function<&InputEx::SetMouseControlledTouch>("SetMouseControlledTouch")
        .function<&InputEx::ClearMouseControlledTouch>("ClearMouseControlledTouch");
}

ClassTable touchEx() {
    return Class<TouchEx>()
        .readOnlyField<&TouchEx::fingerId>("fingerId")
        .readOnlyField<&TouchEx::position>("position")
        .readOnlyField<&TouchEx::deltaPosition>("deltaPosition")
        .readOnlyField<&TouchEx::deltaTime>("deltaTime")
        .readOnlyField<&TouchEx::tapCount>("tapCount")
        .readOnlyField<&TouchEx::phase>("phase")
        .readOnlyField<&TouchEx::type>("type")
        .readOnlyField<&TouchEx::isSimuTouch>("isSimuTouch");
}

ClassTable simuTouch() {
    // Unlike a TouchEx, this can be constructed by a script and its fields can be written; it has
    // no key for type or isSimuTouch.
    return Class<SimuTouch>()
        .field<&SimuTouch::fingerId>("fingerId")
        .field<&SimuTouch::position>("position")
        .field<&SimuTouch::deltaPosition>("deltaPosition")
        .field<&SimuTouch::deltaTime>("deltaTime")
        .field<&SimuTouch::tapCount>("tapCount")
        .field<&SimuTouch::phase>("phase")
        .constructor<>();
}

} // namespace Bindings
