/*
 * Holds curves, told apart by path, type and property, and events sorted by time, and works out
 * where a running time falls in the clip and which events a step has passed. New curves come in
 * through setCurves(), which drops null ones, raises the revision and has the end measured; events
 * are checked and copied before they are kept. A given length goes before the measured one, and
 * wrap() and eventsPassed() both build on it. Where keys are edited, a fresh curve takes the place
 * of the old one.
 */
#include "engine/animation/AnimationClip.h"

#include "engine/animation/Sampler.h"
#include "util/object/Field.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace OmbraEngine {

constinit TypeInfo AnimationClip::Type{describe<AnimationClip, Motion>("OmbraEngine.AnimationClip")};

std::span<const Field> AnimationClip::fields() {
    // Length, curves and events go through their setters, so loaded values pass the same checks as
    // those that code sets.
    static constexpr Field all[]{
        stored<&AnimationClip::wrapMode>("wrapMode"), stored<&AnimationClip::frameRate>("frameRate"),
        stored<&AnimationClip::legacy>("legacy"),     stored<&AnimationClip::localBounds>("localBounds"),
        stored<&AnimationClip::setLength>("length"),  stored<&AnimationClip::setCurves>("curves"),
        stored<&AnimationClip::setEvents>("events"),
    };
    return all;
}

std::span<const Field> AnimationClip::Curve::fields() {
    static constexpr Field all[]{
        stored<&Curve::path>("path"),
        stored<&Curve::type>("type"),
        stored<&Curve::property>("property"),
        stored<&Curve::curve>("curve"),
    };
    return all;
}

void AnimationClip::setLength(float seconds) {
    if (!std::isfinite(seconds) || seconds < 0)
        throw ArgumentException(fmt::format("a clip can't last {} seconds", seconds));
    m_givenLength = seconds;
}

void AnimationClip::measure() {
    // Looks at the last event alone, so m_events has to be sorted by now. An event before 0
    // doesn't make the end negative.
    m_end = m_events.empty() ? 0 : std::max(0.0f, m_events.back()->time);
    for (const Curve& one : m_curves) m_end = std::max(m_end, one.curve->endTime());
}

void AnimationClip::OnLoaded() { measure(); }

void AnimationClip::die() {
    Motion::die();
    m_events.clear(); // their parameters may lead back to it
    ClearCurves();
}

// ---- Curves

void AnimationClip::setCurves(std::vector<Curve> curves) {
    std::erase_if(curves, [](const Curve& one) { return !one.curve; });
    m_curves = std::move(curves);
    ++m_revision;
    measure();
}

void AnimationClip::SetCurve(std::string_view path, const TypeInfo* type, std::string_view property,
                             const AnimationCurve* curve) {
    if (!type) throw ArgumentNullException("type");
    std::erase_if(m_curves, [&](const Curve& one) {
        // A curve may have been stored under the short name of its type. Either spelling is
        // replaced, and the new entry gets the full one.
        return one.path == path && one.property == property &&
               (one.type == type->fullName || one.type == type->shortName());
    });
    if (curve)
        m_curves.push_back({std::string(path), std::string(type->fullName), std::string(property),
                            make<AnimationCurve>(*curve)});
    setCurves(std::move(m_curves));
}

