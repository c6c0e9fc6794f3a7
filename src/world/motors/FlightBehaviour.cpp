#include "world/motors/FlightBehaviour.h"

#include "engine/SceneNode.h"
#include "host/lua/Callback.h"

void FlightBehaviour::beginFlight(float duration, float left) {
    checkAlive();
    m_timing = Timing{m_timing.flights + 1, duration, left, false, m_timing.endedEffects};
}

void FlightBehaviour::endWithEffect() {
    ++m_timing.endedEffects;
    beginFlight(0, 0);
    arrive();
    letGo();
}

FlightBehaviour::Step FlightBehaviour::spend(float dt) {
    const float seconds = std::fmin(dt, m_timing.left), duration = m_timing.duration;
    m_timing.left -= seconds;
    return {seconds, seconds / duration, (duration - m_timing.left) / duration};
}

bool FlightBehaviour::callOnce(LuaRegistryRef& callback) {
    return survives([&] { LuaInterface::callBack(std::exchange(callback, {}), sceneNode()); });
}

void FlightBehaviour::Arrival::tell(const LuaRegistryRef& callback) const {
    const bool isThere = !m_motor->hasLeft() && m_motor->m_timing.endedEffects == m_effects;
    LuaInterface::callBack(callback, isThere ? m_motor->sceneNode() : nullptr);
}
