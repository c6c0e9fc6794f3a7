#include "engine/Engine.h"
#include "engine/SceneNode.h"
#include "util/object/ReleaseLater.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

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
    pattern = nullptr;
    releaseNow();
    EXPECT_TRUE(actor == nullptr);
    EXPECT_THROW(actor->sceneNode(), NullReferenceException);
    EXPECT_EQ(below->transform()->parent(), nullptr);
}

TEST(Tree, NothingIsClonedIntoANodeThatDies) {
    Engine engine;
    const Ref<SceneNode> pattern = SceneNode::CreateTemplate("pattern");
    SceneNode* node = SceneNode::Create("node");
    bool refused = false;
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

TEST(Tree, APathStartsAtAnyDepthAndPassesInactiveNamesakes) {
    Engine engine;
    SceneNode* top = SceneNode::Create("top");
    SceneNode* arm = SceneNode::Create("arm", top->transform());
    SceneNode::Create("hand", arm->transform())->SetActive(false);
    SceneNode* hand = SceneNode::Create("hand", arm->transform());
    EXPECT_EQ(SceneNode::Find("top/arm/hand"), hand);
    EXPECT_EQ(SceneNode::Find("arm/hand"), hand);
    EXPECT_EQ(SceneNode::Find("/arm/hand"), nullptr);
}

TEST(Tree, AMergedSceneKeepsItsNodes) {
    Engine engine;
    const Scene scene = engine.scenes.CreateScene("other");
    engine.scenes.SetActiveScene(scene);
    SceneNode::Create("node");
    EXPECT_THROW(engine.scenes.MergeScenes(scene, scene), ArgumentException);
    engine.Step(0.1f);
    EXPECT_NE(SceneNode::Find("node"), nullptr);
}

} // namespace
