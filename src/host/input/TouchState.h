#pragma once

#include "host/input/Touch3.h"

// Follows one pointer from frame to frame. In each: Switch, set ThisTouch, Update. It begins with touches
// that have ended.
struct TouchState {
    Touch3 ThisTouch, LastTouch;
    Touch3 BeginTouch; // in another phase than Began when the state has met it on its way
    Touch3 EndTouch;
    double BeginTouchTime = 0;
    bool HasMoved = false; // far enough not to be a tap

    void Switch() { std::swap(ThisTouch, LastTouch); }
    void Update();
    bool IsPhaseChanged() const;
    OmbraEngine::Vector2 move() const { return ThisTouch.position - LastTouch.position; }

    static bool CheckMoveDistanceThredshold(OmbraEngine::Vector2 ptOrigin, OmbraEngine::Vector2 ptPos);
};
