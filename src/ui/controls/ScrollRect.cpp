/*
 * Reduces content and view to one Span per axis, in the view's space, and derives positions,
 * limits and bar sizes from it. Pointer handlers and the bars' listeners shift the content through
 * moveContent; LateUpdate then lets it coast or spring back, updates the bars and raises
 * onValueChanged, in that order. m_state holds the drag, the spans told last and the flag that
 * keeps the bars from answering their own update. Since rebuilds and events may run scripts,
 * several steps ask again whether the view is still active.
 */
#include "ui/controls/ScrollRect.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/ui/RectTransformUtility.h"
#include "ui/layout/LayoutRebuilder.h"
#include "util/Restore.h"
#include "util/math/Stored.h"
#include "util/object/Message.h"

#include <algorithm>

namespace OmbraEngine::UI {

using enum Axis;

constexpr Message scrollRectMessages[]{
    message<&ScrollRect::StopMovement>("StopMovement"),
    message<&ScrollRect::setPosition<Horizontal>>("set_horizontalNormalizedPosition"),
    message<&ScrollRect::setPosition<Vertical>>("set_verticalNormalizedPosition"),
};
constinit TypeInfo ScrollRect::Type{
    describe<ScrollRect, EventSystems::UIBehaviour>("OmbraEngine.UI.ScrollRect", scrollRectMessages)};

std::span<const Field> ScrollRect::fields() {
    using S = ScrollRect;
    static constexpr Field all[]{
        stored<&S::content>("content"),
        stored<&S::m_viewport>("viewport"),
        stored<&S::horizontal>("horizontal"),
        stored<&S::vertical>("vertical"),
        stored<&S::movementType>("movementType"),
        stored<&S::elasticity>("elasticity"),
        stored<&S::inertia>("inertia"),
        stored<&S::decelerationRate>("decelerationRate"),
        stored<&S::scrollSensitivity>("scrollSensitivity"),
        stored<&S::setScrollBar<Horizontal>>("horizontalScrollBar"),
        stored<&S::setScrollBar<Vertical>>("verticalScrollBar"),
        stored<&S::setBarVisibility<Horizontal>>("horizontalScrollBarVisibility"),
        stored<&S::setBarVisibility<Vertical>>("verticalScrollBarVisibility"),
        stored<&S::setBarSpacing<Horizontal>>("horizontalScrollBarSpacing"),
        stored<&S::setBarSpacing<Vertical>>("verticalScrollBarSpacing"),
        stored<&S::onValueChanged>("onValueChanged"),
    };
    return all;
}

namespace {

constexpr float slowestSpeed = 1; // below it the content stands still

// Pulled beyond an end, the content follows half as far at first, and never further than the view is long.
float stretchOf(float pull, float view) { return view > 0 ? view * pull / (std::abs(pull) + 2 * view) : 0; }
// The inverse of stretchOf. In a view of 200, a pull of 100 shows as 200 * 100 / 500 = 40, and 40
// leads back to 400 * 40 / 160 = 100. A stretch as long as the view has no such pull and is
// returned as it is.
float pullFor(float stretch, float view) {
    return std::abs(stretch) < view ? 2 * view * stretch / (view - std::abs(stretch)) : stretch;
}

} // namespace

void ScrollRect::OnEnable() {
    LayoutBehaviour::OnEnable();
    listenToBars();
    CanvasUpdateRegistry::instance().queueLayout(*this);
}

void ScrollRect::OnDisable() {
    LayoutBehaviour::OnDisable();
    listenToBars();
    CanvasUpdateRegistry::cancel(*this);
    StopMovement();
    // This also forgets the spans told last, so the next LateUpdate after enabling lays the
    // content out and raises the event again.
    m_state = State();
}

// ---- Where the content is

float ScrollRect::Span::slack() const { return std::max(1e-3f, content * 2e-7f); }

// View 200 and content 500 hide 300, so 150 passed gives 0.5. Within the slack of an end the
// result is exactly 0 or 1.
float ScrollRect::Span::position() const {
    if (hidden() == 0 || !(view > 0) || !std::isfinite(passed) || std::abs(passed) <= slack()) return 0;
    return std::abs(passed - hidden()) <= slack() ? 1 : passed / hidden();
}

// Moving the content by some way lowers passed by as much. With passed at -20 the result is 20,
// and a way reduced by it ends exactly at the edge.
float ScrollRect::Span::overshoot(float movedBy) const {
    const float at = passed - movedBy, beyond = std::clamp(at, 0.0f, hidden()) - at;
    return std::abs(beyond) > slack() ? beyond : 0;
}

Matrix4x4 ScrollRect::toView(const Transform* from) const {
    return RectTransformUtility::between(from, &viewRect());
}

ScrollRect::Span ScrollRect::spanOf(Axis axis) const {
    if (!content) return {};
    const Matrix4x4 matrix = toView(content.get());
    RectTransform::Corners corners = content->GetLocalCorners();
    std::array<float, 4> edges;
    // Taking the extremes of the four transformed corners also covers content that is rotated,
    // scaled or mirrored against the view.
    std::ranges::transform(corners, edges.begin(),
                           [&](Vector3 corner) { return along(axis, matrix.MultiplyPoint3x4(corner).xy()); });
    const auto [low, high] = std::ranges::minmax(edges);

    const Rect view = viewRect().rect();
    Span span{along(axis, view.size()), high - low, along(axis, view.min()) - low};
    // Shifts the zero of passed to the resting place at the pivot. Content of 100 centred in a
    // view of 200 has -50 here; with pivot 0.5, adding 100 * 0.5 gives 0, so it has no overshoot.
    if (span.content < span.view) span.passed += (span.view - span.content) * along(axis, content->pivot());
    return span;
}

Vector2 ScrollRect::contentPivot() const { return toView(content.get()).MultiplyPoint3x4({}).xy(); }

void ScrollRect::moveContent(Vector2 by) {
    if (!content || (by.x == 0 && by.y == 0)) return;
    // The anchored position counts in the parent's space, so the way is converted as a direction,
    // without translation. A result that is not finite is dropped and the content stays.
    const Vector2 inParent = toView(content->parent()).inverse().MultiplyVector(by.withZ()).xy();
    if (const Vector2 to = content->anchoredPosition() + inParent; isFinite(to))
        content->setAnchoredPosition(to);
}

// A window that has just been opened has had no canvas pass yet: its content has still to get its size.
void ScrollRect::layOutIfNew() {
    if (IsActive() && !m_state.told) LayoutRebuilder::RebuildImmediately(content.get());
}

float ScrollRect::positionAlong(Axis axis) const { return spanOf(axis).position(); }

void ScrollRect::setPositionAlong(Axis axis, float position) {
    layOutIfNew();
    if (destroyed()) return;
    const Span span = spanOf(axis);
    Vector2 by;
    // With 500 in a view of 200, going from 0 to 0.5 needs 0 - 0.5 * 300 = -150: the content moves
    // back so that more of it is passed.
    along(axis, by) = span.passed - position * span.hidden();
    along(axis, velocity) = 0;
    if (std::abs(along(axis, by)) > span.slack()) moveContent(by);
}

Vector2 ScrollRect::normalizedPosition() const {
    return {positionAlong(Horizontal), positionAlong(Vertical)};
}

void ScrollRect::setNormalizedPosition(Vector2 position) {
    for (const Axis axis : axes) setPositionAlong(axis, along(axis, position));
}

// ---- Pointers

std::optional<Vector2> ScrollRect::pointInView(const PointerEventData& pointer) const {
    if (!IsActive() || !isPrimary(pointer)) return {};
    return RectTransformUtility::screenToLocal(viewRect(), pointer.position, pointer.pressCamera());
}

void ScrollRect::OnInitializePotentialDrag(PointerEventData& pointer) {
    if (isPrimary(pointer)) StopMovement();
}

void ScrollRect::OnBeginDrag(PointerEventData& pointer) {
    const auto point = pointInView(pointer);
    if (!point) return;
    m_state.grip = *point - contentPivot();
    m_state.finger = pointer.pointerId;
    if (movementType != MovementType::Elastic) return;
    for (const Axis axis : axes) { // caught while it springs back, it stays where it is
        const Span span = spanOf(axis);
        // OnDrag takes the grip for an unstretched pull, so the visible stretch is turned back
        // into one. With 40 shown in a view of 200 the grip shifts by 40 - 100 = -60; a finger at
        // rest then yields a way of 60, a pull of 100, a stretch of 40, and in the end no
        // movement.
        along(axis, *m_state.grip) += span.overshoot() - pullFor(span.overshoot(), span.view);
    }
}

void ScrollRect::OnDrag(PointerEventData& pointer) {
    const auto point = pointInView(pointer);
    if (!point || !m_state.grip || pointer.pointerId != m_state.finger) return;
    // Measured from the grip and the present pivot rather than from the last pointer position, so
    // errors do not add up over a drag.
    Vector2 by = *point - *m_state.grip - contentPivot();
    for (const Axis axis : axes) {
        const Span span = spanOf(axis);
        float& way = along(axis, by);
        const float pull = span.overshoot(way);
        if (movementType == MovementType::Clamped) way -= pull;
        if (movementType == MovementType::Elastic) way += stretchOf(pull, span.view) - pull;
        // Done last, as the corrections above could otherwise move an axis that does not scroll.
        if (!scrollsAlong(axis)) way = 0;
    }
    // The last step took a part of its frame only: it may speed the content up, but never slows it down.
    const auto faster = [](float a, float b) { return std::abs(b) > std::abs(a) ? b : a; };
    const Vector2 speed = speedAfter(by);
    velocity = pointer.isEnding ? eachAxis(velocity, speed, faster) : speed;
    m_state.hasMoved = true;
    moveContent(by);
}

// That of the finger, smoothed.
Vector2 ScrollRect::speedAfter(Vector2 way) const {
    const float seconds = Engine::current().time.unscaledDeltaTime;
    // Without elapsed time there is no speed to compute, and the division below would fail. At
    // 0.02 seconds the velocity goes a fifth of the way towards the finger's.
    if (!(seconds > 0)) return velocity;
    return inertia ? lerp(velocity, way / seconds, seconds * 10) : Vector2();
}

void ScrollRect::OnEndDrag(PointerEventData& pointer) {
    // Another finger that lifts leaves the drag alone.
    if (pointer.pointerId == m_state.finger) m_state.grip.reset();
}

// A view that scrolls one way only takes any wheel. Rolled away from the user, it goes up or to the left.
void ScrollRect::OnScroll(PointerEventData& pointer) {
    if (!IsActive()) return;
    const Vector2 wheel = pointer.scrollDelta * scrollSensitivity;
    Vector2 by{wheel.x, -wheel.y};
    if (horizontal != vertical) {
        const float most = std::abs(wheel.x) > std::abs(wheel.y) ? wheel.x : wheel.y;
        by = {most, -most};
    }
    for (const Axis axis : axes) {
        float& way = along(axis, by);
        // Elastic content may be rolled past its end; coast brings it back in the following
        // frames.
        if (movementType == MovementType::Clamped) way -= spanOf(axis).overshoot(way);
        if (!scrollsAlong(axis)) way = 0;
    }
    moveContent(by);
}

// ---- The frame

void ScrollRect::LateUpdate() {
    // The rebuild may run scripts, so IsActive is asked after it.
    layOutIfNew();
    if (!IsActive()) return;

    const float seconds = Engine::current().time.unscaledDeltaTime;
    const bool hasMoved = std::exchange(m_state.hasMoved, false);
    // A finger that holds still lets the velocity fade, so that content released after a pause
    // does not shoot off.
    if (m_state.grip && !hasMoved)
        velocity = speedAfter({});
    else if (!m_state.grip && seconds > 0)
        moveContent({coast(Horizontal, seconds), coast(Vertical, seconds)});
    updateBars();
    if (IsActive()) tellChange();
}

// How far the content goes by itself.
float ScrollRect::coast(Axis axis, float seconds) {
    float& speed = along(axis, velocity);
    if (!scrollsAlong(axis)) return speed = 0;
    const Span span = spanOf(axis);

    // The spring works on the remaining overshoot and updates speed as it goes. If 40 shrinks to
    // 30, the way is -10. Close to the end and slow enough, it snaps there, so that the movement
    // comes to a stop.
    if (const float beyond = span.overshoot(); beyond != 0 && movementType == MovementType::Elastic) {
        float left = smoothDamp(beyond, 0.0f, speed, elasticity, seconds);
        if (!(std::abs(left) > 0.05f || std::abs(speed) > slowestSpeed)) left = speed = 0;
        return left - beyond;
    }

    // The power makes the decay independent of the frame length: two frames of half a second leave
    // about 0.39 each, together 0.15, just as one frame of a second does.
    speed *= std::pow(clamp01(decelerationRate), seconds);
    if (!inertia || !std::isfinite(speed) || std::abs(speed) < slowestSpeed) speed = 0;
    const float way = speed * seconds;
    // Clamped content stops at its edge and loses its speed there; in the other modes it may run
    // past.
    const float beyond = movementType == MovementType::Clamped ? span.overshoot(way) : 0;
    if (beyond != 0) speed = 0;
    return way - beyond;
}

void ScrollRect::tellChange() {
    const std::array now{spanOf(Horizontal), spanOf(Vertical)};
    // Stored before the event is raised. Nothing was told before the first pass, so that one
    // counts as a change and as a resize.
    const auto before = std::exchange(m_state.told, now);
    if (before == now) return;
    // Whether bars need room depends on the lengths, so mere scrolling does not ask for a new
    // layout.
    const auto isResized = [&](std::size_t i) { return !before || (*before)[i].content != now[i].content; };
    if ((isResized(0) || isResized(1)) &&
        std::ranges::any_of(axes, [&](Axis a) { return expandsViewport(a); }))
        setDirty();
    raise(onValueChanged, Vector2{now[0].position(), now[1].position()});
}

// ---- The bars

void ScrollRect::listenToBars() {
    for (const Axis axis : axes) {
        Bar& bar = barOf(axis);
        // Ended first, so that a call for a bar already heard does not subscribe twice, and an
        // inactive view hears none.
        bar.heard.end();
        if (!bar.control || !isActiveAndEnabled()) continue;
        bar.heard.begin(bar.control->onValueChanged, this, [this, axis](float value) {
            if (!m_state.isSettingBars) setPositionAlong(axis, value);
        });
    }
}

void ScrollRect::Rebuild(CanvasUpdate stage) {
    // Only after the layout does the content have the size from which the bars are computed.
    if (stage == CanvasUpdate::PostLayout) updateBars();
}

// Each step here may reach a script, and that may destroy anything.
void ScrollRect::updateBars() {
    if (m_state.isSettingBars) return;
    // While this is set, the bars' listeners do nothing. Otherwise a bar, whose value is clamped
    // to 0 and 1, could send overshooting content straight to its edge and stop its velocity.
    const Restore setting(m_state.isSettingBars, true);
    for (const Axis axis : axes) {
        const Bar& bar = barOf(axis);
        if (!bar.control || !IsActive()) continue;
        const Span span = spanOf(axis);
        // The handle shrinks while the content is pulled too far: 500 in a view of 200 gives 0.4,
        // and with an overshoot of 40 it gives 160 / 500 = 0.32.
        const float seen = std::min(span.view, span.content) - std::abs(span.overshoot());
        if (const float size = span.content > 0 ? clamp01(seen / span.content) : 1;
            size != bar.control->size())
            bar.control->setSize(size);
        if (bar.control) bar.control->setValue(span.position());

        const bool isShown =
            bar.visibility == BarVisibility::Permanent || (scrollsAlong(axis) && span.hidden() > 0);
        if (bar.control) bar.control->sceneNode()->SetActive(isShown);
    }
}

bool ScrollRect::expandsViewport(Axis axis) const {
    const Bar& bar = barOf(axis);
    return bar.control && bar.visibility == BarVisibility::AutoHideAndExpandViewport && IsActive() &&
           m_viewport && m_viewport->parent() == transform();
}

// The room for one bar may leave too little the other way, so the first is asked about once more.
void ScrollRect::fitViewport() {
    if (!expandsViewport(Horizontal) && !expandsViewport(Vertical)) return;
    // The viewport first fills the whole rectangle again, so that the outcome does not depend on
    // room made in an earlier pass.
    m_viewport->setPlacement({Vector2::zero(), Vector2::one(), m_viewport->pivot(), {}, {}});
    LayoutRebuilder::RebuildImmediately(content.get());
    std::array<bool, 2> hasRoom{};
    // In a view of 200 by 200, content 300 wide and 190 high needs no vertical bar at first. A
    // horizontal bar of 20 leaves a height of 180, and the second question finds 10 hidden.
    // hasRoom keeps a bar from getting its room twice.
    for (const Axis axis : {Vertical, Horizontal, Vertical}) {
        if (!expandsViewport(axis) || !scrollsAlong(axis) || spanOf(axis).hidden() == 0) continue;
        if (std::exchange(hasRoom[std::size_t(axis)], true)) continue;
        makeRoomForBar(axis);
        LayoutRebuilder::RebuildImmediately(content.get());
    }
    updateBars();
}

// On the side where it stands: a bar in the very middle counts as at the right, or at the bottom.
void ScrollRect::makeRoomForBar(Axis axis) {
    const Bar& bar = barOf(axis);
    const RectTransform &own = *rectTransform(), &control = *bar.control->rectTransform();
    const Vector2 side = RectTransformUtility::areaIn(own, control).center() - own.rect().center();
    // A vertical bar 20 wide with a spacing of 5 takes 25 from the width. The edge beside the bar
    // moves inwards, and the opposite one stays.
    const Vector2 room = axis == Vertical ? Vector2{control.size().x + bar.spacing, 0}
                                          : Vector2{0, control.size().y + bar.spacing};
    if (axis == Vertical ? side.x > -0.5f : side.y > 0.5f)
        m_viewport->setOffsetMax(m_viewport->offsetMax() - room);
    else
        m_viewport->setOffsetMin(m_viewport->offsetMin() + room);
}

} // namespace OmbraEngine::UI
