/*
 * Measures what it costs to keep HUD elements over a crowd of 1000 moving targets. Crowd owns the
 * engine, the camera and the characters, and its play() is one frame in which the camera turns a
 * little. The benchmarks attach followers or texts to the characters and pass control to
 * measure(), which times frames and counts allocations. placeBareNodes sets transforms directly
 * and steps no engine, as a baseline.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "tests/support/Allocations.h"
#include "tests/support/FixedFont.h"
#include "ui/hud/HUDFollowTarget.h"
#include "ui/hud/HUDTextItem.h"
#include "ui/hud/KZPateTextComponent.h"
#include "ui/root/GUIRoot.h"
#include "ui/text/Text.h"

#include <benchmark/benchmark.h>

using namespace OmbraEngine;

namespace {

constexpr int crowdSize = 1000;

// Characters in a ring before a camera that goes round them, so that their order changes in every frame.
struct Crowd {
    Crowd() {
        GUIRoot::Init();
        for (int i = 0; i < crowdSize; ++i) {
            characters.push_back(SceneNode::Create()->transform());
            // The angle is i * 137 degrees and the distance i % 10, so character 12 stands at 1644
            // degrees, which is 204, and 2 units from the centre. No character is farther out than
            // 9.
            characters.back()->setPosition(Quaternion::Euler(0, float(i * 137), 0) *
                                           Vector3{0, 0, float(i % 10)});
        }
        eye->transform()->setPosition({0, 2, -30});
    }
    SceneNode* addElement() { return SceneNode::Create({}, GUIRoot::GetZARNRootObj()->transform()); }
    void play() {
        // One degree a frame about the vertical axis through the origin. At a distance of 30 the
        // camera stays outside the ring.
        eye->transform()->RotateAround({}, Vector3::up(), 1);
        engine.Step(0.016f);
    }
    void measure(benchmark::State& state) {
        // Two frames run before the count starts, so that what they allocate isn't counted.
        play(), play();
        const std::size_t before = allocations;
        for (auto _ : state) play();
        const std::size_t made = allocations - before;
        state.counters["allocations"] = static_cast<double>(made);
    }

    Engine engine;
    // Has to stay below engine: members are initialised in the order of their declaration, and
    // this one already creates a node.
    Camera* eye = SceneNode::Create()->AddComponent<Camera>();
    std::vector<Transform*> characters;
};

// What the followers are measured against.
void placeBareNodes(benchmark::State& state) {
    Crowd crowd;
    std::vector<Transform*> nodes;
    for (int i = 0; i < crowdSize; ++i) nodes.push_back(crowd.addElement()->transform());
    for (auto _ : state)
        for (float x = 0; Transform * node : nodes) {
            // x starts again at 0 in each pass, so the first node gets 1 and the last 1000, the
            // same values every time.
            node->setPosition({++x, 1, 2});
            node->setLocalScale({x, x, 1});
        }
}
BENCHMARK(placeBareNodes);

void followersWithCanvases(benchmark::State& state) {
    Crowd crowd;
    HUDFollowTarget::gameCamera = crowd.eye;
    for (Transform* character : crowd.characters) {
        SceneNode* plate = crowd.addElement();
        plate->AddComponent<Canvas>();
        plate->AddComponent<HUDFollowTarget>()->setTarget(character);
    }
    crowd.measure(state);
}
BENCHMARK(followersWithCanvases);

// Each over a character of its own.
void liveTexts(benchmark::State& state) {
    Crowd crowd;
    KZPateTextComponent::gameCamera = crowd.eye;
    KZPateTextComponent::hudRoot = GUIRoot::GetZARNRootObj()->transform();
    HUDTextItem item;
    item.text = "-1234", item.liftTime = 1e9f, item.moveSpeed = {0, 1, 0}, item.useShadow = true;
    for (Transform* character : crowd.characters)
        character->sceneNode()->AddComponent<KZPateTextComponent>()->SetHudTextString2(item);

    Font* font = addFixedFont();
    const auto labels = GUIRoot::GetZARNRootObj()->GetComponentsInChildren<UI::Text>();
    for (UI::Text* label : labels) label->setFont(font);
    // Lets the rebuild for the new font happen now. Otherwise it would fill the meshes after they
    // are cleared and spoil the count below.
    crowd.play();
    for (UI::Text* label : labels) label->canvasRenderer()->mesh->Clear(); // only a rebuild fills it again
    crowd.measure(state);
    // A mesh that has vertices again was rebuilt during the measured frames or the two before
    // them. 0 means that the texts moved without a rebuild.
    state.counters["meshesRebuilt"] = static_cast<double>(std::ranges::count_if(
        labels, [](UI::Text* label) { return label->canvasRenderer()->mesh->vertexCount() > 0; }));
}
BENCHMARK(liveTexts);

} // namespace
