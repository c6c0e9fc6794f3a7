#pragma once

#include "engine/Engine.h"
#include "engine/KeyCode.h"

#include <initializer_list>
#include <string_view>

// The player at his keyboard. Each of these is followed by a frame.
namespace Keyboard {

inline void playFrame() { OmbraEngine::Engine::current().Step(1.0f / 60); }

// Strikes a key while these others are held. Return types a line feed too.
inline void press(OmbraEngine::KeyCode key, std::initializer_list<OmbraEngine::KeyCode> held = {}) {
    OmbraEngine::Input& input = OmbraEngine::Engine::current().input;
    for (const auto modifier : held) input.pressKey(modifier);
    input.pressKey(key);
    if (key == OmbraEngine::KeyCode::Return) input.type("\n");
    playFrame();
    input.releaseKey(key);
    for (const auto modifier : held) input.releaseKey(modifier);
}

inline void type(std::string_view text) {
    OmbraEngine::Engine::current().input.type(text);
    playFrame();
}

inline void compose(std::string_view text) {
    OmbraEngine::Engine::current().input.compose(text);
    playFrame();
}

} // namespace Keyboard
