/*
 * Tests the animator from its small parts up to whole characters. Hashes, blend weights and
 * conditions are checked with tables of cases; Crossroads builds a machine without clips to see
 * which states are entered, and Fighter a character whose body really plays. The later tests hide,
 * swap, copy or destroy parts of that character and ask which clip runs. Most of them step the
 * engine by 0.125 s, which a float holds exactly, so clip times can be compared for equality.
 */
#include "animation/LitAnimator.h"

#include "engine/Engine.h"
#include "util/object/Message.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

using ParameterType = LitAnimatorParameterType;
using Mode = LitAnimatorConditionMode;
using FlatTree = LitBlendTreeSerialization;

// The flag is set for each kind, the number in the one field that suits it. So a trigger made with
// 1 is set, and one made without a value isn't.
Ref<LitAnimatorParameter> parameter(std::string_view name, ParameterType kind, float value = 0) {
    const auto made = make<LitAnimatorParameter>();
    made->name = name;
    made->kind = kind;
    made->defaultBool = value != 0;
    (kind == ParameterType::Int ? void(made->defaultInt = int(value)) : void(made->defaultFloat = value));
    return made;
}

TEST(LitParameterName, ItsHashCountsUtf16UnitsAndWraps) {
    // 97 * 31 * 31 + 98 * 31 + 99 = 96354.
    EXPECT_EQ(LitParameterName::hashOf("abc"), 96354);
    // One character beyond the 16-bit range counts as its two surrogates, not as one code point or
    // four bytes.
    EXPECT_EQ(LitParameterName::hashOf("\U0001F600"), 0xD83D * 31 + 0xDE00);
    // The sum overflows 32 bits on the way and has to wrap to the lowest value.
    EXPECT_EQ(LitParameterName::hashOf("polygenelubricants"), INT32_MIN);
}

TEST(BlendTree, AValueIsSharedBetweenTheFirstThresholdsAroundIt) {
    struct Case {
        std::vector<float> thresholds;
        float value;
        std::vector<float> weights;
    };
    // 0.25 lies a quarter of the way from 0 to 1, so the nearer end gets 0.75. Outside of the
    // range the end has it all. In {0, 3, 1, 2} the first neighbours around 1.5 are 0 and 3, each
    // halfway off, and the later 1 and 2 get nothing. A lone threshold takes even NaN, while two
    // give it no weight.
    for (const Case& c : std::initializer_list<Case>{
             {{0, 1, 2}, 0.25f, {0.75f, 0.25f, 0}},
             {{0, 1, 2}, 1, {0, 1, 0}},
             {{0, 1, 2}, -1, {1, 0, 0}},
             {{0, 1, 2}, 3, {0, 0, 1}},
             {{1, 1}, 1, {1, 0}},
             {{0, 3, 1, 2}, 1.5f, {0.5f, 0.5f, 0, 0}},
             {{5}, NAN, {1}},
             {{0, 1}, NAN, {0, 0}},
         }) {
        // Starts with one wrong element, so the function has to set both the size and the
        // contents.
        std::vector<float> weights{9};
        FlatTree::ChildTree::Calculate1DWeight(c.value, c.thresholds, weights);
        EXPECT_EQ(weights, c.weights) << c.value;
    }
}

// The root has A and a node; that has B and C.
struct TwoLevelsTest : testing::Test {
    TwoLevelsTest() {
        parameters.emplace_back(parameter("x", ParameterType::Float, 0.25f));
        parameters.emplace_back(parameter("y", ParameterType::Float, 0.5f));
        tree.parametersNames = {"x", "y"};
        for (const std::string& name : tree.parametersNames) {
            tree.childTrees.emplace_back().blendParameter = name;
            tree.childTrees.back().thresholds = {0, 1};
        }
        for (const char* name : {"A", "B", "C"})
            (tree.childClips.emplace_back().clip = make<AnimationClip>())->setName(name);
        // Node 0 is the root. Node 1 hangs below it as child 1, next to clip A, which is child 0;
        // B and C are children 0 and 1 of node 1. So each node has one child for each of its two
        // thresholds.
        tree.parentTreeIDs = {-1, 0};
        tree.treeLocalIDs = {0, 1};
        tree.clipParentID = {0, 1, 1};
        tree.clipLocalIDs = {0, 0, 1};
    }

    Engine engine;
    LitAnimatorParameters parameters;
    FlatTree tree;
};

TEST_F(TwoLevelsTest, WeightsMultiplyOnTheWayDownAndOfOneClipTheLastCounts) {
    // Copied before the first calculation, so that it brings no weights along.
    FlatTree doubled = tree;
    tree.CalculateWeights(parameters);
    // x = 0.25 gives A 0.75 and the node 0.25; y = 0.5 halves the latter into 0.125 for B and for
    // C.
    EXPECT_EQ(tree.clipWeights(), (std::vector{0.75f, 0.125f, 0.125f}));
    // C's place now holds A's clip. That clip is listed once, with the 0.125 of its last place;
    // neither 0.75 nor the sum 0.875 counts.
    doubled.childClips[2] = doubled.childClips[0];
    doubled.CalculateWeights(parameters);
    EXPECT_EQ(doubled.clipWeights(), (std::vector{0.125f, 0.125f}));
}

