#include "world/motors/FlightBehaviour.h"

#include "engine/SceneNode.h"
#include "host/lua/Callback.h"

void FlightBehaviour::beginFlight(float duration, float left) {
    checkAlive();
    m_timing = Timing{m_timing.flights + 1, duration, left, false};
}

void FlightBehaviour::endWithEffect() {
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
