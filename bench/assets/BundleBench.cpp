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

#include <algorithm>
#include <chrono>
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

    // Gives the size of the file.
    std::int64_t write(const std::string& assets, const std::string& content = {}) const {
        const std::string packed = packBundle("<bundle>" + assets + "</bundle>",
                                              enginePart<Bundles>().classes, [&](auto&) { return content; });
        OrvelMobile::replaceFile(folder / "bundle", packed);
        return std::ssize(packed);
    }

    static void load(benchmark::State& state, std::string_view path = "bundle") {
        if (!ResourceManager::Instance().LoadResource(path).asset) state.SkipWithError("it did not load");
    }
    void release() {
        ResourceManager::Instance().UnloadAllResources();
        engine.resources.UnloadUnusedAssets();
        engine.resources.unloadUnusedNow();
        releaseNow();
    }
};

double secondsOf(auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Beside the least that any load must do: one read of those bytes into memory that nobody has cleared. The
// two take turns: what the processor's shared cache holds changes their speed by a factor of three from one
// second to the next. "ofPlainRead" is the median of the turns; the time is that of the load and its release.
void LargeContent(benchmark::State& state) {
    Game game;
    const std::int64_t size = state.range(0);
    const std::int64_t offset =
        game.write("<asset class='TextAsset' bytes='large'/>", std::string(size, 'x')) - size;
    std::vector<double> ratios;
    for (auto _ : state) {
        const double plain = secondsOf([&] {
            const auto bytes = std::make_unique_for_overwrite<char[]>(size);
            benchmark::DoNotOptimize(
                OrvelMobile::File(game.folder / "bundle").read(bytes.get(), size, offset));
        });
        const double loaded = secondsOf([&] { game.load(state), game.release(); });
        state.SetIterationTime(loaded);
        ratios.push_back(plain / loaded);
    }
    std::ranges::sort(ratios);
    if (!ratios.empty()) state.counters["ofPlainRead"] = ratios[ratios.size() / 2];
    state.SetBytesProcessed(state.iterations() * size);
}

// Branches of ten nodes below one root, in so many bundles that are held at once. One small template stays in
// the processor's cache; a hundred of them need as much memory as the large one.
void TemplateOfNodes(benchmark::State& state) {
    Game game;
    std::string nodes;
    for (std::int64_t i = 0; i < state.range(0); ++i) {
        nodes += "<child name='node' as='n" + std::to_string(i) +
                 "'><component class='Transform' localPosition='1 2 3'/>";
        nodes += i % 10 == 0 ? "" : i % 10 == 9 ? "</child></child>" : "</child>";
    }
    game.write("<asset class='SceneNode'>" + nodes + "</asset>");
    std::vector<std::string> copies;
    while (std::ssize(copies) < state.range(1))
        fs::copy(game.folder / "bundle", game.folder / copies.emplace_back(std::to_string(copies.size())));
    for (auto _ : state) {
        for (const std::string& copy : copies) game.load(state, copy);
        state.PauseTiming();
        game.release();
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0) * state.range(1));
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
        while (manager.IsResourceInCache("0")) TaskQueue::Instance().Update(0);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

BENCHMARK(LargeContent)
    ->Arg(8 << 20)
    ->Arg(24 << 20)
    ->Arg(128 << 20)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(TemplateOfNodes)
    ->Args({1'000, 1})
    ->Args({1'000, 100})
    ->Args({100'000, 1})
    ->Unit(benchmark::kMillisecond);
BENCHMARK(ManyBundles)->Arg(1'000)->Arg(20'000)->Unit(benchmark::kMillisecond);

} // namespace
