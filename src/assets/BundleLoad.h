#pragma once

#include "assets/ResourceManager.h"

#include <unordered_set>

namespace AssetUtility {

// What a caller has asked the manager for, until it has its answer.
struct LoadRequest {
    bool isAsync;
    ResLoadOptions options;
    std::int32_t resId = 0; // 0: garbage-collected
    ResourceManager::ManualCallback answer;
    std::vector<CacheEntry> tree; // each of them counts it among its loads
    std::unordered_set<const AssetCache*> isInTree;
};

// Who wants the main asset of an entry: the caller of a request, or a load that depends on it.
struct LoadWaiter {
    std::shared_ptr<LoadRequest> request;
    std::shared_ptr<BundleLoad> parent;
};

// The one load of an entry that is in flight: first its bundle, then its dependencies, then its assets.
struct BundleLoad {
    Ref<ResourceManager> manager;
    CacheEntry entry;
    std::vector<LoadWaiter> waiters; // in the order in which they came; the first decides how it loads
    bool isNewlyLoaded = false;      // its bundle
    std::size_t dependenciesLeft = 0;
    std::int64_t childrenSize = 0;
};

} // namespace AssetUtility
