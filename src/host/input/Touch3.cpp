/*
 * Turns the state of a mouse button into a pointer like a finger, so that both can be handled
 * alike.
 */
#include "host/input/Touch3.h"

#include "host/input/InputEx.h"

using OmbraEngine::TouchPhase;

std::optional<MouseTouch> MouseTouch::ofButton(int button) {
    const bool down = InputEx::GetMouseButtonDown(button), up = InputEx::GetMouseButtonUp(button);
    if (!down && !up && !InputEx::GetMouseButton(button)) return std::nullopt;
    // Button 1 gets the id -1 - 1 = -2. If a button went down and up in the same frame, Began
    // wins.
    return MouseTouch{left - button, InputEx::mousePosition(),
                      down ? TouchPhase::Began
                      : up ? TouchPhase::Ended
                           : TouchPhase::Moved};
}

Touch3::Touch3(const MouseTouch& button)
    : isMoushTouch(true), isUITouch(button.fingerId == MouseTouch::middle) {
    fingerId = button.fingerId;
    position = button.position;
    phase = button.phase;
}
