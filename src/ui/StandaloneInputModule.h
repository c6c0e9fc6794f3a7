#pragma once

#include "ui/EventHandlers.h"
#include "ui/PointerInputModule.h"

namespace OmbraEngine::EventSystems {

// The input module for all devices: touches, else the mouse; and keys for what is selected.
class StandaloneInputModule final : public PointerInputModule {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class InputMode { Mouse, Buttons };
    InputMode inputMode() const { return m_mode; } // what the player has used last

    bool forceModuleActive = false;
    float repeatDelay = 0.5f; // before a held direction repeats
    float inputActionsPerSecond = 10;

    using InputName = std::optional<std::string>; // without one, that input is never given
    InputName horizontalAxis = "Horizontal", verticalAxis = "Vertical";
    InputName submitButton = "Submit", cancelButton = "Cancel";

    void UpdateModule() override;
    bool IsModuleSupported() override;
    bool ShouldActivateModule() override;
    void ActivateModule() override;
    void DeactivateModule() override;
    void Process() override;

private:
    bool wentDown(const InputName& button) { return button && input().GetButtonDown(*button); }
    Vector2 axes();

    bool send(BaseEventData& data, EventKind kind); // to the selection; whether it was used
    void processKeys();
    bool sendMove();
    bool hasLostEndOf(const PointerEventData& pointer);
    void processTouches();
    void processMouse();

    InputMode m_mode = InputMode::Mouse;
    Vector2 m_mouse, m_lastMouse;
    Vector2 m_lastMove;
    int m_movesInARow = 0; // in about the same direction
    double m_lastMoveTime = 0;

    struct Running {
        bool processing = false;
        bool hasStopped = false; // by a listener, in the middle of that
    };
    NotCopied<Running> m_running;
};

} // namespace OmbraEngine::EventSystems
