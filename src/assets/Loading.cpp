/*
 * Brings a cache entry's bundle, dependencies and assets into memory and then tells those who wait
 * for it. A load passes through loadEntry, loadBundle, loadDependencies and loadAssets to
 * FinishCacheLoading. Dependencies take the same path with this load as their parent, and the last
 * one to report sends the parent on to its assets. A request for an entry in flight joins the
 * waiters of its BundleLoad. A step that needs no waiting runs at once, so a load may be over
 * before loadEntry returns.
 */
#include "assets/BundleLoad.h"
#include "assets/ResourceLog.h"
#include "engine/Engine.h"
#include "engine/Log.h"

#include <algorithm>

using namespace OmbraEngine;

namespace AssetUtility {

using ResourceLoader::LargePrefabLock;

namespace {

constexpr std::int64_t mostBytesInOneStep = 200'000; // of an asynchronous load from memory

void verbose(std::string_view what, const AssetCache& entry) {
    ResourceLog::Instance().verbose(what, entry.path);
}

// The set lets an entry in once per request, so one that is reached along two ways raises
// dependedLoadingCount by one, not two. Releasing leaves bundles alone while that count is above
// zero.
void enter(LoadRequest& request, const CacheEntry& entry) {
    if (!request.isInTree.insert(entry.get()).second) return;
    request.tree.push_back(entry);
    ++entry->dependedLoadingCount;
}

// Without a limit the task queue has next to no time, and what takes long is done outside of it.
bool scriptsLimitTime() { return TaskQueue::Instance().TaskTimeLimit() > 0; }

bool frameIsFull() {
    const Time& time = Engine::current().time;
    return time.realtimeSinceStartup() - time.realtimeOfFrame >= TaskQueue::Instance().TaskTimeLimit();
}

// Whether the entry's load is this one, or can't end before it.
bool waitsFor(const AssetCache& entry, const BundleLoad& load, std::set<const BundleLoad*>& seen) {
    // Climbs from a load to the parents of its waiters. If A needs B, B needs C and C needs A, the
    // load of C asks about A, climbs by way of B and finds it. The set keeps shared parents from
    // being climbed twice.
    if (load.entry.get() == &entry) return true;
    return seen.insert(&load).second && std::ranges::any_of(load.waiters, [&](const LoadWaiter& waiter) {
               return waiter.parent && waitsFor(entry, *waiter.parent, seen);
           });
}

} // namespace

void ResourceManager::loadEntry(const CacheEntry& entry, const LoadWaiter& waiter) {
    enter(*waiter.request, entry);
    // The entry refers to its load weakly. The callbacks, coroutines and waiters that carry the
    // load keep it alive.
    if (const Load inFlight = entry->load.lock()) return inFlight->waiters.push_back(waiter);

    // A dependency needs its bundle too: references lead through that.
    Ref<Asset> asset = entry->GetCurrentAsset(waiter.request->resId != 0);
    // One that was loaded a moment ago has no item yet, and must not be loaded again for each way to it.
    if (!asset && waiter.parent && entry->assetsRef) asset = entry->assetsRef->mainAsset();
    if (asset && (!waiter.parent || entry->assetBundle)) {
        // No load will walk the dependencies of a cached entry, so they are entered here, before
        // the waiter hears of the asset.
        enterTree(*waiter.request, entry);
        return tell(waiter, entry, asset.get());
    }

    const auto load = std::make_shared<BundleLoad>(BundleLoad{this, entry, {waiter}});
    // Must be set before the load starts: further ways to this entry have to find it, and a load
    // that needs no waiting finishes and resets it within the call below.
    entry->load = load;
    if (!waiter.parent)
        ResourceLog::Instance().topLevel("load top level resource with no cache: ", entry->path);
    entry->assetBundle ? loadDependencies(load) : loadBundle(load);
}

void ResourceManager::loadBundle(const Load& load) {
    verbose("LoadAssetBundle begin: ", *load->entry);
    const std::string file = ApplyPathOverride(load->entry->path);
    // The request of the first waiter decides for the whole load whether it is asynchronous and
    // with which options. Those who join later take it as it is.
    const LoadRequest& request = *load->waiters.front().request;
    if (request.isAsync)
        source.loadAsync(file, request.options,
                         [this, load](const LoadedBundle& loaded) { onBundleLoaded(load, loaded); });
    else
        onBundleLoaded(load, source.load(file));
}

void ResourceManager::onBundleLoaded(const Load& load, const LoadedBundle& loaded) {
    // The callback may come after the manager was stopped. The load is then dropped and nobody is
    // told.
    if (m_isStopped) return;
    AssetCache& entry = *load->entry;
    verbose("LoadAssetBundle finish: ", entry);
    // A missing bundle ends the load with a null asset and without a look at dependencies. The
    // waiters are still told, or a parent would wait for ever.
    if (!loaded.bundle) {
        Log::warning("Failed to load assetbundle file: " + entry.path);
        entry.SetAssets({});
        return FinishCacheLoading(load, nullptr);
    }
    entry.OnAssetBundleLoaded(loaded, GenUniqueId());
    joinLRU(load->entry);
    load->isNewlyLoaded = true;
    loadDependencies(load);
}

// One that is cached finishes inside the loop, and the last one goes on to the assets from there.
void ResourceManager::loadDependencies(const Load& load) {
    const std::vector<std::string> paths = load->entry->dependencies();
    if (paths.empty()) return loadAssets(load);
    const LoadWaiter waiter{load->waiters.front().request, load};
    // The full number is set before the loop, since a cached dependency reports from inside it.
    // Counted up on the way, it would reach zero after the first one.
    load->dependenciesLeft = paths.size();
    for (const std::string& path : paths) {
        const CacheEntry dependency = findOrAdd(path);
        // Waiting for an entry that itself waits for this load would never end. Such a dependency
        // counts as finished, with size 0 and no asset.
        if (std::set<const BundleLoad*> seen; waitsFor(*dependency, *load, seen)) {
            Log::warning("The dependencies of " + path + " close a circle");
            onDependencyFinished(load, 0, false);
        } else {
            loadEntry(dependency, waiter);
        }
    }
}

// A dependency without an asset gives a warning but doesn't stop the parent, which goes on once
// the count is down to zero.
void ResourceManager::onDependencyFinished(const Load& load, std::int32_t recursiveSize, bool hasAsset) {
    if (!hasAsset) Log::warning("Failed to resolve dependency when loading " + load->entry->path);
    load->childrenSize += recursiveSize;
    if (--load->dependenciesLeft > 0) return;
    // Dependencies of sizes 1 and 4 give 6. What several of them share is counted again for each,
    // so the sum can grow large and is capped.
    load->entry->recursiveSize =
        static_cast<std::int32_t>(std::min<std::int64_t>(load->childrenSize + 1, INT32_MAX));
    loadAssets(load);
}

std::vector<Weak<AssetBundle>> ResourceManager::bundlesOf(const std::vector<std::string>& paths) {
    std::vector<Weak<AssetBundle>> bundles;
    for (const std::string& path : paths)
        if (const CacheEntry entry = findEntry(path)) bundles.emplace_back(entry->assetBundle.get());
    return bundles;
}

void ResourceManager::loadAssets(const Load& load) {
    const AssetCache& entry = *load->entry;
    const LoadRequest& request = *load->waiters.front().request;
    if (!entry.assetBundle) Log::warning("asset bundle is null when loading asset: " + entry.path);
    // Set before the assets are made, because their references lead through these bundles. Paths
    // without an entry are left out.
    if (entry.assetBundle) entry.assetBundle->dependencies = bundlesOf(entry.dependencies());

    // A bundle of 200,000 bytes in memory still counts as quick, one of 200,001 doesn't, and one
    // created from a file counts as slow at any length.
    const bool takesLong =
        entry.bundleFileInfo.fileLength > mostBytesInOneStep || entry.bundleFileInfo.createFromFile;
    // While a large template holds the lock, even createImmediate doesn't spare a slow
    // asynchronous load the wait. A synchronous one goes on regardless.
    const bool mayWait =
        (load->isNewlyLoaded && !request.options.createImmediate) || LargePrefabLock.IsExclusiveLocked();
    if (request.isAsync && takesLong && mayWait)
        return TaskQueue::Instance().ScheduleCoroutine(AsyncLoadAsset(load));

    verbose("LoadAsset begin: ", entry);
    const Ref<AssetBundle> bundle = entry.assetBundle;
    const AssetBundle::Assets assets = bundle ? bundle->LoadAllAssets() : AssetBundle::Assets();
    if (assets.empty()) Log::warning("Failed to LoadAllAssets from: " + entry.path);
    verbose("LoadAsset finish: ", entry);
    onAssetsLoaded(load, assets);
}

// The load is taken by value, so the coroutine shares its ownership across the yields.
TaskRoutine ResourceManager::AsyncLoadAsset(Load load) {
    if (m_isStopped) co_return;
    const AssetCache& entry = *load->entry;
    verbose("AsyncLoadAsset begin: ", entry);
    // A large template takes the lock exclusively and the others share it, so no other load of
    // this kind runs beside it. The choice is made once, so that the unlock matches the lock.
    const bool alone = isLargeTemplate(entry);
    while (!(alone ? LargePrefabLock.TryLockExclusive() : LargePrefabLock.TryLockShadred())) co_yield 0;

    Ref<AssetBundleRequest> request;
    if (entry.assetBundle) request = entry.assetBundle->LoadAllAssetsAsync(!scriptsLimitTime());
    while (request && !request->isDone()) co_yield 0;
    // Given back before the waiters hear of the assets, since they may go on to loads that need
    // the lock.
    alone ? LargePrefabLock.UnlockExclusive() : LargePrefabLock.UnlockShadred();

    const AssetBundle::Assets assets = request ? request->makeAssets() : AssetBundle::Assets();
    if (!request)
        Log::warning("Failed to LoadAllAssetsAsync from: " + entry.path);
    else if (assets.empty())
        Log::warning("LoadAllAssetsAsync return null:" + entry.path);
    else
        verbose("AsyncLoadAsset finish: ", entry);
    onAssetsLoaded(load, assets);
}

bool ResourceManager::isLargeTemplate(const AssetCache& entry) const {
    const bool isMerged = entry.path.ends_with(".prefab_merged.ombext");
    // The file length counts for merged templates only. The recursive size counts for both kinds
    // and was set when the last dependency reported.
    if (isMerged && entry.bundleFileInfo.fileLength >= LargeMergedPrefabBundleFileSize) return true;
    return (isMerged || entry.path.ends_with(".prefab.ombext")) &&
           entry.recursiveSize >= LargePrefabBundleSize;
}

void ResourceManager::onAssetsLoaded(const Load& load, const AssetBundle::Assets& assets) {
    AssetCache& entry = *load->entry;
    const Ref<Asset> main = !assets.empty() && assets[0] ? assets[0] : nullptr;
    if (!main) Log::error("Failed to load asset of: " + entry.path);
    // Has to be read before SetAssets replaces the assets. Only an entry that had none adds to
    // m_keptAssets.
    const bool hadAsset = entry.GetCachedAsset().asset;
    entry.SetAssets(assets);
    if (entry.assetsRef && isInCache(load->entry)) holdNewGenerations(load->entry);
    if (entry.assetsRef && !hadAsset && ShouldKeepResCache(entry)) m_keptAssets.push_back(entry.assetsRef);
    verbose("LoadAsset finish: ", entry);
    FinishCacheLoading(load, main);
}

void ResourceManager::FinishCacheLoading(const Load& load, Ref<Asset> asset) {
    // Cleared before anyone is told: a request made from a waiter's callback would otherwise join
    // a load whose waiters have already been taken.
    load->entry->load.reset();
    const std::vector<LoadWaiter> waiters = std::exchange(load->waiters, {});
    // The trees of all waiters are entered before the first is told, since telling one may end its
    // request while others still need the same entries.
    if (isInCache(load->entry))
        for (const LoadWaiter& waiter : waiters) enterTree(*waiter.request, load->entry);
    for (const LoadWaiter& waiter : waiters) {
        const auto goOn = [manager = load->manager, waiter, entry = load->entry, asset] {
            manager->tell(waiter, entry, asset.get());
        };
        // Loads that share a dependency all wait for it, and then make their assets.
        const bool isOneOfMany = waiter.parent && waiter.request->isAsync && &waiter != &waiters.front();
        if (isOneOfMany && scriptsLimitTime() && frameIsFull())
            TaskQueue::Instance().ScheduleAction(goOn, waiter.request->options.priority);
        else
            goOn();
    }
}

// Nothing of a tree is unloaded or destroyed while a request is in flight that needs it.
void ResourceManager::enterTree(LoadRequest& request, const CacheEntry& root) {
    for (const CacheEntry& entry : treeOf(root, &ResourceManager::requireOrAdd)) enter(request, entry);
}

void ResourceManager::tell(const LoadWaiter& waiter, const CacheEntry& entry, Asset* asset) {
    if (m_isStopped) return;
    protect(entry->path, [&] {
        if (waiter.parent)
            onDependencyFinished(waiter.parent, entry->recursiveSize, asset != nullptr);
        else
            finishRequest(*waiter.request, entry, asset);
    });
}

} // namespace AssetUtility
