/*
 * Gathers what the devices report and turns it into the state that the game reads for one frame.
 * Keys, mouse, text and events collect in m_next until sample() moves them to m_now, which the
 * getters read. Touches go another way: reports queue in m_reported and are merged into m_touches,
 * and some are held back so that a finger's beginning and end are both seen. Keys and mouse
 * buttons share one bitset.
 */
#include "engine/Input.h"

#include "engine/Event.h"
#include "util/Exceptions.h"
#include "util/Utf8.h"
#include "util/object/Box.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

namespace OmbraEngine {

constinit TypeInfo Event::Type{describeValue<Event>("OmbraEngine.Event")};
constinit TypeInfo Touch::Type{describeValue<Touch>("OmbraEngine.Touch")};
constinit TypeInfo Input::Type{describeStatic("OmbraEngine.Input")};

namespace {

// A missing key counts as not pressed, so an axis may have one direction only, or just the wheel.
struct KeyAxis {
    std::string_view name;
    std::optional<KeyCode> positive, negative;
    float perWheelStep = 0;
};

constexpr KeyAxis axes[] = {
    {"Horizontal", KeyCode::Right, KeyCode::Left},       {"Vertical", KeyCode::Up, KeyCode::Down},
    {.name = "Mouse ScrollWheel", .perWheelStep = 0.1f}, {.name = "Submit", .positive = KeyCode::Return},
    {.name = "Cancel", .positive = KeyCode::Escape},
};

const KeyAxis& axisNamed(std::string_view name) {
    const auto found = std::ranges::find(axes, name, &KeyAxis::name);
    if (found == std::end(axes))
        throw ArgumentException(fmt::format("there is no axis or button named \"{}\"", name));
    return *found;
}

std::size_t checked(int index, int count, std::string_view what) {
    if (index < 0 || index >= count)
        throw ArgumentOutOfRangeException(what, fmt::format("there is no {} {}", what, index));
    return static_cast<std::size_t>(index);
}

} // namespace

Input::Input() = default;
Input::~Input() = default;

void Input::sample() {
    sampleTouches();
    m_now = std::move(m_next);
    // Only lasting state carries over. Presses, releases, wheel, typed text, events and the
    // resting of the axes start afresh, so a key held for three frames is down in the first alone.
    m_next = {.held = m_now.held, .mouse = m_now.mouse, .composition = m_now.composition};
    // Runs after m_next was copied, or the simulated button would carry into the next frame.
    if (simulateMouseWithTouches && !m_touches.empty()) followWithMouse(m_touches.front());
}

// ---- Keys and mouse buttons

std::size_t Input::slot(KeyCode key) { return checked(static_cast<int>(key), keyCount, "key"); }
// Buttons follow the keys: button 1 is slot 513.
std::size_t Input::mouseSlot(int button) { return keyCount + checked(button, mouseButtonCount, "button"); }

KeyCode Input::key(std::string_view name) {
    if (const auto found = keyNamed(name)) return *found;
    throw ArgumentException(fmt::format("there is no key named \"{}\"", name));
}

// A key that repeats while it is held goes down only once.
void Input::set(std::size_t slot, bool held) {
    // A key pressed and released between two samples sets both down and up, though it is not held
    // in that frame.
    if (m_next.held[slot] == held) return;
    m_next.held[slot] = held;
    (held ? m_next.down : m_next.up).set(slot);
}

void Input::pressKey(KeyCode key) {
    set(slot(key), true);
    // Queued after set(), so pressing a shift key reports shift as held. A repeat queues an event
    // too, though it sets no new press.
    queueKey(key, 0);
}

void Input::releaseKey(KeyCode key) { set(slot(key), false); }
void Input::pressMouseButton(int button) { set(mouseSlot(button), true); }
void Input::releaseMouseButton(int button) { set(mouseSlot(button), false); }

float Input::GetAxis(std::string_view name) const {
    // Looked up before the rest check, so an unknown name throws even while the axes rest.
    const KeyAxis& axis = axisNamed(name);
    if (m_now.axesAtRest) return 0;
    const auto push = [this](std::optional<KeyCode> key) { return key && GetKey(*key) ? 1.0f : 0.0f; };
    // Left and right together give 0; two wheel steps up give 0.2 on the wheel's axis.
    return push(axis.positive) - push(axis.negative) + axis.perWheelStep * m_now.wheel.y;
}

bool Input::button(std::string_view name, const Keys& keys) const {
    const KeyAxis& axis = axisNamed(name);
    // The wheel's axis has no keys, so as a button it is never pressed.
    const auto has = [&](std::optional<KeyCode> key) { return key && keys[slot(*key)]; };
    return !m_now.axesAtRest && (has(axis.positive) || has(axis.negative));
}

// ---- Text

void Input::queueEvent(Event event) { m_next.events.push_back(std::move(event)); }

void Input::queueKey(KeyCode key, char16_t character) {
    // Reads m_next, since the event belongs to the same coming frame as the keys reported so far.
    const auto either = [this](KeyCode a, KeyCode b) { return m_next.held[slot(a)] || m_next.held[slot(b)]; };
    queueEvent({.keyCode = key,
                .character = character,
                .shift = either(KeyCode::LeftShift, KeyCode::RightShift),
                .control = either(KeyCode::LeftCtrl, KeyCode::RightCtrl),
                .alt = either(KeyCode::LeftAlt, KeyCode::RightAlt)});
}

void Input::type(std::string_view text) {
    m_next.typed += utf8::sanitise(std::string(text));
    // A character beyond the 16-bit range comes as two events, one for each surrogate, but is
    // whole in the typed text.
    for (const char16_t unit : utf8::toUtf16(text)) queueKey(KeyCode::None, unit);
}

void Input::compose(std::string_view text) {
    // Replaces the earlier text instead of adding to it, and stays from frame to frame until the
    // next call.
    m_next.composition = utf8::sanitise(std::string(text));
    queueKey(KeyCode::None, 0);
}

std::optional<Event> Input::popEvent() {
    if (m_now.popped == m_now.events.size()) return std::nullopt;
    // Events are moved out in the order they came; the index advances and the vector keeps its
    // size until the next sample.
    return std::move(m_now.events[m_now.popped++]);
}

// ---- Touches

void Input::setTouches(const std::vector<Touch>& touches) {
    // Added to what waits, so several reports of one finger between two frames all count, in
    // order.
    m_reported.insert(m_reported.end(), touches.begin(), touches.end());
}

const Touch& Input::GetTouch(int index) const { return m_touches[checked(index, touchCount(), "touch")]; }

void Input::sampleTouches() {
    // A touch that is over has had its frame by now. This also frees its finger id for a new
    // touch.
    std::erase_if(m_touches, [](const Touch& touch) { return touch.isOver(); });
    for (Touch& touch : m_touches) {
        touch.phase = TouchPhase::Stationary;
        touch.deltaPosition = {};
        touch.deltaTime = 0;
    }
    // Began, Moved and Ended reported at once: the first frame takes Began, the second merges the
    // other two and shows Ended, and the third drops the touch.
    for (const Touch& report : std::exchange(m_reported, {}))
        if (!take(report)) m_reported.push_back(report);
}

// False when the report has to wait for a later frame.
bool Input::take(const Touch& report) {
    const auto known = std::ranges::find(m_touches, report.fingerId, &Touch::fingerId);
    if (known == m_touches.end()) {
        // Without multi-touch a finger is taken only if no other is there and it is just
        // beginning. One that came second is dropped, and its later moves don't bring it in when
        // the first has gone.
        if (multiTouchEnabled || (m_touches.empty() && report.phase == TouchPhase::Began))
            m_touches.push_back(report);
        return true;
    }
    // Sampling has set older touches to stationary, so Began here means it was taken in this very
    // frame.
    if (known->phase == TouchPhase::Began || known->isOver()) return false;
    const Touch earlier = std::exchange(*known, report);
    // Moves of 3 and 4 in one frame add up to 7, while the position is that of the last report.
    known->deltaPosition += earlier.deltaPosition;
    known->deltaTime += earlier.deltaTime;
    if (report.phase == TouchPhase::Stationary) known->phase = earlier.phase; // it may have moved meanwhile
    return true;
}

// The button is held for this frame alone, so that it can't outlast the finger or the simulation.
void Input::followWithMouse(const Touch& touch) {
    // Written to both states, so the pointer stays where the finger left it.
    m_now.mouse = m_next.mouse = touch.position;
    (touch.isOver() ? m_now.up : m_now.held).set(mouseSlot(0));
    if (touch.phase == TouchPhase::Began) m_now.down.set(mouseSlot(0));
}

} // namespace OmbraEngine
