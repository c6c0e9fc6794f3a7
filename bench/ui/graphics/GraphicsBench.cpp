/*
 * Measures how canvases and raycasters cope with many images. The scenes are built from the
 * benchmark's argument and get one engine step, so that the first build of the canvases is over
 * before the timed loop starts. The loop then repeats one operation: a pass with nothing changed,
 * a pass after a scroll, or a raycast. Only buildColumn times the setup itself.
 */
#include "engine/Engine.h"
#include "engine/ui/Canvas.h"
#include "tests/support/Allocations.h"
#include "ui/EventSystem.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/graphics/Image.h"
#include "ui/graphics/RectMask.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace {

// A column of images behind a mask that shows the first few.
struct Column {
    explicit Column(std::int64_t images) {
        SceneNode* screen = SceneNode::Create()->AddComponent<Canvas>()->sceneNode();
        raycaster = screen->AddComponent<GraphicRaycaster>();
        const RectMask* mask = SceneNode::Create({}, screen->transform())->AddComponent<RectMask>();
        content = SceneNode::Create({}, mask->transform())->AddComponent<RectTransform>();
        for (std::int64_t i = 0; i < images; ++i) {
            RectTransform* entry = SceneNode::Create({}, content)->AddComponent<UI::Image>()->rectTransform();
            // Entries go down in steps of 20: entry 0 lies at y 0, entry 3 at -60.
            entry->setAnchoredPosition({0, -20 * float(i)});
        }
        engine.Step(0.016f);
    }
    Engine engine;
    GraphicRaycaster* raycaster;
    RectTransform* content;
};

void idlePass(benchmark::State& state) {
    Column column(state.range(0));
    // Read after the column is built, so its setup isn't counted. The counter is a total over all
    // iterations, not a count for one pass.
    const std::size_t before = allocations;
    for (auto _ : state) Canvas::ForceUpdateCanvases();
    const std::size_t made = allocations - before;
    state.counters["allocations"] = static_cast<double>(made);
}

void scroll(benchmark::State& state) {
    Column column(state.range(0));
    for (auto _ : state) {
        // Flips between two places, so that each pass finds a change: a y of 0 becomes 100, then 0
        // again.
        column.content->setAnchoredPosition({0, 100 - column.content->anchoredPosition().y});
        Canvas::ForceUpdateCanvases();
    }
}

void raycast(benchmark::State& state) {
    Column column(state.range(0));
    const auto pointer = make<EventSystems::PointerEventData>(nullptr);
    pointer->position = {640, 360};
    for (auto _ : state) {
        // A new vector each time, so its growth is part of the measured time.
        std::vector<EventSystems::RaycastResult> results;
        column.raycaster->Raycast(*pointer, results);
    }
}

// A finger over stacked windows of 10 pictures.
void pointAtWindows(benchmark::State& state) {
    Engine engine;
    for (std::int64_t window = 0; window < state.range(0); ++window) {
        SceneNode* screen = SceneNode::Create()->AddComponent<Canvas>()->sceneNode();
        screen->AddComponent<GraphicRaycaster>();
        for (int i = 0; i < 10; ++i) SceneNode::Create({}, screen->transform())->AddComponent<UI::Image>();
    }
    engine.Step(0.016f);
    const auto pointer = make<EventSystems::PointerEventData>(nullptr);
    pointer->position = {640, 360};
    // Keeps the compiler from dropping a call whose result nobody uses.
    for (auto _ : state) benchmark::DoNotOptimize(EventSystems::EventSystem::RaycastAll(*pointer));
}

void buildColumn(benchmark::State& state) {
    // The time includes the engine's start, the first step and the teardown of the column.
    for (auto _ : state) Column column(state.range(0));
}

BENCHMARK(idlePass)->Arg(100)->Arg(10000);
BENCHMARK(scroll)->Arg(1000)->Arg(10000);
BENCHMARK(raycast)->Arg(1000)->Arg(10000);
BENCHMARK(pointAtWindows)->Arg(10)->Arg(20);
BENCHMARK(buildColumn)->Arg(1000)->Arg(10000);

} // namespace