TEST_F(TwoLevelsTest, WhatCanNotPlayIsFoundBeforehand) {
    EXPECT_EQ(tree.fault(parameters), "");
    // Each entry spoils one thing in a sound tree and names words that the answer has to contain.
    // Local ID 2 points past the two children of a node, and parent 1 for the root makes the two
    // nodes hang on each other.
    const std::pair<void (*)(FlatTree&), std::string_view> cases[]{
        {[](FlatTree& t) { t.childTrees.clear(); }, "rootTree missing"},
        {[](FlatTree& t) { t.clipLocalIDs.pop_back(); }, "length"},
        {[](FlatTree& t) { t.parentTreeIDs[1] = -2; }, "a node of its tree hangs"},
        {[](FlatTree& t) { t.clipLocalIDs[2] = 2; }, "a leaf of its tree hangs"},
        {[](FlatTree& t) { t.parentTreeIDs[0] = 1; }, "circle"},
        {[](FlatTree& t) { t.childClips[1].clip = nullptr; }, "no clip"},
        {[](FlatTree& t) { t.childTrees[1].thresholds[0] = NAN; }, "no number"},
        {[](FlatTree& t) { t.childTrees[1].type = LitAnimatorBlendTree::BlendTreeType(1); }, "Simple1D"},
        {[](FlatTree& t) { t.childTrees[1].blendParameter = "z"; }, "isn't there"},
        {[](FlatTree& t) { t.parametersNames.pop_back(); }, "parametersNames"},
    };
    for (const auto& [spoil, fault] : cases) {
        // A fresh copy for each case, so that an earlier fault can't hide a later one.
        FlatTree spoilt = tree;
        spoil(spoilt);
        EXPECT_NE(spoilt.fault(parameters).find(fault), fault.npos) << fault;
    }
}

TEST(LitAnimatorMachine, AConditionHoldsByTheTypeOfItsParameter) {
    struct Case {
        ParameterType kind;
        float value;
        Mode mode;
        std::string_view answer;
    };
    // The threshold is 2 throughout. A trigger goes by whether it is set and ignores the mode,
    // even IfNot. Comparisons are strict, as 2 isn't greater than 2. A mode that doesn't suit a
    // Bool or an Int throws, and its message is the expected answer.
    for (const Case& c : std::initializer_list<Case>{
             {ParameterType::Trigger, 1, Mode::IfNot, "true"},
             {ParameterType::Trigger, 0, Mode::Equals, "false"},
             {ParameterType::Bool, 1, Mode::If, "true"},
             {ParameterType::Bool, 1, Mode::IfNot, "false"},
             {ParameterType::Bool, 1, Mode::Less, "mode not match type Less   Bool"},
             {ParameterType::Float, 2, Mode::Greater, "false"},
             {ParameterType::Float, 1.5f, Mode::Less, "true"},
             {ParameterType::Int, 3, Mode::Greater, "true"},
             {ParameterType::Int, 2, Mode::Equals, "mode not match type Equals   Int"},
         }) {
        std::string answer;
        try {
            answer = LitAnimatorMachine::IsMatch(*parameter("p", c.kind, c.value), {c.mode, 2, {}}) ? "true"
                                                                                                    : "false";
        } catch (const HostException& failure) {
            answer = failure.message();
        }
        EXPECT_EQ(answer, c.answer) << int(c.kind) << " " << int(c.mode);
    }
}

// From A, "go" leads to B for a second. "source" leads from A to C, "destination" from B to D, "any" to E.
struct Crossroads {
    using Source = LitAnimatorTransitionInterruptionSource;

    explicit Crossroads(Source interruption, bool canTransitionToSelf = false) {
        // Gives a list with one transition, which opens by the bool of that name and fades for one
        // second, so that it still runs when the test steps the engine.
        const auto way = [&](const char* name, int to) {
            LitAnimatorTransitions one(1);
            one[0] = make<LitAnimatorStateTransition>();
            one[0]->conditions = {{Mode::If, 0, LitParameterName(name)}};
            one[0]->destinationStateID = to;
            one[0]->duration = 1;
            one[0]->hasFixedDuration = true;
            one[0]->interruptionSource = interruption;
            one[0]->canTransitionToSelf = canTransitionToSelf;
            return one;
        };
        LitAnimator::Layers layers(1);
        layers[0] = make<LitAnimatorLayer>();
        LitAnimatorMachine& machine = layers[0]->stateMachine;
        for (const char* name : {"A", "B", "C", "D", "E"})
            machine.states.emplace_back(make<LitAnimatorState>(Ref<AnimationClip>(), name));
        // "source" stands before "go" in A's list, and so comes first in the order of its
        // transitions.
        LitAnimatorTransitions fromA = way("source", 2);
        fromA.push_back(way("go", 1)[0]);
        machine.states[0]->setTransitions(std::move(fromA));
        machine.states[1]->setTransitions(way("destination", 3));
        machine.anyStateTransitions = way("any", 4);
        machine.defaultState = machine.states[0];

        LitAnimatorParameters parameters;
        for (const char* name : {"go", "source", "destination", "any"})
            parameters.emplace_back(parameter(name, ParameterType::Bool));
        animator->setLayers(std::move(layers));
        animator->setParameters(std::move(parameters));
        animator->AddEnterHandler(onEnter.get());
        // This call already enters A and B: the next test clears "go" before its first step and
        // still finds "AB".
        animator->SetBool("go", true);
    }

