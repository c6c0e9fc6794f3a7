/*
 * Times encoding one minute of speech to AMR through AudioCode_Compress, against a loop that calls
 * the opencore encoder directly.
 */
#include "native/codec/VoiceCodec.h"
#include "tests/support/Speech.h"

#include <benchmark/benchmark.h>
#include <opencore-amrnb/interf_enc.h>

using namespace OrvelMobile;

namespace {

// 480,000 samples, made once and shared by both benchmarks.
const std::vector<float> minute = spoken(60 * 8000, 8000);

void EncodeAMinuteOfAmr(benchmark::State& state) {
    for (auto _ : state) {
        std::vector<std::uint8_t> data(AudioCode_CalcCompressSize(minute.size(), MR795));
        benchmark::DoNotOptimize(AudioCode_Compress(minute, data, MR795));
    }
}
BENCHMARK(EncodeAMinuteOfAmr)->Unit(benchmark::kMillisecond);

// For comparison.
void TheLibrarysBareLoop(benchmark::State& state) {
    std::vector<short> pcm(minute.size());
    // Two bytes a sample. It runs before the loop, so the yardstick leaves out the conversion from
    // float.
    pcm_encode_from_float(minute, {reinterpret_cast<std::uint8_t*>(pcm.data()), pcm.size() * 2});
    for (auto _ : state) {
        std::vector<short> input = pcm; // the encoder overwrites it
        unsigned char packet[64];
        void* encoder = Encoder_Interface_init(0);
        // 160 samples are one AMR frame of 20 ms; the minute gives exactly 3000, so no read passes
        // the end.
        for (std::size_t at = 0; at < input.size(); at += 160)
            Encoder_Interface_Encode(encoder, MR795, &input[at], packet, 0);
        Encoder_Interface_exit(encoder);
    }
}
BENCHMARK(TheLibrarysBareLoop)->Unit(benchmark::kMillisecond);

} // namespace
