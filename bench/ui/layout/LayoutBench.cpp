/*
 * Measures the layout of a vertical list whose height follows its entries. List builds the scene
 * and steps the engine once, so that the timed loops start from a finished layout. The benchmarks
 * then change one entry's height, the list's width or nothing, and force a canvas pass; buildList
 * times the setup instead. Those that report processed items count entries times iterations, which
 * makes the rates for different lengths comparable.
 */
#include "engine/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRenderer.h"
#include "tests/support/Allocations.h"
#include "ui/layout/ContentSizeFitter.h"
#include "ui/layout/LayoutElement.h"
#include "ui/layout/StackLayoutGroup.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace {

// A column that is as high as its entries.
struct List {
    explicit List(std::int64_t entries) {
        SceneNode* list = SceneNode::Create({}, SceneNode::Create()->AddComponent<Canvas>()->transform());
        list->AddComponent<VerticalLayoutGroup>();
        list->AddComponent<ContentSizeFitter>()->setVerticalMode(ContentSizeFitter::Mode::PreferredSize);
        for (std::int64_t i = 0; i < entries; ++i) {
            SceneNode* entry = SceneNode::Create({}, list->transform());
            entry->AddComponent<CanvasRenderer>();
            entry->AddComponent<LayoutElement>()->setPreferredHeight(20);
        }
        // The list itself has no LayoutElement, so this finds one of an entry. It needs at least
        // one entry.
        first = list->GetComponentInChildren<LayoutElement>();
        engine.Step(0.016f);
    }
    Engine engine;
    LayoutElement* first;
};

// The first entry grows or shrinks, so all the others move.
void layOutEntries(benchmark::State& state) {
    List list(state.range(0));
    for (auto _ : state) {
        // Switches between 20 and 30: 50 - 20 is 30, and 50 - 30 is 20 again.
        list.first->setPreferredHeight(50 - list.first->preferredHeight());
        Canvas::ForceUpdateCanvases();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

// The list gets wider or narrower, and so do all entries.
void resizeEntries(benchmark::State& state) {
    List list(state.range(0));
    // The parent of an entry is the list itself, which is the column to resize.
    RectTransform& column = *list.first->rectTransform()->parentRect();
    for (auto _ : state) {
        // Flips between two widths that add up to 300: a width of 100 would become 200, then 100
        // again.
        column.SetSizeWithCurrentAnchors(Axis::Horizontal, 300 - column.size().x);
        Canvas::ForceUpdateCanvases();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

void idlePass(benchmark::State& state) {
    List list(state.range(0));
    const std::size_t before = allocations;
    for (auto _ : state) Canvas::ForceUpdateCanvases();
    const std::size_t made = allocations - before;
    state.counters["allocations"] = static_cast<double>(made);
}

void buildList(benchmark::State& state) {
    // Each iteration also pays for a new engine, its first step and the teardown.
    for (auto _ : state) List list(state.range(0));
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

BENCHMARK(layOutEntries)->Arg(1000)->Arg(10000);
BENCHMARK(resizeEntries)->Arg(1000)->Arg(10000);
BENCHMARK(idlePass)->Arg(100)->Arg(10000);
BENCHMARK(buildList)->Arg(1000)->Arg(10000);

} // namespace