    // Declared first, so that it is there when the next member creates its node, and goes last.
    Engine engine;
    LitAnimator* animator = SceneNode::Create()->AddComponent<LitAnimator>();
    std::string entered;
    Ref<LitAnimator::LitAnimatorEventhandler> onEnter = make<LitAnimator::LitAnimatorEventhandler>(
        [this](LitAnimator&, LitAnimatorState& state) { entered += *state.name; });
};

TEST(LitAnimatorMachine, ARunningTransitionSaysWhatMayInterruptIt) {
    using enum Crossroads::Source;
    struct Case {
        Crossroads::Source interruption;
        std::vector<std::string_view> holding;
        std::string_view entered;
    };
    // "any" interrupts even with None. Source alone lets neither of the two through, yet the
    // combined settings do take "source". Where both hold, the order in the setting's name decides
    // between C and D; with DestinationThenSource, C is reached once "destination" is off.
    for (const Case& c : std::initializer_list<Case>{
             {None, {"source", "destination"}, "AB"},
             {None, {"any"}, "ABE"},
             {Source, {"source", "destination"}, "AB"},
             {Destination, {"source"}, "AB"},
             {Destination, {"source", "destination"}, "ABD"},
             {SourceThenDestination, {"source", "destination"}, "ABC"},
             {DestinationThenSource, {"source", "destination"}, "ABD"},
             {DestinationThenSource, {"source"}, "ABC"},
         }) {
        Crossroads at(c.interruption);
        at.animator->GetParameter("go")->defaultBool = false;
        // Written past SetBool, which would look at the transitions at once. This way the step
        // finds all the conditions of the case together.
        for (const std::string_view name : c.holding) at.animator->GetParameter(name)->defaultBool = true;
        at.engine.Step(0.125f);
        EXPECT_EQ(at.entered, c.entered) << int(c.interruption);
    }
}

TEST(LitAnimatorMachine, ATransitionFromAnyStateRepeatsOnlyIfItMay) {
    for (const bool may : {false, true}) {
        Crossroads at(Crossroads::Source::None, may);
        // "any" stays set, so after E is entered its condition still holds, and a transition that
        // may lead to its own state is taken again in the step.
        at.animator->SetBool("any", true);
        at.engine.Step(0.125f);
        // Without the handler the second step must add no letter, though "any" still holds.
        at.animator->RemoveEnterHandler(at.onEnter.get());
        at.engine.Step(0.125f);
        EXPECT_EQ(at.entered, may ? "ABEE" : "ABE");
    }
}

// Notes what the events of clips tell it.
struct Ear final : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void Hear(std::string_view text) { heard += text; }
    std::string heard;
};
// The events of a clip name their function by text; this table is where "Hear" is found.
constexpr Message earMessages[]{message<&Ear::Hear>("Hear")};
constinit TypeInfo Ear::Type{describe<Ear, ScriptBehaviour>("Ear", earMessages)};

// Has no condition and no exit time; the caller adds what should hold it back.
LitAnimatorTransitions wayTo(int destination) {
    LitAnimatorTransitions one;
    one.emplace_back(make<LitAnimatorStateTransition>())->destinationStateID = destination;
    return one;
}

// From "idle", a trigger leads to "strike", which ends by its exit time. Both last a second.
struct Fighter {
    // Builds the character and leaves him in the middle of his strike, 0.25 s into it, with its
    // exit time at 0.75. The times that the tests expect count from there.
    explicit Fighter(bool playAutomatically = false) {
        LitAnimator::Layers layers(1);
        LitAnimatorMachine& machine = (layers[0] = make<LitAnimatorLayer>())->stateMachine;
        for (const char* name : {"idle", "strike"}) {
            const auto clip = make<AnimationClip>();
            clip->setName(name);
            clip->wrapMode = WrapMode::Loop;
            // Moves x from 0 to 1 over the second of the clip, so that the body's position shows
            // how far the clip has come.
            clip->SetCurve("", &Transform::Type, "localPosition.x", AnimationCurve::Linear(0, 0, 1, 1).get());
            animation->AddClip(clip.get(), name);
            machine.states.emplace_back(make<LitAnimatorState>(clip, name));
        }
        LitAnimatorTransitions strike = wayTo(1), end = wayTo(0);
        strike[0]->conditions = {{Mode::If, 0, LitParameterName("strike")}};
        end[0]->hasExitTime = true;
        end[0]->exitTime = 0.75f;
        machine.states[0]->setTransitions(std::move(strike));
        machine.states[1]->setTransitions(std::move(end));
        machine.defaultState = machine.states[0];
        // With playAutomatically the Animation has "idle" to start by itself. Tests that run with
        // both values check that this doesn't displace the state of the animator.
        animation->clip = animation->GetClip("idle");
        animation->playAutomatically = playAutomatically;

        LitAnimatorParameters parameters;
        parameters.emplace_back(parameter("strike", ParameterType::Trigger));
        animator->setLayers(std::move(layers));
        animator->setParameters(std::move(parameters));
        animator->SetTrigger("strike");
        step(2);
    }
    void step(int frames) {
        while (frames-- > 0) engine.Step(0.125f);
    }
    void stall() { // until any clip that plays once has ended
        // Without the higher limit the engine would cut a step of 2 s short. The clips last one
        // second, so one such frame goes well past their end.
        engine.time.maximumDeltaTime = 2;
        engine.Step(2);
    }
    // The frames pass while the part is inactive. Without frames of its own a caller gets one.
    void hide(SceneNode* part, int frames = 1) {
        part->SetActive(false);
        step(frames);
        part->SetActive(true);
    }
    // Joins the names of the clips that are enabled at speed 1. Two at once would show as one
    // longer word, a paused or hastened clip doesn't count, and an empty string means that nothing
    // plays normally.
    std::string playing() const {
        std::string names;
        for (const Ref<AnimationState>& state : animation->states())
            if (state->enabled && state->speed == 1) names += *state->name;
        return names;
    }
    LitAnimatorMachine& machine() const { return animator->layers()[0]->stateMachine; }

