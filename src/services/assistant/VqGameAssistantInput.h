#pragma once

#include "host/input/InputAssistant.h"
#include "services/assistant/VqGameAssistantRawInput.h"

#include <bitset>
#include <map>
#include <set>

namespace VQGameAssistant {

// The keyboard and mouse of the desktop assistant, as they stand in this frame. Between Start and Stop,
// InputEx asks here and not the engine. Stopping the game forgets what its scripts registered; the channel
// stays.
class VqGameAssistantInput final : public Object, public InputAssistant {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static VqGameAssistantInput& Instance(); // it ends with the engine

    // The assistant also plays each press of the left button as a touch. A press and a touch that are this
    // close, in pixels and in frames, are taken for the same.
    static inline float MouseTouchDistanceThreshold = 80;
    static inline int RecentTouchFrameCount = 1;
    static inline int LoseFocusResetKeyStateMask = 0x7fffffff; // only the scripts look at it

    void Start();
    void Stop();
    bool IsActive() const override { return m_isActive; }
    void OnApplicationPause(bool paused);

    void ProcessInputEveryFrame();
    void ProcessUITouchEveryFrame(); // part of the above
    void ResetKeyStates();

    bool GetKey(OmbraEngine::KeyCode key) const override { return m_keys.isHeld(int(key)); }
    bool GetKeyDown(OmbraEngine::KeyCode key) const override { return m_keys.wentDown(int(key)); }
    bool GetKeyUp(OmbraEngine::KeyCode key) const override { return m_keys.wentUp(int(key)); }
    bool GetMouseButton(int button) const override { return m_buttons.isHeld(button); }
    bool GetMouseButtonDown(int button) const override { return m_buttons.wentDown(button); }
    bool GetMouseButtonUp(int button) const override { return m_buttons.wentUp(button); }
    bool GetAnyKey() const override { return m_anyKey; }
    bool GetAnyKeyDown() const override { return m_anyKeyDown; } // only the first of those held
    OmbraEngine::Vector2 GetMousePosition() const override;
    OmbraEngine::Vector2 GetMousePositionRaw() const override { return m_mousePosition; }
    OmbraEngine::Vector2 GetMouseScrollDelta() const override;
    std::optional<std::string> GetPerformanceData() { return m_rawInput.performanceData(); }

    // Without a connection nothing is sent.
    bool SendMessage(SentMessage message);
    bool SendRawMessage(std::string_view text);
    int ShowCursor(bool show) override;
    bool SetCursorPos(int x, int y) override { return SendMessage({SentMessageType::SetCursorPos, x, y}); }

    // Messages of the enabled types also go to the scripts' global OnVqGameAssistInputMessage.
    int RegisterNewMessageType(std::string key, MessageParamFormat format);
    void EnableMessageHandlerForLua(int type, bool enabled);

private:
    VqGameAssistantInput() = default;

    template <int Count> struct Switches {
        std::bitset<Count> thisFrame, lastFrame;

        static bool has(int index) { return index >= 0 && index < Count; }
        bool isHeld(int index) const { return has(index) && thisFrame[index]; }
        bool wentDown(int index) const { return isHeld(index) && !lastFrame[index]; }
        bool wentUp(int index) const { return has(index) && !thisFrame[index] && lastFrame[index]; }
        bool anyWentDown() const { return (thisFrame & ~lastFrame).any(); }
    };
    struct PointerDownData {
        int frameCount;
        OmbraEngine::Vector2 position;
    };

    void apply(const ReceivedMessage& message);
    void setKey(int vqgaKeyCode, bool held);

    VqGameAssistantRawInput m_rawInput;
    bool m_isActive = false;
    std::set<int> m_messageHandlerForLuaSet;

    Switches<1000> m_keys;
    Switches<10> m_buttons;
    bool m_anyKey = false, m_anyKeyDown = false;
    OmbraEngine::Vector2 m_mousePosition;
    std::int64_t m_mouseWheelDelta = 0;
    int m_mouseDisplayCounter = 0;

    std::map<int, PointerDownData> m_touchBeginData; // by finger
    std::optional<PointerDownData> m_mouseLeftDownData;
};

} // namespace VQGameAssistant
