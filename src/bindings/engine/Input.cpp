/*
 * Builds the Lua class tables for input, the gyroscope, a touch and the on-screen keyboard. Each
 * function returns a chain of rows that pairs a script name with a getter, setter, field or
 * function, so the work happens when a script uses a row. The input table continues the rows from
 * InputRows.h, and its touches and compass come from the engine's Input and Sensors objects. The
 * keyboard table mixes static rows about the soft keyboard with rows about a single opened
 * keyboard. The small helpers above the tables cover values that a plain member pointer can't
 * reach.
 */
#include "bindings/engine/InputRows.h"
#include "engine/TouchScreenKeyboard.h"

using namespace LuaInterface;
using namespace OmbraEngine;

namespace Bindings {

namespace {

using Keyboard = TouchScreenKeyboard;
using Layout = TouchScreenKeyboardType;

// Reads the same field that the systemInfo table offers as supportsGyroscope, so the two names
// agree.
bool isGyroAvailable() { return Engine::current().systemInfo.supportsGyroscope; }

// The options in their order, as many as there are.
template <class... Option> Ref<Keyboard> Open(std::string text, Option... option) {
    // The braces fill the options by position, so the types in a row must follow the order in
    // which the options are declared. Open_4, with Layout and bool, fills the first two and leaves
    // the others to their defaults.
    return Keyboard::Open(std::move(text), {std::move(option)...});
}
// A keyboard without a selection yields a value-initialised range, so a script gets a range in
// either case and not nil.
SelectionRange selection(const Keyboard& keyboard) { return keyboard.selection.value_or(SelectionRange{}); }
// The type sits inside options, one level deeper than a member pointer of Keyboard reaches, hence
// this function.
Layout layout(const Keyboard& keyboard) { return keyboard.options.type; }

} // namespace

// The using directive stays inside the function so that short names such as get, set and own don't
// spill into the other tables.
ClassTable input() {
    using namespace InputRows;
    // Functions with two argument forms get two names: GetKey takes a key's name and looks it up
    // through byName, while GetKey_2 hands its argument straight to Input::GetKey. Only the three
    // rows with a set can be written.
    return shared<Input>()
        .staticProperty<&isGyroAvailable>("isGyroAvailable")
        .staticProperty<getterOf<&Sensors::compass>>("compass")
        .staticProperty<getterOf<&Sensors::deviceOrientation>>("deviceOrientation")
        .staticProperty<&inSpace<own<&Input::mousePosition>>>("mousePosition")
        .staticProperty<own<&Input::mouseScrollDelta>>("mouseScrollDelta")
        .staticProperty<own<&Input::anyKey>>("anyKey")
        .staticProperty<own<&Input::anyKeyDown>>("anyKeyDown")
        .staticProperty<own<&Input::touches>>("touches")
        .staticProperty<own<&Input::touchCount>>("touchCount")
        .staticProperty<get<&Input::touchPressureSupported>>("touchPressureSupported")
        .staticProperty<get<&Input::stylusTouchSupported>>("stylusTouchSupported")
        .staticProperty<get<&Input::simulateMouseWithTouches>, set<&Input::simulateMouseWithTouches>>(
            "simulateMouseWithTouches")
        .staticProperty<get<&Input::eatKeyPressOnTextFieldFocus>, set<&Input::eatKeyPressOnTextFieldFocus>>(
            "eatKeyPressOnTextFieldFocus")
        .staticProperty<get<&Input::backButtonLeavesApp>, set<&Input::backButtonLeavesApp>>(
            "backButtonLeavesApp")
        .function<&byName<own<&Input::GetKey>>>("GetKey")
        .function<own<&Input::GetKey>>("GetKey_2")
        .function<&byName<own<&Input::GetKeyDown>>>("GetKeyDown")
        .function<own<&Input::GetKeyDown>>("GetKeyDown_2")
        .function<&byName<own<&Input::GetKeyUp>>>("GetKeyUp")
        .function<own<&Input::GetKeyUp>>("GetKeyUp_2")
        .function<own<&Input::GetMouseButton>>("GetMouseButton")
        .function<own<&Input::GetMouseButtonDown>>("GetMouseButtonDown")
        .function<own<&Input::GetMouseButtonUp>>("GetMouseButtonUp")
        .function<own<&Input::GetTouch>>("GetTouch");
}

ClassTable gyroscope() {
    // The measured values are read-only to scripts; only enabled and updateInterval can be
    // written.
    return Class<Gyroscope>()
        .readOnlyField<&Gyroscope::rotationRate>("rotationRate")
        .readOnlyField<&Gyroscope::rotationRateUnbiased>("rotationRateUnbiased")
        .readOnlyField<&Gyroscope::gravity>("gravity")
        .readOnlyField<&Gyroscope::userAcceleration>("userAcceleration")
        .readOnlyField<&Gyroscope::attitude>("attitude")
        .field<&Gyroscope::enabled>("enabled")
        .field<&Gyroscope::updateInterval>("updateInterval");
}

ClassTable touch() {
    return Class<Touch>()
        .field<&Touch::fingerId>("fingerId")
        .field<&Touch::position>("position")
        .field<&Touch::rawPosition>("rawPosition")
        .field<&Touch::deltaPosition>("deltaPosition")
        .field<&Touch::deltaTime>("deltaTime")
        .field<&Touch::tapCount>("tapCount")
        .field<&Touch::phase>("phase")
        .field<&Touch::pressure>("pressure")
        .field<&Touch::maximumPossiblePressure>("maximumPossiblePressure")
        .field<&Touch::type>("type")
        .field<&Touch::altitudeAngle>("altitudeAngle")
        .field<&Touch::azimuthAngle>("azimuthAngle")
        .field<&Touch::radius>("radius")
        .field<&Touch::radiusVariance>("radiusVariance");
}

ClassTable touchScreenKeyboard() {
    // A row's number isn't its argument count: Open takes five options after the text, Open_2 to
    // Open_6 drop one more each until only the text is left, and Open_7 adds a string to the full
    // five. selection and type have a getter only.
    return Class<Keyboard>()
        .staticProperty<&Keyboard::isSupported>("isSupported")
        .staticProperty<ofPart<SoftKeyboard, &SoftKeyboard::visible>>("visible")
        .staticProperty<ofPart<SoftKeyboard, &SoftKeyboard::area>>("area")
        .staticProperty<getterOf<&SoftKeyboard::hideInput>, setterOf<&SoftKeyboard::hideInput>>("hideInput")
        .function<&Open<Layout, bool, bool, bool, bool>>("Open")
        .function<&Open<Layout, bool, bool, bool>>("Open_2")
        .function<&Open<Layout, bool, bool>>("Open_3")
        .function<&Open<Layout, bool>>("Open_4")
        .function<&Open<Layout>>("Open_5")
        .function<&Open<>>("Open_6")
        .function<&Open<Layout, bool, bool, bool, bool, std::string>>("Open_7")
        .field<&Keyboard::text>("text")
        .property<&Keyboard::active, &Keyboard::setActive>("active")
        .property<&Keyboard::done>("done")
        .property<&Keyboard::wasCanceled>("wasCanceled")
        .readOnlyField<&Keyboard::status>("status")
        .property<&Keyboard::canGetSelection>("canGetSelection")
        .property<&selection>("selection")
        .property<&layout>("type")
        .field<&Keyboard::targetDisplay>("targetDisplay");
}

} // namespace Bindings
