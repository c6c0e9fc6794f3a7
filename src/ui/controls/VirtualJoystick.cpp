/*
 * Turns the finger's place into an axis no longer than 1 and tells listeners that axis times the
 * output curve. OnPointerDown begins a hold, OnDrag moves the axis, OnPointerUp ends the hold, and
 * LateUpdate springs the axis back. Beside this, m_home, m_taken and m_takenTo keep apart where
 * the group belongs and where a finger has taken it. Listeners may end the hold or move the group,
 * so the state is checked again after events.
 */
#include "ui/controls/VirtualJoystick.h"

#include "engine/Engine.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/EventSystem.h"
#include "util/math/Stored.h"

namespace OmbraEngine::UI {

using namespace EventSystems;

constinit TypeInfo VirtualJoystick::Type{
    describe<VirtualJoystick, UIBehaviour>("OmbraEngine.UI.VirtualJoystick")};

std::span<const Field> VirtualJoystick::fields() {
    using J = VirtualJoystick;
    static constexpr Field all[]{
        stored<&J::IsRelocation>("_isRelocation"),
        stored<&J::IsAutoHide>("_isAutoHide"),
        stored<&J::JoystickGroup>("_joystickGroup"),
        stored<&J::m_knob>("_joystickGraphic"),
        stored<&J::m_axis>("_axis"),
        stored<&J::Spring>("_spring"),
        stored<&J::ClickRadius>("_clickRadius"),
        stored<&J::outputCurve>("outputCurve"),
        stored<&J::onValueChange>("onValueChange"),
        stored<&J::onPress>("onPress"),
        stored<&J::onContinueForward>("onContinueForward"),
        stored<&J::onSetAutoForward>("onSetAutoForward"),
        stored<&J::ForwardAngle>("_forwardAngle"),
        stored<&J::ForwardTime>("_forwardTime"),
        stored<&J::CancelAutoFwdDist>("_cancelAutoFwdDist"),
        stored<&J::onClick>("onClick"),
        stored<&J::m_enableAutoForward>("_EnableAutoForward"),
        stored<&J::m_isAutoForward>("_IsAutoForward"),
    };
    return all;
}

// ---- The axis

RectTransform* VirtualJoystick::referenceRect() {
    if (!m_reference && !destroyed()) m_reference = JoystickGroup ? JoystickGroup.get() : rectTransform();
    return m_reference.get();
}

static Vector2 noLongerThanOne(Vector2 axis) {
    // (3, 4) has length 5 and becomes (0.6, 0.8), while (0.3, 0.4) stays as it is. An infinite or
    // NaN axis becomes zero, so it can't stay in m_axis.
    return isFinite(axis) ? axis / std::max(std::hypot(axis.x, axis.y), 1.0f) : Vector2();
}

// Less than a pixel, as the rounding on the way through a camera leaves it.
static bool isNone(Vector2 axis) { return axis.lengthSquared() <= 0.0001f; }

Vector2 VirtualJoystick::JoystickAxis() const {
    if (!outputCurve) throw NullReferenceException("the joystick has no output curve");
    // With the default linear curve (0, 0.5) comes out as (0, 0.25), since the curve gives 0.5 at
    // that length.
    return m_axis * outputCurve->Evaluate(m_axis.length());
}

void VirtualJoystick::SetAxis(Vector2 axis) {
    m_axis = noLongerThanOne(axis);
    // During OnPointerDown the hold hasn't begun yet, so the first axis moves the knob without an
    // event.
    if (IsPressed() && !m_press.isToldInThisFrame) {
        const Vector2 output = JoystickAxis();
        m_press.hasMoved |= output != m_press.firstAxis;
        tellHeld(onValueChange, output);
    }
    placeKnob();
}

// A listener may let the group follow the finger, which is no slide.
void VirtualJoystick::tellHeld(const auto& event, auto value) {
    followSlide();
    raise(event, value);
    // Asked again after the event, as a listener may have ended the hold, for instance by
    // switching auto-forward on.
    if (IsPressed() && m_taken) m_takenTo = m_taken->anchoredPosition3D();
}

void VirtualJoystick::setJoystickGraphic(RectTransform* knob) {
    m_knob = knob;
    placeKnob();
}

void VirtualJoystick::placeKnob() {
    if (!m_knob || !referenceRect()) return;
    const Vector2 size = m_reference->size();
    m_knob->setLocalPosition((m_axis * (std::max(size.x, size.y) / 2)).withZ());
}

Vector2 VirtualJoystick::axisAt(const Pointer& pointer) {
    if (!referenceRect()) return {};
    const auto point =
        RectTransformUtility::screenToLocal(*m_reference, pointer.position, pointer.pressCamera());
    // A local x of 30 in a rectangle 120 wide gives 0.5. A point that can't be found counts as
    // zero, and so does a side without length.
    return eachAxis(point.value_or(Vector2()), m_reference->size() / 2,
                    [](float way, float half) { return half == 0 ? 0 : way / half; });
}

// ---- The finger

static bool isOver(const Weak<RectTransform>& area, const PointerEventData& pointer) {
    return area &&
           RectTransformUtility::RectangleContainsScreenPoint(*area, pointer.position, pointer.pressCamera());
}

void VirtualJoystick::OnPointerDown(Pointer& pointer) {
    if (!takesPress()) return;
    const bool moves = findHome();
    // slidesFor counts the frames before this one, and moves adds the present: 1 + 1 is a slide, 0
    // + 1 is not.
    m_press.isInSlide = m_press.slidesFor + moves >= 2; // once, a script has only put it somewhere
    m_press.isOnKnob = isOver(m_knob, pointer);
    if (!m_isAutoForward) {
        if (IsRelocation) jumpUnder(pointer);
        takeAxisFrom(pointer);
    } else if (m_press.isOnKnob) {
        // A press on the knob leaves auto-forward on. Here firstAxis is the finger's raw axis,
        // against which OnDrag measures the way, and not the curve's output as after takeAxisFrom.
        m_press.firstAxis = axisAt(pointer);
    } else if (isOver(JoystickGroup ? JoystickGroup.get() : referenceRect(), pointer)) {
        setIsAutoForward(false);
        takeAxisFrom(pointer);
    }
    // Listeners of onSetAutoForward may have switched the stick off, and then no hold begins.
    if (!IsActive()) return;
    m_press.hasMoved = false;
    m_press.pointerId = pointer.pointerId;
    m_press.isToldInThisFrame = m_press.isHeld = m_press.isGroupOut = true;
    tellHeld(onPress, true);
    if (m_press.isGroupOut) showGroup(true); // unless the script has hidden and shown the stick
}

// Notes the jump in m_taken and m_takenTo, so that findHome doesn't take it for a new home.
// Without a parent or a point the group stays where it is and isn't taken.
void VirtualJoystick::jumpUnder(const Pointer& pointer) {
    const RectTransform* parent = JoystickGroup ? JoystickGroup->parentRect() : nullptr;
    if (!parent) return;
    const auto point = RectTransformUtility::screenToLocal(*parent, pointer.position, pointer.pressCamera());
    if (!point) return;
    JoystickGroup->setLocalPosition(point->withZ());
    m_taken = JoystickGroup;
    m_takenTo = JoystickGroup->anchoredPosition3D();
}

// A script may have let the group follow the finger.
void VirtualJoystick::endHold() {
    followSlide();
    // The exchange lets only the call that really ends the hold update m_takenTo, so later calls
    // do no harm.
    if (std::exchange(m_press.isHeld, false) && m_taken) m_takenTo = m_taken->anchoredPosition3D();
}

// A slide goes on while a finger holds the group, and home is where it ends. It may go along one axis only.
// One that sets each place goes on near home, and one that adds its steps goes on from where the finger has
// taken the group.
void VirtualJoystick::followSlide() {
    if (!m_press.isInSlide || !m_taken) return;
    const Vector3 place = m_taken->anchoredPosition3D();
    // Say home is at 100 and the finger took the group to 300. A script that sets 110 makes a step
    // of -190, but 110 is only 10 from home, so home becomes 110. One that adds 10 reaches 310,
    // far from home, so the step is added and home becomes 110 too.
    for (int axis = 0; axis < 3; ++axis)
        if (const float step = place[axis] - m_takenTo[axis]; step != 0)
            m_home[axis] =
                std::abs(place[axis] - m_home[axis]) < std::abs(step) ? place[axis] : m_home[axis] + step;
    m_takenTo = place;
}

// Whoever moves the group while no finger holds it gives it a new home. Says whether that has happened.
bool VirtualJoystick::findHome() {
    const Vector3 former = m_home;
    followSlide();
    // In a slide followSlide has just made the two places equal, so this catches moves outside
    // one.
    if (m_taken && m_taken->anchoredPosition3D() != m_takenTo) m_taken = nullptr;
    if (JoystickGroup && !m_taken) m_home = JoystickGroup->anchoredPosition3D();
    return m_home != former;
}

void VirtualJoystick::putGroupAway() {
    m_press.isGroupOut = false;
    showGroup(false);
    // Comes before the way back: if someone has moved the group since, m_taken is cleared here and
    // the group stays where it was put.
    findHome();
    if (m_taken) m_taken->setAnchoredPosition3D(m_home);
    m_taken = nullptr;
}

void VirtualJoystick::takeAxisFrom(Pointer& pointer) {
    EventSystem* system = EventSystem::current();
    if (system && !destroyed()) system->SetSelectedSceneNode(sceneNode(), &pointer);
    SetAxis(axisAt(pointer));
    // Taken after the axis is set, because SetAxis later compares the curve's output with it to
    // set hasMoved.
    m_press.firstAxis = JoystickAxis();
}

void VirtualJoystick::OnInitializePotentialDrag(Pointer& pointer) {
    // Without a threshold even a small movement reaches OnDrag.
    if (IsActive()) pointer.useDragThreshold = false;
}

void VirtualJoystick::OnDrag(Pointer& pointer) {
    if (!IsPressed() || pointer.pointerId != m_press.pointerId) return;
    const Vector2 axis = axisAt(pointer);
    if (m_isAutoForward) {
        // Set directly, without moving the knob or raising an event. With the default distance a
        // drag from (0, 0.5) to (0, 0.9) leaves auto-forward on, and one to (0, 1.1) ends it.
        m_axis = noLongerThanOne(axis);
        if (!m_press.isOnKnob || distanceBetween(axis, m_press.firstAxis) <= CancelAutoFwdDist) return;
        setIsAutoForward(false);
    }
    SetAxis(axis);
    m_press.isToldInThisFrame = true;
}

void VirtualJoystick::OnPointerUp(Pointer& pointer) {
    if (!IsPressed() || pointer.pointerId != m_press.pointerId) return;
    m_press.isOnKnob = m_press.isOnKnob && isOver(m_knob, pointer);
    endHold();
    raise(onPress, false);
    // Decided before putGroupAway, which brings the group home and would hide how far it had
    // jumped.
    const bool isClick = CouldBeClick() && !pointer.isCutOff;
    putGroupAway();
    if (isClick) raise(onClick);
}

void VirtualJoystick::showGroup(bool isShown) {
    if (IsAutoHide && JoystickGroup) JoystickGroup->sceneNode()->SetActive(isShown);
}

bool VirtualJoystick::CouldBeClick() const {
    return m_press.isOnKnob && !m_press.hasMoved &&
           (!JoystickGroup || distanceBetween(JoystickGroup->anchoredPosition3D(), m_home) < ClickRadius);
}

// ---- Auto-forward

void VirtualJoystick::setEnableAutoForward(bool enable) {
    m_enableAutoForward = enable;
    if (!enable && m_isAutoForward) setIsAutoForward(false);
}

void VirtualJoystick::setIsAutoForward(bool isOn) {
    m_isAutoForward = isOn;
    m_press.forwardFor = 0;
    if (isOn) {
        // The hold ends first, so SetAxis raises no onValueChange and the finger that is still
        // down drives nothing more.
        endHold();
        SetAxis({0, 0.5f});
    }
    raise(onSetAutoForward, isOn);
}

bool VirtualJoystick::IsForward() const {
    // The angle is measured from straight up: at 25 degrees (0.2, 0.6) is forward with about 18,
    // and (0.3, 0.6) isn't with about 27.
    return !isNone(m_axis) && m_axis.y > 0 &&
           std::atan2(std::abs(m_axis.x), m_axis.y) < toRadians(ForwardAngle);
}

void VirtualJoystick::watchForward() {
    // Compared before and after the step, so the event comes only when the time is reached or
    // forward ends. The test against 0 keeps a resting stick from counting when ForwardTime is 0.
    const bool wasLong = m_press.forwardFor >= ForwardTime && m_press.forwardFor > 0;
    m_press.forwardFor = IsForward() ? m_press.forwardFor + Engine::current().time.unscaledDeltaTime : 0;
    const bool isLong = m_press.forwardFor >= ForwardTime && m_press.forwardFor > 0;
    if (isLong != wasLong) raise(onContinueForward, isLong);
}

// ---- The frame

void VirtualJoystick::OnEnable() { putGroupAway(); }
void VirtualJoystick::OnDisable() { endHold(); }

void VirtualJoystick::Update() {
    // Repeats the axis for a finger that rests, unless OnDrag has told it in this frame or the
    // press may still be a click.
    if (IsPressed() && !m_isAutoForward && !m_press.isToldInThisFrame && !CouldBeClick() && onValueChange)
        tellHeld(onValueChange, JoystickAxis());
    if (m_enableAutoForward && !m_isAutoForward) watchForward();
}

void VirtualJoystick::LateUpdate() {
    // While nothing is held or taken, frames in which home moves are counted, and one still frame
    // sets the count back to 0.
    if (IsPressed())
        followSlide();
    else
        m_press.slidesFor = !m_taken && findHome() ? m_press.slidesFor + 1 : 0;
    if (!IsPressed() && !m_isAutoForward) {
        if (m_press.isGroupOut) putGroupAway();
        if (m_axis != Vector2()) {
            // At 0.016 seconds and a Spring of 25 the axis keeps 0.6 of its length. From 0.04
            // seconds on it keeps nothing, and the clamp stops it from swinging past the middle.
            const Vector2 rest = m_axis * clamp01(1 - Engine::current().time.unscaledDeltaTime * Spring);
            SetAxis(isNone(rest) ? Vector2() : rest);
        }
    }
    m_press.isToldInThisFrame = false;
}

} // namespace OmbraEngine::UI
