/*
 * Pools instances by resource path until someone takes them or they grow too old. The list holds
 * them oldest first and m_byPath holds iterators into it, so both must change together. Entries
 * leave through FindResCache to a caller, or through DestroyEntry.
 */
#include "assets/ResCacheMan.h"

#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "host/lua/Callback.h"
#include "host/tasks/KZRuntime.h"
#include "util/object/ReleaseLater.h"

using namespace OmbraEngine;

namespace {

Ref<ResCacheMan> instance;

Routine UpdateResCacheCoroutine(Weak<ResCacheMan> pool) {
    // The weak reference lets the routine end once the pool is gone.
    while (pool) {
        pool->UpdateResCache();
        co_await seconds(2.732f);
    }
}

} // namespace

ResCacheMan& ResCacheMan::Instance() {
    if (!instance) instance = make<ResCacheMan>();
    return *instance;
}

void ResCacheMan::ClearStaticState() {
    if (!instance) return;
    instance->RemoveAll();
    releaseLater(std::exchange(instance, nullptr)); // a destroy function may be running
}

void ResCacheMan::Init() {
    m_root = SceneNode::Create("ResCacheRoot")->transform();
    KZRuntime::Instance()->StartRoutine(UpdateResCacheCoroutine(this));
}

void ResCacheMan::AddResCache(Entry entry) {
    LuaInterface::LuaStatic::RemoveObjRefByObject(
        entry.res.get()); // the script's handle stands for it no more
    // Room is made before the new entry joins, so with a limit of 30 the thirty-first replaces
    // one.
    if (CacheCount() >= max_cache_count) {
        if (const std::optional<Entry> oldest = FindResCache(entry.path))
            DestroyEntry(*oldest);
        else
            RemoveFirst();
    }
    if (const SceneNode* node = entry.res ? as<SceneNode>(entry.res.get()) : nullptr)
        node->transform()->setParent(m_root.get());
    entry.stamp = Engine::current().time.time;
    const auto added = m_entries.insert(m_entries.end(), std::move(entry));
    // Uses the path of the stored entry, since the parameter has been moved from.
    m_byPath[added->path].push_back(added);
}

std::optional<ResCacheMan::Entry> ResCacheMan::FindResCache(const std::string& path) {
    const auto ofPath = m_byPath.find(path);
    if (ofPath == m_byPath.end()) return std::nullopt;
    Entry oldest = std::move(*ofPath->second.front());
    m_entries.erase(ofPath->second.front());
    ofPath->second.pop_front();
    // Empty queues are removed, so a path that is found has a front.
    if (ofPath->second.empty()) m_byPath.erase(ofPath);
    return oldest;
}

void ResCacheMan::RemoveFirst() {
    // The oldest of all is also the oldest of its path, so this takes out that very entry.
    if (!m_entries.empty()) DestroyEntry(*FindResCache(m_entries.front().path));
}

void ResCacheMan::RemoveAll() {
    // The iterators go before the list does. Destroy functions then meet an empty pool, and what
    // they add stays.
    m_byPath.clear();
    for (const Entry& entry : std::exchange(m_entries, {})) DestroyEntry(entry);
}

void ResCacheMan::UpdateResCache() {
    // Entries are in order of their stamps, so the first young one ends the loop. One added at 5
    // goes once the time is past 15.
    const double now = Engine::current().time.time;
    // No more than there are now: a destroy function may add others.
    for (int left = CacheCount();
         left > 0 && !m_entries.empty() && now > m_entries.front().stamp + max_cache_time; --left)
        RemoveFirst();
}

void ResCacheMan::DestroyEntry(const Entry& entry) {
    // The instance goes before the resource it was made from is released, and the script hears of
    // it last.
    guarded("in the pool of instances", [&] { EngineObject::Destroy(entry.res.get()); });
    if (entry.resId != 0) AssetUtility::ResourceManager::Instance().AsyncReleaseResourceManually(entry.resId);
    LuaInterface::callBack(entry.destroyCallback);
}
