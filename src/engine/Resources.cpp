#include "engine/Resources.h"

#include "engine/SceneNode.h"
#include "util/StringUtility.h"
#include "util/object/ReleaseLater.h"

#include <algorithm>

namespace OmbraEngine {

constinit TypeInfo Resources::Type{describeStatic("OmbraEngine.Resources")};

namespace {

// A template is used as long as somebody holds any part of it. One reference is always its owner's.
bool isUsed(const EngineObject& asset) {
    if (asset.hideFlags() & EngineObject::DontUnloadUnusedAsset) return true;
    if (&asset.type() != &SceneNode::Type) return asset.references() > 1;
    const auto held = [](const auto& part) { return part->references() > 1; };
    return std::ranges::any_of(static_cast<const SceneNode&>(asset).branch(), [&](const SceneNode* node) {
        return held(node) || std::ranges::any_of(node->components(), held);
    });
}

} // namespace

void Resources::add(std::string_view path, Loader load) {
    m_builtIn[StringUtility::UnifyPath(std::string(path))] = {std::move(load), {}};
}

EngineObject* Resources::Load(std::string_view path) {
    const auto found = m_builtIn.find(StringUtility::UnifyPath(std::string(path)));
    if (found == m_builtIn.end()) return nullptr;
    BuiltIn& entry = found->second;
    if (entry.loaded) return entry.loaded.get();
    entry.loaded = keep(entry.load());
    if (entry.loaded && !entry.loaded->name())
        entry.loaded->setName(std::string(path.substr(path.find_last_of("/\\") + 1)));
    return entry.loaded.get();
}

EngineObject* Resources::keep(Ref<EngineObject> asset) {
    if (!asset) return nullptr;
    asset->m_isAsset = true;
    m_assets.emplace_hint(m_assets.end(), asset->GetInstanceID(), asset);
    return asset.get();
}

void Resources::UnloadAsset(EngineObject* asset) {
    if (!asset) return;
    if (const auto kept = m_assets.extract(asset->GetInstanceID()))
        EngineObject::DestroyImmediate(asset, true);
}

Ref<AsyncOperation> Resources::UnloadUnusedAssets() {
    if (!m_unloading) m_unloading = make<AsyncOperation>();
    return m_unloading;
}

void Resources::unloadUnusedNow() {
    if (!m_unloading) return;
    unloading();
    std::size_t before = 0;
    do { // again, as long as one of them was the last to refer to another
        releaseNow();
        before = m_assets.size();
        std::erase_if(m_assets, [](const auto& kept) {
            const Ref<EngineObject>& asset = kept.second;
            if (!isNull(asset.get()) && isUsed(*asset)) return false;
            EngineObject::DestroyImmediate(asset.get(), true);
            return true;
        });
    } while (m_assets.size() < before);
    std::exchange(m_unloading, nullptr)->finish();
}

} // namespace OmbraEngine
