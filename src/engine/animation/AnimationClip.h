#pragma once

#include "engine/animation/AnimationEvent.h"
#include "engine/animation/Motion.h"
#include "util/math/AnimationCurve.h"
#include "util/math/Bounds.h"

namespace OmbraEngine {

// Curves that drive the stored floats of a branch of nodes, and events along the way.
class AnimationClip final : public Motion {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    struct Curve {
        static std::span<const Field> fields();
        std::string path;          // from the animated node; empty for itself
        std::string type;          // the full or the short name of a component's class
        std::string property;      // "range", "color.r"
        Ref<AnimationCurve> curve; // is replaced, never changed
    };
    using Events = std::vector<Ref<AnimationEvent>>;

    WrapMode wrapMode = WrapMode::Default;
    float frameRate = 60;
    Bounds localBounds; // only recorded

    // Unless a length was stored with it, it lasts to its last key or event.
    float length() const override { return m_givenLength.value_or(m_end); }
    bool isLooping() const override { return repeats(wrapMode); }
    bool isEmpty() const { return m_curves.empty() && m_events.empty(); }

    // It keeps copies of the curves and events that it is given, and gives copies out.
    const std::vector<Curve>& curves() const { return m_curves; }
    void SetCurve(std::string_view path, const TypeInfo* type, std::string_view property,
                  const AnimationCurve* curve); // null removes it
    void ClearCurves() { setCurves({}); }
    void EnsureQuaternionContinuity(); // so that each rotation goes the short way from key to key
    std::uint32_t revision() const { return m_revision; } // changes with the curves
    mutable bool hasToldOfLostCurve = false;              // one that found nothing to drive

    Events events() const; // by time
    void setEvents(Events events);
    void AddEvent(AnimationEvent* event);

    void Sample(SceneNode* node, float time) const; // puts the branch into that pose

    // Those frames as a clip of their own. The loop frame comes last, and leads back to the first.
    Ref<AnimationClip> section(int firstFrame, int lastFrame, bool addLoopFrame) const;

    // A player's time runs on beyond the ends. Where is it in the clip, and what has it passed, in order? An
    // event at the very start of the way counts only if the player begins there.
    static bool repeats(WrapMode mode) { return mode == WrapMode::Loop || mode == WrapMode::PingPong; }
    float wrap(double time, WrapMode mode) const;
    Events eventsPassed(double from, double to, WrapMode mode, bool begins) const;

    void OnLoaded() override; // a curve that stands elsewhere in the bundle has its keys only now

protected:
    void die() override;

private:
    void setCurves(std::vector<Curve> curves);
    void setLength(float seconds);
    void measure();

    std::vector<Curve> m_curves;
    Events m_events;
    std::optional<float> m_givenLength;
    float m_end = 0;
    std::uint32_t m_revision = 0;
};

} // namespace OmbraEngine
