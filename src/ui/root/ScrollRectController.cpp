/*
 * Shows and hides the registered entries of a list as the viewport moves over them. Each scroll
 * event leads to UpdateScrollElementVisibility, which tests the live entries against the viewport
 * and hands the result to SetScrollElementVisibility; there the set of shown ids decides whether
 * the entry hears of it. RequestScrollElement takes an entry from its pool and registers it,
 * CacheScrollElement undoes both, and views have pools of their own. Pools and registrations live
 * in m_state, which SetDestroy replaces as a whole, so Init has to run again before the next pass
 * can do anything.
 */
#include "ui/root/ScrollRectController.h"

#include "engine/Log.h"
#include "engine/SceneNode.h"
#include "ui/layout/LayoutRebuilder.h"
#include "ui/root/ScrollLayoutElement.h"
#include "util/object/Message.h"

#include <fmt/format.h>

using namespace OmbraEngine;
using UI::ScrollRect;

constexpr Message controllerMessages[]{
    message<&ScrollRectController::ScrollToBottom>("ScrollToBottom"),
    message<&ScrollRectController::UpdateScrollElementVisibility>("UpdateScrollElementVisibility"),
};
constinit TypeInfo ScrollRectController::Type{
    describe<ScrollRectController, ScriptBehaviour>("ScrollRectController", controllerMessages)};

// Whatever lies below such a node is not active in the hierarchy, even if its own flag is set.
static SceneNode* createInactive(std::string name, Transform* parent) {
    SceneNode* node = SceneNode::Create(std::move(name), parent);
    node->SetActive(false);
    return node;
}

void ScrollRectController::Init() {
    if (!m_state.scrollRect) {
        ScrollRect* view = sceneNode()->GetComponent<ScrollRect>();
        // Thrown before anything is stored, so isInited stays false and a later SetDestroy returns
        // at once.
        if (!view) throw NullReferenceException(ToString() + " needs a ScrollRect on its node");
        m_state.scrollRect = view;
        m_state.isInited = true;
        m_scrolling.begin(view->onValueChanged, this, [this](Vector2) { UpdateScrollElementVisibility(); });
    }
    Transform* viewport = &m_state.scrollRect->viewRect();
    // The roots are checked apart from the scroll view: a later call makes a lost root again
    // without subscribing to the view twice.
    if (!m_scrollElementCacheRoot)
        m_scrollElementCacheRoot = createInactive("scroll_element_cache", viewport);
    if (!m_viewInstanceCacheRoot) m_viewInstanceCacheRoot = createInactive("view_instance_cache", viewport);
}

void ScrollRectController::SetDestroy() {
    if (!m_state.isInited) return;
    // The state goes first: a pass that is still running finds no scroll view and stops.
    m_state = State();
    m_scrolling.end();
    Destroy(std::exchange(m_scrollElementCacheRoot, nullptr).get());
    Destroy(std::exchange(m_viewInstanceCacheRoot, nullptr).get());
}

// ---- Pools

ScrollElementCache* ScrollRectController::createPool(Weak<SceneNode>& root, std::size_t number,
                                                     SceneNode& original) {
    // The root comes in by reference because Init may only now create it; read before this call,
    // it could still be null.
    Init();
    SceneNode* node =
        createInactive(fmt::format("{}_{}", root->name().value_or(""), number), root->transform());
    node->transform()->setRotation(Quaternion::identity());
    ScrollElementCache* pool = node->AddComponent<ScrollElementCache>();
    pool->m_template = &original;
    return pool;
}

ScrollElementCache* ScrollRectController::entryPool(const std::optional<std::string>& name) {
    if (!name) throw ArgumentNullException("name");
    Pools<std::string>& pools = m_state.entryPools;
    // A pool that is gone leaves its key with an empty reference. The search then runs again and
    // the new pool takes over that key.
    if (const auto known = pools.find(*name); known != pools.end() && known->second)
        return known->second.get();
    for (const Entry* entry : sceneNode()->GetComponentsInChildren<Entry>(true)) {
        if (entry->name() != name) continue;
        ScrollElementCache* pool = createPool(m_scrollElementCacheRoot, pools.size(), *entry->sceneNode());
        pools[*name] = pool;
        return pool;
    }
    return nullptr;
}

ScrollElementCache& ScrollRectController::viewPool(SceneNode& viewTemplate) {
    Pools<std::int32_t>& pools = m_state.viewPools;
    // By id and not by name, so that two templates of the same name don't share their views.
    const std::int32_t id = viewTemplate.GetInstanceID();
    if (const auto known = pools.find(id); known != pools.end() && known->second) return *known->second;
    ScrollElementCache* pool = createPool(m_viewInstanceCacheRoot, pools.size(), viewTemplate);
    pools[id] = pool;
    return *pool;
}

