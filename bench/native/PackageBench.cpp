/*
 * Measures opening a package of 100,000 small files, finding names in it and reading entries, with
 * plain files for comparison. files() builds the package and 1000 loose copies once per process.
 * findAll serves both lookups, straight in a Package and through the layers of a PackFs, which
 * differ in the prefix of the names and the function that finds them.
 */
#include "native/PackFs.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <fmt/format.h>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

constexpr int count = 100'000;
// Number 301 gives "models/characters/set001/part00301.ombext". Packing and lookup both use it, so
// they must agree.
std::string nameOf(int i) { return fmt::format("models/characters/set{:03}/part{:05}.ombext", i % 300, i); }

// A folder with a package of many small files and, for comparison, some of them as plain files.
struct Files {
    const fs::path folder = fs::temp_directory_path() / "bench-packages";
    const std::string package = folder / "data.png";
    static constexpr int plainFiles = 1000;

    Files() {
        fs::remove_all(folder);
        fs::create_directories(folder / "loose");
        Package::create(package);
        Package data(package);
        for (int i = 0; i < count; ++i) data.add(nameOf(i), content(i), false);
        data.flush();
        // The first 1000 entries again with the same content, so that both read benchmarks handle
        // equal bytes.
        for (int i = 0; i < plainFiles; ++i) replaceFile(folder / "loose" / std::to_string(i), content(i));
    }
    ~Files() { fs::remove_all(folder); }
    // From 1000 to 3999 bytes, starting over after 3000 files.
    static std::string content(int i) { return std::string(1000 + i % 3000, static_cast<char>(i)); }
};
const Files& files() {
    static const Files made;
    return made;
}

void OpenPackage(benchmark::State& state) {
    // Fetched outside the loop, so that building the files is not timed.
    const std::string& path = files().package;
    for (auto _ : state) benchmark::DoNotOptimize(Package(path));
}

// Random names, so that neither the index nor the names stay in the processor's nearest caches.
template <class Find> void findAll(benchmark::State& state, const char* prefix, Find find) {
    std::vector<std::string> names;
    // A fixed start gives the same order in each run, and the remainder keeps each number among
    // the packed ones. The names are made before the loop, so formatting them is not timed.
    for (std::uint32_t i = 0, x = 7; i < count; ++i)
        names.push_back(prefix + nameOf((x = x * 1664525 + 1013904223) % count));
    std::size_t next = 0;
    for (auto _ : state)
        if (!find(names[next++ % count])) state.SkipWithError("not found");
}

void FindInPackage(benchmark::State& state) {
    const Package package(files().package);
    findAll(state, "", [&](const std::string& name) { return package.find(name).has_value(); });
}

void LocateThroughLayers(benchmark::State& state) {
    PackFs packs;
    // Files makes no such folder, so only layer 1 can hold the names.
    packs.initLayer(0, files().folder / "none", true);
    packs.setReadOnly(0, true);
    packs.initLayer(1, files().folder, false);
    packs.openPackage(1, "data.png", "Data");
    findAll(state, "Data/", [&](const std::string& name) { return packs.locate(name).has_value(); });
}

void StatPlainFile(benchmark::State& state) {
    // Building the path is part of the time, as it is in the two read benchmarks below.
    for (int i = 0; auto _ : state)
        benchmark::DoNotOptimize(
            fs::is_regular_file(files().folder / "loose" / std::to_string(i++ % Files::plainFiles)));
}

void ReadSmallPackedFile(benchmark::State& state) {
    PackFs packs;
    packs.initLayer(0, files().folder, false);
    packs.openPackage(0, "data.png", "data");
    // Stays within the entries that also exist as plain files.
    for (int i = 0; auto _ : state)
        benchmark::DoNotOptimize(packs.readAll("data/" + nameOf(i++ % Files::plainFiles)));
}

void ReadSmallPlainFile(benchmark::State& state) {
    for (int i = 0; auto _ : state)
        benchmark::DoNotOptimize(
            FileRange::wholeOf(files().folder / "loose" / std::to_string(i++ % Files::plainFiles)).read());
}

BENCHMARK(OpenPackage)->Unit(benchmark::kMillisecond);
BENCHMARK(FindInPackage);
BENCHMARK(LocateThroughLayers);
BENCHMARK(StatPlainFile);
BENCHMARK(ReadSmallPackedFile);
BENCHMARK(ReadSmallPlainFile);

} // namespace
