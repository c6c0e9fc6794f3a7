/*
 * Gives a number over time from keys that are kept sorted by time. Evaluate first folds a time
 * outside the keys by the wrap mode, then finds the two keys around it by binary search and blends
 * them with a cubic. The searches rely on the order and on finite times, so setKeys and both forms
 * of AddKey check each time before it gets into m_keys.
 */
#include "util/math/AnimationCurve.h"

#include "util/Exceptions.h"
#include "util/math/Scalar.h"
#include "util/object/Box.h"
#include "util/object/Field.h"

#include <fmt/format.h>

#include <algorithm>

namespace OmbraEngine {
namespace {

void checkTime(const Keyframe& key) {
    if (!std::isfinite(key.time))
        throw ArgumentException(fmt::format("A key of a curve can't be at the time {}.", key.time));
}

// Equal times give a level slope instead of a division by zero. SmoothTangents relies on it at the
// ends, where it compares a key with itself.
float slope(const Keyframe& from, const Keyframe& to) {
    return from.time == to.time ? 0 : (to.value - from.value) / (to.time - from.time);
}

// Written as a change from the first value, so that a level piece is exactly level.
float between(const Keyframe& from, const Keyframe& to, float time) {
    // An infinite slope would turn the sums below into NaN. The piece holds its first value
    // instead, and the jump comes at the time of the next key.
    if (std::isinf(from.outTangent) || std::isinf(to.inTangent)) return from.value;
    const double length = double(to.time) - from.time, t = (double(time) - from.time) / length;
    const double rise = (double(to.value) - from.value) * t * t * (3 - 2 * t);
    // The rise alone eases from value to value with level ends: from 0 to 10, a quarter of the way
    // gives 10 * 0.0625 * 2.5 = 1.5625. The bend adds the two slopes and is zero at both keys, so
    // the curve still meets their values.
    const double bend = length * t * (1 - t) * (from.outTangent * (1 - t) - to.inTangent * t);
    return float(from.value + rise + bend);
}

// When both times are equal, the second key is refused and the curve has only the first.
Ref<AnimationCurve> curveOf(Keyframe first, Keyframe last) {
    const Ref<AnimationCurve> curve = make<AnimationCurve>();
    curve->AddKey(first);
    curve->AddKey(last);
    return curve;
}

} // namespace

constinit TypeInfo Keyframe::Type{describeValue<Keyframe>("OmbraEngine.Keyframe")};
constinit TypeInfo AnimationCurve::Type{describe<AnimationCurve, Object>("OmbraEngine.AnimationCurve")};

std::span<const Field> Keyframe::fields() {
    static constexpr Field all[]{
        stored<&Keyframe::time>("time"),
        stored<&Keyframe::value>("value"),
        stored<&Keyframe::inTangent>("inTangent"),
        stored<&Keyframe::outTangent>("outTangent"),
    };
    return all;
}

std::span<const Field> AnimationCurve::fields() {
    static constexpr Field all[]{
        stored<&AnimationCurve::setKeys>("keys"),
        stored<&AnimationCurve::wrapModeBefore>("wrapModeBefore"),
        stored<&AnimationCurve::wrapModeAfter>("wrapModeAfter"),
    };
    return all;
}

Ref<AnimationCurve> AnimationCurve::Constant(float startTime, float endTime, float value) {
    return curveOf({startTime, value}, {endTime, value});
}

Ref<AnimationCurve> AnimationCurve::Linear(float startTime, float startValue, float endTime, float endValue) {
    // With the same slope at both ends as between them, the cubic becomes a straight line.
    const float rate = slope({startTime, startValue}, {endTime, endValue});
    return curveOf({startTime, startValue, rate, rate}, {endTime, endValue, rate, rate});
}

Ref<AnimationCurve> AnimationCurve::EaseInOut(float startTime, float startValue, float endTime,
                                              float endValue) {
    // The slopes stay 0, so the curve leaves and arrives level.
    return curveOf({startTime, startValue}, {endTime, endValue});
}

float AnimationCurve::Evaluate(float time) const {
    if (m_keys.empty()) return 0;
    time = wrapped(time);
    // The first key later than the time. The piece before it therefore has a length above zero,
    // and among keys of equal time the last one counts.
    const auto next = std::ranges::upper_bound(m_keys, time, {}, &Keyframe::time);
    if (next == m_keys.begin()) return next->value;
    if (next == m_keys.end()) return m_keys.back().value;
    return between(next[-1], *next, time);
}

float AnimationCurve::wrapped(float time) const {
    const float start = m_keys.front().time, end = m_keys.back().time;
    // Both ends count as inside, so the time of the last key isn't folded and gives that key's own
    // value even in a loop.
    if (time >= start && time <= end) return time;
    switch (time < start ? wrapModeBefore : wrapModeAfter) {
    case WrapMode::Loop:
        // Folding is reckoned from the first key and shifted back, since the keys needn't start at
        // 0.
        return start + repeat(time - start, end - start);
    case WrapMode::PingPong:
        return start + pingPong(time - start, end - start);
    default:
        return time;
    }
}

// The keys are checked before anything is assigned, so an exception leaves the curve as it was.
// Unlike AddKey, this keeps keys of equal time, in the order given, which makes a jump there.
void AnimationCurve::setKeys(std::vector<Keyframe> keys) {
    std::ranges::for_each(keys, checkTime);
    std::ranges::stable_sort(keys, {}, &Keyframe::time);
    m_keys = std::move(keys);
}

int AnimationCurve::AddKey(Keyframe key) {
    checkTime(key);
    auto place = std::ranges::lower_bound(m_keys, key.time, {}, &Keyframe::time);
    if (place != m_keys.end() && place->time == key.time) return -1;
    place = m_keys.insert(place, key);
    return static_cast<int>(place - m_keys.begin());
}

int AnimationCurve::AddKey(float time, float value) {
    const int index = AddKey(Keyframe{time, value});
    if (index < 0) return index;
    // The neighbours are smoothed too, because the new key changes the slope on one of their
    // sides.
    for (int i = std::max(index - 1, 0); i <= index + 1 && i < keyCount(); ++i) SmoothTangents(i, 0);
    return index;
}

int AnimationCurve::MoveKey(int index, Keyframe key) {
    checkIndex(index);
    checkTime(key);
    // A key that keeps its time is replaced in place. The search below would find the key itself
    // and refuse the change.
    if (m_keys[index].time == key.time) {
        m_keys[index] = key;
        return index;
    }
    // This comes before the removal, so that a refused move loses no key.
    if (std::ranges::binary_search(m_keys, key.time, {}, &Keyframe::time)) return -1;
    RemoveKey(index);
    // The index can change: with keys at 0, 1 and 2, moving the first to 1.5 gives 1.
    return AddKey(key);
}

void AnimationCurve::RemoveKey(int index) {
    checkIndex(index);
    m_keys.erase(m_keys.begin() + index);
}

void AnimationCurve::SmoothTangents(int index, float weight) {
    checkIndex(index);
    const int last = keyCount() - 1;
    Keyframe& key = m_keys[index];
    const float before = slope(m_keys[std::max(index - 1, 0)], key);
    const float after = slope(key, m_keys[std::min(index + 1, last)]);
    // Slopes of 2 before and 4 after, at a weight of 0.5, take a share of 0.75 and give 3.5. A
    // single key counts as the first and becomes level.
    const float share = index == 0 ? 1 : index == last ? 0 : (1 + weight) / 2; // the ends have one side only
    key.inTangent = key.outTangent = lerp(before, after, share);
}

void AnimationCurve::checkIndex(int index) const {
    if (index < 0 || index >= keyCount())
        throw ArgumentOutOfRangeException(
            "index", fmt::format("A curve of {} keys has no key {}.", keyCount(), index));
}

} // namespace OmbraEngine
