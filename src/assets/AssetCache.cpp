/*
 * Keeps what is loaded of one path and says what may be destroyed. OnAssetBundleLoaded notes a new
 * bundle under its generation number, and SetAssets, which goes by that number, must follow it.
 * The list that SetAssets fills is shared with the item of that generation, if there is one.
 * ReleaseResource ends a single generation and hands its dependencies to the caller.
 */
#include "assets/AssetCache.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/graphics/Sprite.h"
#include "util/StringUtility.h"

#include <algorithm>
#include <ranges>

using namespace OmbraEngine;

namespace AssetUtility {

EngineObject* AssetList::mainAsset() const {
    return mainIndex < all.size() && all[mainIndex] ? all[mainIndex].get() : nullptr;
}

int AssetList::destroyTemplates() {
    int count = 0;
    for (Ref<EngineObject>& asset : all) {
        // Only plain nodes, by exact type. The slot is emptied but not erased, so mainIndex still
        // points to the same asset.
        if (!asset || &asset->type() != &SceneNode::Type) continue;
        Engine::current().resources.UnloadAsset(std::exchange(asset, nullptr).get());
        ++count;
    }
    return count;
}

void AssetList::destroyAll() {
    // Emptied first, so that whoever shares the list finds nothing in it while the assets go. For
    // an atlas mainIndex is 1: of {texture, sprite} only the sprite is unloaded.
    const AssetBundle::Assets assets = std::exchange(all, {});
    for (const Ref<EngineObject>& asset : assets | std::views::drop(mainIndex))
        Engine::current().resources.UnloadAsset(asset.get());
}

ManualResItem* ManualResIndex::item() const { return assetCache->item(bundleId); }

ManualResItem* AssetCache::item(std::int32_t bundleId) {
    const auto found = items.find(bundleId);
    return found == items.end() ? nullptr : &found->second;
}

AssetCache::Cached AssetCache::GetCachedAsset() const {
    // The current generation comes first, then the oldest: with items 3 and 5 and lastBundleId 5,
    // that is 5, then 3. If neither has a living main asset, the weak reference answers, with
    // bundle id 0.
    for (const auto found : {items.find(lastBundleId), items.begin()})
        if (EngineObject* main = found == items.end() ? nullptr : found->second.assets->mainAsset())
            return {main, found->first};
    return {asset.get()};
}

EngineObject* AssetCache::GetCurrentAsset(bool requireManually) {
    if (useGC || !requireManually) return GetCachedAsset().asset;
    const ManualResItem* current = item(lastBundleId);
    return current ? current->assets->mainAsset() : nullptr;
}

bool AssetCache::holds(std::int32_t instanceId) const {
    const auto isIt = [instanceId](const auto& object) {
        return object && object->GetInstanceID() == instanceId;
    };
    const auto hasIt = [&](const auto& item) { return std::ranges::any_of(item.second.assets->all, isIt); };
    return isIt(asset) || (assetsRef && std::ranges::any_of(assetsRef->all, isIt)) ||
           std::ranges::any_of(items, hasIt);
}

std::vector<std::string> AssetCache::dependencies() const {
    std::vector<std::string> paths;
    for (const auto& dependency : header.deps) paths.push_back(StringUtility::UnifyPath(dependency.path));
    return paths;
}

void AssetCache::OnAssetBundleLoaded(const LoadedBundle& loaded, std::int32_t bundleId) {
    // Lets go of the former bundle and its list but destroys no asset: items of older generations
    // still hold theirs.
    Unload();
    assetBundle = loaded.bundle;
    header = loaded.header;
    bundleFileInfo = loaded.fileInfo;
    lastBundleId = bundleId;
}

void AssetCache::SetAssets(const AssetBundle::Assets& assets) {
    asset = nullptr;
    assetsRef = nullptr;
    if (assets.empty()) return;

    AssetList list{assets};
    const Sprite* sprite = assets[0] ? as<Sprite>(assets[0].get()) : nullptr;
    if (sprite && header.specialType == KZAssetBundleHeader::BundleSpecialType::Atlas) {
        // The texture goes in front and the main asset moves to 1: {A, B} becomes {texture, A, B}.
        list.all.insert(list.all.begin(), sprite->texture());
        list.mainIndex = 1;
    }
    asset = assets[0];
    // What was made anew belongs to the item of this generation, and goes with it.
    const ManualResItem* current = item(lastBundleId);
    assetsRef = current ? current->assets : std::make_shared<AssetList>();
    *assetsRef = std::move(list);
}

void AssetCache::UnloadAssetBundle() {
    if (const Ref<AssetBundle> bundle = std::exchange(assetBundle, nullptr)) bundle->Unload(false);
    bundleFileInfo.hasSourceStream = false;
}

void AssetCache::Unload() {
    UnloadAssetBundle();
    SetAssets({});
}

std::vector<ManualResIndex> AssetCache::ReleaseResource(std::int32_t bundleId) {
    ManualResItem* released = item(bundleId);
    if (!released || released->refCount > 0) return {};
    released->wasSkipped = isInUseByLoad(bundleId) || released->dependants > 0;
    if (released->wasSkipped) return {};
    // An older generation can be released while a newer bundle is open, and that one must stay.
    if (bundleId == lastBundleId) UnloadAssetBundle();
    // Taken out of the map before its assets are destroyed, so that no lookup finds a half-dead
    // item.
    ManualResItem item = std::move(items.extract(bundleId).mapped());
    item.assets->destroyAll();
    return std::move(item.depResIndices);
}

void AssetCache::SetUseGC() {
    useGC = true;
    items.clear();
}

} // namespace AssetUtility
