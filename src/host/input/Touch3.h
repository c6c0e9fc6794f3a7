#pragma once

#include "host/input/TouchEx.h"

// A button of the mouse, seen as a finger: the left, the right and the middle one have the ids -1, -2 and -3.
struct MouseTouch {
    int fingerId = 0;
    OmbraEngine::Vector2 position;
    OmbraEngine::TouchPhase phase = OmbraEngine::TouchPhase::Ended;

    static constexpr int buttonCount = 3, left = -1, right = -2, middle = -3;
    static std::optional<MouseTouch>
    ofButton(int button); // none unless it is down, or was let go in this frame
};

// A pointer of any kind: a finger, a simulated one, or a button of the mouse.
struct Touch3 : TouchEx {
    explicit Touch3(const TouchEx& finger) : TouchEx(finger) {}
    explicit Touch3(const MouseTouch& button = {});

    bool isMoushTouch = false;
    bool isUITouch = false; // never meant for the world
};
