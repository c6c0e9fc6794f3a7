#include "host/input/InputEx.h"

#include "engine/Engine.h"
#include "host/StopGameCleaner.h"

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
