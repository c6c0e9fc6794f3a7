/*
 * Fades a renderer's colour frame by frame in a routine, mixing in just the chosen channels. With
 * a duration of 0 the loop does not run, so callers must use apply themselves.
 */
#include "ui/graphics/ColorTween.h"

#include "engine/Engine.h"

namespace OmbraEngine::UI {

void ColorTween::apply(Color& tint, float progress) const {
    const Color now = lerp(from, to, progress);
    tint = (useRGB ? now : tint).withAlpha(useAlpha ? now.a : tint.a);
}

Routine ColorTween::play(ColorTween tween, Weak<CanvasRenderer> renderer) {
    for (float elapsed = 0; elapsed < tween.duration;) {
        co_await nextFrame();
        // The renderer may have been destroyed during the wait.
        if (!renderer) co_return;
        const Time& time = Engine::current().time;
        elapsed += tween.ignoreTimeScale ? time.unscaledDeltaTime : time.deltaTime;
        tween.apply(renderer->color, elapsed / tween.duration);
    }
}

} // namespace OmbraEngine::UI
