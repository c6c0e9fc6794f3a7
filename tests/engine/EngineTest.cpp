/*
 * Drives the engine frame by frame and checks the order in which components, nodes, scenes,
 * routines, log entries and engine parts live and end. Witness components write each call into one
 * shared list, which a test empties with take before the step it wants to look at, so the expected
 * lists hold just what happened since. Calls made by creating or activating a node arrive at once,
 * while starts, updates and delayed destruction need a frame.
 */
#include "engine/Engine.h"
#include "engine/LiveList.h"
#include "engine/SceneNode.h"
#include "util/object/Message.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

// Shared by the witnesses of all nodes, which is what makes the order between different nodes
// visible.
std::vector<std::string> heard;

// Writes down every call it gets, with the name of its node.
struct Witness : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void Awake() override { hear("awake"); }
    void OnEnable() override { hear("enable"); }
    void Start() override { hear("start"); }
    void Update() override {
        // The call is written down before the hook runs, so it is on record even if the hook
        // throws or destroys the node.
        hear("update");
        if (onUpdate) onUpdate(*this);
    }
    void LateUpdate() override { hear("late"); }
    void OnDisable() override { hear("disable"); }
    void OnDestroy() override { hear("destroy"); }
    void hear(const std::string& call) { heard.push_back(name().value_or("") + " " + call); }
    void Greet() { hear("greeted"); }

    // A clone starts with an empty hook, while the two fields below are copied; the clone test
    // relies on both.
    NotCopied<std::function<void(Witness&)>> onUpdate;
    Weak<SceneNode> friendNode;
    int number = 0;
};
constexpr Message witnessMessages[]{message<&Witness::Greet>("Greet")};
// Constant initialization makes the type info ready before any dynamic initializer runs, whatever
// the order of the files.
constinit TypeInfo Witness::Type{describe<Witness, ScriptBehaviour>("Test.Witness", witnessMessages)};

struct First : Witness {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static constexpr FrameOrder frameOrder = FrameOrder::First;
};
// Naming Witness as the base lets a search for Witness find a First as well.
constinit TypeInfo First::Type{describe<First, Witness>("Test.First")};

class EngineTest : public testing::Test {
protected:
    void SetUp() override { heard.clear(); }
    // Leaves the list empty, so two takes in a row don't report a call twice.
    std::vector<std::string> take() { return std::exchange(heard, {}); }
    void frame() { engine.Step(0.1f); }

    using Calls = std::vector<std::string>;
    Engine engine;
};

TEST_F(EngineTest, AComponentLivesThroughItsCallsInOrder) {
    SceneNode* node = SceneNode::Create("a");
    Witness* witness = node->AddComponent<Witness>();
    EXPECT_EQ(take(), (Calls{"a awake", "a enable"}));
    frame();
    EXPECT_EQ(take(), (Calls{"a start", "a update", "a late"}));
    node->SetActive(false);
    frame();
    EXPECT_EQ(take(), (Calls{"a disable"}));
    // Waking again brings no second awake, and the next frame no second start: both come once in a
    // component's life.
    node->SetActive(true);
    witness->setEnabled(false);
    witness->setEnabled(true);
    EXPECT_EQ(take(), (Calls{"a enable", "a disable", "a enable"}));
    frame();
    EXPECT_EQ(take(), (Calls{"a update", "a late"}));
    // Destroy only marks the node. It can still be found and gets one more update and late update
    // before it is taken apart at the end of the frame.
    EngineObject::Destroy(node);
    EXPECT_FALSE(node->destroyed());
    EXPECT_EQ(SceneNode::Find("a"), node);
    // The reference keeps the object's memory, but once destroyed it compares equal to null and
    // throws on use.
    Ref<SceneNode> shell = node;
    frame();
    EXPECT_EQ(take(), (Calls{"a update", "a late", "a disable", "a destroy"}));
    EXPECT_TRUE(shell == nullptr);
    EXPECT_THROW(shell->name(), NullReferenceException);
    EXPECT_EQ(SceneNode::Find("a"), nullptr);
}

TEST_F(EngineTest, AComponentAsleepWakesWithItsNode) {
    SceneNode* top = SceneNode::Create("top");
    top->SetActive(false);
    SceneNode* below = SceneNode::Create("below", top->transform());
    below->AddComponent<Witness>();
    frame();
    EXPECT_EQ(take(), Calls{});
    // The node's own switch is still on; it sleeps because of its parent, so its awake waits until
    // the parent wakes.
    EXPECT_TRUE(below->activeSelf());
    EXPECT_FALSE(below->activeInHierarchy());
    top->SetActive(true);
    EXPECT_EQ(take(), (Calls{"below awake", "below enable"}));
}