    Engine engine;
    // The animator sits on the node and the Animation on the body below it, so tests can hide,
    // replace or move the body alone.
    SceneNode* node = SceneNode::Create();
    SceneNode* body = SceneNode::Create("body", node->transform());
    Animation* animation = body->AddComponent<Animation>();
    LitAnimator* animator = node->AddComponent<LitAnimator>();
};

TEST(LitAnimator, AClipThatHasRunOutHasPassedItsExitTimes) {
    // The clip is already at 0.25 s, so 0.125 lies behind it, 0.75 ahead, and 1.5 beyond its end.
    // In each case a clip that has ended must let him go.
    for (const float exitTime : {0.125f, 0.75f, 1.5f}) {
        Fighter one;
        one.animation->State("strike")->wrapMode = WrapMode::Once;
        one.machine().states[1]->transitions()[0]->exitTime = exitTime;
        one.stall();
        EXPECT_EQ(one.playing(), "idle") << exitTime;
        one.animator->SetTrigger("strike");
        one.step(1);
        EXPECT_EQ(one.playing(), "strike") << exitTime;
    }
    Fighter dead;
    dead.animation->State("strike")->wrapMode = WrapMode::Once;
    // Now the exit needs the trigger as well. The clip runs out without it, so he stays in
    // "strike" with nothing playing until the trigger comes, which works at once and without a
    // step.
    dead.machine().states[1]->transitions()[0]->conditions = {{Mode::If, 0, LitParameterName("strike")}};
    dead.stall();
    dead.step(1);
    EXPECT_EQ(dead.playing(), "");
    dead.animator->SetTrigger("strike"); // which is his revival
    EXPECT_EQ(dead.playing(), "idle");
    dead.animator->Play("strike", 0, 0); // starts no clip: nothing has run out
    dead.step(1);
    EXPECT_EQ(dead.animator->layers()[0]->stateMachine.CurrentState()->name, "strike");
}

// While it goes over into "strike", "idle" runs out, and a script changes a parameter in each frame.
TEST(LitAnimator, AnInterruptibleStrikeBeginsOnce) {
    for (const bool stalls : {false, true}) {
        Fighter one;
        one.step(4);
        EXPECT_EQ(one.playing(), "idle");
        one.animation->State("idle")->wrapMode = WrapMode::Once;
        // This way may be interrupted by those of its source, and so by itself: its exit time
        // stays passed while it fades. Even so "strike" must be entered once.
        LitAnimatorTransitions strike = wayTo(1);
        strike[0]->hasExitTime = strike[0]->hasFixedDuration = true;
        strike[0]->exitTime = strike[0]->duration = 0.5f;
        strike[0]->interruptionSource = LitAnimatorTransitionInterruptionSource::SourceThenDestination;
        one.machine().states[0]->setTransitions(std::move(strike));
        // Nothing leads out of "strike", so a second entry could come only from the transition
        // itself.
        one.machine().states[1]->setTransitions({});

        std::string entered;
        const auto onEnter = make<LitAnimator::LitAnimatorEventhandler>(
            [&](LitAnimator&, LitAnimatorState& state) { entered += *state.name; });
        one.animator->AddEnterHandler(onEnter.get());
        if (stalls) one.stall();
        // Nine frames are 1.125 s, enough for the exit time of 0.5 s and the fade of 0.5 s after
        // it.
        for (int i = 0; i < 9; ++i) {
            one.animator->SetFloat("strike", 0);
            one.step(1);
        }
        EXPECT_EQ(entered, "strike") << stalls;
    }
}

