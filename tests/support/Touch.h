#pragma once

#include "engine/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/StandaloneInputModule.h"

// A finger on the screen of the running engine. Each of these plays the frames that it needs.
//
//     addEventSystem(); // a running game has one
//     tap(button);
//     drag(list, {0, 120});
namespace Touching {

using OmbraEngine::SceneNode;
using OmbraEngine::TouchPhase;
using OmbraEngine::Vector2;

inline constexpr float touchFrameSeconds = 0.02f;

inline void playFrames(int count) {
    while (count-- > 0) OmbraEngine::Engine::current().Step(touchFrameSeconds);
}

inline OmbraEngine::EventSystems::EventSystem* addEventSystem() {
    SceneNode* node = SceneNode::Create("EventSystem");
    return node->AddComponent<OmbraEngine::EventSystems::StandaloneInputModule>()->eventSystem();
}

// The middle of its rectangle, after a frame in which what is new is laid out and can be hit from then on.
inline Vector2 middleOf(const SceneNode* node) {
    using namespace OmbraEngine;
    playFrames(1);
    const RectTransform* rectangle = node->GetComponent<RectTransform>();
    if (!rectangle) throw ArgumentException(node->ToString() + " has no rectangle to touch");
    const Vector2 middle = rectangle->rect().center();
    const Canvas* canvas = Canvas::of(*node);
    return RectTransformUtility::WorldToScreenPoint(canvas && !canvas->isOverlay() ? canvas->worldCamera()
                                                                                   : nullptr,
                                                    rectangle->TransformPoint({middle.x, middle.y, 0}));
}

// One frame, with the finger there.
inline void touch(Vector2 point, TouchPhase phase, int fingerId = 0) {
    OmbraEngine::Engine& engine = OmbraEngine::Engine::current();
    engine.input.setTouches({{.fingerId = fingerId, .position = point, .phase = phase}});
    engine.Step(touchFrameSeconds);
}

inline void tap(Vector2 point) {
    touch(point, TouchPhase::Began);
    touch(point, TouchPhase::Ended);
}
inline void tap(const SceneNode* node) { tap(middleOf(node)); }

// Presses, moves by so many pixels in equal steps, and lets go in the frame after the last of them.
inline void drag(Vector2 from, Vector2 by, int steps = 4) {
    touch(from, TouchPhase::Began);
    for (int step = 1; step <= steps; ++step)
        touch(from + by * (static_cast<float>(step) / static_cast<float>(steps)), TouchPhase::Moved);
    touch(from + by, TouchPhase::Ended);
}
inline void drag(const SceneNode* node, Vector2 by, int steps = 4) { drag(middleOf(node), by, steps); }

} // namespace Touching

using namespace Touching;
