/*
 * Keeps the time of a flight and finds out whether a callback has ended it. beginFlight gives each
 * flight a new number, spend uses up its time, and survives compares the numbers around a
 * callback. Arrival notes node and effect before the last callbacks run, so that tell can judge
 * later what became of them.
 */
#include "world/motors/FlightBehaviour.h"

#include "effects/FxCacheMan.h"
#include "engine/SceneNode.h"
#include "host/lua/Callback.h"

void FlightBehaviour::beginFlight(float duration, float left) {
    checkAlive();
    m_timing = Timing{m_timing.flights + 1, duration, left, false};
}

void FlightBehaviour::endWithEffect() {
    // The new number makes a callback that is still running see its flight as over. The callbacks
    // are then dropped without being called.
    beginFlight(0, 0);
    arrive();
    letGo();
}

FlightBehaviour::Step FlightBehaviour::spend(float dt) {
    // With a duration of 2, 0.5 left and a dt of 0.8, the step is 0.5 seconds, a share of 0.25,
    // and the time reaches 1.
    const float seconds = std::fmin(dt, m_timing.left), duration = m_timing.duration;
    m_timing.left -= seconds;
    return {seconds, seconds / duration, (duration - m_timing.left) / duration};
}

bool FlightBehaviour::callOnce(LuaRegistryRef& callback) {
    // The field is emptied before the call, so a callback stored by a new flight from within isn't
    // wiped.
    return survives([&] { LuaInterface::callBack(std::exchange(callback, {}), sceneNode()); });
}

FlightBehaviour::Arrival::Arrival(const FlightBehaviour& motor) : m_node(motor.sceneNode()) {
    if (FxOne* player = FxOne::of(*m_node); player && player->isLent()) m_effect = EffectLife(*player);
}

void FlightBehaviour::Arrival::tell(const LuaRegistryRef& callback) const {
    const auto player = [this] { return m_node ? FxOne::of(*m_node) : nullptr; };
    const bool hasEnded = m_effect && !m_effect->player();
    const bool servesAnother = hasEnded && player() && player()->isLent();
    LuaInterface::callBack(callback, servesAnother ? nullptr : m_node.get());
    // What the script has done to an idle player must not reach the next effect.
    if (hasEnded && player() && !player()->isLent()) FxCacheMan::Instance().GiveBack(*player());
}
