/*
 * Turns touches and mouse buttons into pointer records and sends the press, click, drag, drop and
 * hover events that follow from them. A derived module fetches the records of the frame, then
 * hands them to ProcessPress, ProcessMove, ProcessDrag and ProcessRelease. All of these share
 * m_pointers: a record found there is live, and one taken out counts as cut off and is skipped. A
 * listener can cut a pointer off in the middle of a delivery, so the methods ask tracks() again
 * afterwards and finish with letGo.
 */
#include "ui/PointerInputModule.h"

#include "engine/Engine.h"
#include "ui/ExecuteEvents.h"
#include "util/Restore.h"

#include <fmt/format.h>

#include <algorithm>

namespace OmbraEngine::EventSystems {

using namespace ExecuteEvents;

constinit TypeInfo PointerInputModule::Type{
    describe<PointerInputModule, BaseInputModule>("OmbraEngine.EventSystems.PointerInputModule")};

namespace {

// Counted from press to press, not from click to click.
constexpr float doubleClickSeconds = 0.3f;

bool isCursorLocked() { return Engine::current().screen.lockCursor(); }

// Asked anew after each delivery, which may have destroyed it.
SceneNode* nodeUnder(const PointerEventData& pointer) { return pointer.currentRaycast.sceneNode.get(); }

// Where any move begins a drag, a tap may still tremble as it ends.
bool ShouldStartDrag(const PointerEventData& pointer, float threshold) {
    // Squared lengths spare the root: with a threshold of 10, a way of (6, 8) gives 36 + 64 = 100
    // and begins the drag, while (6, 7) gives 85 and does not.
    const Vector2 way = pointer.position - pointer.pressPosition;
    return (!pointer.useDragThreshold && !pointer.isEnding) || dot(way, way) >= threshold * threshold;
}

// Leaves the drag alone, so a drag can outlive the press it came from.
void endPress(PointerEventData& pointer) {
    pointer.eligibleForClick = false;
    pointer.setPressedObject(nullptr);
    pointer.rawPressedObject = nullptr;
}

} // namespace

// ---- From the input to records

Ref<PointerEventData> PointerInputModule::GetPointerData(int pointerId, Vector2 position) {
    // An unknown id gets an empty entry here, which is filled at once. Its position is set before
    // the exchange below, so a new pointer starts with a delta of zero and not with a jump from
    // the origin.
    Ref<PointerEventData>& data = m_pointers[pointerId];
    if (!data) {
        data = make<PointerEventData>(eventSystem());
        data->pointerId = pointerId;
        data->position = position;
    }
    data->used = false;
    data->delta = position - std::exchange(data->position, position);
    return data;
}

PointerInputModule::PointerState PointerInputModule::GetTouchPointerEventData(const TouchEx& touch) {
    // Must be asked before GetPointerData, which adds the finger to the map. A finger without a
    // record counts as pressed even if its Began was not seen.
    const bool pressed = !m_pointers.contains(touch.fingerId) || touch.phase == TouchPhase::Began;
    const Ref<PointerEventData> data = GetPointerData(touch.fingerId, touch.position);
    // A number used again may still have the last finger's record, and the way between the two is
    // no movement.
    if (pressed) data->delta = {};
    data->button = PointerEventData::InputButton::Left;
    data->isEnding = touch.phase == TouchPhase::Ended;
    data->currentRaycast = FindFirstRaycast(EventSystem::RaycastAll(*data), touch.isSimuTouch);
    return {data, pressed, touch.isOver()};
}

// Only the left record is worked out in full. The other two take over its position, movement and
// hits, so one raycast serves all three buttons. While the cursor is locked, the pointer stands at
// (-1, -1) and does not move.
std::array<PointerInputModule::PointerState, 3> PointerInputModule::GetMousePointerEventData() {
    const BaseInput& mouse = input();
    const Ref<PointerEventData> left =
        GetPointerData(kMouseLeftId, isCursorLocked() ? Vector2{-1, -1} : mouse.mousePosition());
    if (isCursorLocked()) left->delta = {};
    left->scrollDelta = mouse.mouseScrollDelta();
    left->currentRaycast = FindFirstRaycast(EventSystem::RaycastAll(*left), false);

    const auto stateOf = [&](int button, int pointerId) {
        const Ref<PointerEventData> data =
            pointerId == kMouseLeftId ? left : GetPointerData(pointerId, left->position);
        // The button numbers 0, 1 and 2 follow the order of the enum.
        data->button = static_cast<PointerEventData::InputButton>(button);
        // Replaces the delta from GetPointerData, which is zero for a record made just now even if
        // the mouse has moved.
        data->delta = left->delta;
        data->scrollDelta = left->scrollDelta;
        data->currentRaycast = left->currentRaycast;
        data->enteredObject = left->enteredObject;
        data->isEnding = mouse.GetMouseButtonUp(button);
        return PointerState{data, mouse.GetMouseButtonDown(button), data->isEnding};
    };
    return {stateOf(0, kMouseLeftId), stateOf(1, kMouseRightId), stateOf(2, kMouseMiddleId)};
}

// Compares the record and not its id: after a cut-off the same id may have a new record, and the
// old one must not pass for it.
bool PointerInputModule::tracks(const PointerEventData& pointer) const {
    return std::ranges::any_of(m_pointers, [&](const auto& entry) { return entry.second == &pointer; });
}

bool PointerInputModule::IsPointerOverSceneNode(int pointerId) const {
    // Unlike the index operator, find adds no empty entry for an unknown id.
    const auto found = m_pointers.find(pointerId);
    return found != m_pointers.end() && found->second->enteredObject;
}

std::string PointerInputModule::ToString() const {
    std::string text = fmt::format("<b>Pointer Input Module of type: </b>{}\n", type().fullName);
    for (const auto& [id, data] : m_pointers)
        text += fmt::format("<B>Pointer:</b> {}\n{}\n", id, data->ToString());
    return text;
}

// ---- From records to events

void PointerInputModule::ProcessPress(PointerEventData& pointer) {
    if (!tracks(pointer)) return;
    // While this is set, cutOff takes the record out of the map but leaves letGo to this method,
    // so a listener can't end a press that is only half set up.
    const Restore inHand(pointer.isInHand, true);
    pointer.eligibleForClick = true;
    pointer.delta = {};
    pointer.dragging = false;
    pointer.useDragThreshold = true;
    pointer.pressPosition = pointer.position;
    pointer.pressRaycast = pointer.currentRaycast;
    DeselectIfSelectionChanged(pointer);

    // The press belongs to who handles it, or else to who would handle its click.
    Ref<SceneNode> pressed = ExecuteHierarchy(nodeUnder(pointer), &pointer, EventKind::PointerDown);
    if (!pressed.get()) pressed = GetEventHandler(nodeUnder(pointer), EventKind::PointerClick);

    const auto now = static_cast<float>(Engine::current().time.unscaledTime);
    // Reads the last node and time before they are overwritten below. Presses on one node at 10.0,
    // 10.2 and 10.6 seconds, each released in between, count 1, 2 and 1.
    const bool again = pressed == pointer.lastPressedObject() && now - pointer.clickTime < doubleClickSeconds;
    pointer.clickCount = again && pointer.clickCount < INT32_MAX ? pointer.clickCount + 1 : 1;
    pointer.clickTime = now;
    pointer.setPressedObject(pressed.get());
    pointer.rawPressedObject = nodeUnder(pointer);

    pointer.draggedObject = GetEventHandler(nodeUnder(pointer), EventKind::Drag);
    if (pointer.draggedObject)
        Execute(pointer.draggedObject.get(), &pointer, EventKind::InitializePotentialDrag);
    // A listener has cut it off on the way, and cutOff passed over it because it was in hand.
    if (!tracks(pointer)) letGo(pointer);
}

void PointerInputModule::ProcessRelease(PointerEventData& pointer) {
    if (!tracks(pointer)) return;
    const Restore inHand(pointer.isInHand, true);
    letGo(pointer);
}

// One that is cut off neither clicks nor drops, and leaves what it is over.
void PointerInputModule::letGo(PointerEventData& pointer) {
    pointer.isCutOff = !tracks(pointer);
    Execute(pointer.pressedObject(), &pointer, EventKind::PointerUp);

    // Asked anew each time, since a listener may destroy the dragged node.
    const auto isDragging = [&] { return pointer.dragging && pointer.draggedObject; };
    if (tracks(pointer)) {
        // Pressed on button A and released over button B, the handler found is B, so nothing is
        // clicked; if a drag was going on, it is dropped there instead.
        if (pointer.eligibleForClick &&
            pointer.pressedObject() == GetEventHandler(nodeUnder(pointer), EventKind::PointerClick))
            Execute(pointer.pressedObject(), &pointer, EventKind::PointerClick);
        else if (isDragging())
            ExecuteHierarchy(nodeUnder(pointer), &pointer, EventKind::Drop);
    }
    // Comes before EndDrag, whose listeners thus find no pressed node but still see dragging as
    // true.
    endPress(pointer);

    if (isDragging()) Execute(pointer.draggedObject.get(), &pointer, EventKind::EndDrag);
    pointer.dragging = false;
    pointer.draggedObject = nullptr;
    // A pointer that is still tracked goes on hovering. ProcessMove skips one that was cut off, so
    // it has to leave here.
    if (!tracks(pointer)) HandlePointerExitAndEnter(pointer, nullptr);
}

void PointerInputModule::ProcessMove(PointerEventData& pointer) {
    if (tracks(pointer)) HandlePointerExitAndEnter(pointer, isCursorLocked() ? nullptr : nodeUnder(pointer));
}

void PointerInputModule::ProcessDrag(PointerEventData& pointer) {
    // ProcessPress sets the delta to zero, so a pointer gets no drag in the frame of its press.
    if (!pointer.IsMoving() || !pointer.draggedObject || isCursorLocked() || !tracks(pointer) ||
        !eventSystem())
        return;
    const Restore inHand(pointer.isInHand, true);
    if (!pointer.dragging) {
        if (!ShouldStartDrag(pointer, static_cast<float>(eventSystem()->pixelDragThreshold))) return;
        Execute(pointer.draggedObject.get(), &pointer, EventKind::BeginDrag);
        // Set even if a BeginDrag listener has cut the pointer off, so that letGo still sends the
        // matching EndDrag.
        pointer.dragging = true;
    }
    if (pointer.draggedObject != pointer.pressedObject()) { // a button in a list that is being scrolled
        if (pointer.pressedObject()) Execute(pointer.pressedObject(), &pointer, EventKind::PointerUp);
        endPress(pointer);
    }
    Execute(pointer.draggedObject.get(), &pointer, EventKind::Drag);
    if (!tracks(pointer)) letGo(pointer);
}

// Only clears: a press on the selected node keeps the selection, and a press elsewhere does not
// select anything here.
void PointerInputModule::DeselectIfSelectionChanged(PointerEventData& pointer) {
    if (GetEventHandler(nodeUnder(pointer), EventKind::Select) != pointer.selectedObject())
        pointer.setSelectedObject(nullptr);
}

// Works in two passes. The records leave the map first, because letGo calls listeners that may
// change the map, and because it takes the path without a click only for a record that is no
// longer tracked. The vector keeps the records alive meanwhile.
void PointerInputModule::cutOff(const std::function<bool(const PointerEventData&)>& which) {
    std::vector<Ref<PointerEventData>> pointers;
    std::erase_if(m_pointers, [&](const auto& entry) {
        if (!which(*entry.second)) return false;
        pointers.push_back(entry.second);
        return true;
    });
    for (const Ref<PointerEventData>& pointer : pointers)
        if (!pointer->isInHand) letGo(*pointer);
}

void PointerInputModule::ClearSelection() {
    cutOff([](const PointerEventData&) { return true; });
    GetBaseEventData().setSelectedObject(nullptr);
}

} // namespace OmbraEngine::EventSystems