SceneNode* ScrollRectController::RequestScrollElement(std::optional<std::string> name) {
    const ScrollElementCache* pool = entryPool(name);
    SceneNode* node = pool ? pool->GetViewInstance() : nullptr;
    // A node without an entry is still returned, but no pass will visit it.
    if (Entry* entry = node ? node->GetComponent<Entry>() : nullptr) RegisterScrollElement(*entry);
    return node;
}

void ScrollRectController::CacheScrollElement(SceneNode* node, std::optional<std::string> name) {
    // Held weakly because hiding the entry may run a callback that destroys the pool. The entry is
    // unregistered even then.
    const Weak<ScrollElementCache> pool = entryPool(name);
    if (!pool) return;
    Entry* entry = isNull(node) ? nullptr : node->GetComponent<Entry>();
    if (!entry) throw ArgumentException("the node to cache is no entry of a list");
    // Called directly, whatever the set of shown ids says. Unregistering clears the id from that
    // set, so the entry counts as newly shown when it is next in sight.
    entry->HideLayoutElement();
    if (pool) pool->AddViewInstanceCache(*node);
    UnresigterScrollElement(*entry);
}

SceneNode* ScrollRectController::RequestViewInstance(SceneNode* viewTemplate) {
    return viewTemplate ? viewPool(*viewTemplate).GetViewInstance() : nullptr;
}

void ScrollRectController::CacheViewInstance(SceneNode& instance, SceneNode* viewTemplate) {
    if (viewTemplate) return viewPool(*viewTemplate).AddViewInstanceCache(instance);
    Destroy(&instance); // nobody can ask for it again
}

// ---- Entries

void ScrollRectController::RegisterScrollElement(Entry& entry) {
    // An entry that is known already keeps its number. The first two get 0 and 1; if the first
    // leaves and comes back it gets 2 and is visited after the second.
    if (m_state.numbers.emplace(entry.GetInstanceID(), m_state.registrations).second)
        m_state.entries.emplace(m_state.registrations++, &entry);
}

void ScrollRectController::UnresigterScrollElement(const Entry& entry) {
    m_state.shown.erase(entry.GetInstanceID());
    if (const auto number = m_state.numbers.extract(entry.GetInstanceID()))
        m_state.entries.erase(number.mapped());
}

// The callbacks may add and remove entries: those that come wait for the next pass.
void ScrollRectController::UpdateScrollElementVisibility() {
    // A copy, since callbacks that register or unregister entries would otherwise change the map
    // during the loop.
    std::vector<Entry*> entries;
    entries.reserve(m_state.entries.size());
    for (const auto& [number, entry] : m_state.entries)
        if (entry) entries.push_back(entry.get());
    for (Entry* entry : entries) {
        // Asked before each entry: a callback may have called SetDestroy or removed an entry that
        // is still in the copy.
        if (!m_state.scrollRect) return;
        if (entry->destroyed() || !m_state.numbers.contains(entry->GetInstanceID())) continue;
        SetScrollElementVisibility(*entry,
                                   entry->sceneNode()->activeInHierarchy() &&
                                       entry->IsRectTransformOverlaps(m_state.scrollRect->viewRect()));
    }
}

void ScrollRectController::SetScrollElementVisibility(Entry& entry, bool isShown) {
    // The set changes before the entry is told, so a nested call with the same value finds no
    // change and doesn't call it twice.
    if (isShown && m_state.shown.insert(entry.GetInstanceID()).second) entry.ShowLayoutElement();
    if (!isShown && m_state.shown.erase(entry.GetInstanceID())) entry.HideLayoutElement();
}

// A new entry has no place before the content is laid out, and the views that come into sight may change its
// height.
void ScrollRectController::ScrollToBottom() {
    // Weak, because the pass between the two scrolls runs callbacks that may destroy the view.
    const Weak<ScrollRect> view = m_state.scrollRect;
    if (!view) return Log::warning("Calling ScrollToBottom while scroll rect is null!");
    const auto scroll = [&] {
        if (view) UI::LayoutRebuilder::RebuildImmediately(view->content.get());
        if (view) view->setPositionAlong(Axis::Vertical, 0);
    };
    scroll();
    // Needs the position that the first scroll has set; otherwise it would show the entries of the
    // old place.
    UpdateScrollElementVisibility();
    scroll();
}