TEST_F(EngineTest, StartsComeBeforeAllUpdatesAndTheClassMarkedFirstLeads) {
    SceneNode::Create("a")->AddComponent<Witness>();
    SceneNode::Create("b")->AddComponent<First>();
    take();
    frame();
    // Starts follow the order of creation. The class marked first overtakes in the updates and
    // late updates, although it was created second.
    EXPECT_EQ(take(), (Calls{"a start", "b start", "b update", "a update", "b late", "a late"}));
}

TEST_F(EngineTest, AnUpdateMayDestroyAddAndThrow) {
    Witness* a = SceneNode::Create("a")->AddComponent<Witness>();
    SceneNode::Create("b")->AddComponent<Witness>();
    // The new witness awakes within the call but starts in the next frame. The hook then destroys
    // its own node and throws; the update of b must still come, and a gets no late update.
    a->onUpdate = [](Witness& self) {
        SceneNode::Create("new")->AddComponent<Witness>();
        EngineObject::DestroyImmediate(self.sceneNode());
        self.sceneNode(); // throws: the node is gone
    };
    take();
    frame();
    EXPECT_EQ(take(), (Calls{"a start", "b start", "a update", "new awake", "new enable", "a disable",
                             "a destroy", "b update", "b late"}));
    frame();
    EXPECT_EQ(take(), (Calls{"new start", "b update", "new update", "b late", "new late"}));
}

TEST_F(EngineTest, ABranchIsDestroyedChildrenFirst) {
    SceneNode* top = SceneNode::Create("top");
    SceneNode* below = SceneNode::Create("below", top->transform());
    top->AddComponent<Witness>();
    below->AddComponent<Witness>();
    Weak<SceneNode> observer = below;
    take();
    EngineObject::DestroyImmediate(top);
    EXPECT_EQ(take(), (Calls{"below disable", "below destroy", "top disable", "top destroy"}));
    // Weak pointers are empty as soon as the node is destroyed, without waiting for a frame.
    EXPECT_FALSE(observer);
    EXPECT_EQ(engine.scenes.GetActiveScene().rootCount(), 0);
}