// A strike follows another one. It tells "a" at its start, "b" after an eighth, and so on.
TEST(LitAnimator, AClipThatBeginsLateTellsWhatLiesOnTheWay) {
    struct Case {
        std::string_view name;
        float offset, fade;
        std::optional<float> movedTo;
        std::string_view heard;
    };
    // Letters count eighths of a second: an offset of 0.25 begins with "c", a move to 0.5 with
    // "e", and one back to 0 with "a". In the same three frames a strike that runs from where it
    // began tells three letters, and one that the handler has moved tells two. What lies before
    // the starting point stays unheard.
    for (const Case& c : std::initializer_list<Case>{
             {"by exit time", 0, 0, {}, "abc"},
             {"during a fade", 0, 0.5f, {}, "abc"},
             {"from its offset", 0.25f, 0, {}, "cde"},
             {"a script moves it on", 0, 0, 0.5f, "ef"},
             {"a script moves it back", 0.25f, 0.5f, 0, "ab"},
         }) {
        Fighter one;
        Ear* ear = one.body->AddComponent<Ear>();
        AnimationClip* strike = one.animation->GetClip("strike");
        // One event for each step of 0.125 s, from "a" at 0 to "h" at 0.875.
        for (int i = 0; i < 8; ++i) {
            const auto event = make<AnimationEvent>();
            event->time = float(i) / 8;
            event->functionName = "Hear";
            event->stringParameter = std::string(1, char('a' + i));
            strike->AddEvent(event.get());
        }
        LitAnimatorTransitions again = wayTo(1);
        again[0]->hasExitTime = again[0]->hasFixedDuration = true;
        // The running strike stands at 0.25 s, so the three steps below reach this and go on in
        // the next strike.
        again[0]->exitTime = 0.5f;
        again[0]->offset = c.offset;
        again[0]->duration = c.fade;
        one.machine().states[1]->setTransitions(std::move(again));
        const auto onEnter = make<LitAnimator::LitAnimatorEventhandler>([&](LitAnimator& animator, auto&) {
            // Forgets what the first strike has told, so that just the second is compared.
            ear->heard.clear();
            if (c.movedTo) animator.Play("strike", 0, *c.movedTo);
        });
        one.animator->AddEnterHandler(onEnter.get());
        one.step(3);
        EXPECT_EQ(ear->heard, c.heard) << c.name;
    }
}

// Switching the animator off holds the strike where it is; hiding the node meanwhile sends him
// back to his default state. Afterwards both cases have to obey a trigger as usual.
TEST(LitAnimator, APauseGoesOnWhereItWasUnlessTheNodeWasHiddenMeanwhile) {
    for (const bool playAutomatically : {false, true})
        for (const bool isHidden : {false, true}) {
            Fighter one(playAutomatically);
            EXPECT_EQ(one.playing(), "strike");
            one.animator->setEnabled(false);
            // These are 1.125 s, which would take the strike far past its exit time if the pause
            // counted.
            one.step(9);
            if (isHidden) one.hide(one.node);
            one.animator->setEnabled(true);
            one.step(1);
            EXPECT_EQ(one.playing(), isHidden ? "idle" : "strike");
            one.step(7);
            EXPECT_EQ(one.playing(), "idle");
            one.animator->SetTrigger("strike");
            one.step(1);
            EXPECT_EQ(one.playing(), "strike");
        }
}

// An animator that goes must not leave its hold on the clips behind. As playing() asks for speed
// 1, "idle" has to run normally also when the animator was switched off before.
TEST(LitAnimator, WhoDestroysItCanPlayTheClips) {
    for (const bool isOff : {false, true}) {
        Fighter one;
        one.animator->setEnabled(!isOff);
        EngineObject::DestroyImmediate(one.animator);
        one.animation->Play("idle");
        EXPECT_EQ(one.playing(), "idle") << isOff;
    }
}

// Neither the strike from the set-up nor the trigger given while he was hidden may survive: either
// would show as "strike" instead of the default state.
TEST(LitAnimator, StunnedWhileItIsHiddenItBeginsAnew) {
    Fighter one;
    one.node->SetActive(false);
    one.animator->SetTrigger("strike");
    one.animator->setEnabled(false);
    one.node->SetActive(true);
    one.hide(one.node);
    one.animator->setEnabled(true);
    one.step(1);
    EXPECT_EQ(one.playing(), "idle");
}

// Hiding the body stops its Animation but not the machine, which has to take up the clip at the
// same time when the body is back, whether or not the animator was off meanwhile.
TEST(LitAnimator, ABodyThatAloneWasHiddenGoesOnWhereItWas) {
    for (const bool playAutomatically : {false, true})
        for (const bool isOff : {false, true}) {
            SCOPED_TRACE(testing::Message() << playAutomatically << isOff);
            Fighter one(playAutomatically);
            const auto hide = [&] {
                if (isOff) one.animator->setEnabled(false);
                one.hide(one.body, 3);
                // The flag is used as a number of frames: one more passes with the body shown
                // while the animator is still off, and it mustn't count.
                one.step(isOff);
                one.animator->setEnabled(true);
            };
            hide();
            one.step(1);
            EXPECT_EQ(one.playing(), "strike");
            // 0.25 s from the set-up and the one step since; the hidden frames are left out.
            EXPECT_EQ(one.animation->State("strike")->time, 0.375);
            one.step(4);
            EXPECT_EQ(one.playing(), "idle");

            one.animator->SetTrigger("strike");
            one.animation->State("strike")->wrapMode = WrapMode::Once;
            // Without a way out the strike ends for good.
            one.machine().states[1]->setTransitions({}); // he dies of it
            one.stall();
            hide();
            one.step(2);
            EXPECT_EQ(one.playing(), "");
            // The body lies where the clip ended, at x = 1. A strike that began anew would have
            // put it back towards 0.
            EXPECT_EQ(one.body->transform()->localPosition().x, 1);
        }
}

