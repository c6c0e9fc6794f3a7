/*
 * Loads pictures by path through a pair of loader objects, and keeps each load's id with the half
 * that can release it. A shared token decides whether an answer still counts: callbacks observe it
 * weakly, so dropping it silences all pending loads at once, while their ids stay held until
 * releaseAll.
 */
#include "ui/text/LoadedPictures.h"

#include "assets/ResourceManager.h"

namespace OmbraEngine::UI {

constinit TypeInfo ResourceLoadFunc::Type{
    describe<ResourceLoadFunc, Object>("OmbraEngine.UI.HyperText+ResourceLoadFunc")};
constinit TypeInfo ResourceUnloadFunc::Type{
    describe<ResourceUnloadFunc, Object>("OmbraEngine.UI.HyperText+ResourceUnloadFunc")};

// It keeps to that one manager: the next game's gives the same ids to other loads.
PictureLoader PictureLoader::ofResourceManager() {
    const Ref manager = &AssetUtility::ResourceManager::Instance();
    PictureLoader loader{make<ResourceLoadFunc>(), make<ResourceUnloadFunc>()};
    loader.load->call = [manager](std::string_view path, ResourceLoadFunc::Completion completion) {
        return manager->AsyncLoadResourceManually(path, {}, std::move(completion));
    };
    loader.unload->call = [manager](std::int32_t resId) { manager->AsyncReleaseResourceManually(resId); };
    return loader;
}

void LoadedPictures::load(const PictureLoader& loader, std::string_view path,
                          std::function<void(EngineObject&)> arrived) {
    if (!loader.load) return;
    // Loads share one token until ignorePending drops it. A later load makes a new one, so answers
    // to the earlier loads stay silent.
    if (!m_waiting) m_waiting = std::make_shared<char>();
    const auto completion = [waiting = std::weak_ptr(m_waiting),
                             arrived = std::move(arrived)](std::int32_t, EngineObject* asset) {
        if (!waiting.expired() && !isNull(asset)) arrived(*asset);
    };
    const std::int32_t resId = loader.load->call(path, completion);
    if (loader.unload) m_held.push_back({resId, loader.unload});
}

void LoadedPictures::releaseAll() {
    ignorePending();
    // The list is emptied before the first call, so an unload that leads back here finds nothing
    // to release twice.
    for (const Held& held : std::exchange(m_held, {})) held.unload->call(held.resId);
}

} // namespace OmbraEngine::UI
