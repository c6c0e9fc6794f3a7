/*
 * Times two costs of the sky, each beside a yardstick that does only the core of the work. A blend
 * step of SkyBoxAndFog stands against the bare blend formula, and a frame of a playing
 * MovieTexture against the decoder alone. Both movie benchmarks read one generated file.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "environment/movie/MovieTexture.h"
#include "environment/sky/SkyBoxAndFog.h"
#include "native/FogBlend.h"
#include "tests/support/Allocations.h"
#include "tests/support/TheoraMovie.h"

#include <filesystem>
#include <fstream>

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

void blendStep(benchmark::State& state) {
    Engine engine;
    SkyBoxAndFog& sky = *SceneNode::Create()->AddComponent<SkyBoxAndFog>();
    for (int look = 0; look < 2; ++look) {
        const Ref<SkySettings> settings = SkySettings::defaultSettings();
        // Without materials, what is left to blend are the fog textures.
        settings->mats.clear();
        settings->mipFogTexture = make<Texture2D>(128, 128, TextureFormat::RGBA32, true);
        sky.AddSettings(*settings);
    }
    sky.SetBlend(1);
    const std::size_t before = allocations;
    // The factor goes 0.01, 0.02 up to 0.99 and then 0, so no step repeats the value before it.
    for (int step = 0; auto _ : state) sky.SetBlend(static_cast<float>(++step % 100) / 100);
    const std::size_t during = allocations - before;
    state.counters["allocations"] = static_cast<double>(during);
}

// The yardstick: the formula over as many pixels.
void bareFormula(benchmark::State& state) {
    // All mip levels of a texture of 128 by 128: 16384 + 4096 + 1024 + 256 + 64 + 16 + 4 + 1.
    constexpr std::size_t pixels = 21845;
    std::vector<std::uint8_t> a(4 * pixels, 1), b(4 * pixels, 2), result(4 * pixels);
    for (std::uint8_t step = 0; auto _ : state)
        OrvelMobile::exp_BlendMipfogColorArray(a.data(), b.data(), result.data(), pixels, ++step);
}

constexpr int movieFrames = 20;

const std::filesystem::path& largeMovie() {
    // A static local, so the movie is encoded once, at the first call. The stream is a temporary
    // that closes at the end of its statement, before the path is handed out.
    static const std::filesystem::path path = [] {
        const auto path = std::filesystem::temp_directory_path() / "sky_bench.ogv";
        std::ofstream(path, std::ios::binary)
            << theoraMovie(1280, 720, movieFrames, [](int frame, int x, int y) {
                   // Stays between 68 and 188, and the pattern shifts with each frame, so that no
                   // two neighbouring frames are alike.
                   return 128 + static_cast<int>(60 * std::sin((x + 3 * frame) * 0.2) *
                                                 std::cos((y - frame) * 0.13));
               });
        return path;
    }();
    return path;
}

void movieFrame(benchmark::State& state) {
    Engine engine;
    MovieTexture& movie = *SceneNode::Create()->AddComponent<MovieTexture>();
    movie.moviePath = largeMovie();
    movie.loopCount = -1;
    movie.Play();
    for (auto _ : state) engine.Step(0.1f);
    // A movie that had stopped would make the steps look cheap.
    if (!movie.isPlaying()) state.SkipWithError("it doesn't play");
}

// The yardstick: the same frames, only decoded.
void bareDecoder(benchmark::State& state) {
    TheoraDecoder decoder(std::make_unique<std::ifstream>(largeMovie(), std::ios::binary));
    for (int frame = 0; auto _ : state) decoder.show(++frame % movieFrames);
}

BENCHMARK(blendStep)->Unit(benchmark::kMicrosecond);
BENCHMARK(bareFormula)->Unit(benchmark::kMicrosecond);
BENCHMARK(movieFrame)->Unit(benchmark::kMillisecond);
BENCHMARK(bareDecoder)->Unit(benchmark::kMillisecond);

} // namespace
