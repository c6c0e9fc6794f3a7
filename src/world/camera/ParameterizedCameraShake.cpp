/*
 * Moves and turns its node's local pose in Update, from a single shake record that a start fills
 * in. A stop doesn't end the shake but notes the time, and from then on the strength halves with
 * each half-life. When both position and rotation have sunk to their thresholds, finish puts the
 * pose back to zero and disables the component, which the next start enables again.
 */
#include "world/camera/ParameterizedCameraShake.h"

#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "util/object/Field.h"

using namespace OmbraEngine;

constinit TypeInfo ParameterizedCameraShake::Type{
    describe<ParameterizedCameraShake, ScriptBehaviour>("ParameterizedCameraShake")};

static float GetRandomFactor() { return Random::Range(0.5f, 2.0f); }

std::span<const Field> ParameterizedCameraShake::fields() {
    using S = ParameterizedCameraShake;
    static constexpr Field all[]{
        stored<&S::m_positionFinishThreshold>("m_positionFinishThreshold"),
        stored<&S::m_eulerFinishThreshold>("m_eulerFinishThreshold"),
        stored<&S::m_rotationFinishThreshold>("m_rotationFinishThreshold"),
    };
    return all;
}

void ParameterizedCameraShake::StartLinearShake(float frequency, float phaseBias,
                                                Vector3 positionMagnitudeVec, Vector3 eulerMagnitudeVec) {
    // The fade compares plain numbers with the thresholds, so the lengths of the vectors stand in
    // for them there.
    begin(ShakeType::Linear, frequency, positionMagnitudeVec.length(), eulerMagnitudeVec.length());
    m_shake.linear = {phaseBias, positionMagnitudeVec, eulerMagnitudeVec};
}

void ParameterizedCameraShake::StartRandomShake(float frequency, float positionMagnitude,
                                                float rotationMagnitude) {
    begin(ShakeType::Random, frequency, positionMagnitude, rotationMagnitude);
    // This lies before any clock time from 0 on, so the first Update draws a pose at once.
    m_shake.random.curStepFinishTime = -1;
}

void ParameterizedCameraShake::begin(ShakeType type, float frequency, float positionMagnitude,
                                     float rotationMagnitude) {
    setEnabled(true);
    m_shake.type = type;
    m_shake.frequency = frequency;
    m_shake.positionMagnitude = positionMagnitude;
    m_shake.rotationMagnitude = rotationMagnitude;
    m_shake.startTime = Engine::current().time.time;
    // Otherwise a start during a fade would take over the old stop time and be faded from its
    // first frame.
    m_shake.stopTime.reset();
}

float ParameterizedCameraShake::fadeOut(ShakeType type, float halfLife) {
    if (m_shake.type != type || m_shake.stopTime) return 0;
    const bool canFade = std::isfinite(m_shake.positionMagnitude) && std::isfinite(m_shake.rotationMagnitude);
    // Written as a negation so that a NaN half-life ends the shake too. So does a frequency of 0
    // with a ratio, as its half period is infinite. A magnitude that isn't finite would never sink
    // to its threshold.
    if (!(canFade && halfLife > 0 && std::isfinite(halfLife))) {
        finish();
        return 0;
    }
    m_shake.halfLife = halfLife;
    m_shake.stopTime = Engine::current().time.time;
    // The longer of the two, because Update waits for both.
    return std::fmax(
        CalcAttenuationFinishTime(m_shake.positionMagnitude, m_positionFinishThreshold, halfLife),
        CalcAttenuationFinishTime(m_shake.rotationMagnitude, rotationThreshold(), halfLife));
}

float ParameterizedCameraShake::CalcAttenuationFinishTime(float magnitude, float threshold, float halfLife) {
    // From 0.16 down to 0.01 takes log2(16) = 4 halvings, so 2 seconds with a half-life of 0.5.
    return magnitude <= threshold ? 0 : halfLife * std::log2(magnitude / threshold);
}

float ParameterizedCameraShake::rotationThreshold() const {
    return m_shake.type == ShakeType::Linear ? m_eulerFinishThreshold : m_rotationFinishThreshold;
}

void ParameterizedCameraShake::Update() {
    if (m_shake.type == ShakeType::None) return;
    const double now = Engine::current().time.time;
    // One half-life after the stop this is 0.5, after two 0.25. The times are subtracted as
    // doubles, so that a long-running clock costs no precision.
    const float strength =
        m_shake.stopTime ? std::exp2(float(*m_shake.stopTime - now) / m_shake.halfLife) : 1;
    if (m_shake.stopTime && strength * m_shake.positionMagnitude <= m_positionFinishThreshold &&
        strength * m_shake.rotationMagnitude <= rotationThreshold())
        finish();
    else if (m_shake.type == ShakeType::Linear)
        swing(now, strength);
    else
        wander(now, strength);
}

void ParameterizedCameraShake::swing(double now, float strength) {
    const LinearShakeState& linear = m_shake.linear;
    // With frequency 2 and no bias the shake starts at its full magnitude, and 0.25 seconds later,
    // after half a turn, stands at the opposite end.
    const double turns = (now - m_shake.startTime) * m_shake.frequency;
    const float wave = strength * float(std::cos(toRadians(linear.phaseBias) + turns * 2 * std::numbers::pi));
    transform()->setLocalPosition(linear.positionMagnitudeVec * wave);
    transform()->setLocalEulerAngles(linear.eulerMagnitudeVec * wave);
}

// Eases towards a pose drawn by chance, and draws the next when the time for this one is over.
void ParameterizedCameraShake::wander(double now, float strength) {
    RandomShakeState& step = m_shake.random;
    if (now >= step.curStepFinishTime) {
        // Frequency 2 has a half period of 0.25 seconds, so a step lasts between 0.125 and 0.5.
        step.curStepTimeSpan = halfPeriod() * GetRandomFactor();
        step.curStepFinishTime = now + step.curStepTimeSpan;
        // The fade enters when a pose is drawn, so a step under way keeps its goal. The factor
        // lets a pose reach up to twice the magnitude.
        const float reach = strength * m_shake.positionMagnitude * GetRandomFactor();
        const float angle = strength * m_shake.rotationMagnitude * GetRandomFactor();
        step.nextPosition = Random::insideUnitSphere() * reach;
        step.nextRotation = Quaternion::AngleAxis(angle, Random::insideUnitSphere().normalized());
    }
    Transform& own = *transform();
    // The velocity is kept in the step record across draws, so a new goal bends the movement
    // instead of restarting it.
    own.setLocalPosition(smoothDamp(own.localPosition(), step.nextPosition, step.positionSmoothVelocity,
                                    step.curStepTimeSpan, Engine::current().time.deltaTime));
    // Runs from 0 at the draw to 1 at the end of the step. It is applied to the rotation reached
    // so far, so the turn speeds up and arrives by the end.
    const float done = 1 - float(step.curStepFinishTime - now) / step.curStepTimeSpan;
    own.setLocalRotation(Quaternion::Slerp(own.localRotation(), step.nextRotation, done));
}

void ParameterizedCameraShake::finish() {
    m_shake.type = ShakeType::None;
    // Clears the smoothing velocity, which would otherwise push the next random shake.
    m_shake.random = {};
    transform()->setLocalPosition({});
    transform()->setLocalRotation(Quaternion::identity());
    setEnabled(false);
}