TEST(LitAnimator, WhoWasHiddenInHisStrikeGoesOnInTheNextWhenHisBodyAloneIsHidden) {
    Fighter one;
    // Hiding the whole node starts him over. That must leave no mark that would make the body's
    // hiding below count as a new beginning too.
    one.hide(one.node);
    one.step(1);
    EXPECT_EQ(one.playing(), "idle");
    one.animator->SetTrigger("strike");
    one.step(2);
    one.hide(one.body, 3);
    one.step(1);
    EXPECT_EQ(one.playing(), "strike");
    // The new strike had two steps before the hiding and one after it: 3 * 0.125.
    EXPECT_EQ(one.animation->State("strike")->time, 0.375);
}

// While it is off, the animator neither starts a clip when the body appears nor stops the one that
// a script plays. Switched on, it takes the body back and shows its own state.
TEST(LitAnimator, SwitchedOffItLeavesABodyThatWasHiddenToTheScripts) {
    Fighter one;
    one.body->SetActive(false);
    one.animator->setEnabled(false);
    one.body->SetActive(true);
    EXPECT_EQ(one.playing(), "");
    one.animation->Play("idle");
    one.step(2);
    EXPECT_EQ(one.playing(), "idle");
    // Two steps at normal speed, so no pause of the animator lies on the script's clip.
    EXPECT_EQ(one.animation->State("idle")->time, 0.25);
    one.hide(one.body);
    EXPECT_EQ(one.playing(), "");
    one.animator->setEnabled(true);
    one.step(1);
    EXPECT_EQ(one.playing(), "strike");
}

TEST(LitAnimator, ASpeedThatComesLateSparesClipsWithOneOfTheirOwn) {
    Fighter one;
    const Ref<AnimationClip> idle = one.animation->GetClip("idle"), strike = one.animation->GetClip("strike");
    const auto speeds = [&] {
        return std::pair(one.animation->State("idle")->speed, one.animation->State("strike")->speed);
    };
    SceneNode* wings = SceneNode::Create();
    // Below an inactive node the copy doesn't start yet, so its speed is set before it was ever
    // shown.
    wings->SetActive(false);
    one.node = as<SceneNode>(EngineObject::Instantiate(one.node, wings->transform(), false));
    one.animator = one.node->GetComponent<LitAnimator>();
    one.animation = one.node->GetComponentInChildren<Animation>(true);
    // Set before the animator's speed, so this 5 gives way to 3; the 2 that follows is set after
    // it and stays.
    one.animation->State("strike")->speed = 5;
    one.animator->setSpeed(3); // before its first showing, and yet not late
    EXPECT_EQ(speeds(), std::pair(3.0f, 3.0f));
    one.animation->State("strike")->speed = 2;
    wings->SetActive(true);
    one.step(1);
    EXPECT_EQ(speeds(), std::pair(3.0f, 2.0f));

    // Now the clips come after the speed. The new Animation has "strike" with a speed of its own,
    // which stays 2, while "idle" is added a frame later and still gets 3.
    EngineObject::DestroyImmediate(one.animation);
    one.step(1);
    one.animation = one.node->AddComponent<Animation>();
    one.animation->AddClip(strike.get(), "strike");
    one.animation->State("strike")->speed = 2;
    one.step(1);
    one.animation->AddClip(idle.get(), "idle"); // it was still loading
    one.step(1);
    EXPECT_EQ(speeds(), std::pair(3.0f, 2.0f));
}

// The body of a hero in haste is kept for the next character.
TEST(LitAnimator, ASpeedStaysBehindNoLongerThanItsAnimator) {
    for (const bool isSet : {false, true}) {
        Fighter one;
        one.animator->setSpeed(3);
        SceneNode* next = as<SceneNode>(EngineObject::Instantiate(one.node));
        // The copy is left without a body, so the only one it can play is the one handed over
        // below.
        EngineObject::DestroyImmediate(next->transform()->GetChild(0)->sceneNode());
        // The speed must be gone from the clips whether or not the next animator is given one
        // itself.
        if (isSet) next->GetComponent<LitAnimator>()->setSpeed(1);
        one.step(1);
        one.body->transform()->SetParent(next->transform(), false);
        EngineObject::DestroyImmediate(one.node);
        one.step(1);
        // playing() passes over a clip at speed 3, so this checks the speed along with the state.
        // It is "idle" because the body now follows the next character, who begins there.
        EXPECT_EQ(one.playing(), "idle") << isSet;
    }
}

