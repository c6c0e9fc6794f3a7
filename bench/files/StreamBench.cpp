/*
 * Compares reading the same 256 MB from a package and from a plain file, in pieces and as a whole.
 * files() writes both copies once per process and mounts the package, after which each benchmark
 * uses either the plain path or "data/large". readAll drives the piecewise reads and passes each
 * its offset; the stream readers use that only to notice the start of a pass and rewind.
 */
#include "files/AFileStream.h"
#include "files/AFileWrapper.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>

using namespace OrvelMobile;
namespace fs = std::filesystem;

namespace {

// The same bytes stored in a package, and as a plain file.
struct Files {
    static constexpr std::int64_t size = 256 << 20;
    const fs::path folder = fs::temp_directory_path() / "bench-streams";
    const std::string plain = folder / "plain";

    Files() {
        // Clears what an interrupted run may have left behind.
        fs::remove_all(folder);
        fs::create_directories(folder);
        std::string content(size, '\0');
        // A generator with a fixed start, so the bytes are the same in each run. The top byte is
        // taken because the low bits of such a sequence repeat after few steps.
        for (std::uint32_t x = 1; char& c : content)
            c = static_cast<char>((x = x * 1664525 + 1013904223) >> 24);
        replaceFile(plain, content);
        Package::create(folder / "data.png");
        Package package(folder / "data.png");
        package.add("before", "some bytes, so that the content starts anywhere");
        package.add("large", content, false);
        package.flush();
        AFileWrapper::af_InitPackageLayer(0, folder, false);
        AFileWrapper::af_OpenFilePackage(0, "data.png", "data");
    }
    ~Files() { fs::remove_all(folder); }
};
const Files& files() {
    // Built on the first call and removed when the process ends.
    static const Files made;
    return made;
}

// The argument is the size of one read.
template <class Read> void readAll(benchmark::State& state, Read read) {
    std::vector<char> buffer(state.range(0));
    // Each read fills the whole buffer, so the argument must divide 256 MB evenly. At 64 KB a pass
    // makes 4096 reads.
    for (auto _ : state)
        for (std::int64_t left = Files::size; left > 0; left -= state.range(0))
            read(buffer.data(), buffer.size(), Files::size - left);
    state.SetBytesProcessed(state.iterations() * Files::size);
}

void PlainRead(benchmark::State& state) {
    const File file(files().plain);
    readAll(state, [&](char* to, std::size_t count, std::int64_t at) { file.read(to, count, at); });
}

void PackageStream(benchmark::State& state) {
    // Called for its effect: the package must be mounted before the stream is opened.
    files();
    const auto stream = AFileStream::Open("data/large");
    readAll(state, [&](char* to, std::size_t count, std::int64_t at) {
        // The stream outlives the pass and stands at its end, so the next pass must go back first.
        if (at == 0) stream->seekg(0);
        stream->read(to, static_cast<std::streamsize>(count));
    });
}

void StandardFileStream(benchmark::State& state) {
    std::ifstream stream(files().plain, std::ios::binary);
    readAll(state, [&](char* to, std::size_t count, std::int64_t at) {
        if (at == 0) stream.seekg(0);
        stream.read(to, static_cast<std::streamsize>(count));
    });
}

void PlainFileWhole(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(FileRange::wholeOf(files().plain).read());
    state.SetBytesProcessed(state.iterations() * Files::size);
}

void PackedFileWhole(benchmark::State& state) {
    files();
    for (auto _ : state) benchmark::DoNotOptimize(AFileWrapper::af_ReadAllBytes("data/large"));
    state.SetBytesProcessed(state.iterations() * Files::size);
}

BENCHMARK(PlainRead)->Arg(64 << 10)->Arg(1 << 20)->Unit(benchmark::kMillisecond);
// Reads of 16 bytes make over 16 million calls a pass, which shows the cost of a call rather than
// of the data.
BENCHMARK(PackageStream)->Arg(64 << 10)->Arg(1 << 20)->Arg(16)->Unit(benchmark::kMillisecond);
BENCHMARK(StandardFileStream)->Arg(64 << 10)->Arg(1 << 20)->Arg(16)->Unit(benchmark::kMillisecond);
BENCHMARK(PlainFileWhole)->Unit(benchmark::kMillisecond);
BENCHMARK(PackedFileWhole)->Unit(benchmark::kMillisecond);

} // namespace
