/*
 * Times writing 100,000 records to a file through BinaryWriter, against the same fields through
 * fwrite.
 */
#include "net/BinaryIO.h"

#include <cstdio>
#include <filesystem>

#include <benchmark/benchmark.h>

namespace {

constexpr int recordCount = 100'000;
const std::string recordFile = std::filesystem::temp_directory_path() / "record_bench.dat";
// Its length is also written as the number 100 in both benchmarks, so they must change together.
const std::vector<std::uint8_t> recordBody(100, 'x');

// A tag, a protocol and its time, as scripts record them.
void record(benchmark::State& state) {
    constexpr auto bytes = KORV::numberToBytes<std::endian::little, std::int32_t>;
    for (auto _ : state) {
        // Made anew in each iteration, so opening and closing the file are part of the time.
        BinaryWriter writer(recordFile);
        for (int i = 0; i < recordCount; ++i) {
            writer.Write(1);
            writer.WriteBytes({bytes(34), bytes(100), recordBody});
            writer.Write(0.5f);
        }
    }
    std::filesystem::remove(recordFile);
}

// The yardstick: the same fields through the C library's buffer.
void bufferedWrite(benchmark::State& state) {
    for (auto _ : state) {
        // This mode empties the file, so it does not grow from one iteration to the next.
        std::FILE* file = std::fopen(recordFile.c_str(), "wb");
        for (int i = 0; i < recordCount; ++i) {
            const float time = 0.5f;
            // With the body and the time this makes 116 bytes a record, or 11.6 MB a pass.
            for (const std::int32_t field : {1, 34, 100}) std::fwrite(&field, sizeof field, 1, file);
            std::fwrite(recordBody.data(), 1, recordBody.size(), file);
            std::fwrite(&time, sizeof time, 1, file);
        }
        // Inside the loop, since it writes out what the buffer still holds.
        std::fclose(file);
    }
    std::filesystem::remove(recordFile);
}

BENCHMARK(record)->Unit(benchmark::kMillisecond);
BENCHMARK(bufferedWrite)->Unit(benchmark::kMillisecond);

} // namespace
