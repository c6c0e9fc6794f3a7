/*
 * Moves one instance of an event through its states as time passes. start and stop ask for a
 * state, and advance counts the position and the fade. The state returns to Stopped only in halt,
 * which queues the callback and frees an instance that was released. What free leaves has no
 * parameters and no callback.
 */
#include "native/studio/EventInstance.h"

#include "native/studio/System.h"

#include <algorithm>
#include <cmath>

namespace Studio {

constinit TypeInfo EventInstance::Type{describe<EventInstance, Object>("Studio.EventInstance")};

EventInstance::EventInstance(EventDescription& description)
    : m_system(*description.m_system), m_description(&description) {
    for (const BankFile::Parameter& parameter : event().parameters) m_parameters.push_back(parameter.initial);
    ++description.m_instanceCount;
}

void EventInstance::freeWhenStopped() {
    m_isReleased = true;
    if (isStopped()) free();
}

void EventInstance::start() {
    if (!isValid()) return;
    m_state = State::Playing;
    m_position = {};
}

void EventInstance::stop(StopMode mode) {
    // A paused instance doesn't advance, so its fade would never end: it stops at once.
    if (mode == StopMode::Immediate || m_isPaused || event().fadeOut.count() == 0) return halt();
    if (m_state != State::Playing) return;
    m_state = State::FadingOut;
    m_fadeLeft = event().fadeOut;
}

int EventInstance::timelinePosition() const {
    return isValid() ? static_cast<int>(m_position / std::chrono::milliseconds(1)) : -1;
}

std::size_t EventInstance::indexOf(std::string_view parameter) const {
    const auto& all = event().parameters;
    return static_cast<std::size_t>(std::ranges::find(all, parameter, &BankFile::Parameter::name) -
                                    all.begin());
}

float EventInstance::parameter(std::string_view name) const {
    const std::size_t index = indexOf(name);
    // m_parameters is empty after free, so this one check covers a freed instance as well as an
    // unknown name.
    return index < m_parameters.size() ? m_parameters[index] : 0;
}

void EventInstance::setParameter(std::string_view name, float value) {
    if (const std::size_t index = indexOf(name); index < m_parameters.size() && !std::isnan(value))
        m_parameters[index] = std::clamp(value, event().parameters[index].min, event().parameters[index].max);
}

void EventInstance::setAttributes(const Attributes3D& attributes) {
    if (isValid()) m_attributes = attributes;
}

void EventInstance::setCallback(Callback callback, std::uint32_t mask) {
    if (isValid()) m_onStopped = mask & stoppedCallback ? std::move(callback) : nullptr;
}

void EventInstance::advance(std::chrono::microseconds time) {
    if (isStopped() || m_isPaused) return;
    const std::chrono::microseconds length = event().length;
    m_position += time;
    if (m_position >= length) {
        if (!event().loops) {
            m_position = length;
            return halt();
        }
        // In a loop of 1000 ms, 990 ms and a frame of 20 ms give 10 ms. A length of 0 must not
        // reach the modulo.
        m_position = length.count() > 0 ? m_position % length : length;
    }
    // The fade runs on across the loop's end. With 30 ms left, frames of 20 ms give 10, then -10,
    // which halts.
    if (m_state == State::FadingOut && (m_fadeLeft -= time).count() <= 0) halt();
}

void EventInstance::halt() {
    // A copy is queued rather than called, because update may be walking the instances and free
    // clears m_onStopped. The exchange keeps it to one callback for each playing.
    if (std::exchange(m_state, State::Stopped) != State::Stopped && m_onStopped)
        m_system.m_dueCallbacks.push_back(m_onStopped);
    if (m_isReleased) free();
}

void EventInstance::free() {
    if (!std::exchange(m_isValid, false)) return;
    --m_description->m_instanceCount;
    m_isPaused = false;
    m_parameters.clear();
    m_onStopped = nullptr;
}

} // namespace Studio
