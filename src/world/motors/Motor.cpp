/*
 * Runs a flight to one destination, which may be a node that moves. Fly sets the course and the
 * time, and Update spends the time and leaves the movement to OnMove. When no time is left, the
 * children are stopped, then the callback is called, then OnFinishMove runs. Each of these steps
 * is skipped if an earlier one has started a new flight or removed the motor.
 */
#include "world/motors/Motor.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "host/FrameClock.h"

using namespace OmbraEngine;

constinit TypeInfo Motor::Type{describe<Motor, ScriptBehaviour, EndsWithEffect>("Motor")};

void Motor::aim(Vector3 from, Vector3 destPos, float duration) {
    beginFlight(duration, duration);
    m_course.from = from;
    m_course.dest = nullptr;
    m_course.lastDestPos = destPos;
}

void Motor::Fly(Vector3 from, Vector3 destPos, float duration, LuaRegistryRef onArrive) {
    aim(from, destPos, duration);
    m_course.onArrive = std::move(onArrive);
    OnParamReady();
}

void Motor::Fly(Vector3 from, Transform* dest, float duration, LuaRegistryRef onArrive) {
    if (isNull(dest)) { // it goes on to where it was bound, in the time that it had left
        const float left = timeLeft();
        aim(from, m_course.lastDestPos, duration);
        // Replaces the full time that aim has set. With a duration of 2 and 0.5 left from before,
        // the flight starts at 0.75 of its course.
        beginFlight(duration, left);
        m_course.onArrive = std::move(onArrive);
        return Log::error("Fly dest must be non-null or KZ.Vector3");
    }
    Fly(from, dest->position(), duration, std::move(onArrive));
    // Set last, because aim clears it. OnParamReady has run by then and knows just the position.
    m_course.dest = dest;
}

Vector3 Motor::GetDestPos() {
    // Stored at each call, so that the flight goes on to the last known place once the node is
    // gone.
    if (m_course.dest) m_course.lastDestPos = m_course.dest->position();
    return m_course.lastDestPos;
}

void Motor::Update() {
    if (hasArrived()) return;
    const Step step = spend(FrameClock::DeltaTime);
    // A flight without duration gives NaN, and a frame without time a share of 0. Neither moves
    // the node.
    if (std::isfinite(step.normalizedTime) && step.normalizedDeltaTime > 0)
        OnMove(step.normalizedDeltaTime, step.normalizedTime);
    if (timeLeft() > 0) return;
    // Marked before the callbacks, so that a Fly from within one can clear the mark for its own
    // flight.
    arrive();
    if (stopChildren() && callOnce(m_course.onArrive)) OnFinishMove();
}

bool Motor::stopChildren() {
    // Goes through a copy, because a child's Stop may add, move or destroy children.
    for (const Ref<SceneNode>& child : std::vector(transform()->children())) {
        const auto stop = [&] {
            child->SendMessage("Stop", nullptr, SendMessageOptions::DontRequireReceiver);
        };
        if (child && !survives([&] { guarded("at the end of a flight", stop); })) return false;
    }
    return true;
}
