#pragma once

#include "assets/ResourceLoader.h"

#include <list>
#include <map>

namespace AssetUtility {

struct AssetCache;
struct BundleLoad;
using CacheEntry = std::shared_ptr<AssetCache>;

// The assets of a bundle. An entry and its item share one list: a slot that is emptied is so for both.
struct AssetList {
    OmbraEngine::AssetBundle::Assets all; // an atlas's begin with the texture of its sprite
    std::size_t mainIndex = 0;

    OmbraEngine::EngineObject* mainAsset() const; // null unless it lives
    int destroyTemplates();                       // how many there were
    void destroyAll();                            // but an atlas's texture only as an asset of its own bundle
};

struct ManualResItem;

// Names an item. It may outlive the item, and the entry's place in the cache.
struct ManualResIndex {
    CacheEntry assetCache;
    std::int32_t bundleId = 0;

    ManualResItem* item() const; // null when it is gone
};

// What resource ids hold: the assets of one generation of a bundle, and through it those that they need.
struct ManualResItem {
    std::int64_t refCount = 0; // one for each way from an id to it
    std::shared_ptr<AssetList> assets;
    std::vector<ManualResIndex> depResIndices;
    int dependants = 0;      // items that list it there: it outlasts them
    bool wasSkipped = false; // its release met a load or a dependant, and is due again after that
};

// All that the resource manager knows of one path.
struct AssetCache {
    explicit AssetCache(std::string path) : path(std::move(path)) {}

    struct Cached {
        OmbraEngine::EngineObject* asset = nullptr;
        std::int32_t bundleId = 0; // of the item that has it
    };
    Cached GetCachedAsset() const;
    OmbraEngine::EngineObject* GetCurrentAsset(bool requireManually);
    ManualResItem* item(std::int32_t bundleId);
    bool holds(std::int32_t instanceId) const;
    std::vector<std::string> dependencies() const; // their unified paths

    bool isLoading() const { return !load.expired(); }
    bool isInUseByLoad(std::int32_t bundleId) const {
        return dependedLoadingCount > 0 && bundleId == lastBundleId;
    }
    bool IsFree() const { return !useGC && items.empty() && dependedLoadingCount == 0; }

    void OnAssetBundleLoaded(const LoadedBundle& loaded, std::int32_t bundleId);
    void SetAssets(const OmbraEngine::AssetBundle::Assets& assets);     // none: it lets go of them
    void UnloadAssetBundle();                                           // what was made from it stays
    void Unload();                                                      // both
    std::vector<ManualResIndex> ReleaseResource(std::int32_t bundleId); // gives what the item has let go
    void SetUseGC();

    const std::string path;
    Ref<OmbraEngine::AssetBundle> assetBundle;
    KZAssetBundleHeader header; // of the last bundle that loaded
    BundleFileInfo bundleFileInfo;
    std::int32_t lastBundleId = 0;  // names this generation of the bundle
    std::int32_t recursiveSize = 0; // how many bundles with dependencies its tree has

    Weak<OmbraEngine::EngineObject> asset;       // the main one
    std::shared_ptr<AssetList> assetsRef;        // while a load or an item needs them
    std::map<std::int32_t, ManualResItem> items; // by generation
    bool useGC = false; // for good: it has no items, and only a sweep destroys its assets

    std::weak_ptr<BundleLoad> load;        // in flight; whatever that waits for owns it
    std::int32_t dependedLoadingCount = 0; // requests in flight whose tree it is a part of

    std::optional<std::list<CacheEntry>::iterator> placeInLRU;
    int LRUAccessTime = 0; // a frame
};

} // namespace AssetUtility
