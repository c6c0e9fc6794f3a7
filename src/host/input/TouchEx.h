#pragma once

#include "engine/Input.h"

// A finger that a script or the finger simulation makes up.
struct SimuTouch {
    static TypeInfo Type;

    int fingerId = 0;
    OmbraEngine::Vector2 position;
    OmbraEngine::Vector2 deltaPosition;
    float deltaTime = 0;
    int tapCount = 0;
    OmbraEngine::TouchPhase phase = OmbraEngine::TouchPhase::Began;
};

// A touch that is real or simulated.
struct TouchEx : OmbraEngine::Touch {
    static TypeInfo Type;

    TouchEx() = default;
    explicit TouchEx(const Touch& real) : Touch(real) {}
    explicit TouchEx(const SimuTouch& simulated);

    bool isSimuTouch = false;
};
