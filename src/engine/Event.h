#pragma once

#include "engine/KeyCode.h"

#include <string>

class TypeInfo;

namespace OmbraEngine {

enum class EventType { KeyDown, ValidateCommand, ExecuteCommand };

// What a text field hears of the keyboard: a key, a typed character, or a command of the system's menu. One
// with none of them says that the input method's text has changed.
struct Event {
    static TypeInfo Type;

    EventType type = EventType::KeyDown;
    KeyCode keyCode = KeyCode::None;
    char16_t character = 0;
    bool shift = false, control = false, alt = false;
    std::string commandName; // "SelectAll"
};

} // namespace OmbraEngine
