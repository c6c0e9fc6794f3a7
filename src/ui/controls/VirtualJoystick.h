#pragma once

#include "engine/KeyCode.h"
#include "engine/RectTransform.h"
#include "ui/EventHandlers.h"
#include "ui/UIBehaviour.h"
#include "util/math/AnimationCurve.h"
#include "util/object/OwnRef.h"

namespace OmbraEngine::UI {

// A stick on the screen. It tells its axis once a frame while it is held, and springs back when it is let go.
// In auto-forward it stays half forward by itself.
class VirtualJoystick final : public EventSystems::UIBehaviour,
                              public EventSystems::IPointerDownHandler,
                              public EventSystems::IPointerUpHandler,
                              public EventSystems::IInitializePotentialDragHandler,
                              public EventSystems::IBeginDragHandler,
                              public EventSystems::IEndDragHandler,
                              public EventSystems::IDragHandler {
    using Pointer = EventSystems::PointerEventData;
    template <FixedText Name, class... Args>
    using Event = OmbraEngineEx::Events::OwnEvent<OmbraEngineEx::Events::NamedEvent<Name, Args...>>;

public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<RectTransform> JoystickGroup; // the stick as a whole
    bool IsRelocation = false;         // the group jumps under the finger
    bool IsAutoHide = false;           // and is shown only while it is held
    RectTransform* JoystickGraphic() const { return m_knob.get(); }
    void setJoystickGraphic(RectTransform* knob);
    RectTransform* referenceRect(); // its edges are at 1: the group's or its own, as when first asked for

    Vector2 JoystickAxis() const; // multiplied by the curve's value at its length
    void SetAxis(Vector2 axis);   // no longer than 1
    OwnRef<AnimationCurve> outputCurve = AnimationCurve::Linear(0, 0, 1, 1);
    float Spring = 25;      // the share of the way back that it would take in a second
    float ClickRadius = 45; // a group that has jumped so far isn't clicked
    bool IsPressed() const { return m_press.isHeld; }

    float ForwardAngle = 25; // degrees to either side
    float ForwardTime = 3;   // until onContinueForward
    bool EnableAutoForward() const { return m_enableAutoForward; }
    void setEnableAutoForward(bool enable);
    bool IsAutoForward() const { return m_isAutoForward; }
    void setIsAutoForward(bool isOn);
    float CancelAutoFwdDist = 0.5f; // a drag of the knob that ends it

    Event<"OmbraEngine.UI.VirtualJoystick+JoystickMoveEvent", Vector2> onValueChange;
    Event<"OmbraEngine.UI.VirtualJoystick+JoystickPressEvent", bool> onPress;
    Event<"OmbraEngine.UI.VirtualJoystick+JoystickContinueForwardEvent", bool> onContinueForward;
    Event<"OmbraEngine.UI.VirtualJoystick+JoystickSetAutoForwardEvent", bool> onSetAutoForward;
    Event<"OmbraEngine.UI.VirtualJoystick+JoystickClickEvent"> onClick; // on the knob, which didn't move

    struct Hotkeys { // only recorded
        KeyCode left, up, right, down;
        int modifier;
    } hotkeys{};
    void SetHotkey(KeyCode left, KeyCode up, KeyCode right, KeyCode down, int modifier) {
        hotkeys = {left, up, right, down, modifier};
    }

    bool takesPress() const { return IsActive() && !IsPressed(); }
    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void OnInitializePotentialDrag(Pointer& pointer) override;
    void OnBeginDrag(Pointer&) override {} // but nobody above hears of the drag
    void OnEndDrag(Pointer&) override {}
    void OnDrag(Pointer& pointer) override;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void LateUpdate() override;

private:
    bool needsRectangle() const override { return true; }

    Vector2 axisAt(const Pointer& pointer);
    void jumpUnder(const Pointer& pointer);
    void tellHeld(const auto& event, auto value);
    void takeAxisFrom(Pointer& pointer);
    void placeKnob();
    void showGroup(bool isShown);
    void endHold();
    void followSlide();
    bool findHome();
    void putGroupAway();
    bool IsForward() const;
    bool CouldBeClick() const;
    void watchForward();

    Weak<RectTransform> m_knob, m_reference;
    Vector2 m_axis;
    Vector3 m_home;              // the group's anchored position, but for where a finger has taken it
    Weak<RectTransform> m_taken; // the group that a finger has taken from there,
    Vector3 m_takenTo;           // and to where
    bool m_enableAutoForward = true, m_isAutoForward = false;

    struct Press {
        bool isHeld = false, isOnKnob = false, hasMoved = false;
        bool isGroupOut = false; // shown or taken, also while it goes forward by itself after that
        bool isToldInThisFrame = false;
        bool isInSlide = false; // it began while the group was sliding
        int pointerId = 0;
        Vector2 firstAxis;
        float forwardFor = 0; // seconds
        int slidesFor = 0;    // so many frames in a row the home has moved, as it does in a slide
    };
    NotCopied<Press> m_press;
};

} // namespace OmbraEngine::UI
