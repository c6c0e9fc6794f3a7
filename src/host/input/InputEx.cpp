#include "host/input/InputEx.h"

#include "engine/Engine.h"
#include "host/StopGameCleaner.h"
#include "host/input/InputAssistant.h"

using namespace OmbraEngine;

constinit TypeInfo InputEx::Type{describeStatic("InputEx")};

namespace {

constexpr int firstSimulatedFinger = -1000, noFinger = -1;

struct Fingers {
    std::vector<SimuTouch> simulated;
    int mouseControlled = noFinger;
};

Fingers& fingers() {
    [[maybe_unused]] static const bool registered =
        StopGameCleaner::Register([] { enginePart<Fingers>() = {}; });
    return enginePart<Fingers>();
}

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
    const int real = touchCountWithOutSimu();
    if (index < real) return TouchEx(device().GetTouch(index));
    if (index >= touchCount())
        throw ArgumentOutOfRangeException("index", "there is no touch " + std::to_string(index));
    TouchEx touch(fingers().simulated[static_cast<std::size_t>(index - real)]);
    touch.fingerId = firstSimulatedFinger - index;
    return touch;
}

std::vector<TouchEx> InputEx::touches() {
    std::vector<TouchEx> all;
    for (int i = 0; i < touchCount(); ++i) all.push_back(GetTouch(i));
    return all;
}

void InputEx::SetSimuTouches(std::vector<SimuTouch> touches) { fingers().simulated = std::move(touches); }

int InputEx::MouseControlledTouchFingerId() { return fingers().mouseControlled; }
void InputEx::SetMouseControlledTouch(const Touch& touch) { fingers().mouseControlled = touch.fingerId; }
void InputEx::ClearMouseControlledTouch() { fingers().mouseControlled = noFinger; }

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
