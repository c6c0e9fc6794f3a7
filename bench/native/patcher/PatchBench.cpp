#include "native/patcher/ResourceFolder.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <unistd.h>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

// A pack of so many contents of one size, in a folder of its own.
struct Pack {
    const fs::path folder = fs::temp_directory_path() / fmt::format("bench-patch-{}", getpid());
    const std::string file = folder / "pack";

    Pack(std::int64_t count, std::int64_t size) {
        fs::create_directories(folder);
        Package::create(file);
        Package pack(file);
        for (std::int64_t i = 0; i < count; ++i)
            pack.add(fmt::format("{}/set{}/{}.bin", i % 2 ? "models" : "data", i % 300, i),
                     std::string(size, static_cast<char>(i)), false);
        pack.flush();
    }
    ~Pack() { fs::remove_all(folder); }
};

// Applying a pack, and in the last number's cases also checking it before. Without the check large contents
// should reach half the speed of the copy below, and ten times as many small ones take at most fifteen times
// as long.
void ApplyPack(benchmark::State& state) {
    const Pack pack(state.range(0), state.range(1));
    const bool countsCheck = state.range(2);
    const auto ignore = [](double) {};
    for (auto _ : state) {
        state.PauseTiming();
        fs::remove_all(pack.folder / "assets");
        ResourceFolder resources(pack.folder / "assets");
        resources.prepare({0, false}, ignore);
        fs::create_hard_link(pack.file, pack.folder / "0_1.pack");
        if (countsCheck) state.ResumeTiming();
        resources.take(pack.folder / "0_1.pack", ignore);
        if (!countsCheck) state.ResumeTiming();
        resources.applyTakenPack(ignore);
    }
    state.SetBytesProcessed(state.iterations() * state.range(0) * state.range(1));
}
BENCHMARK(ApplyPack)
    ->ArgNames({"contents", "size", "check"})
    ->Args({16, 16 << 20, false})
    ->Args({16, 16 << 20, true})
    ->Args({10'000, 500, false})
    ->Args({100'000, 500, false})
    ->Args({100'000, 500, true})
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

void CopyAndSync(benchmark::State& state) {
    const Pack pack(state.range(0), state.range(1));
    for (auto _ : state) {
        fs::copy_file(pack.file, pack.folder / "copy");
        File(pack.folder / "copy", File::Mode::Write).sync();
        state.PauseTiming();
        fs::remove(pack.folder / "copy");
        state.ResumeTiming();
    }
    state.SetBytesProcessed(state.iterations() * state.range(0) * state.range(1));
}
BENCHMARK(CopyAndSync)->Args({16, 16 << 20})->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
