/*
 * Works out from this frame's touch and the last one where a pointer began, where it ended and
 * whether it has moved. Update relies on Switch having put the previous touch into LastTouch.
 */
#include "host/input/TouchState.h"

#include "engine/Engine.h"

using namespace OmbraEngine;

void TouchState::Update() {
    if (ThisTouch.phase == TouchPhase::Began) BeginTouchTime = Engine::current().time.time;
    if (ThisTouch.phase == TouchPhase::Ended) EndTouch = ThisTouch;

    // A finger that is met without its Began phase also starts afresh here, so that its distance
    // is not measured from another finger's start.
    if (ThisTouch.phase == TouchPhase::Began || LastTouch.isOver() ||
        LastTouch.fingerId != ThisTouch.fingerId) {
        BeginTouch = ThisTouch;
        HasMoved = false;
        LastTouch.position = ThisTouch.position; // the way from another finger is no move
    } else if (!HasMoved && (ThisTouch.phase == TouchPhase::Moved || ThisTouch.phase == TouchPhase::Ended)) {
        HasMoved = CheckMoveDistanceThredshold(BeginTouch.position, ThisTouch.position);
    }
}

bool TouchState::IsPhaseChanged() const {
    return ThisTouch.phase == TouchPhase::Began || ThisTouch.phase != LastTouch.phase;
}

bool TouchState::CheckMoveDistanceThredshold(Vector2 ptOrigin, Vector2 ptPos) {
    constexpr float pixels = 12, atDpi = 250;
    const float dpi = Engine::current().screen.dpi;
    // The limit grows with the density: 12 pixels at 250 dpi, 24 at 500. A density of 0 gives the
    // plain 12.
    return distanceBetween(ptOrigin, ptPos) >= (dpi == 0 ? pixels : dpi * pixels / atDpi);
}
