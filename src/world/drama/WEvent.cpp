/*
 * Runs the life of one event, from frozen through its delay and its run to its finish. Start
 * collects the nearest events below and freezes them, Update counts the delay and starts the
 * event, and OnFinish thaws those children. The remaining methods walk the same lists of children,
 * to ask whether everything has finished or to wait for other events.
 */
#include "world/drama/WEvent.h"

#include "engine/Engine.h"
#include "util/object/Field.h"
#include "world/drama/WDrama.h"

#include <algorithm>
#include <unordered_set>

using namespace OmbraEngine;

namespace WDE {

namespace {

// Finds only the nearest events: below a child that has an enabled one it looks no further, as
// that event gathers its own. With A > B > C > D and events on C and D, A gets C alone. An
// inactive child is skipped with all below it.
void gatherChildEvents(const SceneNode& node, WEvent::Events& found) {
    for (const Ref<SceneNode>& child : node.transform()->children()) {
        if (!child->activeSelf()) continue;
        const std::size_t before = found.size();
        for (WEvent* event : child->GetComponents<WEvent>())
            if (event->enabled()) found.emplace_back(event);
        if (found.size() == before) gatherChildEvents(*child, found);
    }
}

} // namespace

constinit TypeInfo WEvent::Type{describe<WEvent, WEventBase>("WDE.WEvent")};

std::span<const Field> WEvent::fields() {
    static constexpr Field all[]{stored<&WEvent::mDelayTime>("mDelayTime")};
    return all;
}

WDrama* WEvent::drama() const { return m_run.drama.get(); }

void WEvent::SetDrama(WDrama* drama) { m_run.drama = drama; }

// ---- Its life

void WEvent::Start() {
    if (!drama()) SetDrama(sceneNode()->GetComponentInParent<WDrama>());
    // Has to come before the freezing, since frozen events switch their nodes off and inactive
    // nodes are not gathered.
    gatherChildEvents(*sceneNode(), m_run.children);
    if (IsFinish()) return;
    for (const Weak<WEvent>& child : m_run.children)
        if (!child->IsFinish()) child->setStatus(STATUS::FREEZE);
    OnStartImmediate();
}

void WEvent::Update() {
    if (Status() == STATUS::FINISH) return;
    // With its node off it gets no more updates until thaw switches the node on.
    if (Status() == STATUS::FREEZE) return sceneNode()->SetActive(false);
    m_run.totalTime += Engine::current().time.deltaTime;
    if (m_run.totalTime < mDelayTime) return;
    if (Status() == STATUS::NOSTART) {
        // Set before OnStart, which may already finish the event; hence the second look at the
        // status before OnUpdate.
        setStatus(STATUS::RUNNING);
        OnStart();
    }
    if (isRunning()) OnUpdate();
}

void WEvent::OnStart() {
    if (drama()) drama()->RegisterEvent(*this);
}

void WEvent::OnFinish() {
    // Only the first finish thaws the children; repeated calls do nothing.
    if (std::exchange(m_run.status, STATUS::FINISH) != STATUS::FINISH) thaw(m_run.children);
}

void WEvent::Reset() {
    m_run.totalTime = 0;
    m_run.awaited.reset();
}

// Takes a copy, so the loop holds even if switching a node on changes the list it came from.
void WEvent::thaw(Events events) {
    for (const Weak<WEvent>& event : events) {
        if (!event || event->Status() != STATUS::FREEZE) continue;
        // Must precede SetActive, or the next update would switch the node off again.
        event->setStatus(STATUS::NOSTART);
        event->sceneNode()->SetActive(true);
    }
}

// ---- The events below it

template <class Is> bool WEvent::anyOfAll(const Events& events, Is is) {
    std::unordered_set<const WEvent*> seen;
    std::vector<const Events*> open{&events};
    while (!open.empty()) {
        // Refers to an event's own list, not into open, so it survives the push_back below.
        const Events& next = *open.back();
        open.pop_back();
        for (const Weak<WEvent>& event : next) {
            if (!event || !seen.insert(event.get()).second) continue;
            if (is(*event)) return true;
            open.push_back(&event->m_run.children);
        }
    }
    return false;
}

bool WEvent::haveAllFinished(const Events& events) {
    return !anyOfAll(events, [](const WEvent& event) { return !event.IsFinish(); });
}

bool WEvent::IsAllFinish() const { return IsFinish() && haveAllFinished(m_run.children); }

int WEvent::GetAllChildCount() const {
    int count = 0;
    for (const Weak<WEvent>& child : m_run.children)
        if (child) count += 1 + child->GetAllChildCount();
    return count;
}

bool WEvent::leadsTo(const WEvent* other) const {
    return other == this || anyOfAll(m_run.children, [&](const WEvent& event) { return &event == other; });
}

// ---- Waiting for others

void WEvent::waitFor(const SceneNode& node) {
    Events awaited;
    for (WEvent* other : node.GetComponentsInChildren<WEvent>()) {
        other->SetDrama(drama());
        // An event that waited for itself or for one below it would never finish, because those
        // below start only after it.
        if (!leadsTo(other)) awaited.emplace_back(other);
    }
    m_run.awaited = std::move(awaited);
}

void WEvent::finishWithAwaited() {
    // An awaited list that is empty finishes the event at once; only an unset one holds it back.
    const auto isOver = [](const Weak<WEvent>& event) { return !event || event->IsFinish(); };
    if (m_run.awaited && std::ranges::all_of(*m_run.awaited, isOver)) Finish();
}

} // namespace WDE
