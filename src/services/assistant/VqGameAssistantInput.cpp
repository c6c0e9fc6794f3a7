/*
 * Turns the assistant's queued messages into the state of keys, buttons, pointer and wheel that
 * InputEx reads during a frame. ProcessInputEveryFrame is the heart: it keeps the last state,
 * applies what has arrived, passes on what scripts asked for, and then pairs left presses with
 * touches. The raw channel fills its queue on its own thread, while the state here is changed only
 * by the calls below. Start must come first, since without it a frame changes nothing.
 */
#include "services/assistant/VqGameAssistantInput.h"

#include "engine/Engine.h"
#include "engine/KeyCode.h"
#include "engine/TouchScreenKeyboard.h"
#include "host/StopGameCleaner.h"
#include "host/input/InputEx.h"
#include "host/lua/OptionalGlobal.h"

#include <fmt/format.h>

using namespace OmbraEngine;

namespace VQGameAssistant {

constinit TypeInfo SentMessage::Type{describeValue<SentMessage>("VQGameAssistant.SentMessage")};
constinit TypeInfo VqGameAssistantInput::Type{
    describe<VqGameAssistantInput, Object>("VQGameAssistant.VqGameAssistantInput")};

namespace {

// The engine's keys by the assistant's numbers, which are those of the Linux kernel but for 0 and 158.
KeyCode engineKeyOf(int vqgaKeyCode) {
    using enum KeyCode;
    // clang-format off
    static constexpr KeyCode keys[]{
        // The place in the table is the assistant's number, and the comment behind a row gives the
        // number of its first entry: 57 is the eighth of row 50, Space. A None keeps the later
        // keys in their places, so it can be replaced but not taken out.
        Pause, None, Number1, Number2, Number3, Number4, Number5, Number6, Number7, Number8,      // 0
        Number9, Number0, Minus, Equals, Backspace, Tab, Q, W, E, R,                              // 10
        T, Y, U, I, O, P, LeftBracket, RightBracket, Return, LeftCtrl,                            // 20
        A, S, D, F, G, H, J, K, L, Semicolon,                                                     // 30
        Quote, BackQuote, LeftShift, Backslash, Z, X, C, V, B, N,                                 // 40
        M, Comma, Period, Slash, None, KeypadMultiply, LeftAlt, Space, CapsLock, F1,              // 50
        F2, F3, F4, F5, F6, F7, F8, F9, None, Numlock,                                            // 60
        ScrollLock, None, None, None, KeypadMinus, None, None, None, KeypadPlus, None,            // 70
        None, None, None, None, None, None, None, None, F12, None,                                // 80
        None, None, None, None, None, None, None, RightCtrl, KeypadDivide, None,                  // 90
        None, None, Home, Up, PageUp, Left, Right, End, Down, PageDown,                           // 100
        Insert, Delete,                                                                           // 110
    };
    // clang-format on
    if (vqgaKeyCode == 158) return Escape;
    // The table ends at 111, so a larger or negative number gives None, just as a gap does.
    return vqgaKeyCode >= 0 && vqgaKeyCode < std::ssize(keys) ? keys[vqgaKeyCode] : None;
}

// The script's function gets the type first, then as many values as the format has: three
// integers, one text, or nothing more.
void forwardToScripts(const ReceivedMessage& message) {
    const auto tell = [&](const auto&... parameters) {
        LuaInterface::callIfDefined("OnVqGameAssistInputMessage", message.type, parameters...);
    };
    if (message.paramFormat == MessageParamFormat::Integers)
        tell(message.arg1, message.arg2, message.arg3);
    else if (message.paramFormat == MessageParamFormat::String)
        tell(message.data);
    else
        tell();
}

// Of the fingers that it is shown, the one nearest to a press of the mouse, if any is near enough.
struct NearestFinger {
    Vector2 press;
    // Starts at the threshold and shrinks with each nearer finger, so one variable serves as both
    // the limit and the best so far.
    float distance = VqGameAssistantInput::MouseTouchDistanceThreshold;
    std::optional<int> fingerId;