namespace {

// The curves of x, y, z and w. Only those whose keys stand at the same times can be turned round.
void takeShortWays(const std::array<AnimationClip::Curve*, 4>& rotation) {
    // Works on copies of the keys, so if a part is lacking or its times differ, the return leaves
    // all the curves as they were.
    std::array<std::vector<Keyframe>, 4> keys;
    for (std::size_t part = 0; part < 4; ++part) {
        if (!rotation[part]) return;
        keys[part] = rotation[part]->curve->keys();
        if (!std::ranges::equal(keys[part], keys[0], {}, &Keyframe::time, &Keyframe::time)) return;
    }
    for (std::size_t i = 1; i < keys[0].size(); ++i) {
        // A quaternion and its negative are the same rotation, and a negative dot product shows
        // that the way between two keys is the long one. After (0, 0, 0, 1) the key (0, 0, 0, -1)
        // gives -1 and is turned round, tangents included. The next key is compared with the
        // turned one.
        float alike = 0;
        for (const auto& part : keys) alike += part[i - 1].value * part[i].value;
        if (alike >= 0) continue;
        for (auto& part : keys)
            part[i] = {part[i].time, -part[i].value, -part[i].inTangent, -part[i].outTangent};
    }
    for (std::size_t part = 0; part < 4; ++part) {
        rotation[part]->curve = make<AnimationCurve>(*rotation[part]->curve);
        rotation[part]->curve->setKeys(std::move(keys[part]));
    }
}

} // namespace

void AnimationClip::EnsureQuaternionContinuity() {
    const auto find = [&](const std::string& path, std::string_view property) -> Curve* {
        for (Curve& one : m_curves)
            if (one.path == path && one.property == property) return &one;
        return nullptr;
    };
    for (Curve& x : m_curves)
        if (x.property == "localRotation.x")
            takeShortWays({&x, find(x.path, "localRotation.y"), find(x.path, "localRotation.z"),
                           find(x.path, "localRotation.w")});
    // The curves were replaced without setCurves(), so the revision is raised here. The key times
    // are the same, so nothing has to be measured.
    ++m_revision;
}

void AnimationClip::Sample(SceneNode* node, float time) const {
    if (isNull(node)) throw ArgumentNullException("node");
    Sampler sampler;
    sampler.add(*node, {.clip = *this, .time = wrap(time, wrapMode)});
    sampler.endLayer();
    sampler.write();
}

// ---- Sections

namespace {

// Ends the keys at `end`, and goes from there straight to the value at 0.
void leadBack(AnimationCurve& curve, float end, float frame) {
    // The curve is read before its keys are cut. From 3 at the end to 1 at the start, in a frame
    // of 1/60 second, back is -120; both ends of the last piece get it, which makes that piece
    // straight.
    const float last = curve.Evaluate(end), first = curve.Evaluate(0), step = frame / 16;
    const float arriving = (last - curve.Evaluate(end - step)) / step, back = (first - last) / frame;
    std::vector<Keyframe> keys = curve.keys();
    std::erase_if(keys, [&](const Keyframe& key) { return key.time > end - step; });
    keys.push_back({end, last, arriving, back});
    keys.push_back({end + frame, first, back, back});
    curve.setKeys(std::move(keys));
}

} // namespace

Ref<AnimationClip> AnimationClip::section(int firstFrame, int lastFrame, bool addLoopFrame) const {
    if (lastFrame < firstFrame || !(frameRate > 0))
        throw ArgumentException(fmt::format("there are no frames from {} to {} at {} a second", firstFrame,
                                            lastFrame, frameRate));
    const float start = float(firstFrame) / frameRate, seconds = float(lastFrame) / frameRate - start;
    const Ref<AnimationClip> cut = make<AnimationClip>();
    *cut = *this;
    // Given outright, because the keys kept outside the section would make a measured length too
    // long. Frames 30 to 60 at 30 a second start at 1 and last 1 second; a loop frame adds 1/30.
    cut->setLength(seconds + (addLoopFrame ? 1 / frameRate : 0));
    for (Curve& one : cut->m_curves) { // the keys outside stay: they shape the first and the last piece
        std::vector<Keyframe> keys = one.curve->keys();
        for (Keyframe& key : keys) key.time -= start;
        // The assignment above can leave both clips with the same curve object, so the moved keys
        // go into a copy.
        one.curve = make<AnimationCurve>(*one.curve);
        one.curve->setKeys(std::move(keys));
        if (addLoopFrame) leadBack(*one.curve, seconds, 1 / frameRate);
    }
    cut->m_events = events();
    for (const Ref<AnimationEvent>& event : cut->m_events) event->time -= start;
    std::erase_if(cut->m_events, [&](const auto& event) { return event->time < 0 || event->time > seconds; });
    return cut;
}

