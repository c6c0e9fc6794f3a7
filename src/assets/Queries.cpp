/*
 * Describes the manager's entries and items, as text or as Lua tables. The path listings share
 * CollectPathList and differ in their predicate. An id is looked up first among those still
 * loading, then among the top items, and from there its item's dependencies are followed.
 */
#include "assets/ResourceManager.h"
#include "host/lua/LuaApi.h"
#include "util/StringUtility.h"

#include <fmt/format.h>

using LuaInterface::pushText;

namespace AssetUtility {

namespace {

bool hasAsset(const AssetCache& entry) { return entry.GetCachedAsset().asset; }

// A line for the item, and for each way to each that it holds.
std::string describeTree(const ManualResIndex& index) {
    // Recursion ends because record and holdNewGenerations let no item hold itself through others.
    // If A holds B and C, and both hold D, there are five lines: A, B, D, C, D.
    const ManualResItem* item = index.item();
    if (!item) return "";
    std::string lines = fmt::format("{}, bundleId: {}, refCount: {}\n", index.assetCache->path,
                                    index.bundleId, item->refCount);
    for (const ManualResIndex& dependency : item->depResIndices) lines += describeTree(dependency);
    return lines;
}

// {assets = {class, ...}, deps = {[path] = bundle id}}
void pushItem(lua_State* L, const ManualResItem& item) {
    // Leaves one table on the stack. The second is the list of assets, which lua_setfield takes
    // off again.
    lua_newtable(L);
    lua_newtable(L);
    // Counts only assets that are still there, so the list has no holes: with the second of three
    // gone, the others get 1 and 3 becomes 2.
    for (int count = 0; const auto& asset : item.assets->all) {
        if (!asset) continue;
        pushText(L, asset->type().shortName());
        lua_rawseti(L, -2, ++count);
    }
    lua_setfield(L, -2, "assets");
    lua_newtable(L);
    // Keyed by path, so of two generations of one dependency the later in the list shows.
    // holdNewGenerations appends the newer one behind.
    for (const ManualResIndex& dependency : item.depResIndices) {
        pushText(L, dependency.assetCache->path);
        lua_pushinteger(L, dependency.bundleId);
        lua_rawset(L, -3);
    }
    lua_setfield(L, -2, "deps");
}

} // namespace

// The number stands before the paths but is known only after the walk, so the lines are gathered
// first. Two hits give "count: 2" and then a path on each line.
std::string ResourceManager::CollectPathList(const std::function<bool(const AssetCache&)>& isListed) const {
    int count = 0;
    std::string lines;
    for (const auto& [path, entry] : m_entries) {
        if (!isListed(*entry)) continue;
        ++count;
        lines += path + '\n';
    }
    return fmt::format("count: {}\n{}", count, lines);
}

std::string ResourceManager::GetAllResources() const {
    return CollectPathList([](const AssetCache&) { return true; });
}

std::string ResourceManager::GetAllLoadingResources() const {
    // std::function calls the member function on the entry it is given.
    return CollectPathList(&AssetCache::isLoading);
}

std::string ResourceManager::GetAllCachedBundles() const {
    return CollectPathList([](const AssetCache& entry) { return entry.assetBundle != nullptr; });
}

std::string ResourceManager::GetAllBundlesWithStream() const {
    return CollectPathList([](const AssetCache& entry) { return entry.bundleFileInfo.hasSourceStream; });
}

std::string ResourceManager::GetAllCachedAssets() const { return CollectPathList(hasAsset); }

// Without onlyInCache this includes entries that have no asset at present.
std::string ResourceManager::GetAllManualResources(bool onlyInCache) const {
    return CollectPathList(
        [=](const AssetCache& entry) { return !entry.useGC && (!onlyInCache || hasAsset(entry)); });
}

std::string ResourceManager::GetAllUseGCResources(bool onlyInCache) const {
    return CollectPathList(
        [=](const AssetCache& entry) { return entry.useGC && (!onlyInCache || hasAsset(entry)); });
}

std::string ResourceManager::GetUseGCDependencies(std::string_view path) {
    // Entries are keyed by unified paths, so the caller's spelling is unified before the lookup.
    const CacheEntry root = findEntry(StringUtility::UnifyPath(std::string(path)));
    if (!root) throw HostException("KeyNotFoundException", fmt::format("there is no entry for {}", path));
    std::string lines;
    for (const CacheEntry& entry : treeOf(root, &ResourceManager::RequireAssetCache, true))
        if (entry->useGC) lines += entry->path + '\n';
    return lines;
}

std::string ResourceManager::GetResInfoById(std::int32_t resId) const {
    // The flag turns true when an id is released before its load has finished. Such an id has no
    // top item yet, so this comes first.
    if (const auto loading = m_loadingIds.find(resId); loading != m_loadingIds.end())
        return loading->second ? "<released res>" : "<new res>";
    const auto top = m_topItems.find(resId);
    if (top == m_topItems.end()) return "<invalid resId>";
    // The id is known but the generation it points to has no item any more. That is an error,
    // unlike an unknown id, which gets a text.
    if (!top->second.item())
        throw InvalidOperationException(fmt::format(
            "{} has become garbage-collected: the id {} holds nothing", top->second.assetCache->path, resId));
    return describeTree(top->second);
}

// From copies: making a table may run a script's finaliser, which may use the manager.
int ResourceManager::GetAllManualResInfoForLua(lua_State* L) const {
    // The first result maps path and bundle id to an item, with an empty table for entries without
    // items. The second maps each id to its path and bundle id.
    lua_newtable(L);
    for (const auto& [path, entry] : std::map(m_entries)) {
        pushText(L, path);
        lua_newtable(L);
        for (const auto& [bundleId, item] : std::map(entry->items)) {
            pushItem(L, item);
            lua_rawseti(L, -2, bundleId);
        }
        lua_rawset(L, -3);
    }
    lua_newtable(L);
    for (const auto& [resId, top] : std::map(m_topItems)) {
        lua_newtable(L);
        pushText(L, top.assetCache->path);
        lua_setfield(L, -2, "path");
        lua_pushinteger(L, top.bundleId);
        lua_setfield(L, -2, "bundleId");
        lua_rawseti(L, -2, resId);
    }
    // Tells Lua that the two tables on top of the stack are the results.
    return 2;
}

std::string ResourceManager::SearchInstanceID(std::int32_t instanceId) {
    // This is more than a query: it sets the flag that ForceUseGC sets, but leaves useGC of the
    // present entries as it is.
    m_forceUseGC = true;
    for (const auto& [path, entry] : m_entries)
        if (entry->holds(instanceId)) return path;
    return "";
}

} // namespace AssetUtility
