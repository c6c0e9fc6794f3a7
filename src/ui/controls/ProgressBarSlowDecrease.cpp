/*
 * Lets the background slider trail a falling foreground slider. Start takes the first reference
 * value; after that Update compares the foreground with the frame before, and a fall leads from a
 * waiting time to a slide, which SetDecreaseFinish ends by clearing both states.
 */
#include "ui/controls/ProgressBarSlowDecrease.h"

#include "engine/Engine.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo ProgressBarSlowDecrease::Type{
    describe<ProgressBarSlowDecrease, ScriptBehaviour>("ProgressBarSlowDecrease")};

std::span<const Field> ProgressBarSlowDecrease::fields() {
    static constexpr Field all[]{
        stored<&ProgressBarSlowDecrease::foreground>("foreground"),
        stored<&ProgressBarSlowDecrease::background>("background"),
        stored<&ProgressBarSlowDecrease::delay>("delay"),
        stored<&ProgressBarSlowDecrease::velocity>("velocity"),
    };
    return all;
}

void ProgressBarSlowDecrease::SetDecreaseFinish() {
    m_triggerTime.reset();
    m_inDecresing = false;
    if (foreground && background) background->setValue(foreground->value());
}

void ProgressBarSlowDecrease::Start() {
    if (foreground) m_cachedAmount = foreground->value();
}

void ProgressBarSlowDecrease::Update() {
    if (!foreground || !background) return;
    const Time& time = Engine::current().time;
    const float amount = foreground->value();
    // The exchange stands left of the && so that it runs in each frame that gets here; a further
    // fall during the wait does not restart the delay.
    if (amount < std::exchange(m_cachedAmount, amount) && !m_triggerTime) m_triggerTime = time.time;
    if (m_triggerTime && time.time - *m_triggerTime > delay) m_inDecresing = true;
    if (!m_inDecresing) return;
    background->setValue(std::max(background->value() - velocity * time.deltaTime, amount));
    if (background && background->value() <= amount) SetDecreaseFinish(); // a listener may have destroyed it
}