    void consider(int finger, Vector2 position) {
        // A finger exactly at the threshold is refused, and of two equally near the first stays.
        // With a threshold of 80, fingers at 90, 50, 30 and 30 pixels leave the third.
        if (!(distanceBetween(press, position) < distance)) return;
        distance = distanceBetween(press, position);
        fingerId = finger;
    }
};

// An empty id equals no finger, so "none was near" and "the finger has gone" both give null.
const Touch* touchOfFinger(std::optional<int> fingerId) {
    for (const Touch& touch : Engine::current().input.touches())
        if (touch.fingerId == fingerId) return &touch;
    return nullptr;
}

void handToMouse(const NearestFinger& nearest) {
    if (const Touch* touch = touchOfFinger(nearest.fingerId)) InputEx::SetMouseControlledTouch(*touch);
}

} // namespace

VqGameAssistantInput& VqGameAssistantInput::Instance() {
    struct Part {
        const Ref<VqGameAssistantInput> input = new VqGameAssistantInput;
        // Other references may keep the object alive, so the channel's thread is ended here and
        // not left to the object's destructor.
        ~Part() { input->Stop(); }
    };
    // Registered once for the process. The handler asks for Instance() when it runs, and so finds
    // the object of the engine that is current then.
    [[maybe_unused]] static const bool registered = StopGameCleaner::Register([] {
        // Both must go together: the set holds type numbers, and those of registered types lose
        // their meaning once the types are forgotten.
        Instance().m_messageHandlerForLuaSet.clear();
        Instance().m_rawInput.forgetTypesAndMessages();
    });
    return *enginePart<Part>().input;
}

void VqGameAssistantInput::Start() {
    if (m_isActive) return;
    m_rawInput.Start(Engine::current().application.assistantPipe);
    m_isActive = true;
    InputAssistant::use(this);
}

// May be called twice, as happens when the engine ends after a Stop: Close does nothing without a
// thread. Otherwise it waits for that thread to end.
void VqGameAssistantInput::Stop() {
    m_isActive = false;
    m_rawInput.Close();
}

void VqGameAssistantInput::OnApplicationPause(bool paused) {
    if (m_isActive) m_rawInput.setPaused(paused);
}

// ---- The frame

void VqGameAssistantInput::ProcessInputEveryFrame() {
    if (!m_isActive) return;
    // Must come before the messages are applied, and also without a connection: "down" and "up"
    // are the difference between the two states, and would otherwise be reported again in the next
    // frame.
    m_keys.lastFrame = m_keys.thisFrame;
    m_buttons.lastFrame = m_buttons.thisFrame;
    m_mouseWheelDelta = 0;
    if (m_rawInput.isConnected())
        for (const ReceivedMessage& message : m_rawInput.takeMessages()) {
            // Applied before it is forwarded, so a script that asks for the key's state in its
            // handler sees this message's effect. The queue was handed over whole and its lock
            // released, so the handler may also register types.
            apply(message);
            if (m_messageHandlerForLuaSet.contains(int(message.type))) forwardToScripts(message);
        }
    // While the soft keyboard is shown, this undoes in each frame what the messages have just set.
    if (enginePart<SoftKeyboard>().visible()) ResetKeyStates();

    // Reads m_anyKey while it still holds the previous frame's value, so it must stay above the
    // next line. With A held, pressing B gives false here.
    m_anyKeyDown = !m_anyKey && (m_keys.anyWentDown() || m_buttons.anyWentDown());
    m_anyKey = m_keys.thisFrame.any() || m_buttons.thisFrame.any();
    ProcessUITouchEveryFrame();
}

// Depends on the order of the enumerators, which the ranges below use. A type outside them, such
// as one that a script registered, changes no state.
void VqGameAssistantInput::apply(const ReceivedMessage& message) {
    using enum ReceivedMessageType;
    const ReceivedMessageType type = message.type;
    if (type >= KEYDOWN && type <= SYSKEYUP) {
        setKey(message.arg1, type == KEYDOWN || type == SYSKEYDOWN);
    } else if (type >= LBUTTONDOWN && type <= MBUTTONUP) { // down and up of each button in turn
        // RBUTTONUP comes three places after LBUTTONDOWN: 3 / 2 is button 1, and the odd remainder
        // means released.
        const int place = int(type) - int(LBUTTONDOWN);
        m_buttons.thisFrame[place / 2] = place % 2 == 0;
    } else if (type == MOUSEMOVE) {
        m_mousePosition = {float(message.arg1), float(message.arg2)};
    } else if (type == MOUSEWHEEL) {
        // Added up, since several wheel messages can arrive within a frame.
        m_mouseWheelDelta += message.arg3;
    }
}

void VqGameAssistantInput::setKey(int vqgaKeyCode, bool held) {
    if (const KeyCode key = engineKeyOf(vqgaKeyCode); key != KeyCode::None)
        m_keys.thisFrame[int(key)] = held;
    else
        Log::error(fmt::format("VqGameAssistantInput: Invalid vqgaKeyCode: {}", vqgaKeyCode));
}

// The keys lose both states, so no GetKeyUp follows. The buttons keep their last one, so a button
// that was held is still reported as released.
void VqGameAssistantInput::ResetKeyStates() {
    m_keys = {};
    m_buttons.thisFrame.reset();
}

// The press and its touch come on different ways, so either may be the first.
void VqGameAssistantInput::ProcessUITouchEveryFrame() {
    const int frame = Engine::current().time.frameCount;
    // With a count of 1, something from frame 100 is recent in 100 and 101, but no longer in 102.
    const auto isRecent = [frame](const PointerDownData& down) {
        return frame - down.frameCount <= RecentTouchFrameCount;
    };
    const std::vector<Touch>& touches = Engine::current().input.touches();
    for (const Touch& touch : touches) {
        // Recorded before the presses are looked at, so a touch and a press of the same frame find
        // each other below.
        if (touch.phase == TouchPhase::Began) m_touchBeginData[touch.fingerId] = {frame, touch.position};
        if (touch.isOver()) m_touchBeginData.erase(touch.fingerId);
    }
    // The press came first: this is one of an earlier call, compared with the touches that begin
    // now.
    if (m_mouseLeftDownData && isRecent(*m_mouseLeftDownData)) {
        NearestFinger nearest{m_mouseLeftDownData->position};
        for (const Touch& touch : touches)
            if (touch.phase == TouchPhase::Began) nearest.consider(touch.fingerId, touch.position);
        handToMouse(nearest);
    }
    // The touch came first, or in this very frame. The press is also kept, for a touch that begins
    // in the next one.
    if (GetMouseButtonDown(0)) {
        m_mouseLeftDownData = {frame, GetMousePosition()};
        NearestFinger nearest{GetMousePosition()};
        for (const auto& [finger, begin] : m_touchBeginData)
            if (isRecent(begin)) nearest.consider(finger, begin.position);
        handToMouse(nearest);
    }
    // Once the finger has left the engine's list, the mouse must no longer be tied to it.
    if (!touchOfFinger(InputEx::MouseControlledTouchFingerId())) InputEx::ClearMouseControlledTouch();
}

Vector2 VqGameAssistantInput::GetMousePosition() const {
    // The assistant counts y from the top and the engine from the bottom: at a height of 1080, 0
    // becomes 1079 and 1079 becomes 0.
    return {m_mousePosition.x, float(Engine::current().screen.height) - m_mousePosition.y - 1};
}

Vector2 VqGameAssistantInput::GetMouseScrollDelta() const {
    constexpr float perNotch = 120;
    // A sum of 240 gives 2, and half a notch gives 0.5.
    return {0, float(m_mouseWheelDelta) / perNotch};
}

// ---- Messages

bool VqGameAssistantInput::SendMessage(SentMessage message) {
    // Comes before the type is looked at, so an unknown type throws only while there is a
    // connection.
    if (!m_rawInput.isConnected()) return false;
    if (message.type == SentMessageType::ShowCursor)
        return SendRawMessage(fmt::format("ShowCursor:{}", message.arg1));
    if (message.type == SentMessageType::SetCursorPos)
        return SendRawMessage(fmt::format("SetCursorPos:{}|{}", message.arg1, message.arg2));
    throw ArgumentException(fmt::format("Invalid SentMessageType: {}", int(message.type)));
}

bool VqGameAssistantInput::SendRawMessage(std::string_view text) {
    return m_rawInput.isConnected() && m_rawInput.Send(text);
}

// The counter follows only what was really sent: 0 for shown, -1 for hidden. Without a connection
// the caller gets the earlier value.
int VqGameAssistantInput::ShowCursor(bool show) {
    if (SendMessage({SentMessageType::ShowCursor, show})) m_mouseDisplayCounter = show ? 0 : -1;
    return m_mouseDisplayCounter;
}

int VqGameAssistantInput::RegisterNewMessageType(std::string key, MessageParamFormat format) {
    return m_rawInput.registerType(std::move(key), format);
}

// The number isn't checked against the known types, so the built-in ones can be enabled as well.
void VqGameAssistantInput::EnableMessageHandlerForLua(int type, bool enabled) {
    if (enabled)
        m_messageHandlerForLuaSet.insert(type);
    else
        m_messageHandlerForLuaSet.erase(type);
}

} // namespace VQGameAssistant
