#pragma once

#include "effects/EffectLife.h"
#include "effects/EndsWithEffect.h"
#include "engine/ScriptBehaviour.h"
#include "host/lua/LuaRegistryRef.h"
#include "util/math/Vector.h"

// What all motors have in common: a flight that takes a given time. Any callback may start the motor anew or
// destroy it, and then nothing more of the old flight runs but its clean-up, if it had arrived.
class FlightBehaviour : public OmbraEngine::ScriptBehaviour, public EndsWithEffect {
public:
    using LuaRegistryRef = LuaInterface::LuaRegistryRef;
    using Vector3 = OmbraEngine::Vector3;

    void endWithEffect() override;

protected:
    struct Step {
        float seconds;
        float normalizedDeltaTime, normalizedTime; // as shares of the whole flight; NaN when it takes no time
    };

    void beginFlight(float duration, float left);
    Step spend(float dt); // no more than is left
    float timeLeft() const { return m_timing.left; }
    bool hasArrived() const { return m_timing.hasArrived; }
    void arrive() { m_timing.hasArrived = true; }

    // Both say whether the flight still is the same afterwards. A callback gets the motor's node.
    template <class Work> bool survives(Work work) {
        const unsigned flight = m_timing.flights;
        work();
        return flight == m_timing.flights && !hasLeft();
    }
    bool callOnce(LuaRegistryRef& callback);

    // For what a flight that has arrived tells in any case, whatever its other callbacks did. The node is nil
    // if it has gone since then, or serves another effect by now.
    class Arrival {
    public:
        explicit Arrival(const FlightBehaviour& motor);
        void tell(const LuaRegistryRef& callback) const;

    private:
        Weak<OmbraEngine::SceneNode> m_node;
        std::optional<EffectLife> m_effect; // of a pool, that the node is a part of
    };

private:
    struct Timing {
        unsigned flights = 0;
        float duration = 0, left = 0;
        bool hasArrived = false; // a motor that nobody starts arrives in its first frame
    };
    NotCopied<Timing> m_timing;
};
