/*
 * Opens bundles, makes their assets and resolves references between them. A stream becomes a
 * BundleData, at once or on a worker, and a bundle with a name then enters the table of loaded
 * ones. Both ways of loading end in makeMissing, which keeps what still lives and lets an
 * AssetMaker make the rest; the maker calls back into giveWord and find. Workers parse and decode,
 * but engine objects are made outside them. Assets are held weakly, so a swept one can be made
 * again until the bundle is unloaded.
 */
#include "engine/bundles/AssetBundle.h"

#include "engine/Engine.h"
#include "engine/bundles/AssetMaker.h"
#include "engine/bundles/Bundles.h"

#include <future>
#include <ranges>
#include <unordered_set>

namespace OmbraEngine {

constinit TypeInfo AssetBundle::Type{describe<AssetBundle, EngineObject>("OmbraEngine.AssetBundle")};

namespace {

// A packaged_task can only be moved, so a shared pointer makes the closure copyable. What the work
// throws is kept in the future and thrown again by get().
template <class Work> auto onWorker(Work work) {
    const auto task = std::make_shared<std::packaged_task<decltype(work())()>>(std::move(work));
    enginePart<Bundles>().worker.AddTask([task] { (*task)(); });
    return task->get_future();
}

// Polls once a frame and so never blocks. The future is taken by pointer and must outlive the
// wait: both callers keep it in their own coroutine.
template <class Result> Routine waitFor(const std::future<Result>* result) {
    do co_await nextFrame();
    while (result->wait_for(std::chrono::seconds(0)) != std::future_status::ready);
}

Routine finishWith(Ref<AssetBundleRequest> request, std::shared_ptr<std::future<DecodedContents>> contents,
                   bool makesAtOnce) {
    co_await waitFor(contents.get());
    request->finish();
    if (makesAtOnce) request->makeAssets = [assets = request->makeAssets()] { return assets; };
}

std::future<std::shared_ptr<const BundleData>> parseOnWorker(std::shared_ptr<std::istream> stream) {
    return onWorker([stream]() mutable { return std::make_shared<const BundleData>(std::move(stream)); });
}

std::future<DecodedContents> decodeOnWorker(std::shared_ptr<const BundleData> data,
                                            const std::vector<Weak<EngineObject>>& living) {
    std::vector<pugi::xml_node> missing;
    // Walks the weak pointers beside the elements, one for each <asset> in the same order. This
    // happens before the worker starts, which then gets only XML nodes and the data that keeps
    // them valid.
    for (auto asset = living.begin(); const pugi::xml_node element : data->root().children("asset"))
        if (!*asset++) missing.push_back(element);

    return onWorker([data, missing, classes = enginePart<Bundles>().classes] {
        DecodedContents decoded;
        for (const pugi::xml_node asset : missing) {
            for (const auto& [file, decode] : BundleText::contentsOf(asset, classes)) {
                try {
                    decoded.emplace(file, decode(data->readFile(file.value())));
                } catch (const std::exception&) { // it fails again when its field asks, and is reported there
                }
            }
        }
        return decoded;
    });
}

} // namespace

AssetBundle::AssetBundle(std::shared_ptr<const BundleData> data, std::string file) : m_data(std::move(data)) {
    const std::string name = m_data->root().attribute("name").value();
    m_title = name.empty() ? std::move(file) : name;
    setName(name);
    for (const pugi::xml_node element : m_data->root()) {
        if (const std::string tag = element.name(); tag == "asset")
            m_assets.emplace_back();
        else if (tag != "depends")
            Log::warning("bundle \"" + m_title + "\": there is no element <" + tag + ">");
    }

    if (name.empty()) return; // no reference can lead here
    auto& loaded = enginePart<Bundles>().loaded;
    // Entries of this name whose bundle is gone are dropped here, so loading the same bundle again
    // and again doesn't pile them up.
    for (auto [at, end] = loaded.equal_range(name); at != end;)
        at = at->second ? std::next(at) : loaded.erase(at);
    loaded.emplace(name, this);
}

AssetBundle::~AssetBundle() = default;

Ref<AssetBundle> AssetBundle::LoadFromStream(std::shared_ptr<std::istream> stream, std::string file) {
    return new AssetBundle(std::make_shared<const BundleData>(std::move(stream)), std::move(file));
}

Ref<AssetBundleCreateRequest> AssetBundle::LoadFromStreamAsync(std::shared_ptr<std::istream> stream,
                                                               std::string file) {
    const auto request = make<AssetBundleCreateRequest>();
    Engine::current().routines.Start(nullptr, open(request, std::move(stream), std::move(file)));
    return request;
}

Routine AssetBundle::open(Ref<AssetBundleCreateRequest> request, std::shared_ptr<std::istream> stream,
                          std::string file) {
    auto data = parseOnWorker(std::move(stream));
    co_await waitFor(&data);
    // get() throws here what went wrong on the worker, so bad data ends as the request's failure,
    // and the request finishes either way.
    try {
        request->assetBundle = new AssetBundle(data.get(), std::move(file));
    } catch (const std::exception& failure) {
        request->failure = failure.what();
    }
    request->finish();
}

AssetBundle::Assets AssetBundle::LoadAllAssets() {
    checkAlive();
    AssetMaker maker(*this, *m_data, enginePart<Bundles>().classes, {});
    return makeMissing(maker);
}

Ref<AssetBundleRequest> AssetBundle::LoadAllAssetsAsync(bool makesAtOnce) {
    checkAlive();
    const auto contents = std::make_shared<std::future<DecodedContents>>(decodeOnWorker(m_data, m_assets));
    const auto request = make<AssetBundleRequest>();
    // A future gives its result only once, hence makeAssets may be called only once. What was
    // swept since the request began has no decoded content, and the maker reads it from the
    // bundle.
    request->makeAssets = [bundle = Ref(this), contents] {
        if (!bundle) return Assets();
        AssetMaker maker(*bundle, *bundle->m_data, enginePart<Bundles>().classes, contents->get());
        return bundle->makeMissing(maker);
    };
    Engine::current().routines.Start(nullptr, finishWith(request, contents, makesAtOnce));
    return request;
}

AssetBundle::Assets AssetBundle::makeMissing(AssetMaker& maker) {
    // What is told of its loading may unload the bundle.
    const std::shared_ptr<const BundleData> data = m_data;
    Assets assets;
    // While this is set, findWord doesn't start another load of this bundle for a word whose
    // object is gone.
    m_isMaking = true;
    try {
        for (const pugi::xml_node element : data->root().children("asset")) {
            // Each round adds one entry, null or not, so the size is the index of the current
            // element.
            EngineObject* living = m_assets[assets.size()].get();
            assets.push_back(living ? living : maker.make(element));
        }
        maker.fill();
    } catch (const std::exception& failure) {
        Log::exception(failure, "in the bundle " + m_title);
        // m_assets is still unchanged, so an empty entry marks what was made just now. If the
        // second of three assets lived before, the first and third are destroyed and the second
        // stays.
        for (std::size_t i = 0; i < assets.size(); ++i)
            if (!m_assets[i]) DestroyImmediate(assets[i].get());
        assets.clear();
    }
    m_isMaking = false;
    for (std::size_t i = 0; i < assets.size(); ++i)
        if (!m_assets[i]) m_assets[i] = Engine::current().resources.keep(assets[i]);
    return assets;
}

// The first living holder keeps a word. An entry whose object was swept is taken over, so old
// references lead to the new object.
bool AssetBundle::giveWord(std::string_view word, EngineObject& object) {
    Weak<EngineObject>& holder = m_words[word];
    if (holder) return false;
    holder = &object;
    return true;
}

EngineObject* AssetBundle::find(std::string_view reference) {
    // The last slash divides, so "a/b/bark" is the word "bark" in the bundle "a/b".
    const std::size_t slash = reference.rfind('/');
    if (slash == reference.npos) return findWord(reference);
    const std::string_view wanted = reference.substr(0, slash), word = reference.substr(slash + 1);
    const auto& loaded = enginePart<Bundles>().loaded;
    if (AssetBundle* dependency = loaded.count(wanted) > 1 ? nearestDependency(wanted) : nullptr)
        if (EngineObject* found = dependency->findWord(word)) return found;
    const auto [first, end] = loaded.equal_range(wanted);
    for (const auto& [name, bundle] : std::ranges::subrange(first, end))
        if (EngineObject* found = bundle ? bundle->findWord(word) : nullptr) return found;
    return nullptr;
}

// Searches breadth first, so a direct dependency wins over an indirect one. `seen` ends circles,
// and since it begins with this bundle, the bundle never finds itself. `reached` grows during the
// loop, hence the index.
AssetBundle* AssetBundle::nearestDependency(std::string_view name) const {
    std::vector<const AssetBundle*> reached{this};
    std::unordered_set<const AssetBundle*> seen{this};
    for (std::size_t i = 0; i < reached.size(); ++i) {
        for (const Weak<AssetBundle>& dependency : reached[i]->dependencies) {
            if (!dependency || !seen.insert(dependency.get()).second) continue;
            if (dependency->name() == name) return dependency.get();
            reached.push_back(dependency.get());
        }
    }
    return nullptr;
}

// What has been swept is made anew when another bundle asks for it.
EngineObject* AssetBundle::findWord(std::string_view word) {
    auto found = m_words.find(word);
    // Only a word that was given before can trigger a load; one that is unknown stays null. The
    // second lookup is needed because loading can change the map.
    if (found != m_words.end() && !found->second && !m_isMaking) {
        LoadAllAssets();
        found = m_words.find(word);
    }
    return found == m_words.end() ? nullptr : found->second.get();
}

void AssetBundle::Unload(bool unloadAllLoadedObjects) {
    if (destroyed()) return;
    if (unloadAllLoadedObjects)
        for (const Weak<EngineObject>& asset : m_assets) Engine::current().resources.UnloadAsset(asset.get());
    die();
}

void AssetBundle::die() {
    // The keys are views into the text that m_data holds, so they have to go first.
    m_words.clear();
    m_data = nullptr;
    EngineObject::die();
}

} // namespace OmbraEngine
