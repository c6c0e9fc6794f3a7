/*
 * Turns what a user does to the widget into a touch that the manager collects with takeTouch. The
 * toggle and the close button merely note a change, and the next takeTouch reports it as a
 * beginning or an end. Closing takes several steps: takeTouch reports a pending end and starts a
 * countdown, Update runs it down, and Release then has the manager remove the widget.
 */
#include "world/input/KZUIFingerSimulate.h"

#include "engine/ui/RectTransformUtility.h"
#include "host/scene/KZOmbraHelper.h"
#include "ui/controls/Button.h"
#include "ui/controls/Toggle.h"
#include "ui/text/Text.h"
#include "world/input/KZUIFingerSimulateManager.h"

using namespace OmbraEngine;
using KZOmbraHelper::RequireChildComponent;

constinit TypeInfo KZUIFingerSimulate::Type{
    describe<KZUIFingerSimulate, ScriptBehaviour>("KZUIFingerSimulate")};

int KZUIFingerSimulate::ID() const { return sceneNode()->GetInstanceID(); }

void KZUIFingerSimulate::Start() {
    SceneNode& widget = *sceneNode();
    widget.setTag("FingerSimulator"); // simulated touches pass through it
    RefreshSelfPositionInfo();
    RequireChildComponent<UI::Toggle>(widget, "ToggleEnable")
        ->onValueChanged()
        ->AddListener(this, [this](bool isOn) { OnChoosedStateChange(isOn); });
    RequireChildComponent<UI::Button>(widget, "Button")->onClick()->AddListener(this, [this] { OnClose(); });
}

void KZUIFingerSimulate::OnChoosedStateChange(bool isOn) {
    // A widget that is closing can't be put down again.
    if (m_isToDelete) return;
    switchTo(isOn);
    RequireChildComponent<UI::Text>(*sceneNode(), "State")->setText(isOn ? "ON" : "OFF");
}

void KZUIFingerSimulate::OnClose() {
    m_isToDelete = true;
    switchTo(false);
}

// An end without a beginning would click what lies under it.
void KZUIFingerSimulate::switchTo(bool isOn) {
    m_isEnabled = isOn;
    // Switched off before its beginning was reported, the finger isn't down yet, so the pending
    // beginning is dropped and nothing is reported.
    m_changedOnOff = isOn ? CHANGE_TO_ENABLE : m_isDown ? CHANGE_TO_DISABLE : NONE_CHANGE;
}

std::optional<SimuTouch> KZUIFingerSimulate::takeTouch() {
    if (m_isToDelete) ReleaseOnNextUpdate();
    // A finger just switched off gets past this once, because its end is still pending.
    if (!m_isEnabled && m_changedOnOff == NONE_CHANGE) return std::nullopt;
    return SimuTouch{.fingerId = ID(), .position = m_position, .tapCount = 1, .phase = GetTouchPhase()};
}

TouchPhase KZUIFingerSimulate::GetTouchPhase() {
    // Taking the change out makes the next report a plain Moved, even if the widget rests.
    const FingerOnOffChange change = std::exchange(m_changedOnOff, NONE_CHANGE);
    m_isDown = change != CHANGE_TO_DISABLE;
    return !m_isDown ? TouchPhase::Ended : change == CHANGE_TO_ENABLE ? TouchPhase::Began : TouchPhase::Moved;
}

void KZUIFingerSimulate::SetDraggedPosition(const Pointer& pointer) {
    // Without a point on the rectangle's plane the widget stays where it is.
    if (const auto point =
            RectTransformUtility::screenToWorld(*rectTransform(), pointer.position, pointer.pressCamera()))
        transform()->setPosition(*point);
    RefreshSelfPositionInfo();
}

// The manager's canvas is a screen space overlay, so the world x and y serve as the place on the
// screen.
void KZUIFingerSimulate::RefreshSelfPositionInfo() { m_position = transform()->position().xy(); }

void KZUIFingerSimulate::ReleaseOnNextUpdate() {
    // takeTouch asks for this in every frame. Without the test it would set the countdown back to
    // 1 each time, and the widget would stay.
    if (m_timeToDeleteOnUpdate < 0) m_timeToDeleteOnUpdate = 1;
}

void KZUIFingerSimulate::Update() {
    // From 1, one Update lowers it to 0 and the one after releases the widget. At -1 nothing is
    // due.
    if (m_timeToDeleteOnUpdate == 0)
        Release();
    else if (m_timeToDeleteOnUpdate > 0)
        --m_timeToDeleteOnUpdate;
}

void KZUIFingerSimulate::Release() {
    if (manager) manager->OnDeleteFinger(ID());
}
