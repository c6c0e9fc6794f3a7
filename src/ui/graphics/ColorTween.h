#pragma once

#include "engine/Routine.h"
#include "engine/ui/CanvasRenderer.h"

namespace OmbraEngine::UI {

// Takes the tint of a canvas renderer evenly from one colour to another.
struct ColorTween {
    Color from, to;
    float duration; // in seconds
    bool ignoreTimeScale, useAlpha, useRGB;

    void apply(Color& tint, float progress) const; // the other channels stay
    static Routine play(ColorTween tween, Weak<CanvasRenderer> renderer);
};

} // namespace OmbraEngine::UI
