#pragma once

#include "util/math/WrapMode.h"
#include "util/object/TypeInfo.h"

#include <vector>

namespace OmbraEngine {

// A point of a curve, and the slopes by which the curve arrives and leaves. An infinite one makes a step.
struct Keyframe {
    static TypeInfo Type;
    static std::span<const Field> fields();
    float time = 0, value = 0, inTangent = 0, outTangent = 0;

    bool operator==(const Keyframe&) const = default;
};

// A number over time: cubic pieces from key to key. An index of no key, or a key whose time isn't finite, is
// an exception.
class AnimationCurve final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    AnimationCurve() = default;
    explicit AnimationCurve(std::vector<Keyframe> keys) { setKeys(std::move(keys)); }
    static Ref<AnimationCurve> Constant(float startTime, float endTime, float value);
    static Ref<AnimationCurve> Linear(float startTime, float startValue, float endTime, float endValue);
    static Ref<AnimationCurve> EaseInOut(float startTime, float startValue, float endTime, float endValue);

    // All but Loop and PingPong hold the value of the outermost key.
    WrapMode wrapModeBefore = WrapMode::ClampForever, wrapModeAfter = WrapMode::ClampForever;

    float Evaluate(float time) const; // 0 without keys

    const std::vector<Keyframe>& keys() const { return m_keys; } // by time
    void setKeys(std::vector<Keyframe> keys);
    int keyCount() const { return static_cast<int>(m_keys.size()); }
    float endTime() const { return m_keys.empty() ? 0 : m_keys.back().time; }

    // These give the index that the key has then. Where another key has its time, -1, and nothing changes.
    int AddKey(Keyframe key);
    int AddKey(float time, float value); // smooths it and its neighbours
    int MoveKey(int index, Keyframe key);
    void RemoveKey(int index);

    // Gives a key one slope for both sides: at a weight of -1 the slope from the key before, at 1 that to the
    // next key, at 0 their mean.
    void SmoothTangents(int index, float weight);

private:
    void checkIndex(int index) const;
    float wrapped(float time) const;

    std::vector<Keyframe> m_keys;
};

} // namespace OmbraEngine
