/*
 * Carries a node along several points, with the time shared out by the length of the legs. Fly
 * plans at which share of the duration each point is due, and move first reports the points that
 * are due and then heads for the next one. finish calls the closing callbacks and stops the
 * effect, and after the stay cleanUp calls the last one. Any callback may replace m_run by a new
 * flight, so the code leaves off as soon as survives, or a method built on it, says false.
 */
#include "world/motors/MultiPointMotor.h"

#include "effects/motion/FxMotorController.h"
#include "engine/Log.h"
#include "host/FrameClock.h"
#include "host/lua/Callback.h"
#include "host/scene/KZOmbraHelper.h"
#include "world/Facing.h"

using namespace OmbraEngine;

constinit TypeInfo MultiPointMotor::Type{
    describe<MultiPointMotor, ScriptBehaviour, EndsWithEffect>("MultiPointMotor")};

void MultiPointMotor::Fly(Flight flight) {
    // Without points no time is left, so the next Update goes straight to the end.
    beginFlight(flight.duration, flight.points.empty() ? 0 : flight.duration);
    m_run = Run{std::move(flight), {}};
    if (m_run.points.empty()) return Log::error("Fly destPosArr must be non-null");

    const float length = planArrivals();
    transform()->setLocalPosition(m_run.from);
    updateFixedRadius();
    if (FxMotorController* animation = controller();
        animation && !survives([&] { animation->setTotalDistance(length); }))
        return;
    // Places the node's gaze on the first target without moving it. A flight without duration
    // would divide by zero there, so it finishes within this call and skips the stay.
    if (m_run.duration > 0)
        move(0, 0);
    else if (finish())
        cleanUp();
}

void MultiPointMotor::Update() {
    float dt = FrameClock::DeltaTime;
    if (!hasArrived()) {
        const Step step = spend(dt);
        if (!move(step.normalizedDeltaTime, step.normalizedTime) || timeLeft() > 0 || !finish()) return;
        // What the flight didn't need counts towards the stay: with 0.1 left and a dt of 0.3, the
        // stay is shortened by 0.2.
        dt -= step.seconds;
    }
    if (m_run.isCleaned) return;
    m_run.stayTime -= dt;
    if (!(m_run.stayTime > 0)) cleanUp();
}

// ---- The way

Vector3 MultiPointMotor::placeOf(std::size_t point) const {
    const auto& [position, node] = m_run.points[point];
    return node ? KZOmbraHelper::ConvertToLocalPos(m_run.referenceObj.get(), node->position()) : position;
}

float MultiPointMotor::planArrivals() {
    float length = 0;
    for (std::size_t i = 0; i < m_run.points.size(); ++i) {
        // Keeps the place at the start. It is what placeOf falls back to if the node goes away
        // later.
        m_run.points[i].position = placeOf(i);
        length +=
            distanceBetween(i == 0 ? m_run.from : m_run.points[i - 1].position, m_run.points[i].position);
        m_run.arrivals.push_back(length);
    }
    // If all points lie at the start, this avoids a division by zero. Their arrivals are then 0,
    // and they are passed at once.
    if (!(length > 0)) length = 1;
    // Legs of 3 and 1 give sums of 3 and 4, and so arrivals of 0.75 and 1.
    for (float& arrival : m_run.arrivals) arrival /= length;
    return length;
}

void MultiPointMotor::updateFixedRadius() {
    // After the last point the radius stays as it was, because move still needs it to hold the
    // distance.
    if (m_run.nextPoint == m_run.points.size()) return;
    const bool isLast = m_run.nextPoint + 1 == m_run.points.size();
    // On a last leg of 4, a stop distance of 1 is kept as it is, while one of 3 is cut to 2. Other
    // points are flown to without a gap.
    m_run.fixedRadius = std::fmin(distanceBetween(transform()->localPosition(), placeOf(m_run.nextPoint)) / 2,
                                  isLast ? m_run.stopDistance : 0);
}

// These three say whether the flight is still the same.
bool MultiPointMotor::passPoints(float normalizedTime) {
    // A loop, since a long frame may pass several points, and each is reported in turn.
    while (m_run.nextPoint < m_run.points.size() && !(normalizedTime < m_run.arrivals[m_run.nextPoint])) {
        // Counted before the callback, which gives numbers from 1.
        const std::size_t number = ++m_run.nextPoint;
        if (!survives([&] { LuaInterface::callBack(m_run.onArrivePoint, sceneNode(), number); }))
            return false;
        updateFixedRadius();
    }
    return true;
}

bool MultiPointMotor::move(float normalizedDeltaTime, float normalizedTime) {
    if (m_run.points.empty()) return true;
    if (!passPoints(normalizedTime)) return false;
    Transform& body = *transform();
    const Vector3 position = body.localPosition();
    if (m_run.nextPoint == m_run.points.size()) {
        const Vector3 last = placeOf(m_run.nextPoint - 1);
        // Holds the distance on the side it came from, and follows the last point if that moves.
        body.setLocalPosition(last + (position - last).normalized() * m_run.fixedRadius);
        return true;
    }

    const Vector3 target = placeOf(m_run.nextPoint), way = target - position;
    // With a step of 0.1 that ends at 0.35 and an arrival at 0.75, 0.5 was left, so the share is
    // 0.2. passPoints has removed the arrivals that are due, so the divisor is above zero.
    const float share =
        normalizedDeltaTime / (normalizedDeltaTime + (m_run.arrivals[m_run.nextPoint] - normalizedTime));
    body.setLocalPosition(position + way.normalized() * ((way.length() - m_run.fixedRadius) * share));
    Facing::turnLocally(body, target - body.localPosition());
    FxMotorController* animation = controller();
    return !animation || survives([&] { animation->setProgress(normalizedTime); });
}

// ---- The end

// The clean-up waits for the end of the stay, unless a callback has ended the flight.
bool MultiPointMotor::finish() {
    arrive();
    // Taken before the callbacks, which may end the effect or hand its player on.
    const Arrival arrival(*this);
    // Moved out of m_run, so that a new flight started by a callback can't overwrite it before it
    // is called.
    LuaRegistryRef onCleanup = std::move(m_run.onCleanup);
    // Infinity passes the points that are left, such as those of a flight without duration. The
    // first step that ends the flight keeps the later ones from running.
    const bool isOver = !passPoints(std::numeric_limits<float>::infinity()) || !callOnce(m_run.onFinish) ||
                        !survives([&] { m_run.effect.StopPlay(); });
    if (isOver) {
        arrival.tell(onCleanup);
    } else {
        m_run.onArrivePoint = {};
        m_run.onCleanup = std::move(onCleanup);
    }
    return !isOver;
}

void MultiPointMotor::cleanUp() {
    // The run is emptied and marked before the callback, so that a Fly from within it starts on a
    // clean state that nothing here touches afterwards.
    Run over = std::exchange<Run>(m_run, {});
    m_run.isCleaned = true;
    callOnce(over.onCleanup);
}

// Null once the effect's life is over, so the animation of a player that serves another effect
// isn't driven.
FxMotorController* MultiPointMotor::controller() const {
    const FxOne* player = m_run.effect.player();
    return player && player->mFx ? player->mFx->GetComponent<FxMotorController>() : nullptr;
}
