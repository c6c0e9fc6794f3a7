/*
 * Runs small scenes and assets through an engine to pin down when they appear, how long they stay
 * and what goes with them. Loading and unloading are only requested by a call; engine.Step carries
 * them out, so the tests look at the state before and after a step. The later tests cover static
 * batching, battery and clock readings, and sorting layers.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "engine/StaticBatchingUtility.h"
#include "engine/TextAsset.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

class ScenesTest : public testing::Test {
protected:
    void SetUp() override {
        // The order gives the build indices, town 0 and cave 1. The lambda holds its own copy of
        // the name because it runs later, when the scene is loaded.
        for (const std::string name : {"town", "cave"})
            engine.scenes.addToBuild("scenes/" + name + ".scene",
                                     [name] { SceneNode::Create(name + " root"); });
    }
    static bool isThere(const std::string& name) { return SceneNode::Find(name); }

    Engine engine;
};

TEST_F(ScenesTest, LoadAtTheEndOfTheFrameInPlaceOfOthersOrBesideThem) {
    SceneManager& scenes = engine.scenes;
    const Scene first = scenes.GetActiveScene();
    SceneNode::Create("old");
    EngineObject::DontDestroyOnLoad(SceneNode::Create("survivor"));

    const Ref<AsyncOperation> load = scenes.LoadSceneAsync("town");
    const Scene town = scenes.GetSceneByPath("scenes/town.scene");
    // Until the step the new scene is a valid handle without content, and the old one is still in
    // place. Asking for its root nodes this early throws.
    EXPECT_TRUE(town.IsValid() && !town.isLoaded() && !load->isDone() && isThere("old"));
    EXPECT_THROW(town.GetRootSceneNodes(), ArgumentException);
    engine.Step(0.5f);
    EXPECT_TRUE(load->isDone() && town.isLoaded() && isThere("town root") && isThere("survivor"));
    EXPECT_FALSE(isThere("old") || first.IsValid());
    EXPECT_EQ(scenes.GetActiveScene(), town);
    EXPECT_EQ(engine.time.sceneStart, engine.time.time);

    // Index 1 is the cave. A scene loaded beside others does not become the active one.
    scenes.LoadSceneAsync(1, LoadSceneMode::Additive);
    engine.Step(0.1f);
    EXPECT_TRUE(isThere("town root") && isThere("cave root"));
    EXPECT_EQ(scenes.GetActiveScene(), town);
    EXPECT_EQ(scenes.GetSceneByName("cave").rootCount(), 1);

    scenes.LoadSceneAsync("cave"); // replaces the loaded one of the same name, too
    // Both requests are met in one step and in order: the cave replaces everything, then the town
    // joins it, which leaves two scenes with the cave active.
    scenes.LoadSceneAsync("town", LoadSceneMode::Additive);
    engine.Step(0.1f);
    EXPECT_EQ(scenes.sceneCount(), 2);
    EXPECT_EQ(scenes.GetActiveScene().name(), "cave");

    // An unknown name, or an index past the last scene, gives null instead of an operation.
    EXPECT_FALSE(scenes.LoadSceneAsync("nowhere"));
    EXPECT_FALSE(scenes.LoadSceneAsync(2));
}

struct Chooser : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    // Runs while its scene is being replaced, so it tries to change the active scene in the middle
    // of the switch.
    void OnDestroy() override { Engine::current().scenes.SetActiveScene(choice); }
    Scene choice;
};
constinit TypeInfo Chooser::Type{describe<Chooser, ScriptBehaviour>("Test.Chooser")};

TEST_F(ScenesTest, TheActiveSceneIsAlwaysThere) {
    SceneManager& scenes = engine.scenes;
    SceneNode* node = SceneNode::Create("old");
    // The chosen scene is replaced in the same step. If the choice stood, the active scene would
    // be one that is gone.
    node->AddComponent<Chooser>()->choice = scenes.CreateScene("goes, too");
    scenes.LoadSceneAsync("town");
    // A scene that is still waiting to be loaded takes no nodes.
    EXPECT_THROW(scenes.MoveSceneNodeToScene(node, scenes.GetSceneByName("town")), ArgumentException);
    engine.Step(0.1f);
    EXPECT_EQ(scenes.GetActiveScene().name(), "town");
    EXPECT_TRUE(isThere("town root"));

    scenes.LoadSceneAsync("cave"); // replaces the only one there is, and goes itself
    scenes.UnloadSceneAsync(scenes.GetSceneByName("cave"));
    engine.Step(0.1f);
    // The town was replaced and the cave unloaded in one step, yet a loaded scene has to be active
    // afterwards.
    EXPECT_TRUE(scenes.GetActiveScene().isLoaded());
    EXPECT_FALSE(isThere("cave root") || isThere("town root"));
}

// The operation comes by value so that the coroutine keeps it alive while suspended; a reference
// to the caller's temporary would dangle. What went points to must outlive the routine.
Routine waitFor(Ref<AsyncOperation> operation, bool* went) {
    co_await finished(*operation);
    *went = true;
}

TEST_F(ScenesTest, RoutinesWaitForAnOperation) {
    bool went = false;
    engine.routines.Start(nullptr,
                          waitFor(engine.scenes.LoadSceneAsync("cave", LoadSceneMode::Additive), &went));
    engine.Step(0.1f);
    // The load is finished at the end of the first frame, so the routine goes on only in the
    // second.
    EXPECT_FALSE(went);
    engine.Step(0.1f);
    EXPECT_TRUE(went);
}

TEST(Resources, StayUntilNobodyUsesThem) {
    Engine engine;
    int loads = 0;
    engine.resources.add("Texts/Help", [&] {
        // Counts how often the asset is really made, which tells a kept one from a fresh one.
        ++loads;
        return make<TextAsset>(TextAsset::Bytes{'h', 'i'});
    });
    engine.resources.add("dialog", [] {
        Ref<SceneNode> dialog = SceneNode::CreateTemplate("dialog");
        SceneNode::Create("button", dialog->transform());
        return dialog;
    });
    EXPECT_EQ(engine.resources.Load("nothing"), nullptr);
    // Paths ignore case, and the asset is named after the last part of the path, in lower case.
    Ref<TextAsset> help = engine.resources.Load<TextAsset>("texts/help");
    EXPECT_EQ(help->text(), "hi");
    EXPECT_EQ(help->name(), "help");
    EXPECT_EQ(engine.resources.Load("Texts/Help"), help.get());
    Ref<SceneNode> button = engine.resources.Load<SceneNode>("dialog")->transform()->GetChild(0)->sceneNode();
    // Weak, so that the test does not itself keep the dialog; only the reference to its button
    // does.
    const Weak<SceneNode> dialog = button->transform()->parent()->sceneNode();

    const auto sweep = [&] {
        // Held across the step so that the operation can still be asked whether it is done.
        const Ref<AsyncOperation> unload = engine.resources.UnloadUnusedAssets();
        engine.Step(0.1f);
        return unload->isDone();
    };
    EXPECT_TRUE(sweep());
    // A reference to one child is enough to keep the whole dialog.
    EXPECT_TRUE(help && dialog);
    EngineObject::DestroyImmediate(help.get()); // refused: others may use it
    EXPECT_TRUE(help);
    EngineObject::DontDestroyOnLoad(dialog.get()); // means nothing for an asset
    EXPECT_EQ(SceneNode::Find("dialog"), nullptr);
    help = nullptr;
    button = nullptr;
    sweep();
    EXPECT_FALSE(dialog);
    engine.resources.Load("texts/help");
    // The sweep dropped the text once its last reference was gone, so this load had to make it
    // again; the earlier ones shared one object.
    EXPECT_EQ(loads, 2);
}

TEST(Resources, ADestroyedTextLeavesItsBytesToThoseWhoReadThem) {
    const Ref<TextAsset> text = make<TextAsset>(TextAsset::Bytes{'h', 'i'});
    const std::shared_ptr<TextAsset::Bytes> read = text->bytes();
    EngineObject::DestroyImmediate(text.get());
    // Destroying the text gives up its share of the bytes at once, although text still refers to
    // the object. The reader is then the sole owner.
    EXPECT_EQ(read.use_count(), 1);
    EXPECT_EQ(read->size(), 2u);
    EXPECT_THROW(text->text(), NullReferenceException);
}

TEST(Resources, AnAssetThatWasPutIntoASceneGoesWithIt) {
    Engine engine;
    engine.resources.add("dialog", [] { return SceneNode::CreateTemplate("dialog"); });
    const Scene scene = engine.scenes.CreateScene("scene");
    // Moves the loaded asset itself, not a clone, so unloading the scene destroys it. The next
    // load must notice that and make a new one.
    engine.scenes.MoveSceneNodeToScene(engine.resources.Load<SceneNode>("dialog"), scene);
    engine.scenes.UnloadScene(scene);
    engine.Step(0.1f);
    EXPECT_FALSE(scene.IsValid());
    EXPECT_FALSE(engine.resources.Load("dialog")->destroyed());
}

TEST(StaticBatching, MovesNodesBelowTheRootWhereTheyStand) {
    Engine engine;
    SceneNode *root = SceneNode::Create("root"), *stone = SceneNode::Create("stone");
    root->transform()->setPosition({5, 0, 0});
    stone->transform()->setPosition({1, 2, 3});
    // The null entry is passed over. The stone keeps its place in the world, so below a root at 5
    // 0 0 its local position becomes -4 2 3.
    StaticBatchingUtility::Combine({stone, nullptr}, root);
    EXPECT_EQ(stone->transform()->parent(), root->transform());
    EXPECT_EQ(stone->transform()->position(), Vector3(1, 2, 3));
    EXPECT_TRUE(stone->isPartOfStaticBatch());
}

TEST(Platform, ReadsTheBatteryAndTheRealTime) {
    const std::filesystem::path supplies = testing::TempDir() + "power-supplies";
    std::filesystem::create_directories(supplies / "BAT0");
    const auto write = [&](const char* name, const char* text) {
        std::ofstream(supplies / "BAT0" / name) << text;
    };
    // Each value ends with a line break, which must not disturb the reading. A capacity of 42
    // percent becomes 0.42.
    write("type", "Battery\n");
    write("capacity", "42\n");
    write("status", "Not charging\n");
    SystemInfo info = SystemInfo::ofThisMachine();
    info.powerSupplies = supplies;
    EXPECT_FLOAT_EQ(info.batteryLevel(), 0.42f);
    EXPECT_EQ(info.batteryStatus(), SystemInfo::BatteryStatus::NotCharging);
    info.powerSupplies = "/nowhere";
    // Without a battery to read, the level is -1, which no real level can be.
    EXPECT_EQ(info.batteryLevel(), -1);

    // Declared before the engine so that it outlives it: the engine keeps reading this clock after
    // it is advanced.
    ManualClock clock;
    Engine engine(clock);
    clock.advance(std::chrono::milliseconds(1500));
    engine.Step(0.05f);
    // Real time comes from the clock, not from the length of the step. Fixed time advances in
    // whole steps, so 0.04 of the 0.05 seconds is counted.
    EXPECT_DOUBLE_EQ(engine.time.realtimeSinceStartup(), 1.5);
    EXPECT_NEAR(engine.time.fixedTime, 0.04, 1e-6);
}

TEST(SortingLayers, CountFromTheDefaultLayer) {
    Engine engine;
    // A layer's value is its distance from Default in this list, here -1, 0 and 1, whatever its
    // id.
    engine.sortingLayers.layers = {{7, "Behind"}, {0, "Default"}, {3, "Above"}};
    EXPECT_EQ(SortingLayer::GetLayerValueFromName("Behind"), -1);
    EXPECT_EQ(SortingLayer::layers().back().value(), 1);
    // An unknown name gives the same value as Default, so the value alone cannot tell them apart.
    EXPECT_EQ(SortingLayer::GetLayerValueFromName("missing"), 0);
    // Validity goes by id: 1 is the value of Above, but its id is 3.
    EXPECT_FALSE(SortingLayer::IsValid(1));
}

} // namespace