// A flash on the hero has an Animation of its own, and so has his pet.
TEST(LitAnimator, InANewBodyItsAnimationIsTheOneWithItsClips) {
    for (const bool strikes : {false, true})
        for (const bool isLate : {false, true}) {
            SCOPED_TRACE(testing::Message() << strikes << isLate);
            Fighter one;
            const Ref<AnimationClip> idle = one.animation->GetClip("idle"),
                                     strike = one.animation->GetClip("strike");
            // Has no clips, and comes before the new body among the children; being first mustn't
            // be enough.
            SceneNode::Create("flash", one.node->transform())->AddComponent<Animation>();
            if (isLate) {
                SceneNode* pet = SceneNode::Create("pet", one.node->transform());
                // The pet offers one clip that fits, while the new body still has none.
                pet->AddComponent<Animation>()->AddClip(idle.get(), "idle");
            }
            // Four steps take the strike from 0.25 s to its exit at 0.75, so this case changes
            // bodies in "idle".
            if (!strikes) one.step(4);
            EngineObject::DestroyImmediate(one.body);
            one.step(1);
            one.body = SceneNode::Create("body", one.node->transform());
            one.animation = one.body->AddComponent<Animation>();
            // In the late case the new Animation stands empty for a frame, and the animator must
            // still find it once its clips are there.
            one.step(isLate);
            one.animation->AddClip(strike.get(), "strike");
            one.animation->AddClip(idle.get(), "idle");
            one.step(1);
            EXPECT_EQ(one.animator->animation(), one.animation);
            // The state outlives the old body: a strike is taken up in the new one and isn't begun
            // again from "idle".
            EXPECT_EQ(one.playing(), strikes ? "strike" : "idle");
            one.step(8);
            EXPECT_EQ(one.playing(), "idle");
        }
}

// It was on show elsewhere, and is switched on no more. His pet has some of the same names.
TEST(LitAnimator, ABodyThatIsHungBelowItIsNoticed) {
    Fighter one;
    SceneNode* pet = SceneNode::Create("pet", one.node->transform());
    pet->AddComponent<Animation>()->AddClip(one.animation->GetClip("idle"), "idle");
    // Made without a parent, so it is active already, and hanging it below the node later switches
    // nothing on that could tell the animator.
    SceneNode* fresh = as<SceneNode>(EngineObject::Instantiate(one.body));
    EngineObject::DestroyImmediate(one.body);
    one.step(2);
    fresh->transform()->SetParent(one.node->transform(), false);
    one.animation = fresh->GetComponent<Animation>();
    one.step(1);
    // The pet lacks this clip, so the animator has found the body and has kept its state while
    // there was none.
    EXPECT_EQ(one.playing(), "strike");
}

// His old body waits for the next character, who may take it before the new one is there.
TEST(LitAnimator, ABodyThatWasTakenAwayIsTheNextOnes) {
    for (const bool isLate : {false, true}) {
        SCOPED_TRACE(isLate);
        Fighter one;
        SceneNode* old = one.body;
        SceneNode* next = as<SceneNode>(EngineObject::Instantiate(one.node));
        // A second character without a body, who will take the old one.
        EngineObject::DestroyImmediate(next->transform()->GetChild(0)->sceneNode());
        SceneNode* fresh = as<SceneNode>(EngineObject::Instantiate(old));
        // The new body comes either before the old one is taken by the other or a step after it.
        const auto give = [&] { fresh->transform()->SetParent(one.node->transform(), false); };
        old->transform()->SetParent(nullptr, false);
        one.step(1);
        EXPECT_EQ(one.playing(), "strike"); // as a rider's may on a horse
        if (!isLate) give();
        old->transform()->SetParent(next->transform(), false);
        one.step(1);
        if (isLate) give();
        one.step(8);
        // This is still the Animation of the old body, which by now follows the next character in
        // his default state.
        EXPECT_EQ(one.playing(), "idle");
        one.animator->SetTrigger("strike");
        one.step(1);
        // The trigger went to the first animator, and the old body must not listen to it any more;
        // the new one does.
        EXPECT_EQ(one.playing(), "idle");
        one.animation = fresh->GetComponent<Animation>();
        EXPECT_EQ(one.playing(), "strike");

        one.animation = old->GetComponent<Animation>();
        // Hidden and shown again, the old body goes on in the state of its new owner, not in the
        // strike of the former.
        one.hide(old);
        one.step(1);
        EXPECT_EQ(one.playing(), "idle");
    }
}

TEST(LitAnimator, HeStrikesInHisNewBodyWhileTheOldOneLiesOnAShelf) {
    for (const bool hadBoth : {false, true}) {
        SCOPED_TRACE(hadBoth);
        Fighter one;
        SceneNode* shelf = SceneNode::Create();
        shelf->SetActive(false);
        // For a moment both bodies hang below him with the same clips.
        SceneNode* fresh = as<SceneNode>(EngineObject::Instantiate(one.body, one.node->transform(), false));
        // With hadBoth he is seen with two bodies for a frame; otherwise the change is complete
        // before the next step.
        one.step(hadBoth);
        one.body->transform()->SetParent(shelf->transform(), false);
        one.animation = fresh->GetComponent<Animation>();
        // Past the exit time, so the machine must have gone on with the new body although the old
        // one still exists, inactive.
        one.step(8);
        EXPECT_EQ(one.playing(), "idle");
        one.animator->SetTrigger("strike");
        one.step(1);
        EXPECT_EQ(one.playing(), "strike");
    }
}

