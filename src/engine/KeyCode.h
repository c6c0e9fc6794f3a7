#pragma once

#include <optional>
#include <string_view>

namespace OmbraEngine {

// A key that stands for an ASCII character has that character's code.
// clang-format off
enum class KeyCode {
    None, Backspace = 8, Tab, Return = 13, Pause = 19, Escape = 27, Space = 32,
    Quote = 39, Comma = 44, Minus, Period, Slash,
    Number0, Number1, Number2, Number3, Number4, Number5, Number6, Number7, Number8, Number9,
    Semicolon = 59, Equals = 61, LeftBracket = 91, Backslash, RightBracket, BackQuote = 96,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Delete = 127,
    Keypad0 = 256, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
    KeypadPeriod, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, Enter, // that of the keypad
    Up = 273, Down, Right, Left, Insert, Home, End, PageUp, PageDown,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, F13, F14, F15,
    Numlock = 300, CapsLock, ScrollLock, RightShift, LeftShift, RightCtrl, LeftCtrl, RightAlt, LeftAlt,
};
// clang-format on

std::optional<KeyCode> keyNamed(std::string_view name); // "a", "left shift", "[0]" of the keypad

} // namespace OmbraEngine
