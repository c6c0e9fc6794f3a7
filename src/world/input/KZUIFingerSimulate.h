#pragma once

#include "engine/ScriptBehaviour.h"
#include "host/input/TouchEx.h"
#include "ui/EventHandlers.h"

class KZUIFingerSimulateManager;

// A widget that stands for a finger: a real pointer drags it, its toggle puts it down and lifts it, and its
// button closes it.
class KZUIFingerSimulate final : public OmbraEngine::ScriptBehaviour,
                                 public OmbraEngine::EventSystems::IDragHandler {
public:
    using Pointer = OmbraEngine::EventSystems::PointerEventData;

    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    int ID() const; // that of its node
    Weak<KZUIFingerSimulateManager> manager;

    // What it reports now, if anything. A beginning and an end are reported once.
    std::optional<SimuTouch> takeTouch();

    void OnChoosedStateChange(bool isOn);
    void OnClose();
    void OnDrag(Pointer& pointer) override { SetDraggedPosition(pointer); }

    void Start() override;
    void Update() override;

protected:
    bool needsRectangle() const override { return true; }

private:
    enum FingerOnOffChange { NONE_CHANGE, CHANGE_TO_ENABLE, CHANGE_TO_DISABLE };

    void switchTo(bool isOn);
    OmbraEngine::TouchPhase GetTouchPhase();
    void SetDraggedPosition(const Pointer& pointer);
    void RefreshSelfPositionInfo();
    void ReleaseOnNextUpdate();
    void Release();

    OmbraEngine::Vector2 m_position; // on the screen
    FingerOnOffChange m_changedOnOff = NONE_CHANGE;
    bool m_isEnabled = false;
    bool m_isDown = false; // as far as it has reported
    bool m_isToDelete = false;
    int m_timeToDeleteOnUpdate = -1; // frames
};
