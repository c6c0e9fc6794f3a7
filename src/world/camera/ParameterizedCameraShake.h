#pragma once

#include "engine/ScriptBehaviour.h"

// Shakes the local pose of its node, which should be one of its own: at the end that pose is zero. A shake
// goes on until it is told to fade out.
class ParameterizedCameraShake final : public OmbraEngine::ScriptBehaviour {
public:
    using Vector3 = OmbraEngine::Vector3;

    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    // A start replaces whatever runs. A linear shake is a cosine wave, shifted by the bias in degrees.
    void StartLinearShake(float frequency, float phaseBias, Vector3 positionMagnitudeVec,
                          Vector3 eulerMagnitudeVec);
    void StartRandomShake(float frequency, float positionMagnitude, float rotationMagnitude);

    // Each gives the seconds until the end; 0 when no such shake runs, or it is fading already. A ratio
    // counts in half periods. A half-life that isn't a positive, finite number ends the shake at once, and so
    // does a magnitude that isn't finite.
    float StopLinearShake(float halfLifeRatio) { return StopLinearShakeRaw(halfPeriod() * halfLifeRatio); }
    float StopLinearShakeRaw(float halfLife) { return fadeOut(ShakeType::Linear, halfLife); }
    float StopRandomShake(float halfLifeRatio) { return StopRandomShakeRaw(halfPeriod() * halfLifeRatio); }
    float StopRandomShakeRaw(float halfLife) { return fadeOut(ShakeType::Random, halfLife); }

    static float CalcAttenuationFinishTime(float magnitude, float threshold, float halfLife);

    void Update() override;

private:
    enum class ShakeType { None, Linear, Random };
    struct LinearShakeState {
        float phaseBias = 0;
        Vector3 positionMagnitudeVec, eulerMagnitudeVec;
    };
    struct RandomShakeState {
        float curStepTimeSpan = 0;
        double curStepFinishTime = -1;
        Vector3 nextPosition, positionSmoothVelocity;
        OmbraEngine::Quaternion nextRotation;
    };
    struct Shake {
        ShakeType type = ShakeType::None;
        float frequency = 0, positionMagnitude = 0, rotationMagnitude = 0;
        double startTime = 0;
        std::optional<double> stopTime;
        float halfLife = 0;
        LinearShakeState linear;
        RandomShakeState random;
    };

    void begin(ShakeType type, float frequency, float positionMagnitude, float rotationMagnitude);
    float fadeOut(ShakeType type, float halfLife);
    void swing(double now, float strength);
    void wander(double now, float strength);
    void finish();
    float halfPeriod() const { return 0.5f / m_shake.frequency; }
    float rotationThreshold() const;

    float m_positionFinishThreshold = 0.01f;
    float m_eulerFinishThreshold = 0.01f,
          m_rotationFinishThreshold = 0.01f; // of a linear, and a random shake
    BeginsAnew<Shake> m_shake;
};
