#pragma once

#include "assets/AssetCache.h"

#include <deque>
#include <set>

struct lua_State;

namespace AssetUtility {

struct LoadRequest;
struct LoadWaiter;

// Where the manager's bundles come from.
struct BundleSource {
    std::function<bool(const std::string& path)> exists;
    std::function<LoadedBundle(const std::string& path)> load;
    std::function<void(const std::string& path, ResLoadOptions, ResourceLoader::Callback)> loadAsync;
};

// Makes assets of the game's bundles, and shares them: one entry for each path, loaded once with all that it
// depends on, however many ask for it. A caller gets the main asset, the bundle's first.
//
// A manual load also gives an id, which holds the assets of the whole tree; when the last id is released they
// are destroyed. One load without an id makes its tree garbage-collected for good: only a sweep destroys
// that. For the main thread.
class ResourceManager final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    using Asset = OmbraEngine::EngineObject;

    static ResourceManager& Instance(); // each game has its own
    static void ClearStaticState();

    // ---- Loading. Callbacks come through the task queue, at the options' priority; a failure gives them
    // null. "AndCleanUp" unloads the bundles afterwards, and keeps the assets.
    using Callback = std::function<void(Asset*)>;
    void AsyncLoadResource(std::string_view path, ResLoadOptions options, Callback callback);
    void AsyncLoadResourceAndCleanUp(std::string_view path, ResLoadOptions options, Callback callback);
    void AsyncLoadResource(const std::vector<std::string>& paths, ResLoadOptions options,
                           std::function<void(const std::vector<Ref<Asset>>&)> callback); // none: no callback

    // The callback's id is the one returned; -1 after a failure; 0 when it was released meanwhile.
    using ManualCallback = std::function<void(std::int32_t resId, Asset*)>;
    std::int32_t AsyncLoadResourceManually(std::string_view path, ResLoadOptions options,
                                           ManualCallback callback);
    std::int32_t AsyncLoadResourceManuallyAndCleanUp(std::string_view path, ResLoadOptions options,
                                                     ManualCallback callback);

    struct Loaded {
        std::int32_t resId = -1;
        Ref<Asset> asset;
        bool finished = false; // not when it has met an asynchronous load
    };
    Loaded LoadResource(std::string_view path) { return loadNow(path, false, false); }
    Loaded LoadResourceAndCleanUp(std::string_view path) { return loadNow(path, false, true); }
    Loaded LoadResourceManually(std::string_view path) { return loadNow(path, true, false); }
    Loaded LoadResourceManuallyAndCleanUp(std::string_view path) { return loadNow(path, true, true); }

    Ref<OmbraEngine::AssetBundle>
    LoadAssetBundleRaw(std::string_view path); // past the cache: the caller's own
    bool IsResourceInCache(std::string_view path);
    int LoadingResourceCount() const { return m_loadingResourceCount; }

    // ---- Paths. A file in the patch package's folder stands for its namesake; an override only changes
    // which file is read.
    void SetPatchPackageName(std::string_view name);
    void AddPathOverride(std::string originStart, std::string overrideStart);

    // ---- Resource ids. What is released is destroyed later, as the task queue has time.
    void AsyncReleaseResourceManually(std::int32_t resId);
    void ReleaseCopiableResourceManually(std::int32_t resId);   // the templates that it alone holds
    std::int32_t DuplicateResourceManually(std::int32_t resId); // 0 when it holds nothing
    void ForceUseGC();                                          // no more ids

    // ---- Unloading. Assets outlive their bundle.
    void QueueUnloadCachedBundleRecursively(std::string resolvedPath);
    void UnloadCachedBundleRecursively(std::string_view path); // as an action of the task queue
    void AddDonotReleaseResPath(std::string_view path);
    void AddDonotReleaseBundlePath(std::string_view path);
    void UnloadUsedAssetBundles(); // of garbage-collected entries whose asset is gone
    void UnloadAllResources();     // forgets all entries and ids, and destroys nothing
    bool RemoveAssetCache(std::string_view path);
    std::int32_t ReleaseCopiableAssets(); // destroys all templates, and counts them

    // ---- Reports: "count: n", then a path a line.
    std::string GetAllResources() const;
    std::string GetAllLoadingResources() const;
    std::string GetAllCachedBundles() const;
    std::string GetAllBundlesWithStream() const;
    std::string GetAllCachedAssets() const;
    std::string GetAllManualResources(bool onlyInCache) const;
    std::string GetAllUseGCResources(bool onlyInCache) const;

    std::string GetUseGCDependencies(std::string_view path);
    std::string GetResInfoById(std::int32_t resId) const;
    int GetAllManualResInfoForLua(lua_State* L) const;     // two tables: the items by path, and by id
    std::string SearchInstanceID(std::int32_t instanceId); // the path that holds it; after that, no more ids

    BundleSource source;
    bool DoDeleteUnusedAssetCache = true; // an entry goes with its last item
    // From these sizes on, a template loads alone: bundles in its tree, or bytes of a merged one.
    std::int32_t LargePrefabBundleSize = INT32_MAX;
    std::int32_t LargeMergedPrefabBundleFileSize = INT32_MAX;

private:
    using Load = std::shared_ptr<BundleLoad>;
    ResourceManager();