TEST_F(EngineTest, ACloneKeepsItsBranchToItself) {
    SceneNode* outside = SceneNode::Create("outside");
    SceneNode* top = SceneNode::Create("top");
    SceneNode* below = SceneNode::Create("below", top->transform());
    below->transform()->setLocalPosition({1, 2, 3});
    below->setTag("tagged");
    Witness* witness = top->AddComponent<Witness>();
    // This link points into the branch that is cloned, so the copy must point to its own child.
    // The link to the outside node below has no counterpart in the copy and stays as it is.
    witness->friendNode = below;
    witness->number = 7;
    witness->onUpdate = [](Witness&) {};
    below->AddComponent<Witness>()->friendNode = outside;
    // Cloned while asleep, the copy makes no calls until it is switched on.
    top->SetActive(false);
    take();

    // Asked to clone a component, the engine copies the whole branch of its node and returns the
    // matching component.
    auto* copy = static_cast<Witness*>(EngineObject::Instantiate(witness));
    EXPECT_EQ(take(), Calls{});
    ASSERT_NE(copy->sceneNode(), top);
    EXPECT_EQ(copy->number, 7);
    EXPECT_FALSE(copy->onUpdate);
    SceneNode* copyBelow = copy->transform()->Find("below")->sceneNode();
    EXPECT_EQ(copy->friendNode.get(), copyBelow);
    EXPECT_EQ(copyBelow->tag(), "tagged");
    EXPECT_EQ(copyBelow->transform()->localPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(copyBelow->GetComponent<Witness>()->friendNode.get(), outside);
    EXPECT_NE(copyBelow->GetInstanceID(), below->GetInstanceID());
    copy->sceneNode()->SetActive(true);
    // Waking goes from parent to child, the reverse of the order in destruction.
    EXPECT_EQ(take(), (Calls{"top awake", "top enable", "below awake", "below enable"}));

    // A template stands outside the scene: it can't be found and its components don't awake. Its
    // instances do both.
    const Ref<SceneNode> pattern = SceneNode::CreateTemplate("pattern");
    pattern->AddComponent<Witness>();
    EXPECT_EQ(SceneNode::Find("pattern"), nullptr);
    EXPECT_EQ(take(), Calls{});
    EngineObject::Instantiate(pattern.get(), {5, 0, 0}, Quaternion::identity());
    EXPECT_EQ(take(), (Calls{"pattern awake", "pattern enable"}));
    EXPECT_EQ(SceneNode::Find("pattern")->transform()->position(), Vector3(5, 0, 0));
}

TEST_F(EngineTest, NodesAreFoundByNamePathTagTypeAndMessage) {
    SceneNode* a = SceneNode::Create("a");
    SceneNode* b = SceneNode::Create("b", a->transform());
    SceneNode* c = SceneNode::Create("c", b->transform());
    SceneNode* hidden = SceneNode::Create("hidden", a->transform());
    hidden->SetActive(false);
    EXPECT_EQ(SceneNode::Find("c"), c);
    // A path leads down from a node, and a leading slash demands a root, which b is not. The
    // search in the scene skips inactive nodes; the one from a transform finds them, but a bare
    // name reaches its direct children only.
    EXPECT_EQ(SceneNode::Find("a/b/c"), c);
    EXPECT_EQ(SceneNode::Find("/a"), a);
    EXPECT_EQ(SceneNode::Find("/b"), nullptr);
    EXPECT_EQ(SceneNode::Find("hidden"), nullptr);
    EXPECT_EQ(a->transform()->Find("hidden"), hidden->transform());
    EXPECT_EQ(a->transform()->Find("c"), nullptr);
    c->setTag("goal");
    EXPECT_EQ(SceneNode::FindWithTag("goal"), c);

    Witness* witness = c->AddComponent<First>();
    hidden->AddComponent<Witness>();
    EXPECT_EQ(a->GetComponentInChildren<Witness>(), witness);
    // Inactive nodes are left out unless asked for, so the witness on the hidden node counts in
    // the second search alone.
    EXPECT_EQ(a->GetComponentsInChildren(Witness::Type).size(), 1u);
    EXPECT_EQ(a->GetComponentsInChildren(Witness::Type, true).size(), 2u);
    EXPECT_EQ(c->GetComponentInParent<Transform>(), c->transform());
    EXPECT_EQ(EngineObject::FindObjectOfType(&Witness::Type), witness);
    take();
    c->SendMessage("Greet");
    EXPECT_EQ(take(), (Calls{"c greeted"}));
}

TEST_F(EngineTest, ANewParentKeepsTheWorldPoseOnlyWhenAsked) {
    Transform* parent = SceneNode::Create("parent")->transform();
    parent->SetPositionAndRotation({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    parent->setLocalScale({2, 2, 2});
    Transform* child = SceneNode::Create("child")->transform();
    child->setPosition({1, 2, 3});
    child->setParent(parent);
    EXPECT_EQ(child->position(), Vector3(1, 2, 3));
    EXPECT_EQ(child->lossyScale(), Vector3(1, 1, 1));
    child->SetParent(nullptr, false);
    EXPECT_EQ(child->position(), child->localPosition());
    child->setLocalPosition({0, 0, 1});
    child->SetParent(parent, false);
    // Without keeping the pose, the local (0, 0, 1) is doubled by the parent's scale and turned by
    // 90 degrees to (2, 0, 0), then moved by 10 to 12.
    EXPECT_EQ(child->position(), Vector3(12, 0, 0));
    // A node can't hang below its own child, as that would close the tree into a ring.
    EXPECT_THROW(parent->setParent(child), InvalidOperationException);
    EXPECT_THROW(parent->GetChild(1), ArgumentOutOfRangeException);

    child->setHasChanged(false);
    EXPECT_FALSE(child->hasChanged());
    // Moving the parent also changes the child's place in the world, so the child must be marked
    // although its local values stay the same.
    parent->Translate({0, 1, 0}, Space::World);
    EXPECT_TRUE(child->hasChanged());
}

TEST_F(EngineTest, ANodeKeepsItsSizeOnAParentOfAnyShape) {
    const auto sizeOf = [](const Transform& node, Vector3 axis) {
        return node.localToWorldMatrix().MultiplyVector(axis).length();
    };
    // On a turned child, uneven scales shear and negative ones mirror. The size must survive that,
    // and repeated rides must not let errors pile up.
    for (const Vector3 shape : {Vector3{1, 4, 1}, Vector3{-1, 1, 1}, Vector3{2, -0.5f, 3}})
        for (const float angle : {0.0f, 30.0f, 45.0f, 90.0f, 200.0f, 315.0f}) {
            Transform* parent = SceneNode::Create("parent")->transform();
            parent->setLocalScale(shape);
            Transform* child = SceneNode::Create("child")->transform();
            child->setLocalScale({1, 2, 3});
            child->setEulerAngles({0, 20, angle});
            for (int ride = 0; ride < 4; ++ride) {
                child->setParent(parent);
                EXPECT_NEAR(sizeOf(*child, Vector3::right()), 1, 1e-4) << angle;
                EXPECT_NEAR(sizeOf(*child, Vector3::up()), 2, 1e-4) << angle;
                child->setParent(nullptr);
            }
            EXPECT_EQ(child->localScale(), Vector3(1, 2, 3)) << angle;
        }
}

TEST_F(EngineTest, ARotationOfAnyLengthOnlyTurns) {
    Transform* root = SceneNode::Create("root")->transform();
    Transform* child = SceneNode::Create("child", root)->transform();
    child->setLocalPosition({0, 0, 1});
    for (const auto set : {&Transform::setLocalRotation, &Transform::setRotation}) {
        (root->*set)({0, 2, 0, 2});
        EXPECT_EQ(child->position(), Vector3(1, 0, 0));
        EXPECT_EQ(root->lossyScale(), Vector3(1, 1, 1));
    }
    const Quaternion step = Quaternion::Euler(1, 2, 3);
    // Each product adds a little rounding error, so without renormalizing the length would drift
    // over this many steps.
    for (int i = 0; i < 200000; ++i) root->setLocalRotation(root->localRotation() * step);
    EXPECT_NEAR(root->forward().length(), 1, 1e-6);
}

TEST_F(EngineTest, UnloadingASceneSparesWhatSurvives) {
    const Scene town = engine.scenes.CreateScene("town");
    engine.scenes.SetActiveScene(town);
    SceneNode* stays = SceneNode::Create("stays");
    SceneNode::Create("goes")->AddComponent<Witness>();
    // Takes the node out of the town, so unloading passes it by.
    EngineObject::DontDestroyOnLoad(stays);
    EXPECT_TRUE(engine.scenes.UnloadScene(town));
    // Unloading is accepted at once, but the nodes go with the next frame.
    EXPECT_NE(SceneNode::Find("goes"), nullptr);
    frame();
    EXPECT_EQ(SceneNode::Find("goes"), nullptr);
    EXPECT_EQ(SceneNode::Find("stays"), stays);
    EXPECT_FALSE(town.IsValid());
    // The scene that remains active refuses to be unloaded.
    EXPECT_FALSE(engine.scenes.UnloadScene(engine.scenes.GetActiveScene()));
}

// ---- Routines

Routine countdown(std::vector<std::string>* log, int from) {
    for (; from > 0; --from) {
        log->push_back(std::to_string(from));
        co_await nextFrame();
    }
    // Makes the later calls fail: the first countdown ends with 2 entries in the log, the others
    // find at least 6.
    if (log->size() > 3) throw InvalidOperationException("too long");
}

Routine parentRoutine(std::vector<std::string>* log) {
    co_await countdown(log, 2);
    log->push_back("child done");
    co_await endOfFrame();
    log->push_back("end of frame");
    co_await seconds(0.25f);
    log->push_back("waited");
    try {
        co_await countdown(log, 1);
    } catch (const InvalidOperationException&) {
        log->push_back("child failed");
    }
    // Nobody catches this failure, so it ends the parent too and the line below stays out of the
    // log.
    co_await countdown(log, 1);
    log->push_back("never reached");
}

TEST_F(EngineTest, RoutinesWaitForFramesTimeAndEachOther) {
    Witness* owner = SceneNode::Create("a")->AddComponent<Witness>();
    std::vector<std::string> log;
    const RoutineId id = owner->StartRoutine(parentRoutine(&log));
    // A routine runs up to its first wait as soon as it is started.
    EXPECT_EQ(log, (Calls{"2"}));
    frame();
    EXPECT_EQ(log.size(), 2u);
    frame();
    // The end of the frame is still ahead when the child finishes, so both entries fall into the
    // same frame.
    EXPECT_EQ(log, (Calls{"2", "1", "child done", "end of frame"}));
    // Two frames make 0.2 seconds, less than the 0.25 waited for; the third passes it.
    frame();
    frame();
    EXPECT_EQ(log.size(), 4u);
    frame();
    EXPECT_EQ(log.back(), "1");
    frame();
    EXPECT_EQ(log.size(), 8u);
    EXPECT_TRUE(engine.routines.running(id));
    frame();
    EXPECT_FALSE(engine.routines.running(id));
    EXPECT_EQ(log.size(), 8u);
}

TEST_F(EngineTest, AComponentWithoutANodeStartsNoRoutine) {
    std::vector<std::string> log;
    // The start is refused before the routine's body runs, so the log stays empty.
    EXPECT_THROW(make<Witness>()->StartRoutine(parentRoutine(&log)), NullReferenceException);
    EXPECT_TRUE(log.empty());
}

Routine stopsItself(Witness* owner, std::shared_ptr<int> held) {
    co_await nextFrame();
    EngineObject::DestroyImmediate(owner->sceneNode());
    ++*held; // still there: it is freed once it suspends
    co_await nextFrame();
    ++*held;
}

TEST_F(EngineTest, ARoutineThatDestroysItsOwnerIsFreedWhenItSuspends) {
    Witness* owner = SceneNode::Create("a")->AddComponent<Witness>();
    auto held = std::make_shared<int>(0);
    owner->StartRoutine(stopsItself(owner, held));
    // One count is held here and one by the routine's own frame; its drop to 1 shows that the
    // frame was freed.
    EXPECT_EQ(held.use_count(), 2);
    frame();
    EXPECT_EQ(held.use_count(), 1);
    EXPECT_EQ(*held, 1);
}

Routine waitsForWhatStopsIt(Witness* owner, std::shared_ptr<int> asked) {
    const std::function<bool()> done = [owner, asked] {
        // Stopping from inside the condition must not free the routine yet, as the condition lives
        // in it and reads its captured pointer once more.
        if (++*asked == 2) owner->StopAllRoutines();
        return *asked == 2; // still there: it is freed once it has answered
    };
    co_await until(done);
    ++*asked;
}

TEST_F(EngineTest, ARoutineMayBeStoppedByWhatItWaitsFor) {
    Witness* owner = SceneNode::Create("a")->AddComponent<Witness>();
    const auto asked = std::make_shared<int>(0);
    owner->StartRoutine(waitsForWhatStopsIt(owner, asked));
    frame();
    frame();
    // A third count would mean that the routine went on after it was stopped.
    EXPECT_EQ(*asked, 2);
    EXPECT_EQ(asked.use_count(), 1);
}

TEST_F(EngineTest, ThreadsWriteToTheLogAndAreHeardInTheNextFrame) {
    std::vector<std::string> texts;
    const auto id = Log::received().add([&](const LogEntry& entry) {
        texts.push_back(entry.text);
        // An entry written by a listener waits for the next frame, as those from other threads do,
        // instead of calling the listener again from within itself.
        if (texts.size() < 3) Log::info("about that"); // must not recurse
    });
    std::thread([] { Log::info("from elsewhere"); }).join();
    EXPECT_TRUE(texts.empty());
    frame();
    EXPECT_EQ(texts, (Calls{"from elsewhere"}));
    frame();
    EXPECT_EQ(texts.size(), 2u);
    Log::received().remove(id);
}

TEST_F(EngineTest, AListOfTheLivingClosesItsHolesButNotDuringAVisit) {
    LiveList<Witness> list;
    std::vector<Witness*> all;
    for (const char* name : {"a", "b", "c"}) all.push_back(SceneNode::Create(name)->AddComponent<Witness>());
    for (int i = 0; i < 100; ++i) {
        list.add(*all[0]);
        list.remove(*all[0]);
    }
    // Adding and removing over and over reuses places, so the list doesn't grow with the number of
    // changes.
    EXPECT_LT(list.placeCount(), 4u);

    for (Witness* one : all) list.add(*one);
    take();
    // Removing during a visit leaves holes instead of moving entries, so c is neither skipped nor
    // visited twice. The nested visit passes over the holes, and the witness added again is not
    // visited in this round.
    list.each([&](Witness& one) {
        one.hear("visited");
        if (&one != all[0]) return;
        list.remove(*all[0]);
        list.remove(*all[1]);
        list.each([](Witness& left) { left.hear("seen"); });
        list.add(*all[0]);
    });
    EXPECT_EQ(take(), (Calls{"a visited", "c seen", "c visited"}));
}

TEST(EngineParts, AreMadeOnceAndEndAfterTheScenesWhileTheEngineStillAnswers) {
    // Static because a local class can't use the automatic variables of the function around it.
    static std::string story;
    struct Weather {
        Weak<SceneNode> cloud = SceneNode::Create();
        explicit Weather(Engine& engine) {
            engine.animationPass.add([] { story += "wind "; });
        }
        // The cloud must be gone by now, since scenes end before the parts, and the engine must
        // still report its one frame.
        ~Weather() { story += cloud || Engine::current().time.frameCount != 1 ? "too early" : "calm"; }
    };
    // The second run shows that a new engine makes its own part rather than reusing the old one.
    for (int run = 0; run < 2; ++run) {
        story.clear();
        {
            Engine engine;
            EXPECT_EQ(&engine.part<Weather>(), &enginePart<Weather>());
            engine.Step(0.1f);
        }
        EXPECT_EQ(story, "wind calm");
    }
}

} // namespace
