#pragma once

// clang-format off
enum class EaseType {
    easeInQuad, easeOutQuad, easeInOutQuad,
    easeInCubic, easeOutCubic, easeInOutCubic,
    easeInQuart, easeOutQuart, easeInOutQuart,
    easeInQuint, easeOutQuint, easeInOutQuint,
    easeInSine, easeOutSine, easeInOutSine,
    easeInExpo, easeOutExpo, easeInOutExpo,
    easeInCirc, easeOutCirc, easeInOutCirc,
    linear, spring, bounce,
    easeInBack, easeOutBack, easeInOutBack,
    elastic, punch
};
// clang-format on

// How much of the way is done after that much of the time. Each curve is exactly 0 at 0, and exactly 1 from 1
// on; but a punch, which swings towards its target, ends where it began.
float ease(EaseType curve, float time);
