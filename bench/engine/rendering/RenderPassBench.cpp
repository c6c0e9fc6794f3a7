/*
 * Steps a frame over 10,000 nodes and reports its time and allocations, once with bare nodes and
 * once with cube renderers. Both cases share frameOf and differ only in the function that makes a
 * node.
 */
#include "engine/Engine.h"
#include "engine/graphics/Primitives.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/MeshRenderer.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

// A camera before 10,000 nodes. Renderers that nobody watches must add nothing to its frame.
void frameOf(benchmark::State& state, SceneNode* (*makeNode)()) {
    Engine engine;
    SceneNode::Create()->AddComponent<Camera>();
    for (int i = 0; i < 10'000; ++i) makeNode()->transform()->setPosition({0, 0, 10});
    // Keeps the work of the first frame out of the measurement.
    engine.Step(0.016f);
    std::size_t allocated = 0;
    for (auto _ : state) {
        // Read right around Step, so that only its own allocations count.
        const std::size_t before = allocations;
        engine.Step(0.016f);
        allocated += allocations - before;
    }
    state.counters["allocations"] = static_cast<double>(allocated);
}

BENCHMARK_CAPTURE(frameOf, bareNodes, [] { return SceneNode::Create(); });
BENCHMARK_CAPTURE(frameOf, renderers, [] { return MeshRenderer::CreatePrimitive(PrimitiveType::Cube); });

} // namespace
