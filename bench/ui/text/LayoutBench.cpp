#include "engine/Engine.h"
#include "engine/ui/Canvas.h"
#include "ui/layout/ContentSizeFitter.h"
#include "ui/layout/StackLayoutGroup.h"
#include "ui/text/Text.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

using namespace OmbraEngine;
using OmbraEngineEx::TextGeneratorEx;

namespace {

constexpr std::u16string_view prose = u"The <b>quick</b> fox 跳过了那只懒狗，<color=red>twice</color>. ";

// The text is a piece repeated to so many characters.
void layOut(benchmark::State& state, std::u16string_view piece, bool usesCaches = false) {
    Engine engine;
    const TextGenerationSettings settings{.font = make<Font>(),
                                          .fontSize = 20,
                                          .richText = true,
                                          .verticalOverflow = VerticalWrapMode::Overflow,
                                          .generationExtents{400, 100}};
    std::u16string text;
    while (std::ssize(text) < state.range(0)) text += piece;
    TextGeneratorEx generator(false, usesCaches);
    for (auto _ : state) {
        generator.Invalidate();
        generator.Populate(text, settings);
    }
    state.SetItemsProcessed(state.iterations() * std::ssize(text));
}

// A column of so many lines, each as high as its text. In every frame another one is written at its end.
void chatGoesOn(benchmark::State& state) {
    Engine engine;
    const Ref<Font> font = make<Font>();
    SceneNode* chat = SceneNode::Create({}, SceneNode::Create()->AddComponent<Canvas>()->transform());
    chat->AddComponent<UI::VerticalLayoutGroup>();
    chat->AddComponent<UI::ContentSizeFitter>()->setVerticalMode(UI::ContentSizeFitter::Mode::PreferredSize);
    UI::Text* line = nullptr;
    int written = 0;
    const auto write = [&] {
        line->setText(fmt::format("{}: The quick fox jumps over the lazy dog.", written++));
    };
    for (std::int64_t i = 0; i < state.range(0); ++i) {
        line = SceneNode::Create({}, chat->transform())->AddComponent<UI::Text>();
        line->setFont(font.get());
        write();
    }
    engine.Step(0.016f);
    for (auto _ : state) {
        write();
        engine.Step(0.016f);
    }
}

} // namespace

// Ten times the text should take at most 15 times as long, and a label from the cache a tenth of a new one.
BENCHMARK_CAPTURE(layOut, prose, prose)->Arg(10'000)->Arg(100'000);
BENCHMARK_CAPTURE(layOut, openTags, u"<b>")->Arg(30'000)->Arg(300'000);
BENCHMARK_CAPTURE(layOut, openAttributes, u"<quad size=")->Arg(110'000)->Arg(1'100'000);
BENCHMARK_CAPTURE(layOut, newLabel, prose)->Arg(1);
BENCHMARK_CAPTURE(layOut, cachedLabel, prose, true)->Arg(1);
BENCHMARK(chatGoesOn)->Arg(100)->Arg(400);
