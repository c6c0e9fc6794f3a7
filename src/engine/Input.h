#pragma once

#include "util/math/Vector.h"

#include <bitset>
#include <vector>

namespace OmbraEngine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
    int fingerId = 0;
    Vector2 position;
    Vector2 deltaPosition;
    float deltaTime = 0;
    int tapCount = 0;
    TouchPhase phase = TouchPhase::Began;
};

// What the player does, as it stood when the frame began. Whoever has the devices reports to it at any time;
// the frame sees it from the next sample() on.
class Input {
public:
    static constexpr int keyCount = 512;
    static constexpr int escapeKey = 27;

    void pressKey(int key);
    void releaseKey(int key);
    void setTouches(std::vector<Touch> touches) { m_nextTouches = std::move(touches); }
    void setMousePosition(Vector2 position) { m_nextMouse = position; }

    bool GetKey(int key) const { return m_held.test(checked(key)); }
    bool GetKeyDown(int key) const { return m_down.test(checked(key)); } // went down for this frame
    bool GetKeyUp(int key) const { return m_up.test(checked(key)); }
    const std::vector<Touch>& touches() const { return m_touches; }
    Vector2 mousePosition() const { return m_mouse; }

    void sample(); // the frame loop's part

private:
    using Keys = std::bitset<keyCount>;
    static std::size_t checked(int key);

    Keys m_held, m_down, m_up;             // this frame
    Keys m_nextHeld, m_wentDown, m_wentUp; // reported since
    std::vector<Touch> m_touches, m_nextTouches;
    Vector2 m_mouse, m_nextMouse;
};

} // namespace OmbraEngine
