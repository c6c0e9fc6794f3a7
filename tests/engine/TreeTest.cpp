/*
 * Checks how the node tree behaves when it is changed in the middle of its own callbacks, when
 * templates are released before or after their parts, and when the engine ends. A test builds its
 * own Engine first, because the nodes are made inside a running one, and then hangs small hooks on
 * Actor components. The hooks destroy, clone or step at the awkward moment, and flags, counters or
 * reference counts outside the tree show what happened.
 */
#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "util/object/ReleaseLater.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

// A component whose hooks a test may set after adding it. An unset hook is skipped, so an Actor
// can also serve as a plain part of a tree.
struct Actor : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void OnEnable() override {
        ++enabled;
        if (onEnable) onEnable();
    }
    void OnDestroy() override {
        if (onDestroy) onDestroy();
    }
    int enabled = 0;
    NotCopied<std::function<void()>> onEnable, onDestroy;
};
constinit TypeInfo Actor::Type{describe<Actor, ScriptBehaviour>("Test.Actor")};

TEST(Tree, AComponentThatRemovesAnEarlierOneDoesNotMakeTheNextMissItsCall) {
    Engine engine;
    SceneNode* node = SceneNode::Create("node");
    // The node is switched off first, so that none of the three is enabled while being added.
    // SetActive(true) then enables them in one pass, and the second hook removes the first
    // component during that pass. A pass that merely counted positions would step over the third.
    node->SetActive(false);
    Actor *first = node->AddComponent<Actor>(), *second = node->AddComponent<Actor>(),
          *third = node->AddComponent<Actor>();
    second->onEnable = [&] { EngineObject::DestroyImmediate(first); };
    node->SetActive(true);
    EXPECT_EQ(third->enabled, 1);
}

TEST(Tree, PartsOfATemplateMayOutliveIt) {
    Engine engine;
    Ref<SceneNode> pattern = SceneNode::CreateTemplate("pattern");
    const Ref<Actor> actor = pattern->AddComponent<Actor>();
    const Ref<SceneNode> below = SceneNode::Create("below", pattern->transform());
    // This was the last strong reference to the template; releaseNow carries out the release that
    // would otherwise wait.
    pattern = nullptr;
    releaseNow();
    // The Ref still holds the Actor, yet it compares equal to null because the object is
    // destroyed, and using it throws instead of touching dead data.
    EXPECT_TRUE(actor == nullptr);
    EXPECT_THROW(actor->sceneNode(), NullReferenceException);
    EXPECT_EQ(below->transform()->parent(), nullptr);
}

TEST(Tree, NothingIsClonedIntoANodeThatDies) {
    Engine engine;
    const Ref<SceneNode> pattern = SceneNode::CreateTemplate("pattern");
    SceneNode* node = SceneNode::Create("node");
    bool refused = false;
    // The hook runs while the node is being destroyed, so its transform still exists but must not
    // take a new child. The flag stays false if either the hook or the refusal fails to come.
    node->AddComponent<Actor>()->onDestroy = [&] {
        try {
            EngineObject::Instantiate(pattern.get(), node->transform(), false);
        } catch (const InvalidOperationException&) {
            refused = true;
        }
    };
    EngineObject::DestroyImmediate(node);
    EXPECT_TRUE(refused);
}

// The parameter is copied into the coroutine's frame, so the count of owners tells whether that
// frame still exists.
Routine countFrames(std::shared_ptr<int> frames) {
    for (;; ++*frames) co_await nextFrame();
}

TEST(Tree, ALastCallbackMayDestroyWhatIsAboveAndLeavesNoRoutineBehind) {
    Engine engine;
    SceneNode* top = SceneNode::Create("top");
    SceneNode* below = SceneNode::Create("below", top->transform());
    SceneNode::Create("bottom", below->transform());
    Actor* child = below->AddComponent<Actor>();
    // Destroying below runs this hook, which destroys top, whose own hook then starts a routine on
    // the dying child. So the destruction reaches the parent from within the child's.
    child->onDestroy = [&] { EngineObject::DestroyImmediate(top); };
    const auto frames = std::make_shared<int>(0);
    top->AddComponent<Actor>()->onDestroy = [&] { child->StartRoutine(countFrames(frames)); };
    EXPECT_NO_THROW(EngineObject::DestroyImmediate(below));
    EXPECT_TRUE(top->destroyed() && below->destroyed());
    // Only the local pointer is left; a surviving routine would make it 2.
    EXPECT_EQ(frames.use_count(), 1);
}

