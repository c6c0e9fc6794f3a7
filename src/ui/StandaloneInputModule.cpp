/*
 * Works off the input of a frame: keys go to the selected node, and touches, or else the mouse, go
 * through the pointer methods of the base class. Process keeps a fixed order: keys, then cutting
 * off pointers whose end was missed, then the new pointer input. A listener can destroy or
 * deactivate the module during a delivery, so destroyed() and m_running are checked between these
 * steps. UpdateModule and ActivateModule keep two mouse positions, by which ShouldActivateModule
 * tells whether the mouse has moved.
 */
#include "ui/StandaloneInputModule.h"

#include "engine/Engine.h"
#include "ui/ExecuteEvents.h"
#include "util/Restore.h"
#include "util/object/Field.h"

namespace OmbraEngine::EventSystems {

constinit TypeInfo StandaloneInputModule::Type{
    describe<StandaloneInputModule, PointerInputModule>("OmbraEngine.EventSystems.StandaloneInputModule")};

std::span<const Field> StandaloneInputModule::fields() {
    using M = StandaloneInputModule;
    // Static, because the returned span points into it after the call.
    static constexpr Field all[]{
        stored<&M::horizontalAxis>("horizontalAxis"),
        stored<&M::verticalAxis>("verticalAxis"),
        stored<&M::submitButton>("submitButton"),
        stored<&M::cancelButton>("cancelButton"),
        stored<&M::inputActionsPerSecond>("inputActionsPerSecond"),
        stored<&M::repeatDelay>("repeatDelay"),
        stored<&M::forceModuleActive>("forceModuleActive"),
    };
    return all;
}

// The two positions differ just when the mouse moved between the last two calls.
void StandaloneInputModule::UpdateModule() { m_lastMouse = std::exchange(m_mouse, input().mousePosition()); }

bool StandaloneInputModule::IsModuleSupported() {
    return forceModuleActive || input().mousePresent() || input().touchSupported();
}

bool StandaloneInputModule::ShouldActivateModule() {
    if (!PointerInputModule::ShouldActivateModule()) return false;
    return forceModuleActive || input().touchCount() > 0 || input().GetMouseButtonDown(0) ||
           m_mouse != m_lastMouse || axes() != Vector2{} || wentDown(submitButton) || wentDown(cancelButton);
}

void StandaloneInputModule::ActivateModule() {
    // Both are set alike, so a way made before the activation doesn't count as movement.
    m_lastMouse = m_mouse = input().mousePosition();
    if (EventSystem* system = eventSystem(); system && !system->currentSelectedSceneNode())
        GetBaseEventData().setSelectedObject(system->firstSelectedSceneNode.get());
}

// It stops working off its input, or the fingers that come next would press anew.
void StandaloneInputModule::DeactivateModule() {
    // Set before ClearSelection calls listeners; a Process further up the stack sees it and stops.
    m_running.hasStopped = true;
    ClearSelection();
}

// A listener may take the module away, or call this again: the same input is not worked off twice.
void StandaloneInputModule::Process() {
    if (m_running.processing || !eventSystem()) return;
    // Declared before the flag's Restore and so released after it: the flag is written back while
    // the module still exists, even if a listener has destroyed it.
    const Ref<Object> held = this;
    const Restore processing(m_running.processing, true);
    m_running.hasStopped = false;
    processKeys();
    if (destroyed() || m_running.hasStopped) return;
    // Comes before the touches are read, so that a finger number used again gets a fresh record.
    cutOff([this](const PointerEventData& pointer) { return hasLostEndOf(pointer); });
    if (destroyed() || m_running.hasStopped) return;
    if (input().touchCount() > 0)
        processTouches();
    else if (input().mousePresent())
        processMouse();
}

// ---- Keys

Vector2 StandaloneInputModule::axes() {
    const auto read = [this](const InputName& axis) { return axis ? input().GetAxisRaw(*axis) : 0; };
    return {read(horizontalAxis), read(verticalAxis)};
}

bool StandaloneInputModule::send(BaseEventData& data, EventKind kind) {
    // UpdateSelected goes out whatever the player does, so it is no sign that buttons are in use.
    if (kind != EventKind::UpdateSelected) m_mode = InputMode::Buttons;
    if (SceneNode* selected = data.selectedObject()) ExecuteEvents::Execute(selected, &data, kind);
    // Being destroyed counts as used, which makes the callers stop.
    return data.used || destroyed();
}

void StandaloneInputModule::processKeys() {
    if (send(GetBaseEventData(), EventKind::UpdateSelected)) return;
    // The event system is asked for anew, as a listener may have taken it away. A move that was
    // used leaves out Submit and Cancel for this frame.
    if (!eventSystem() || !eventSystem()->sendNavigationEvents || sendMove()) return;
    // Both are read before either is sent, so a Submit listener has no say in whether Cancel
    // follows.
    const bool submits = wentDown(submitButton), cancels = wentDown(cancelButton);
    if (submits) send(GetBaseEventData(), EventKind::Submit);
    if (cancels) send(GetBaseEventData(), EventKind::Cancel);
}

// A key moves at once. Held, it moves again after the delay, and from then on at the rate.
bool StandaloneInputModule::sendMove() {
    const Vector2 move = axes();
    if (DetermineMoveDirection(move) == MoveDirection::None) {
        m_movesInARow = 0;
        return false;
    }
    const double now = Engine::current().time.unscaledTime;
    // Less than a right angle goes on: from (1, 0) to (1, 1) the product is 1, but to (0, 1) it is
    // 0 and the row starts over.
    const bool goesOn = dot(move, m_lastMove) > 0;
    // With a delay of 0.5 and a rate of 10, a key pressed at 0 s moves at once, then just after
    // 0.5 s, then about every 0.1 s.
    const float pause = goesOn && m_movesInARow == 1 ? repeatDelay : 1 / inputActionsPerSecond;
    if (!wentDown(horizontalAxis) && !wentDown(verticalAxis) && now <= m_lastMoveTime + pause) return false;

    m_movesInARow = goesOn ? m_movesInARow + 1 : 1;
    m_lastMove = move;
    m_lastMoveTime = now;
    return send(GetAxisEventData(move), EventKind::Move);
}

// ---- Pointers

// A script may drop a finger, or any other may change its number; and a button may go up while touches are
// worked off.
bool StandaloneInputModule::hasLostEndOf(const PointerEventData& pointer) {
    const int touches = input().touchCount();
    if (pointer.pointerId < 0 && pointer.pointerId >= kMouseMiddleId) {
        // Turns the ids -1, -2 and -3 back into the buttons 0, 1 and 2.
        const int button = kMouseLeftId - pointer.pointerId;
        const bool isHeld = pointer.pressedObject() || pointer.draggedObject;
        // A button that goes up in this very frame is not lost if processMouse will run and
        // release it. With touches present it won't run, so the pointer has to be cut off.
        return isHeld && !input().GetMouseButton(button) &&
               (touches > 0 || !input().GetMouseButtonUp(button));
    }
    for (int i = 0; i < touches; ++i)
        if (const TouchEx touch = input().GetTouch(i); touch.fingerId == pointer.pointerId)
            return touch.phase == TouchPhase::Began && touch.position != pointer.position; // it's another one
    return true;
}

void StandaloneInputModule::processTouches() {
    // The count is read anew on each turn, since listeners run in between.
    for (int i = 0; !destroyed() && !m_running.hasStopped && i < input().touchCount(); ++i) {
        const TouchEx touch = input().GetTouch(i);
        if (touch.type == TouchType::Indirect) continue; // it isn't on the screen
        const auto [finger, pressed, released] = GetTouchPointerEventData(touch);
        if (pressed) {
            m_mode = InputMode::Mouse;
            // Entered before the press, so that a node hears PointerEnter ahead of PointerDown.
            HandlePointerExitAndEnter(*finger, finger->currentRaycast.sceneNode.get());
            ProcessPress(*finger);
        }
        if (!released) ProcessMove(*finger);
        // A finger that has ended still delivers its last movement before it is released.
        if (touch.phase != TouchPhase::Canceled) ProcessDrag(*finger); // may be let go on its way
        if (released) {
            // The record must still be in the map here, or ProcessRelease would return at once.
            ProcessRelease(*finger);
            HandlePointerExitAndEnter(*finger, nullptr);
            RemovePointerData(touch.fingerId);
        }
    }
}

void StandaloneInputModule::processMouse() {
    const std::array<PointerState, 3> buttons = GetMousePointerEventData();
    PointerEventData& left = *buttons[0].data;
    // The three buttons share one position, so hovering is followed through the left record alone.
    ProcessMove(left);
    // Press, drag and release in this order let a button that goes down and up within one frame
    // deliver both.
    for (const auto& [button, pressed, released] : buttons) {
        if (pressed) {
            m_mode = InputMode::Mouse;
            ProcessPress(*button);
        }
        ProcessDrag(*button);
        if (released) ProcessRelease(*button);
    }
    // All three records carry the scroll delta; sending it for one keeps it from arriving three
    // times.
    if (left.IsScrolling())
        ExecuteEvents::ExecuteHierarchy(left.currentRaycast.sceneNode.get(), &left, EventKind::Scroll);
}

} // namespace OmbraEngine::EventSystems