// ---- Events

AnimationClip::Events AnimationClip::events() const {
    Events copies;
    for (const Ref<AnimationEvent>& event : m_events) copies.push_back(make<AnimationEvent>(*event));
    return copies;
}

namespace {
float timeOf(const Ref<AnimationEvent>& event) { return event->time; }

Ref<AnimationEvent> checkedCopy(const AnimationEvent* event) {
    if (!event) throw ArgumentNullException("event");
    if (!std::isfinite(event->time))
        throw ArgumentException(fmt::format("an event can't be at {}", event->time));
    return make<AnimationEvent>(*event);
}
} // namespace

void AnimationClip::setEvents(Events events) {
    // A bad event throws here, before m_events is touched. The stable sort then keeps events of
    // the same time in the order given, as upper_bound does in AddEvent().
    for (Ref<AnimationEvent>& event : events) event = checkedCopy(event.get());
    std::ranges::stable_sort(events, {}, timeOf);
    m_events = std::move(events);
    measure();
}

void AnimationClip::AddEvent(AnimationEvent* event) {
    const Ref<AnimationEvent> copy = checkedCopy(event);
    m_events.insert(std::ranges::upper_bound(m_events, copy->time, {}, timeOf), copy);
    measure();
}

float AnimationClip::wrap(double time, WrapMode mode) const {
    const double end = length();
    if (end == 0 || std::isnan(time)) return 0;
    if (!repeats(mode) || std::isinf(time)) return float(std::clamp(time, 0.0, end));
    // fmod keeps the sign of time, so a negative rest is lifted by one lap. With an end of 2, Loop
    // turns 5 into 1 and -0.5 into 1.5; PingPong has a lap of 4 and folds 3 back to 1.
    const double lap = mode == WrapMode::Loop ? end : 2 * end,
                 rest = std::fmod(time, lap) + (time < 0 ? lap : 0);
    return float(rest > end ? lap - rest : rest);
}

AnimationClip::Events AnimationClip::eventsPassed(double from, double to, WrapMode mode, bool begins) const {
    constexpr int mostLaps = 8; // in one step, however fast it runs
    const double end = length(), lap = mode == WrapMode::Loop ? end : 2 * end, way = to < from ? -1 : 1;
    struct Passed {
        double along, lap; // where a loop closes, the end of the old lap comes before the new one's start
        const Ref<AnimationEvent>* event;
    };
    std::vector<Passed> passed;
    for (const Ref<AnimationEvent>& event : m_events) {
        const auto pass = [&](double time) {
            const double distance = (time - from) * way;
            if (!repeats(mode) || end == 0) {
                if (distance > 0 && (to - time) * way >= 0) passed.push_back({time * way, 0, &event});
                return;
            }
            // The first lap that puts the event beyond from, and the last that doesn't put it
            // beyond to. In a loop of 2 seconds, from 1.5 to 2.5, an event at 0.25 has a distance
            // of -1.25; both come out as 1, so it is passed once, at 2.25.
            const double first = std::floor(-distance / lap) + 1, last = std::floor((to - time) * way / lap);
            for (int i = 0; i < mostLaps && first + i <= last; ++i)
                passed.push_back({time * way + (first + i) * lap, first + i, &event});
        };
        if (begins && event->time == wrap(from, mode)) passed.push_back({from * way, 0, &event});
        pass(event->time);
        // The way back meets an event again: with a length of 2, one at 0.5 comes at 0.5 and at
        // 3.5. Those at the very ends are met once in a lap.
        if (mode == WrapMode::PingPong && event->time > 0 && event->time < end) pass(lap - event->time);
    }
    std::ranges::stable_sort(passed, {}, [](const Passed& one) { return std::pair(one.along, one.lap); });
    Events events;
    for (const Passed& one : passed) events.push_back(*one.event);
    return events;
}

} // namespace OmbraEngine