TEST(Tree, WhatLeavesATemplateStaysUntilTheFrameEnds) {
    Engine engine;
    Ref<SceneNode> pattern = SceneNode::CreateTemplate("pattern");
    SceneNode* part = SceneNode::Create("part", pattern->transform());
    // Outside the template nothing owns the part, yet the raw pointer must stay readable until the
    // frame ends.
    part->transform()->setParent(nullptr);
    EXPECT_EQ(part->name(), "part");

    SceneNode* node = SceneNode::Create("node");
    Actor* actor = node->AddComponent<Actor>();
    node->transform()->setParent(pattern->transform());
    // Here the last reference to the whole tree goes while one of its components is being
    // destroyed.
    actor->onDestroy = [&] { pattern = nullptr; };
    EngineObject::DestroyImmediate(actor);
    EXPECT_TRUE(actor->destroyed());
}

TEST(Tree, ATemplateMayOutliveTheEngineAndTheProgram) {
    // It ends the process, so it runs in the child process of EXPECT_EXIT. The template is
    // released after its engine is gone, and exit then runs the static destructors.
    const auto play = [] {
        Ref<SceneNode> pattern;
        {
            Engine engine;
            pattern = SceneNode::CreateTemplate("pattern");
            SceneNode::Create("below", pattern->transform())->AddComponent<Actor>();
        }
        pattern = nullptr;
        std::exit(0);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

struct UsesTheEngine {
    ~UsesTheEngine() { Engine::current().Pause(true); }
};
Routine holdUntilTheEnd() {
    // The loop never ends, so this object dies only with the coroutine's frame, and its destructor
    // still needs a current engine then.
    const UsesTheEngine held;
    for (;;) co_await nextFrame();
}

TEST(Tree, TheEngineEndsWithoutAnotherFrame) {
    // Declared outside the block because the hook writes it while the engine is being destroyed.
    bool refused = false;
    {
        Engine engine;
        engine.routines.Start(nullptr, holdUntilTheEnd());
        SceneNode::Create("node")->AddComponent<Actor>()->onDestroy = [&] {
            try {
                engine.Step(0.1f);
            } catch (const InvalidOperationException&) {
                refused = true;
            }
        };
    }
    EXPECT_TRUE(refused);
}

TEST(Tree, APathStartsAtAnyDepthAndPassesInactiveNamesakes) {
    Engine engine;
    SceneNode* top = SceneNode::Create("top");
    SceneNode* arm = SceneNode::Create("arm", top->transform());
    // The inactive namesake comes first among the children, so a search that took the first match
    // would return the wrong node.
    SceneNode::Create("hand", arm->transform())->SetActive(false);
    SceneNode* hand = SceneNode::Create("hand", arm->transform());
    EXPECT_EQ(SceneNode::Find("top/arm/hand"), hand);
    EXPECT_EQ(SceneNode::Find("arm/hand"), hand);
    // A leading slash ties the path to a root, and arm is not one.
    EXPECT_EQ(SceneNode::Find("/arm/hand"), nullptr);
}

TEST(Tree, AMergedSceneKeepsItsNodes) {
    Engine engine;
    const Scene scene = engine.scenes.CreateScene("other");
    engine.scenes.SetActiveScene(scene);
    SceneNode::Create("node");
    // Merging a scene into itself must be refused before anything moves, or its node could be lost
    // by the next frame.
    EXPECT_THROW(engine.scenes.MergeScenes(scene, scene), ArgumentException);
    engine.Step(0.1f);
    EXPECT_NE(SceneNode::Find("node"), nullptr);
}

} // namespace
