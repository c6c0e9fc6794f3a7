#include "assets/ResourceManager.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

namespace AssetUtility {

// The item and all that it holds, each where a depth-first walk along all ways meets it last: behind all that
// hold it. The ways are counted, not walked, since each level of shared dependencies doubles them.
std::vector<ResourceManager::Reached> ResourceManager::itemsOf(const ManualResIndex& top) {
    std::vector<Reached> items;
    std::unordered_map<const ManualResItem*, std::int64_t> ways;
    const auto walk = [&](const auto& self, const ManualResIndex& index) -> void {
        const ManualResItem* item = index.item();
        if (!item || !ways.emplace(item, 0).second) return;
        for (const ManualResIndex& dependency : item->depResIndices | std::views::reverse)
            self(self, dependency);
        items.push_back({index, 0});
    };
    walk(walk, top);
    std::ranges::reverse(items);

    ways[top.item()] = 1;
    for (Reached& reached : items) {
        const ManualResItem* item = reached.index.item();
        reached.ways = std::min<std::int64_t>(ways[item], INT32_MAX);
        for (const ManualResIndex& dependency : item->depResIndices) ways[dependency.item()] += reached.ways;
    }
    return items;
}

void ResourceManager::countWays(const ManualResIndex& top, int sign) {
    for (const auto& [index, ways] : itemsOf(top)) index.item()->refCount += sign * ways;
}

void ResourceManager::holdAs(std::int32_t resId, const ManualResIndex& top) {
    countWays(top, 1);
    m_topItems[resId] = top;
}

void ResourceManager::recordTopItem(std::int32_t resId, const CacheEntry& entry) {
    std::vector<const AssetCache*> above;
    if (const std::optional<ManualResIndex> top = record(entry, above)) holdAs(resId, *top);
}

// The item of the entry's generation. A new one comes with those of its dependencies, unless they lie above
// it.
std::optional<ManualResIndex> ResourceManager::record(const CacheEntry& entry,
                                                      std::vector<const AssetCache*>& above) {
    if (!entry || entry->useGC || std::ranges::find(above, entry.get()) != above.end()) return std::nullopt;
    const ManualResIndex index{entry, entry->lastBundleId};
    if (index.item()) return index;
    if (!entry->assetBundle || !entry->assetsRef) return std::nullopt;

    ManualResItem item{.assets = entry->assetsRef};
    above.push_back(entry.get());
    for (const std::string& path : entry->dependencies())
        if (const auto dependency = record(RequireAssetCache(path), above))
            item.depResIndices.push_back(*dependency);
    above.pop_back();
    for (const ManualResIndex& dependency : item.depResIndices) ++dependency.item()->dependants;
    entry->items.emplace(index.bundleId, std::move(item));
    return index;
}

// Assets of an item that were made anew may be made from later generations than the item holds. It holds
// those too, for all ids that lead to it.
void ResourceManager::holdNewGenerations(const CacheEntry& entry) {
    ManualResItem* item = entry->item(entry->lastBundleId);
    if (!item) return;
    std::vector<const AssetCache*> above{entry.get()};
    for (const std::string& path : entry->dependencies()) {
        const std::optional<ManualResIndex> source = record(findEntry(path), above);
        const auto isSource = [&](const ManualResIndex& held) { return held.item() == source->item(); };
        if (!source || std::ranges::any_of(item->depResIndices, isSource)) continue;

        const std::vector<Reached> tree = itemsOf(*source);
        const auto closesCircle = [&](const Reached& reached) { return reached.index.item() == item; };
        if (std::ranges::none_of(tree, closesCircle)) {
            for (const auto& [resId, top] : m_topItems) countWays(top, -1);
            item->depResIndices.push_back(*source);
            ++source->item()->dependants;
            for (const auto& [resId, top] : m_topItems) countWays(top, 1);
        }
        for (const Reached& reached : tree) // what no id comes to hold must not stay for ever
            if (reached.index.item()->refCount == 0) m_itemsToRelease.push_back(reached.index);
    }
}

void ResourceManager::AsyncReleaseResourceManually(std::int32_t resId) {
    m_unheardIds.erase(resId);
    if (const auto loading = m_loadingIds.find(resId); loading != m_loadingIds.end()) {
        loading->second = true;
    } else if (const auto top = m_topItems.extract(resId)) {
        for (const auto& [index, ways] : itemsOf(top.mapped()))
            if ((index.item()->refCount -= ways) == 0) m_itemsToRelease.push_back(index);
    }
}

void ResourceManager::ReleaseCopiableResourceManually(std::int32_t resId) {
    if (!m_loadingIds.contains(resId)) m_templatesToRelease.push_back(resId);
}

std::int32_t ResourceManager::DuplicateResourceManually(std::int32_t resId) {
    const std::int32_t duplicate = GenUniqueId(); // used up either way
    const auto top = m_topItems.find(resId);
    if (top == m_topItems.end()) return 0;
    holdAs(duplicate, top->second);
    return duplicate;
}

void ResourceManager::SetUseGCRecursively(const CacheEntry& entry) {
    if (!entry || entry->useGC) return;
    entry->SetUseGC();
    for (const std::string& path : entry->dependencies()) SetUseGCRecursively(RequireAssetCache(path));
}

void ResourceManager::ForceUseGC() {
    m_forceUseGC = true;
    for (const auto& [path, entry] : m_entries) entry->SetUseGC();
}

} // namespace AssetUtility
