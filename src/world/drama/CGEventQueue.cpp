/*
 * Collects the enabled events below a root node into two lists and passes commands on to them. The
 * managed list holds the topmost ones and is what StartEvents goes by; the full list serves
 * resetting, releasing and the question about the camera. InitializeQueue has to run before any of
 * these, or they find nothing. Both lists hold weak references, so an event that has gone is
 * passed over.
 */
#include "world/drama/CGEventQueue.h"

#include "engine/SceneNode.h"
#include "util/object/Field.h"
#include "world/drama/WDrama.h"

#include <algorithm>
#include <fmt/format.h>

using namespace OmbraEngine;

namespace WDE {

namespace {

void gatherTopEvents(const Transform& parent, WEvent::Events& found) {
    for (const Ref<SceneNode>& child : parent.children()) {
        // An inactive node hides all that is below it.
        if (!child->activeSelf()) continue;
        WEvent* first = child->GetComponent<WEvent>();
        // The search goes deeper only where a node has no event. A disabled one is left out, and
        // still keeps those below it out of this list.
        if (!first)
            gatherTopEvents(*child->transform(), found);
        else if (first->enabled())
            found.emplace_back(first);
    }
}

void gatherAllEvents(const Transform& parent, WEvent::Events& found) {
    for (const Ref<SceneNode>& child : parent.children()) {
        if (!child->activeSelf()) continue;
        // Children come before their parent's own events, so resets and releases run from the
        // bottom up.
        gatherAllEvents(*child->transform(), found);
        for (WEvent* event : child->GetComponents<WEvent>())
            if (event->enabled()) found.emplace_back(event);
    }
}

} // namespace

std::span<const Field> CGEventQueue::fields() {
    static constexpr Field all[]{
        stored<&CGEventQueue::m_drama>("m_drama"),
        stored<&CGEventQueue::m_queueRoot>("m_queueRoot"),
        stored<&CGEventQueue::m_isCreationQueue>("m_isCreationQueue"),
    };
    return all;
}

void CGEventQueue::InitializeQueue() {
    // The flag is set even when there is no root, so a root that is given later isn't searched.
    if (std::exchange(m_events.inited, true) || !m_queueRoot) return;
    gatherTopEvents(*m_queueRoot, m_events.managed);
    gatherAllEvents(*m_queueRoot, m_events.all);
}

// With the others on their nodes: one that stayed frozen would switch the node off for good.
void CGEventQueue::StartEvents() {
    WEvent::Events starting;
    // The managed list has just the first event of a node, so the others are fetched here,
    // disabled ones included.
    for (const Weak<WEvent>& first : m_events.managed)
        if (first)
            for (WEvent* event : first->sceneNode()->GetComponents<WEvent>()) starting.emplace_back(event);
    WEvent::thaw(std::move(starting));
}

void CGEventQueue::ResetEvents(WEvent::STATUS status) {
    for (const Weak<WEvent>& event : m_events.all) {
        if (!event) continue;
        event->Reset();
        // Set after the reset, so that the given status is the one that stays.
        event->setStatus(status);
    }
}

void CGEventQueue::ReleaseEvents() {
    for (const Weak<WEvent>& event : m_events.all)
        if (event) event->ReleaseResource();
}

bool CGEventQueue::IsCameraControlled() const {
    return std::ranges::any_of(m_events.all, [](const auto& event) { return event && event->takesCamera(); });
}

// ---- Authoring

void CGEventQueue::SetDrama(WDrama* drama) { m_drama = drama; }

Transform* CGEventQueue::QueueRoot() {
    // A missing root is made under the drama, which must be set by then. With two queues there it
    // is named "Queue 3".
    if (!m_queueRoot)
        m_queueRoot = SceneNode::Create(fmt::format("Queue {}", m_drama->m_eventsQueues.size() + 1),
                                        m_drama->transform())
                          ->transform();
    return m_queueRoot.get();
}

void CGEventQueue::setQueueRoot(Transform* root) {
    if (!isNull(root)) m_queueRoot = root;
}

void CGEventQueue::FormatRootName(int queueIndex) {
    // Index 0 gives "Queue 1", or "Queue 1 (Creation)" for the creation queue.
    if (m_queueRoot)
        m_queueRoot->setName(
            fmt::format("Queue {}{}", queueIndex + 1, m_isCreationQueue ? " (Creation)" : ""));
}

} // namespace WDE
