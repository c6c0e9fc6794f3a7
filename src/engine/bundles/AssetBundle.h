#pragma once

#include "engine/AsyncOperation.h"
#include "engine/EngineObject.h"
#include "engine/Routine.h"

#include <iosfwd>
#include <unordered_map>

namespace OmbraEngine {

class AssetBundleCreateRequest;
class AssetBundleRequest;
class AssetMaker;
class BundleData;

// Saved assets that were opened (docs/bundles.md). It only observes what it has made: Resources keeps that
// until a sweep finds it unused. A bundle that nobody holds unloads itself, and its objects stay.
class AssetBundle final : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    using Assets = std::vector<Ref<EngineObject>>;

    // The data begins where the stream stands, in a file or in memory, and the bundle goes on reading it
    // until it is unloaded. Bad data is an exception, or the failure of the request. Without a name, the log
    // calls it by its file.
    static Ref<AssetBundle> LoadFromStream(std::shared_ptr<std::istream> stream, std::string file = {});
    static Ref<AssetBundleCreateRequest> LoadFromStreamAsync(std::shared_ptr<std::istream> stream,
                                                             std::string file = {});

    // In the order of the text: those that live, the others made anew, and null for one of an unknown class.
    // None at all when a file can't be read; the log says why.
    Assets LoadAllAssets();
    Ref<AssetBundleRequest> LoadAllAssetsAsync(bool makesAtOnce = false); // or when they are asked for

    // What has that word, "bark", here, or "wood/bark" in the loaded bundle of that name; null without one.
    // Of several with one name, those that it depends on come first.
    EngineObject* find(std::string_view reference);
    std::vector<Weak<AssetBundle>> dependencies; // whoever has loaded them says which they are

    void Unload(bool unloadAllLoadedObjects);

    AssetBundle(const AssetBundle&) = delete;
    AssetBundle& operator=(const AssetBundle&) = delete;
    ~AssetBundle() override;

protected:
    void die() override;

private:
    friend class AssetMaker;

    AssetBundle(std::shared_ptr<const BundleData> data, std::string file);
    static Routine open(Ref<AssetBundleCreateRequest> request, std::shared_ptr<std::istream> stream,
                        std::string file);
    Assets makeMissing(AssetMaker& maker);
    bool giveWord(std::string_view word, EngineObject& object); // false when it is taken
    AssetBundle* nearestDependency(std::string_view name) const;
    EngineObject* findWord(std::string_view word);

    std::shared_ptr<const BundleData> m_data;
    std::string m_title; // for the log
    std::vector<Weak<EngineObject>> m_assets;
    std::unordered_map<std::string_view, Weak<EngineObject>> m_words; // they lie in its text
    bool m_isMaking = false;
};

// Both requests read, parse and decode on a worker, and are done in the next frame at the earliest.
class AssetBundleCreateRequest final : public AsyncOperation {
public:
    Ref<AssetBundle> assetBundle;
    std::string failure; // why there is none
};

class AssetBundleRequest final : public AsyncOperation {
public:
    // Called once, when the request is done. None when the bundle was unloaded meanwhile. Unless they were
    // made at once, this takes its time, so whoever has many requests spreads it over the frames.
    std::function<AssetBundle::Assets()> makeAssets;
};

} // namespace OmbraEngine
