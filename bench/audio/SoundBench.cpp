/*
 * Times the lookup of sound events and the frames of a game with 10,000 attached sounds.
 * GameWithSounds writes a set of small bank files and an info file that lists them, then has the
 * sound manager read that list. The benchmarks take their event paths from it and pass their work
 * to measure, which runs the timed loop and reports the allocations of all iterations together.
 */
#include "tests/support/Allocations.h"

#include "audio/FMODResourceManager.h"
#include "audio/FMODSoundInstanceManager.h"
#include "engine/Engine.h"
#include "host/StopGameCleaner.h"
#include "native/PackFs.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <filesystem>
#include <fstream>

#include <unistd.h>

using namespace FMODHelper;

namespace {

// An engine with 10,000 loops in 100 banks.
struct GameWithSounds {
    GameWithSounds() {
        std::filesystem::create_directories(folder);
        std::string info =
            "<sounds masterBankPath='master'><bankInfo bankPath='master' filePath='master.bank'/>"
            "<bankInfo bankPath='master.strings' filePath='master.bank'/>";
        write("master.bank", "<bank strings='1'/>");
        for (int bank = 0; bank < 100; ++bank) {
            // The element stays open here and is closed after the inner loop. Bank 3, for example,
            // is the file 3.bank with the events event:/ambience/region3/sound0 to sound99.
            info += fmt::format("<bankInfo bankPath='bank:/{0}' filePath='{0}.bank'><eventInfoList>", bank);
            std::string events;
            for (int event = 0; event < 100; ++event) {
                paths.push_back(fmt::format("event:/ambience/region{}/sound{}", bank, event));
                info += fmt::format("<eventInfo eventPath='{}'/>", paths.back());
                events += fmt::format("<event path='{}' length='4000' loop='1'/>", paths.back());
            }
            info += "</eventInfoList></bankInfo>";
            write(fmt::format("{}.bank", bank), "<bank>" + events + "</bank>");
        }
        write("info.xml", info + "</sounds>");
        // The layer and the manager come last, because they need the folder with its finished
        // files.
        OrvelMobile::PackFs::shared().initLayer(0, folder, true);
        FMODResourceManager::InitByInfoFilePath("info.xml", true);
    }
    ~GameWithSounds() {
        // Runs while the engine still exists, as members are destroyed only after this body; the
        // files go last.
        StopGameCleaner::ClearAll();
        std::filesystem::remove_all(folder);
    }

    // The stream is a temporary, so the file is closed and complete when write returns.
    void write(const std::string& file, std::string_view text) const { std::ofstream(folder / file) << text; }
    void frame() { engine.Step(0.016f); }

    // The process id keeps two runs at the same time out of each other's files.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("sounds_" + std::to_string(::getpid()));
    OmbraEngine::Engine engine;
    std::vector<std::string> paths;
};

template <class Step> void measure(benchmark::State& state, Step step) {
    const std::size_t before = allocations;
    for (auto _ : state) step();
    // Taken before the counters are touched, because adding one may allocate.
    const std::size_t count = allocations - before;
    state.counters["allocations"] = static_cast<double>(count);
}

template <class Find> void findEachInTurn(benchmark::State& state, const GameWithSounds& game, Find find) {
    std::size_t next = 0;
    measure(state, [&] {
        // Goes through the banks in order and starts again after 10,000 paths, so both lookups see
        // the same sequence.
        if (!find(game.paths[next++ % game.paths.size()])) state.SkipWithError("an event wasn't found");
    });
}

// What LoadEvent is compared with: it may take ten times as long.
void bareLookUp(benchmark::State& state) {
    const GameWithSounds game;
    std::unordered_map<std::string, int> map;
    for (const std::string& path : game.paths) map[path] = 1;
    findEachInTurn(state, game, [&](const std::string& path) { return map.contains(path); });
}

void loadEvent(benchmark::State& state) {
    const GameWithSounds game;
    findEachInTurn(state, game, &FMODResourceManager::LoadEvent);
}

void frameWithAttachedSounds(benchmark::State& state) {
    GameWithSounds game;
    // A static setting that outlives the game, which is why each run sets it anew.
    FMODSoundInstanceManager::UpdateInterval = static_cast<std::int32_t>(state.range(0));
    for (const std::string& path : game.paths) {
        const Ref<FMODSoundInstance> sound = FMODSoundInstance::Create(path);
        sound->Start();
        sound->AttachToSceneNode(OmbraEngine::SceneNode::Create());
    }
    for (int i = 0; i < 2; ++i) game.frame(); // the new components start
    measure(state, [&] { game.frame(); });
}

BENCHMARK(bareLookUp);
BENCHMARK(loadEvent);
BENCHMARK(frameWithAttachedSounds)->Arg(0)->Arg(1)->Arg(10);

} // namespace