    // ResourceManager.cpp: paths, entries, and requests from their start to their answer
    std::string resolve(std::string_view path);
    std::string ApplyPathOverride(const std::string& path) const;
    std::int32_t GenUniqueId();
    CacheEntry findEntry(const std::string& path);
    CacheEntry RequireAssetCache(const std::string& path); // null is an error in the log
    CacheEntry requireOrAdd(const std::string& path);
    CacheEntry findOrAdd(const std::string& path);
    bool isInCache(const CacheEntry& entry) { return findEntry(entry->path) == entry; }
    using Lookup = CacheEntry (ResourceManager::*)(const std::string& path);
    std::vector<CacheEntry> treeOf(const CacheEntry& root, Lookup lookup, bool oncePerWay = false);

    std::int32_t loadLater(std::string_view path, bool manually, bool cleanUp, ResLoadOptions options,
                           ManualCallback callback);
    Loaded loadNow(std::string_view path, bool manually, bool cleanUp);
    std::int32_t startRequest(const std::string& path, bool manually, LoadRequest request);
    void finishRequest(LoadRequest& request, const CacheEntry& entry, Asset* asset);
    void leaveTree(LoadRequest& request);
    static void protect(const std::string& path, const std::function<void()>& completion);

    // Loading.cpp: the steps of one entry
    void loadEntry(const CacheEntry& entry, const LoadWaiter& waiter);
    void loadBundle(const Load& load);
    void onBundleLoaded(const Load& load, const LoadedBundle& loaded);
    void loadDependencies(const Load& load);
    void onDependencyFinished(const Load& load, std::int32_t recursiveSize, bool hasAsset);
    std::vector<Weak<OmbraEngine::AssetBundle>> bundlesOf(const std::vector<std::string>& paths);
    void loadAssets(const Load& load);
    TaskRoutine AsyncLoadAsset(Load load);
    bool isLargeTemplate(const AssetCache& entry) const;
    void onAssetsLoaded(const Load& load, const OmbraEngine::AssetBundle::Assets& assets);
    void FinishCacheLoading(const Load& load, Ref<Asset> asset);
    void enterTree(LoadRequest& request, const CacheEntry& root);
    void tell(const LoadWaiter& waiter, const CacheEntry& entry, Asset* asset);

    // ManualResources.cpp
    void recordTopItem(std::int32_t resId, const CacheEntry& entry);
    std::optional<ManualResIndex> record(const CacheEntry& entry, std::vector<const AssetCache*>& above);
    void holdAs(std::int32_t resId, const ManualResIndex& top);
    void holdNewGenerations(const CacheEntry& entry);
    void countWays(const ManualResIndex& top, int sign);
    struct Reached {
        ManualResIndex index;
        std::int64_t ways;
    };
    static std::vector<Reached> itemsOf(const ManualResIndex& top);
    void SetUseGCRecursively(const CacheEntry& entry);

    // Releasing.cpp
    static TaskRoutine releaseQueued(Ref<ResourceManager> manager);
    static TaskRoutine releaseLeastRecentlyUsed(Ref<ResourceManager> manager);
    void releaseItem(const ManualResIndex& index);
    void retryRelease(const ManualResIndex& index);
    void releaseTemplates(std::int32_t resId);
    void unloadBundles(const std::string& path);
    bool ShouldKeepBundle(const AssetCache& entry) const;
    bool ShouldKeepResCache(const AssetCache& entry) const;
    void joinLRU(const CacheEntry& entry);
    void leaveLRU(AssetCache& entry);
    void RefreshLRUAccessTimeRecursively(const CacheEntry& entry);
    void unloadOldBundles();

    // Queries.cpp
    std::string CollectPathList(const std::function<bool(const AssetCache&)>& isListed) const;

    std::map<std::string, CacheEntry> m_entries; // by resolved path
    std::list<CacheEntry> m_leastRecentlyUsed;   // the oldest first
    int m_loadingResourceCount = 0;
    bool m_isStopped = false;

    std::string m_patchPackageName;
    std::map<std::string, bool> m_isPatched; // asked once for each path
    std::vector<std::pair<std::string, std::string>> m_pathOverrides;

    std::int32_t m_lastUniqueId = 0; // resource ids and generations of bundles count together
    std::map<std::int32_t, ManualResIndex> m_topItems;
    std::map<std::int32_t, bool> m_loadingIds; // true: released already
    std::set<std::int32_t> m_unheardIds;       // loaded, not released, and their callbacks are still to come
    bool m_forceUseGC = false;

    std::deque<ManualResIndex> m_itemsToRelease;
    std::deque<std::int32_t> m_templatesToRelease;
    std::deque<std::string> m_bundlesToUnload;
    std::set<std::string> m_keptResources, m_keptBundles;
    std::vector<std::shared_ptr<AssetList>> m_keptAssets;
};

} // namespace AssetUtility
