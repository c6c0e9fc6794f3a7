#include "assets/BundlePacking.h"
#include "assets/ResourceManager.h"
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/TextAsset.h"
#include "engine/bundles/BundleData.h"
#include "engine/bundles/Bundles.h"
#include "files/AFileWrapper.h"
#include "host/StopGameCleaner.h"
#include "util/object/ReleaseLater.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <sstream>
#include <unistd.h>

using namespace AssetUtility;
using namespace OmbraEngine;
namespace fs = std::filesystem;

namespace {

struct Game {
    Engine engine;
    const fs::path folder = fs::temp_directory_path() / ("bench-bundles-" + std::to_string(::getpid()));

    Game() {
        fs::create_directories(folder);
        AFileWrapper::af_InitPackageLayer(0, folder, true);
        enginePart<Bundles>().classes =
            StoredClasses(std::array{&SceneNode::Type, &Transform::Type, &TextAsset::Type});
    }
    ~Game() {
        StopGameCleaner::ClearAll();
        fs::remove_all(folder);
    }

    void write(const std::string& assets, const std::string& content = {}) const {
        const std::string packed = packBundle("<bundle>" + assets + "</bundle>",
                                              enginePart<Bundles>().classes, [&](auto&) { return content; });
        OrvelMobile::replaceFile(folder / "bundle", packed);
    }
    void writeContent(std::int64_t size) const {
        write("<asset class='TextAsset' bytes='large'/>", std::string(size, 'x'));
    }

    // Loads it, and gives it back.
    void load(benchmark::State& state, bool timesRelease) {
        for (auto _ : state) {
            if (!ResourceManager::Instance().LoadResource("bundle").asset)
                state.SkipWithError("it did not load");
            if (!timesRelease) state.PauseTiming();
            ResourceManager::Instance().UnloadAllResources();
            engine.resources.UnloadUnusedAssets();
            engine.resources.unloadUnusedNow();
            releaseNow();
            if (!timesRelease) state.ResumeTiming();
        }
    }
};

// Into fresh memory that nobody has cleared: the least that any load must do.
void PlainRead(benchmark::State& state) {
    const Game game;
    game.writeContent(state.range(0));
    for (auto _ : state) {
        const auto bytes = std::make_unique_for_overwrite<char[]>(state.range(0));
        benchmark::DoNotOptimize(
            OrvelMobile::File(game.folder / "bundle").read(bytes.get(), state.range(0), 0));
    }
    state.SetBytesProcessed(state.iterations() * state.range(0));
}

void LargeContent(benchmark::State& state) {
    Game game;
    game.writeContent(state.range(0));
    game.load(state, true);
    state.SetBytesProcessed(state.iterations() * state.range(0));
}

// Branches of ten nodes below one root.
void TemplateOfNodes(benchmark::State& state) {
    Game game;
    std::string nodes;
    for (std::int64_t i = 0; i < state.range(0); ++i) {
        nodes += "<child name='node' as='n" + std::to_string(i) +
                 "'><component class='Transform' localPosition='1 2 3'/>";
        nodes += i % 10 == 0 ? "" : i % 10 == 9 ? "</child></child>" : "</child>";
    }
    game.write("<asset class='SceneNode'>" + nodes + "</asset>");
    game.load(state, false);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

// So many bundles are held at once, and then released.
void ManyBundles(benchmark::State& state) {
    Game game;
    ResourceManager& manager = ResourceManager::Instance();
    manager.source.load = [](const std::string& path) {
        const std::string data = BundleData::pack(
            "<bundle name='" + path + "'><asset class='TextAsset'/></bundle>", StoredClasses(), {});
        return LoadedBundle{AssetBundle::LoadFromStream(std::make_shared<std::istringstream>(data))};
    };
    TaskQueue::Instance().setTaskTimeLimit(1000);
    for (auto _ : state) {
        std::vector<std::int32_t> ids;
        for (std::int64_t i = 0; i < state.range(0); ++i)
            ids.push_back(manager.LoadResourceManually(std::to_string(i)).resId);
        for (const std::int32_t id : ids) manager.AsyncReleaseResourceManually(id);
        while (manager.IsResourceInCache("0")) TaskQueue::Instance().Update();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

BENCHMARK(PlainRead)->Arg(8 << 20)->Arg(128 << 20)->Unit(benchmark::kMillisecond);
BENCHMARK(LargeContent)->Arg(8 << 20)->Arg(128 << 20)->Unit(benchmark::kMillisecond);
BENCHMARK(TemplateOfNodes)->Arg(1'000)->Arg(100'000)->Unit(benchmark::kMillisecond);
BENCHMARK(ManyBundles)->Arg(1'000)->Arg(20'000)->Unit(benchmark::kMillisecond);

} // namespace
