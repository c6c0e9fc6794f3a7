/*
 * Answers each input query from one of two sources, chosen anew at every call: the active
 * assistant or the engine's input. Touches share one range of indices, the device's first and the
 * simulated ones after them. While the assistant is active, the finger bound to its mouse is
 * rewritten to follow the mouse. The simulated touches and the state of that finger are kept
 * together in Fingers.
 */
#include "host/input/InputEx.h"

#include "engine/Engine.h"
#include "engine/KeyCode.h"
#include "host/GamePart.h"
#include "host/input/InputAssistant.h"

using namespace OmbraEngine;

constinit TypeInfo InputEx::Type{describeStatic("InputEx")};

namespace {

// Simulated ids lie far below -1, which means no finger here, and below the ids -1 to -3 of the
// mouse buttons.
constexpr int firstSimulatedFinger = -1000, noFinger = -1;
constexpr float c_touchMoveThreshold = 2; // pixels

struct Fingers {
    std::vector<SimuTouch> simulated;
    int mouseControlled = noFinger;
    Vector2 mouseControlledBegin;
    bool mouseHasMoved = false;
};

Fingers& fingers() { return gamePart<Fingers>(); }

// Takes two member functions of the same signature, one for each source, and calls the one that
// applies.
template <class R, class... A>
R ask(R (InputAssistant::*ofAssistant)(A...) const, R (Input::*ofEngine)(A...) const, A... arguments) {
    const InputAssistant* assistant = InputAssistant::active();
    return assistant ? (assistant->*ofAssistant)(arguments...)
                     : (Engine::current().input.*ofEngine)(arguments...);
}

} // namespace

Input& InputEx::device() { return Engine::current().input; }

int InputEx::touchCount() { return touchCountWithOutSimu() + static_cast<int>(fingers().simulated.size()); }

TouchEx InputEx::GetTouch(int index) {
    // With two real touches and one simulated, index 2 gives simulated[0] with the id -1002, and
    // index 3 throws.
    const int real = touchCountWithOutSimu();
    if (index < real)
        return TouchEx(InputAssistant::active() ? VqGameAssistantInput_GetTouchRaw(index)
                                                : device().GetTouch(index));
    if (index >= touchCount())
        throw ArgumentOutOfRangeException("index", "there is no touch " + std::to_string(index));
    TouchEx touch(fingers().simulated[static_cast<std::size_t>(index - real)]);
    // Replaces the id that the script gave. It follows from the index, so it shifts when the
    // number of real touches changes.
    touch.fingerId = firstSimulatedFinger - index;
    return touch;
}

Touch InputEx::VqGameAssistantInput_GetTouchRaw(int index) {
    Touch touch = device().GetTouch(index);
    Fingers& own = fingers();
    if (touch.fingerId != own.mouseControlled) return touch;
    // The flag stays set once the mouse has been more than 2 pixels away, even if it comes back.
    if (distanceBetween(mousePosition(), own.mouseControlledBegin) > c_touchMoveThreshold)
        own.mouseHasMoved = true;
    // The device may report the finger as stationary while the mouse moves. Pressed at (100, 100)
    // with the mouse now at (103, 100), it becomes Moved at the mouse's position; at (101, 100) it
    // stays Stationary. Began and Ended pass through unchanged.
    if (touch.phase == TouchPhase::Moved || (touch.phase == TouchPhase::Stationary && own.mouseHasMoved)) {
        touch.phase = TouchPhase::Moved;
        touch.position = mousePosition();
    }
    return touch;
}

std::vector<TouchEx> InputEx::touches() {
    std::vector<TouchEx> all;
    for (int i = 0; i < touchCount(); ++i) all.push_back(GetTouch(i));
    return all;
}

void InputEx::SetSimuTouches(std::vector<SimuTouch> touches) { fingers().simulated = std::move(touches); }

int InputEx::MouseControlledTouchFingerId() { return fingers().mouseControlled; }
// The start and the flag may keep old values, because SetMouseControlledTouch renews both.
void InputEx::ClearMouseControlledTouch() { fingers().mouseControlled = noFinger; }

// All three belong together: with the old start or flag, a new finger could count as moved at
// once.
void InputEx::SetMouseControlledTouch(const Touch& touch) {
    fingers().mouseControlled = touch.fingerId;
    fingers().mouseControlledBegin = touch.position;
    fingers().mouseHasMoved = false;
}

Vector2 InputEx::mousePosition() { return ask(&InputAssistant::GetMousePosition, &Input::mousePosition); }
Vector2 InputEx::mouseScrollDelta() {
    return ask(&InputAssistant::GetMouseScrollDelta, &Input::mouseScrollDelta);
}
bool InputEx::GetMouseButton(int button) {
    return ask(&InputAssistant::GetMouseButton, &Input::GetMouseButton, button);
}
bool InputEx::GetMouseButtonDown(int button) {
    return ask(&InputAssistant::GetMouseButtonDown, &Input::GetMouseButtonDown, button);
}
bool InputEx::GetMouseButtonUp(int button) {
    return ask(&InputAssistant::GetMouseButtonUp, &Input::GetMouseButtonUp, button);
}
bool InputEx::anyKey() { return ask(&InputAssistant::GetAnyKey, &Input::anyKey); }
bool InputEx::anyKeyDown() { return ask(&InputAssistant::GetAnyKeyDown, &Input::anyKeyDown); }
bool InputEx::GetKey(KeyCode key) { return ask(&InputAssistant::GetKey, &Input::GetKey, key); }
bool InputEx::GetKeyDown(KeyCode key) { return ask(&InputAssistant::GetKeyDown, &Input::GetKeyDown, key); }
bool InputEx::GetKeyUp(KeyCode key) { return ask(&InputAssistant::GetKeyUp, &Input::GetKeyUp, key); }

KeyCode InputEx::TryGetKeyCode(std::string_view name) {
    if (const std::optional<KeyCode> key = keyNamed(name)) return *key;
    Log::error("Invalid key name: " + std::string(name));
    return KeyCode::None;
}
