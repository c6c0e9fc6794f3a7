#pragma once

#include "util/math/Vector.h"

#include <bitset>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace OmbraEngine {

enum class KeyCode; // KeyCode.h
struct Event;       // Event.h

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };
enum class TouchType { Direct, Indirect, Stylus };
enum class IMECompositionMode { Automatic, On, Off };

// A finger on the screen, in one frame.
struct Touch {
    static TypeInfo Type;

    int fingerId = 0;
    Vector2 position;
    Vector2 deltaPosition;
    float deltaTime = 0;
    int tapCount = 0;
    TouchPhase phase = TouchPhase::Began;
    TouchType type = TouchType::Direct;
    Vector2 rawPosition;
    float pressure = 1, maximumPossiblePressure = 1;
    float altitudeAngle = 0, azimuthAngle = 0;
    float radius = 0, radiusVariance = 0;

    bool isOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
};

// What the player does, as it stood when the frame began. Whoever has the devices reports to it at any time;
// the frame sees it from the next sample() on. An unknown key, button, axis or index is an exception.
class Input {
public:
    static TypeInfo Type;
    static constexpr int keyCount = 512, mouseButtonCount = 7;

    Input();
    ~Input();

    // ---- For the devices

    void pressKey(KeyCode key); // also queues an event, with the modifiers held
    void releaseKey(KeyCode key);
    void type(std::string_view text);    // an event for each UTF-16 unit, without a key
    void compose(std::string_view text); // the input method's text so far; an empty one ends it
    void queueEvent(Event event);

    void setMousePosition(Vector2 position) { m_next.mouse = position; }
    void pressMouseButton(int button); // 0 left, 1 right, 2 middle
    void releaseMouseButton(int button);
    void scroll(Vector2 steps) { m_next.wheel += steps; }

    // A finger that isn't reported again is stationary; one that ended is gone after that frame. Its
    // beginning and its end each get a frame, however fast they come.
    void setTouches(const std::vector<Touch>& touches);

    bool mousePresent = true, touchSupported = true;
    bool touchPressureSupported = false, stylusTouchSupported = false;
    bool imeIsSelected = false;
    std::vector<std::string> joystickNames;

    // ---- For the game

    bool GetKey(KeyCode key) const { return m_now.held[slot(key)]; }
    bool GetKeyDown(KeyCode key) const { return m_now.down[slot(key)]; } // went down for this frame
    bool GetKeyUp(KeyCode key) const { return m_now.up[slot(key)]; }
    static KeyCode key(std::string_view name);
    bool anyKey() const { return m_now.held.any(); } // or mouse button
    bool anyKeyDown() const { return m_now.down.any(); }

    bool GetMouseButton(int button) const { return m_now.held[mouseSlot(button)]; }
    bool GetMouseButtonDown(int button) const { return m_now.down[mouseSlot(button)]; }
    bool GetMouseButtonUp(int button) const { return m_now.up[mouseSlot(button)]; }
    Vector2 mousePosition() const { return m_now.mouse; }
    Vector2 mouseScrollDelta() const { return m_now.wheel; }

    // "Horizontal", "Vertical", "Mouse ScrollWheel", "Submit" and "Cancel": each is an axis and a button.
    float GetAxis(std::string_view name) const;
    bool GetButton(std::string_view name) const { return button(name, m_now.held); }
    bool GetButtonDown(std::string_view name) const { return button(name, m_now.down); }
    bool GetButtonUp(std::string_view name) const { return button(name, m_now.up); }
    void ResetInputAxes() { m_now.axesAtRest = true; } // for the rest of the frame

    const std::vector<Touch>& touches() const { return m_touches; }
    int touchCount() const { return static_cast<int>(m_touches.size()); }
    const Touch& GetTouch(int index) const;

    const std::string& inputString() const { return m_now.typed; }
    const std::string& compositionString() const { return m_now.composition; }
    std::optional<Event> popEvent(); // what nobody popped is gone with the next frame

    bool multiTouchEnabled = true;
    bool simulateMouseWithTouches = false; // the oldest finger is the mouse and its left button
    bool eatKeyPressOnTextFieldFocus = true, backButtonLeavesApp = false;
    IMECompositionMode imeCompositionMode = IMECompositionMode::Automatic;
    Vector2 compositionCursorPos;

    void sample(); // the frame loop's part

private:
    using Keys = std::bitset<keyCount + mouseButtonCount>;
    struct State {
        Keys held, down, up;
        Vector2 mouse, wheel;
        std::string typed, composition;
        std::vector<Event> events;
        std::size_t popped = 0;
        bool axesAtRest = false;
    };

    static std::size_t slot(KeyCode key);
    static std::size_t mouseSlot(int button);
    void set(std::size_t slot, bool held);
    void queueKey(KeyCode key, char16_t character);
    bool button(std::string_view name, const Keys& keys) const;
    void sampleTouches();
    bool take(const Touch& report);
    void followWithMouse(const Touch& touch);

    State m_now, m_next; // this frame, and reported since
    std::vector<Touch> m_touches, m_reported;
};

} // namespace OmbraEngine
