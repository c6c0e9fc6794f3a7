#pragma once

#include "native/studio/EventDescription.h"
#include "util/math/Vector.h"

#include <functional>

namespace Studio {

// Where a sound or a listener is.
struct Attributes3D {
    using Vector3 = OmbraEngine::Vector3;
    Vector3 position{}, velocity{}, forward = Vector3::forward(), up = Vector3::up();
};

enum class StopMode { AllowFadeOut, Immediate };

// Callback types are bits of a mask. There is only one.
inline constexpr std::uint32_t stoppedCallback = 32, allCallbacks = 0xFFFFFFFF;
using Callback = std::function<void(std::uint32_t type)>;

// One playing of an event. Nothing is heard, but it takes its time. Once it has been freed it is stopped, and
// ignores what it is told.
class EventInstance final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool isValid() const { return m_isValid; }
    void freeWhenStopped(); // at once, if it is

    void start(); // from the beginning
    void stop(StopMode mode);
    bool isStopped() const { return m_state == State::Stopped; }
    bool isPaused() const { return m_isPaused; }
    void setPaused(bool paused) { m_isPaused = paused && isValid(); }
    int timelinePosition() const; // milliseconds; -1 when it has been freed

    float parameter(std::string_view name) const; // 0 for an unknown one
    void setParameter(std::string_view name, float value);
    const Attributes3D& attributes() const { return m_attributes; }
    void setAttributes(const Attributes3D& attributes);
    void setCallback(Callback callback, std::uint32_t mask); // called by System::update; it must not throw

private:
    friend class EventDescription;
    friend class System;
    enum class State { Stopped, Playing, FadingOut };

    explicit EventInstance(EventDescription& description);
    const BankFile::Event& event() const { return m_description->m_event; }
    std::size_t indexOf(std::string_view parameter) const; // behind the last for an unknown one
    void advance(std::chrono::microseconds time);
    void halt();
    void free();

    System& m_system; // frees the instance before it ends itself
    const Ref<EventDescription> m_description;
    State m_state = State::Stopped;
    bool m_isValid = true, m_isReleased = false, m_isPaused = false;
    std::chrono::microseconds m_position{}, m_fadeLeft{};
    std::vector<float> m_parameters; // in the order of the event's
    Attributes3D m_attributes;
    Callback m_onStopped;
};

} // namespace Studio
