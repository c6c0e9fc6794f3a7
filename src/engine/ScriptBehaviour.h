#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"

#include <array>

namespace OmbraEngine {

// The base of all components that do something in each frame. A class takes part in a callback by overriding
// it, publicly; a callback that it leaves alone costs nothing.
class ScriptBehaviour : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    virtual void Start() {} // before the first update
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationQuit() {}

    // Routines run until they end, are stopped, or the component is destroyed. The first step runs at once.
    RoutineId StartRoutine(Routine routine);
    void StopRoutine(RoutineId id);
    void StopAllRoutines();

    // Where a class stands among the others in each frame. One that differs says so:
    //     static constexpr FrameOrder frameOrder = FrameOrder::First;
    enum class FrameOrder { First, Normal, Last };
    static constexpr FrameOrder frameOrder = FrameOrder::Normal;

    // What TypeInfo keeps of that, and of which callbacks the class has.
    static constexpr std::uint32_t Updates = 1, LateUpdates = 2, Starts = 4, OrderShift = 3;
    template <class T> static constexpr std::uint32_t traitsOf() {
        std::uint32_t traits = static_cast<std::uint32_t>(T::frameOrder) << OrderShift;
        if (!std::is_same_v<decltype(&T::Update), void (ScriptBehaviour::*)()>) traits |= Updates;
        if (!std::is_same_v<decltype(&T::LateUpdate), void (ScriptBehaviour::*)()>) traits |= LateUpdates;
        if (!std::is_same_v<decltype(&T::Start), void (ScriptBehaviour::*)()>) traits |= Starts;
        return traits;
    }

    ScriptBehaviour() = default;
    ScriptBehaviour(const ScriptBehaviour&) = default;
    ScriptBehaviour& operator=(const ScriptBehaviour& other) {
        Behaviour::operator=(other);
        if (type().traits & Starts) m_started = false; // it may have lived before, and starts anew
        return *this;
    }

protected:
    void setLive(bool live) override;
    void sayFarewell() override;

private:
    friend class FrameLoop;

    bool m_started = false;
    std::array<std::int32_t, 2> m_slots{-1, -1}; // its places in the frame loop's lists
};

} // namespace OmbraEngine
