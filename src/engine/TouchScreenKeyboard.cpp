/*
 * Opens and closes soft keyboards by setting the status of the keyboard objects and by naming one
 * of them as the engine's current one.
 */
#include "engine/TouchScreenKeyboard.h"

#include "engine/Engine.h"

namespace OmbraEngine {

constinit TypeInfo SelectionRange::Type{describeValue<SelectionRange>("OmbraEngine.SelectionRange")};
constinit TypeInfo TouchScreenKeyboard::Type{
    describe<TouchScreenKeyboard, Object>("OmbraEngine.TouchScreenKeyboard")};

bool TouchScreenKeyboard::isSupported() { return enginePart<SoftKeyboard>().isSupported; }

Ref<TouchScreenKeyboard> TouchScreenKeyboard::Open(std::string text, Options options) {
    if (!isSupported()) return nullptr;
    Ref<TouchScreenKeyboard> keyboard = make<TouchScreenKeyboard>();
    keyboard->text = std::move(text);
    keyboard->options = std::move(options);
    keyboard->setActive(true);
    return keyboard;
}

void TouchScreenKeyboard::setActive(bool on) {
    if (!on) {
        // One that has already ended keeps its Canceled or LostFocus.
        if (active()) status = Status::Done;
        return;
    }
    SoftKeyboard& platform = enginePart<SoftKeyboard>();
    // Comes before the new status, since the visible one may be this very keyboard, which then
    // gets Visible back below.
    if (platform.visible()) platform.current->status = Status::LostFocus;
    platform.current = this;
    status = Status::Visible;
}

} // namespace OmbraEngine
