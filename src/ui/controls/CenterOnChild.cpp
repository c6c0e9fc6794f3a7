/*
 * Turns drags and page commands into the index of a child, and moves the scroll view there over
 * the following updates. Every change of index goes through settleOn, which stores it, tells the
 * listeners if it differs from the last one told, and raises m_isSettling. While that flag is up,
 * Update lets approachTarget move the view a step each frame. A drag lowers the flag so that the
 * view can follow the finger, and its end picks a new index from the position and the measured
 * velocity.
 */
#include "ui/controls/CenterOnChild.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "util/Numbers.h"
#include "util/math/Stored.h"
#include "util/object/Message.h"

#include <fmt/format.h>

#include <algorithm>
#include <climits>

namespace OmbraEngine::UI {

constexpr Message centerOnChildMessages[]{
    message<&CenterOnChild::ForceCenter>("ForceCenter"),
    message<&CenterOnChild::ForceCenterImmediately>("ForceCenterImmediately"),
    message<&CenterOnChild::MoveNext>("MoveNext"),
    message<&CenterOnChild::MovePrev>("MovePrev"),
};
constinit TypeInfo CenterOnChild::Type{
    describe<CenterOnChild, ScriptBehaviour>("OmbraEngine.UI.CenterOnChild", centerOnChildMessages)};

std::span<const Field> CenterOnChild::fields() {
    static constexpr Field all[]{
        stored<&CenterOnChild::MoveCount>("MoveCount"),
        stored<&CenterOnChild::dampTime>("dampTime"),
        stored<&CenterOnChild::nextChildThreshold>("nextChildThreshold"),
        stored<&CenterOnChild::adjustTime>("adjustTime"),
        stored<&CenterOnChild::m_Velocity>("m_Velocity"),
        stored<&CenterOnChild::onCenterChange>("m_centerChangeEvent"),
        stored<&CenterOnChild::onAdjustEnd>("m_adjustEndEvent"),
    };
    return all;
}

// A view that scrolls both ways is paged horizontally.
static Axis axisOf(const ScrollRect& view) { return view.horizontal ? Axis::Horizontal : Axis::Vertical; }

ScrollRect* CenterOnChild::scrollRect() const {
    ScrollRect* view = sceneNode()->GetComponent<ScrollRect>();
    return view && view->content ? view : nullptr;
}

int CenterOnChild::childCount() const {
    const ScrollRect* view = scrollRect();
    if (!view) return 0;
    return int(
        std::ranges::count_if(view->content->children(), [](auto& child) { return child->activeSelf(); }));
}

bool CenterOnChild::accepts(int index) const {
    const int count = childCount();
    if (index >= 0 && index < count) return true;
    Log::warning(fmt::format("invalid curChildIndex {}, value should >= 0 and < {}", index, count));
    return false;
}

// With 5 children and a MoveCount of 2, lastIndex is 3: index 1 gives 1/3, and index 4 is capped
// at 1. If one page holds all the children, the result is 0 and nothing is divided by zero.
float CenterOnChild::target() const {
    const double last = lastIndex();
    return last > 0 ? float(std::min(m_index / last, 1.0)) : 0;
}

void CenterOnChild::settleOn(double index) {
    // A negative MoveCount puts lastIndex above the number of children, so the value is capped
    // before it becomes an int.
    m_index = toInteger<int>(std::min(index, double(INT_MAX)));
    m_isSettling = true;
    // The told index is replaced before the event is raised, so a listener that settles on the
    // same index doesn't raise it again.
    if (std::exchange(m_toldIndex, m_index) != m_index) onCenterChange->Invoke(m_index);
}

void CenterOnChild::setCurChildIndex(int index) {
    if (accepts(index) && index != m_index) settleOn(index);
}

void CenterOnChild::ForceCenter(int index) {
    if (accepts(index)) settleOn(index);
}

void CenterOnChild::ForceCenterImmediately(int index) {
    if (!accepts(index)) return;
    m_jumps = true;
    settleOn(index);
}

// What is left of a page at either end takes its share of the time.
void CenterOnChild::MoveNext() {
    // With 6 children, a MoveCount of 2 and index 3, lastIndex is 4, so the way is 1 and takes
    // half of adjustTime. At the end the way is 0, and the whole adjustTime is used instead of a
    // share.
    const double way = std::clamp(lastIndex() - m_index, 0.0, std::max(0.0, double(MoveCount)));
    m_settleTime = way > 0 ? adjustTime * float(way / MoveCount) : adjustTime;
    settleOn(m_index + way);
}

void CenterOnChild::MovePrev() {
    const int page = std::clamp(m_index, 0, std::max(childCount() - 1, 0)); // those behind may have gone
    // From index 1 with a MoveCount of 3 the way is 1, which ends at 0 after a third of
    // adjustTime. A negative MoveCount counts as 0.
    const int way = std::clamp(MoveCount, 0, page);
    m_settleTime = way > 0 ? adjustTime * float(way) / float(MoveCount) : adjustTime;
    settleOn(page - way);
}

void CenterOnChild::OnBeginDrag(PointerEventData& pointer) {
    if (!isPrimary(pointer)) return;
    m_isSettling = false;
    m_isSwiped = true;
    m_finger.emplace(pointer.pointerId);
}

void CenterOnChild::OnEndDrag(PointerEventData& pointer) {
    // With no finger recorded, as after OnEnable, the pointer's own id stands in, so its end of
    // drag is accepted.
    if (!isPrimary(pointer) || m_finger.value_or(pointer.pointerId) != pointer.pointerId) return;
    m_isSwiped = false;
    const ScrollRect* view = scrollRect();
    if (!view) return;
    const Axis axis = axisOf(*view);
    const float length = along(axis, view->content->size());
    // At a velocity of 800 and a dampTime of 0.5 this adds 800 * 0.25 / 2 = 100 units, which are
    // then taken as a share of the content's length.
    const float travel = dampTime > 0 ? along(axis, m_Velocity) * dampTime * dampTime / 2 : 0;
    const float rest =
        view->scrollsAlong(axis) && length > 0 ? clamp01(view->positionAlong(axis) + travel / length) : 0;
    const double last = std::max(lastIndex(), 0.0);
    const double page = std::min<double>(m_index, last);
    // The distance from the current target is rounded to whole children. With last at 4 and index
    // 1, the target is 0.25; a rest at 0.6 is 1.4 children on, so index 2 is chosen. A drag that
    // rounds to 0 settles back on its own page.
    settleOn(std::clamp(page + double(std::nearbyint((rest - target()) * float(last))), 0.0, last));
}

// It may have missed the end of a swipe, and goes back to the page then.
void CenterOnChild::OnEnable() {
    if (std::exchange(m_isSwiped, false)) m_isSettling = true;
    m_finger.reset();
}

void CenterOnChild::Update() {
    ScrollRect* view = scrollRect();
    if (!view) return;
    const float seconds = Engine::current().time.deltaTime;
    // A frame without elapsed time is left out, as it would divide by zero.
    if (seconds > 0) {
        const Vector2 position = view->content->anchoredPosition();
        // The previous position less the current one, so content moving left counts as positive.
        // The weight grows with the frame: 0.2 for one of 0.02 seconds.
        m_Velocity = lerp(m_Velocity, (std::exchange(m_previousPosition, position) - position) / seconds,
                          seconds * 10);
    }
    if (m_isSettling) approachTarget(*view, seconds);
}

void CenterOnChild::approachTarget(ScrollRect& view, float seconds) {
    const Axis axis = axisOf(view);
    const float now = view.scrollsAlong(axis) ? view.positionAlong(axis) : 0;
    const float end = target();
    const float next =
        std::exchange(m_jumps, false) ? end : smoothDamp(now, end, m_speed, m_settleTime, seconds);
    // Within 0.001 the view is put exactly on the target. The flag is lowered before onAdjustEnd
    // is raised, so a listener can start the next motion from there.
    m_isSettling = std::abs(next - end) >= 0.001f;
    view.setPositionAlong(axis, m_isSettling ? next : end);
    if (!m_isSettling) onAdjustEnd->Invoke();
}

} // namespace OmbraEngine::UI