// For a while he was a sheep, which can't strike.
TEST(LitAnimator, InABodyThatHeHasBackHeGoesOn) {
    for (const bool hasSheep : {false, true}) {
        SCOPED_TRACE(hasSheep);
        Fighter one;
        SceneNode* shelf = SceneNode::Create();
        shelf->SetActive(false);
        // Still exists but is out of his reach, and inactive below the shelf.
        one.body->transform()->SetParent(shelf->transform(), false);
        SceneNode* sheep = SceneNode::Create("sheep", one.node->transform());
        // The sheep either can play "idle" alone or has no Animation at all; neither may make him
        // forget his strike.
        if (hasSheep) sheep->AddComponent<Animation>()->AddClip(one.animation->GetClip("idle"), "idle");
        one.step(3);
        EngineObject::DestroyImmediate(sheep);
        one.body->transform()->SetParent(one.node->transform(), false);
        one.step(1);
        // Had the three frames as a sheep counted, the strike would stand at 0.75 s now, its exit
        // time.
        EXPECT_EQ(one.playing(), "strike");
        one.step(8);
        EXPECT_EQ(one.playing(), "idle");
    }
}

TEST(LitAnimator, ARiderPlaysInANewBodyOnAHorseWithALitAnimator) {
    Fighter one;
    // The horse is a copy of the whole fighter, with an animator and a body of its own, and hangs
    // below him. His own body then hangs below the horse, so two animators lie above it, and the
    // nearer one isn't his.
    SceneNode* horse = as<SceneNode>(EngineObject::Instantiate(one.node, one.node->transform(), false));
    one.body->transform()->SetParent(horse->transform(), false);
    one.step(1);
    // The new body comes straight below the horse, and the animator that played the old one has to
    // claim it.
    SceneNode* fresh = as<SceneNode>(EngineObject::Instantiate(one.body, horse->transform(), false));
    EngineObject::DestroyImmediate(one.body);
    one.animation = fresh->GetComponent<Animation>();
    one.step(1);
    EXPECT_EQ(one.playing(), "strike");
    // The horse's own body comes first among its children. It plays "idle", which shows that the
    // two animators keep apart.
    one.animation = horse->GetComponentInChildren<Animation>();
    EXPECT_EQ(one.playing(), "idle");
}

// The horse has no LitAnimator, and most of his clips. His lamp has an Animation too, and he is given his
// states last.
TEST(LitAnimator, AVillagerOnAPlainHorseDoesWhatHisOwnStatesSay) {
    for (const bool isLampFirst : {false, true}) {
        SCOPED_TRACE(isLampFirst);
        Fighter one;
        Animation* horse = SceneNode::Create("horse", one.node->transform())->AddComponent<Animation>();
        horse->AddClip(one.animation->GetClip("idle"), "idle");
        SceneNode* lamp = SceneNode::Create("lamp", one.node->transform());
        lamp->AddComponent<Animation>();
        // Changes which Animation a search through the children meets first, the body's or the
        // lamp's, which has no clips.
        if (isLampFirst) lamp->transform()->SetAsFirstSibling();

        // Taken out before the animator is destroyed, to be given to its successor.
        const LitAnimator::Layers layers = one.animator->layers();
        const LitAnimatorParameters parameters = one.animator->parameters();
        EngineObject::DestroyImmediate(one.animator);
        one.animator = one.node->AddComponent<LitAnimator>();
        // For one frame the new animator has no states, and so nothing to tell by which of the
        // three Animations is his.
        one.step(1);
        one.animator->setLayers(layers);
        one.animator->setParameters(parameters);
        one.step(1);
        EXPECT_EQ(one.playing(), "idle");
        one.animator->SetTrigger("strike");
        one.step(1);
        // The horse has no such clip, so he has to have settled on his own body.
        EXPECT_EQ(one.playing(), "strike");
    }
}

// The horse has states of its own, but lacks a clip of theirs. Both come at once.
TEST(LitAnimator, ARiderWhoComesWithHisHorseDoesWhatHisOwnStatesSay) {
    Fighter one;
    SceneNode* horse = as<SceneNode>(EngineObject::Instantiate(one.node));
    // The horse's states still name the strike, so the rider's Animation would suit them better
    // than its own.
    horse->GetComponentInChildren<Animation>()->RemoveClip("strike");
    one.node->transform()->SetParent(horse->transform(), false);
    // Copies horse and rider together, so that both animators begin in the same moment and neither
    // finds the other settled.
    horse = as<SceneNode>(EngineObject::Instantiate(horse));
    // Child 0 is the horse's body, child 1 the rider, who was hung there last.
    one.node = horse->transform()->GetChild(1)->sceneNode();
    one.animator = one.node->GetComponent<LitAnimator>();
    one.animation = one.node->GetComponentInChildren<Animation>();
    one.animator->SetTrigger("strike");
    one.step(2);
    EXPECT_EQ(one.playing(), "strike");
    one.animation = horse->GetComponentInChildren<Animation>();
    // The trigger was the rider's, so the horse stays in its default state.
    EXPECT_EQ(one.playing(), "idle");
}

} // namespace
