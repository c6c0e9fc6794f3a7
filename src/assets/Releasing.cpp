/*
 * Gives back items, templates and bundles that are no longer needed. Other methods fill three
 * queues, which releaseQueued works off a piece at a time, while releaseLeastRecentlyUsed looks
 * through a list ordered by last access. Bundles in use by a load, told by dependedLoadingCount,
 * and those marked to be kept are passed over by the routines that unload bundles selectively.
 * UnloadAllResources drops everything without asking.
 */
#include "assets/ResourceLog.h"
#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "util/StringUtility.h"

using OmbraEngine::Engine;
using StringUtility::UnifyPath;

namespace AssetUtility {

namespace {

// The queue must not be empty. The piece is taken out before the work on it starts, so that work
// may append to the same queue.
template <class Work> Work takeFirst(std::deque<Work>& queue) {
    Work first = std::move(queue.front());
    queue.pop_front();
    return first;
}

// The longer the list, the sooner its oldest bundle goes.
bool ShouldReleaseLRUCache(int age, std::size_t count) {
    // With 100 bundles the second factor is 1 and a bundle goes at an age of 1491 frames, with 200
    // it is 3 and 511 frames are enough. At exactly 50 it is 0 and nothing goes. Testing the count
    // first keeps the unsigned subtraction from wrapping.
    return age >= 20 && count >= 50 && (age - 20) / 2380.0 * (static_cast<double>(count - 50) / 50) > 0.618;
}

} // namespace

// ---- What was queued: a piece a step, and none while a large template loads

TaskRoutine ResourceManager::releaseQueued(Ref<ResourceManager> manager) {
    // Asked again before each piece, since a large template may take the lock between two steps.
    const auto mustWait = [] { return ResourceLoader::LargePrefabLock.IsExclusiveLocked(); };
    while (!manager->m_isStopped) {
        // Items that releaseItem queues anew are handled in this same loop, before templates and
        // bundles get their turn.
        while (!manager->m_itemsToRelease.empty() && !mustWait()) {
            manager->releaseItem(takeFirst(manager->m_itemsToRelease));
            co_yield -1;
        }
        while (!manager->m_templatesToRelease.empty() && !mustWait()) {
            manager->releaseTemplates(takeFirst(manager->m_templatesToRelease));
            co_yield -1;
        }
        while (!manager->m_bundlesToUnload.empty() && !mustWait()) {
            manager->unloadBundles(takeFirst(manager->m_bundlesToUnload));
            co_yield -1;
        }
        // Reached in every round, so the routine also yields when the queues are empty or have to
        // wait.
        co_yield 0;
    }
}

void ResourceManager::releaseItem(const ManualResIndex& index) {
    const CacheEntry& entry = index.assetCache;
    // The released item no longer counts among the dependants of what it held. When the last one
    // goes, a dependency that was passed over earlier gets another try.
    for (const ManualResIndex& dependency : entry->ReleaseResource(index.bundleId))
        if (ManualResItem* item = dependency.item(); item && --item->dependants == 0)
            retryRelease(dependency);
    if (!DoDeleteUnusedAssetCache || !entry->IsFree()) return;
    entry->UnloadAssetBundle();
    leaveLRU(*entry);
    if (isInCache(entry)) m_entries.erase(entry->path); // its path may have a new entry by now
}

// The index must lead to an item, which releaseItem checks. Clearing the mark queues the item
// once, and an id may have come to hold it again in the meantime, hence the look at refCount.
void ResourceManager::retryRelease(const ManualResIndex& index) {
    ManualResItem& item = *index.item();
    if (std::exchange(item.wasSkipped, false) && item.refCount == 0) m_itemsToRelease.push_back(index);
}

void ResourceManager::releaseTemplates(std::int32_t resId) {
    // The id may have been released since it was queued, and then there is nothing to do.
    const auto top = m_topItems.find(resId);
    if (top == m_topItems.end()) return;
    // refCount counts ways, so 1 means that this id alone holds the item, and along one way. An
    // item it reaches along two ways has 2 and keeps its templates.
    for (const auto& [index, ways] : itemsOf(top->second))
        if (index.item()->refCount == 1 && !index.assetCache->isInUseByLoad(index.bundleId))
            index.item()->assets->destroyTemplates();
}

void ResourceManager::QueueUnloadCachedBundleRecursively(std::string resolvedPath) {
    m_bundlesToUnload.push_back(std::move(resolvedPath));
}

void ResourceManager::UnloadCachedBundleRecursively(std::string_view path) {
    // Runs later from the task queue, so the action holds the manager and its own copy of the
    // path.
    TaskQueue::Instance().ScheduleAction(
        [manager = Ref(this), path = UnifyPath(std::string(path))] { manager->unloadBundles(path); });
}

void ResourceManager::unloadBundles(const std::string& path) {
    for (const CacheEntry& entry : treeOf(findEntry(path), &ResourceManager::findEntry)) {
        // An entry that is passed over doesn't end the walk. The rest of the tree is still looked
        // at.
        if (!entry->assetBundle || entry->dependedLoadingCount > 0 || ShouldKeepBundle(*entry)) continue;
        entry->UnloadAssetBundle();
        ResourceLog::Instance().verbose("UnloadAssetBundle: ", entry->path);
    }
}

// ---- What is kept

void ResourceManager::AddDonotReleaseResPath(std::string_view path) { m_keptResources.insert(resolve(path)); }
void ResourceManager::AddDonotReleaseBundlePath(std::string_view path) {
    m_keptBundles.insert(resolve(path));
}

bool ResourceManager::ShouldKeepResCache(const AssetCache& entry) const {
    return entry.header.option & KZAssetBundleHeader::DonotReleaseRes || m_keptResources.contains(entry.path);
}

// Keeping the assets implies keeping the bundle, but not the other way round.
bool ResourceManager::ShouldKeepBundle(const AssetCache& entry) const {
    return entry.header.keepsBundle() || m_keptBundles.contains(entry.path) || ShouldKeepResCache(entry);
}

// ---- All at once

void ResourceManager::UnloadUsedAssetBundles() {
    // Takes only bundles whose asset is gone. Their entries stay in the list of used ones until
    // unloadOldBundles meets them there.
    for (const auto& [path, entry] : m_entries)
        if (entry->useGC && entry->dependedLoadingCount == 0 && !entry->GetCachedAsset().asset &&
            !ShouldKeepBundle(*entry))
            entry->UnloadAssetBundle();
}

void ResourceManager::UnloadAllResources() {
    m_keptAssets.clear();
    m_keptResources.clear();
    m_keptBundles.clear();
    m_loadingIds.clear();
    m_topItems.clear();
    // The map is emptied first, so whatever looks up an entry during the unloading finds none.
    for (const auto& [path, entry] : std::exchange(m_entries, {})) {
        entry->Unload();
        // The list of used entries may keep it for a while. Only an item that waits for its release is of use
        // now.
        std::erase_if(entry->items, [](const auto& item) { return item.second.refCount > 0; });
        // What remains is cut loose. Links between items would keep their entries alive, and the
        // items that would have lowered dependants may just have been erased.
        for (auto& [bundleId, item] : entry->items) {
            item.depResIndices.clear();
            item.dependants = 0;
        }
    }
}

bool ResourceManager::RemoveAssetCache(std::string_view path) {
    // A path without an entry is no failure: the result is true either way.
    if (const auto removed = m_entries.extract(UnifyPath(std::string(path)))) removed.mapped()->Unload();
    return true;
}

std::int32_t ResourceManager::ReleaseCopiableAssets() {
    std::int32_t count = 0;
    for (const auto& [path, entry] : m_entries) {
        if (entry->dependedLoadingCount > 0) continue;
        if (entry->assetsRef) count += entry->assetsRef->destroyTemplates();
        // Items of earlier generations may hold other assets than assetsRef, so both are asked.
        for (const auto& [bundleId, item] : entry->items) count += item.assets->destroyTemplates();
    }
    return count;
}

// ---- Bundles that nobody has asked for in a long time

void ResourceManager::joinLRU(const CacheEntry& entry) {
    // Leaving first keeps an entry in the list once at most and moves it to the end, so the list
    // stays ordered by access, oldest first.
    leaveLRU(*entry);
    if (ShouldKeepBundle(*entry) || !isInCache(entry)) return;
    entry->placeInLRU = m_leastRecentlyUsed.insert(m_leastRecentlyUsed.end(), entry);
    entry->LRUAccessTime = Engine::current().time.frameCount;
}

void ResourceManager::leaveLRU(AssetCache& entry) {
    // The place is cleared before the erase, which may drop the last reference to the entry. A
    // second call then does nothing.
    if (const auto place = std::exchange(entry.placeInLRU, std::nullopt)) m_leastRecentlyUsed.erase(*place);
}

void ResourceManager::RefreshLRUAccessTimeRecursively(const CacheEntry& root) {
    // Only entries that have a place are moved. The others are not added.
    for (const CacheEntry& entry : treeOf(root, &ResourceManager::RequireAssetCache))
        if (entry->placeInLRU) joinLRU(entry);
}

TaskRoutine ResourceManager::releaseLeastRecentlyUsed(Ref<ResourceManager> manager) {
    while (!manager->m_isStopped) {
        manager->unloadOldBundles();
        co_yield 1.359f;
    }
}

void ResourceManager::unloadOldBundles() {
    const int frame = Engine::current().time.frameCount;
    for (auto next = m_leastRecentlyUsed.begin(); next != m_leastRecentlyUsed.end();) {
        // Advanced before the entry can be erased, which would invalidate an iterator to it. The
        // copy keeps the entry alive until the end of the round.
        const CacheEntry entry = *next++;
        if (entry->dependedLoadingCount > 0) continue;
        // Those behind were used no earlier, so the first that is too young ends the walk. An
        // entry without a bundle leaves the list at any age.
        if (entry->assetBundle &&
            !ShouldReleaseLRUCache(frame - entry->LRUAccessTime, m_leastRecentlyUsed.size()))
            return;
        entry->UnloadAssetBundle();
        leaveLRU(*entry);
    }
}

} // namespace AssetUtility
