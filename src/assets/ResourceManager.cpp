/*
 * Takes requests for assets from the call to the answer, over a table of entries keyed by resolved
 * path. A request resolves its path, startRequest gives it an id if it is manual, and the entry's
 * loading steps lead to finishRequest, which records the id or marks the tree as garbage-collected
 * and then answers. A manual load of a cached asset skips this and is answered by loadLater. The
 * answers of asynchronous loads go on through the task queue, so an id can be released before its
 * callback runs; m_loadingIds and then m_unheardIds keep track of that.
 */
#include "assets/ResourceManager.h"

#include "assets/BundleLoad.h"
#include "assets/ResourceLog.h"
#include "engine/Log.h"
#include "files/AFileWrapper.h"
#include "host/StopGameCleaner.h"
#include "util/StringUtility.h"
#include "util/object/ReleaseLater.h"

using OmbraEngine::Log;
using StringUtility::UnifyPath;

namespace AssetUtility {

constinit TypeInfo ResourceManager::Type{describe<ResourceManager, Object>("AssetUtility.ResourceManager")};

namespace {

Ref<ResourceManager> instance;

// Registered this early, it comes last in a stop: whoever gives back ids then makes no new manager.
const bool registered = StopGameCleaner::Register(ResourceManager::ClearStaticState);

ResourceManager::ManualCallback withoutId(ResourceManager::Callback callback) {
    return [callback = std::move(callback)](std::int32_t, ResourceManager::Asset* asset) {
        // The wrapper itself is not empty even if the callback is, so the test has to be made
        // here.
        if (callback) callback(asset);
    };
}

} // namespace

ResourceManager::ResourceManager()
    : source{AFileWrapper::exp_af_IsFileExist, ResourceLoader::LoadAssetBundleImmediate,
             ResourceLoader::AsyncLoadAssetBundle} {}

ResourceManager& ResourceManager::Instance() {
    if (!instance) {
        TaskQueue& queue = TaskQueue::Instance();
        instance = new ResourceManager;
        // Both coroutines get a Ref of their own, so the manager lives on while they do, even
        // after a stop has let go of it.
        queue.ScheduleCoroutine(releaseLeastRecentlyUsed(instance));
        queue.ScheduleCoroutine(releaseQueued(instance));
    }
    return *instance;
}

void ResourceManager::ClearStaticState() {
    if (!instance) return;
    instance->UnloadAllResources();
    // Answers still waiting in the queue hold a Ref to this manager; the flag makes them return
    // without calling back.
    instance->m_isStopped = true;
    releaseLater(std::exchange(instance, nullptr)); // one of its callbacks may be running
}

// ---- Paths

void ResourceManager::SetPatchPackageName(std::string_view name) {
    // The answers in m_isPatched need no clearing, since their keys begin with the package name
    // they were asked for.
    m_patchPackageName = StringUtility::BetterToLower(std::string(name));
}

void ResourceManager::AddPathOverride(std::string originStart, std::string overrideStart) {
    m_pathOverrides.emplace_back(std::move(originStart), std::move(overrideStart));
}

std::string ResourceManager::resolve(std::string_view path) {
    const std::string unified = UnifyPath(std::string(path));
    // With no package name set this holds for every path, so nothing is patched. A path that is
    // already in the package stays as it is.
    if (unified.starts_with(m_patchPackageName)) return unified;
    // With the package "patch", "ui/a" asks for "patch/ui/a" and becomes that if it exists. The
    // answer is kept, so a file that appears later goes unnoticed.
    const auto [patched, isNew] = m_isPatched.try_emplace(m_patchPackageName + '/' + unified);
    if (isNew) patched->second = source.exists(patched->first);
    return patched->second ? patched->first : unified;
}

std::string ResourceManager::ApplyPathOverride(const std::string& path) const {
    // The first override added that fits wins, and its result is not matched again: "ui/" to
    // "mod/" makes "mod/a" of "ui/a".
    for (const auto& [origin, replacement] : m_pathOverrides)
        if (path.starts_with(origin)) return replacement + path.substr(origin.size());
    return path;
}

// ---- Entries

std::int32_t ResourceManager::GenUniqueId() { return m_lastUniqueId = m_lastUniqueId % INT32_MAX + 1; }

CacheEntry ResourceManager::findEntry(const std::string& path) {
    const auto found = m_entries.find(path);
    return found == m_entries.end() ? nullptr : found->second;
}

CacheEntry ResourceManager::RequireAssetCache(const std::string& path) {
    CacheEntry entry = findEntry(path);
    if (!entry) Log::error("asset cache not exist: " + path);
    return entry;
}

CacheEntry ResourceManager::findOrAdd(const std::string& path) {
    CacheEntry& entry = m_entries[path];
    if (!entry) entry = std::make_shared<AssetCache>(path);
    return entry;
}

CacheEntry ResourceManager::requireOrAdd(const std::string& path) {
    // Called for its error in the log; the caller still gets an entry, a new one if need be.
    RequireAssetCache(path);
    return findOrAdd(path);
}

// An entry and all that it depends on, depth first. No way leads through an entry twice.
std::vector<CacheEntry> ResourceManager::treeOf(const CacheEntry& root, Lookup lookup, bool oncePerWay) {
    std::vector<CacheEntry> tree;
    std::set<const AssetCache*> closed;
    const auto walk = [&](const auto& self, const CacheEntry& entry) -> void {
        if (!entry || !closed.insert(entry.get()).second) return;
        tree.push_back(entry);
        for (const std::string& path : entry->dependencies()) self(self, (this->*lookup)(path));
        // Reopened, an entry is listed again on another way, while closed still holds the current
        // way and so ends cycles. If A needs B and C and both need D, the list is A, B, D, C, D;
        // without oncePerWay the last D is left out.
        if (oncePerWay) closed.erase(entry.get());
    };
    walk(walk, root);
    return tree;
}

bool ResourceManager::IsResourceInCache(std::string_view path) {
    const CacheEntry entry = findEntry(resolve(path));
    return entry && !entry->isLoading() && entry->GetCachedAsset().asset;
}

Ref<OmbraEngine::AssetBundle> ResourceManager::LoadAssetBundleRaw(std::string_view path) {
    // Neither the patch package nor the overrides apply here, and no entry is made.
    return source.load(UnifyPath(std::string(path))).bundle;
}

// ---- Requests

void ResourceManager::AsyncLoadResource(std::string_view path, ResLoadOptions options, Callback callback) {
    loadLater(path, false, false, options, withoutId(std::move(callback)));
}

void ResourceManager::AsyncLoadResourceAndCleanUp(std::string_view path, ResLoadOptions options,
                                                  Callback callback) {
    loadLater(path, false, true, options, withoutId(std::move(callback)));
}

std::int32_t ResourceManager::AsyncLoadResourceManually(std::string_view path, ResLoadOptions options,
                                                        ManualCallback callback) {
    return loadLater(path, true, false, options, std::move(callback));
}

std::int32_t ResourceManager::AsyncLoadResourceManuallyAndCleanUp(std::string_view path,
                                                                  ResLoadOptions options,
                                                                  ManualCallback callback) {
    return loadLater(path, true, true, options, std::move(callback));
}

void ResourceManager::AsyncLoadResource(const std::vector<std::string>& paths, ResLoadOptions options,
                                        std::function<void(const std::vector<Ref<Asset>>&)> callback) {
    // Shared by the callbacks of all paths. Whichever comes last brings left to 0 and hands over
    // the assets, in the order of the paths and with null for those that failed.
    struct Gathering {
        std::vector<Ref<Asset>> assets;
        std::size_t left;
        decltype(callback) onAll;
    };
    const auto all = std::make_shared<Gathering>(
        Gathering{std::vector<Ref<Asset>>(paths.size()), paths.size(), std::move(callback)});
    for (std::size_t i = 0; i < paths.size(); ++i) {
        AsyncLoadResource(paths[i], options, [all, i](Asset* asset) {
            all->assets[i] = asset;
            if (--all->left == 0 && all->onAll) all->onAll(all->assets);
        });
    }
}

std::int32_t ResourceManager::loadLater(std::string_view askedFor, bool manually, bool cleanUp,
                                        ResLoadOptions options, ManualCallback callback) {
    TaskQueue::CheckPriority(options.priority);
    const std::string path = resolve(askedFor);
    ManualCallback answer = [manager = Ref(this), path, cleanUp, options,
                             callback = std::move(callback)](std::int32_t resId, Asset* asset) {
        // Marks the id until its callback runs. If it is gone from the set by then, it was
        // released in between, and the callback gets 0 and null.
        if (resId > 0) manager->m_unheardIds.insert(resId);
        const auto callBack = [manager, path, cleanUp, callback, resId, asset = Ref(asset)] {
            if (manager->m_isStopped) return;
            // Queued before the callback, so the bundles are unloaded even if that throws.
            if (cleanUp) manager->QueueUnloadCachedBundleRecursively(path);
            const bool wasReleased = resId > 0 && manager->m_unheardIds.erase(resId) == 0;
            Asset* const given = asset && !wasReleased ? asset.get() : nullptr;
            if (callback) protect(path, [&] { callback(wasReleased ? 0 : resId, given); });
        };
        TaskQueue::Instance().ScheduleAction(callBack, options.priority);
    };

    if (path.empty()) {
        Log::warning("AsyncLoadOrResolveResource path is empty");
        answer(0, nullptr);
        return 0;
    }
    const CacheEntry entry = findEntry(path);
    // A load without an id does not take the shortcut: it has to reach finishRequest, which marks
    // the tree as garbage-collected.
    const auto cached =
        manually && entry && !entry->isLoading() ? entry->GetCachedAsset() : AssetCache::Cached{};
    if (cached.bundleId == 0) return startRequest(path, manually, {true, options, 0, std::move(answer)});

    const Ref<Asset> asset = cached.asset;
    const std::int32_t resId = GenUniqueId();
    holdAs(resId, {entry, cached.bundleId});
    RefreshLRUAccessTimeRecursively(entry);
    ResourceLog::Instance().answeredFromCache(path);
    answer(resId, asset.get());
    return resId;
}

ResourceManager::Loaded ResourceManager::loadNow(std::string_view askedFor, bool manually, bool cleanUp) {
    const double start = ResourceLog::now();
    const std::string path = resolve(askedFor);
    const auto loaded = std::make_shared<Loaded>(); // the answer may come too late for the caller
    const auto answer = [loaded](std::int32_t, Asset* asset) { *loaded = {-1, asset, true}; };
    const std::int32_t resId = startRequest(path, manually, {false, {true, true}, 0, answer});
    // If the entry is already loading asynchronously, the answer may still be missing here. The
    // caller then gets finished == false and no id, so the id is given back at once, as it is
    // after a failure.
    if (loaded->asset)
        loaded->resId = resId;
    else
        AsyncReleaseResourceManually(resId);

    TaskQueue::Instance().AddPressure(static_cast<float>(ResourceLog::now() - start));
    ResourceLog::Instance().loadedAtOnce(path, start);
    if (cleanUp) QueueUnloadCachedBundleRecursively(path);
    return *loaded;
}

std::int32_t ResourceManager::startRequest(const std::string& path, bool manually, LoadRequest request) {
    // Ids run from 1 to INT32_MAX and then start at 1 again, which leaves 0 for "no id" and -1 for
    // a failure.
    const std::int32_t resId = request.resId = manually && !m_forceUseGC ? GenUniqueId() : 0;
    // Must be entered before loadEntry, which may finish the request before it returns.
    if (resId != 0) m_loadingIds[resId] = false;
    ++m_loadingResourceCount;
    loadEntry(findOrAdd(path), {std::make_shared<LoadRequest>(std::move(request))});
    return resId;
}

void ResourceManager::finishRequest(LoadRequest& request, const CacheEntry& entry, Asset* asset) {
    const std::int32_t resId = request.resId;
    // Compared by identity, because a new entry may have taken the place of the dropped one under
    // the same path.
    if (RequireAssetCache(entry->path) == entry) { // unless it was dropped meanwhile
        resId != 0 ? recordTopItem(resId, entry) : SetUseGCRecursively(entry);
        RefreshLRUAccessTimeRecursively(entry);
    }
    // Comes after the recording: leaveTree looks at the reference counts, and would otherwise find
    // the new item held by nobody.
    leaveTree(request);
    --m_loadingResourceCount;

    const auto loading = m_loadingIds.extract(resId);
    const bool wasReleased = loading && loading.mapped();
    // Without an id, or with an asset that is still wanted, the answer goes out as it is.
    // Otherwise the id is given back, and the answer carries 0 if it was released while loading,
    // or -1 if the load failed.
    if (resId == 0 || (asset && !wasReleased)) return request.answer(resId, asset);
    AsyncReleaseResourceManually(resId);
    request.answer(wasReleased ? 0 : -1, nullptr);
}

void ResourceManager::leaveTree(LoadRequest& request) {
    // The exchange empties the request's tree, so its entries are not counted down twice.
    for (const CacheEntry& entry : std::exchange(request.tree, {})) {
        // Another request still loads through this entry, and the last one to leave does the rest.
        if (--entry->dependedLoadingCount > 0) continue;
        const ManualResItem* current = entry->item(entry->lastBundleId);
        // When no id holds the newest generation, the entry lets go of its assets. All generations
        // are then offered for release again.
        if (!current || current->refCount == 0) entry->assetsRef = nullptr;
        for (const auto& [bundleId, item] : entry->items) retryRelease({entry, bundleId});
    }
}

void ResourceManager::protect(const std::string& path, const std::function<void()>& completion) {
    try {
        // An exception from a callback ends in the log, so it does not reach the task queue that
        // runs it.
        completion();
    } catch (const std::exception& failure) {
        Log::warning("Failed to invoke callback when loading: " + path);
        Log::exception(failure);
    }
}

} // namespace AssetUtility
