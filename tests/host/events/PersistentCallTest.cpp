/*
 * Checks calls that are stored with an event as data: a target, a method name, a mode and an
 * argument. Bell is a component whose methods write down what reached them. The tests describe a
 * tower with a Bell in XML, clone it, invoke onPull and read what was heard; the last test adds
 * calls from code instead. Run-time listeners stand beside the stored calls and have rules of
 * their own.
 */
#include "engine/TextAsset.h"
#include "host/events/CustomOmbraEvent.h"
#include "tests/support/Bundle.h"
#include "util/object/Field.h"
#include "util/object/Message.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace OmbraEngine;
using namespace OmbraEngineEx::Events;

namespace {

struct Bell : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields() {
        // Listed as a stored field, so the event is filled from the XML and copied to clones.
        static constexpr Field all[]{stored<&Bell::onPull>("onPull")};
        return all;
    }

    void Ring() { heard += "ring "; }
    void Count(int times) { heard += fmt::format("int:{} ", times); }
    void Swing(float angle) { heard += fmt::format("float:{} ", angle); }
    void Say(std::string_view text) { heard += fmt::format("text:{} ", text); }
    void Greet(SceneNode* node) { heard += fmt::format("node:{} ", node ? *node->name() : "null"); }
    void Read(TextAsset* paper) { heard += fmt::format("paper:{} ", paper ? *paper->name() : "null"); }
    // Empties the list while an invoke is walking it.
    void Unhook() { onPull->persistent.calls.clear(); }

    OwnEvent<NamedEvent<"Bell+PullEvent", float>> onPull;
    std::string heard;
};
// Stored calls look methods up by these names; a method left out here can't be found.
constexpr Message bellMessages[]{
    message<&Bell::Ring>("Ring"),     message<&Bell::Count>("Count"), message<&Bell::Swing>("Swing"),
    message<&Bell::Say>("Say"),       message<&Bell::Greet>("Greet"), message<&Bell::Read>("Read"),
    message<&Bell::Unhook>("Unhook"),
};
// Initialised at compile time, so it is ready before any start-up code asks for the type.
constinit TypeInfo Bell::Type{describe<Bell, ScriptBehaviour>("Bell", bellMessages)};

// Builds one stored call. The mode picks the argument: 0 passes on the event's own, 1 passes none,
// 2 an object, 3 an int, 4 a float, 5 a string and 6 a bool.
std::string call(std::string_view method, int mode, std::string_view arguments = "",
                 std::string_view more = "m_Target='bell'") {
    return fmt::format("<item m_MethodName='{}' m_Mode='{}' {}><m_Arguments {}/></item>", method, mode, more,
                       arguments);
}

class PersistentCallTest : public testing::Test {
protected:
    static TestBundle tower(const std::string& calls) {
        // The names given with as are what m_Target and m_ObjectArgument refer to.
        return {"<bundle><asset class='SceneNode' name='tower'><component class='Bell' as='bell'><onPull "
                "m_TypeName='any'>"
                "<m_PersistentCalls><m_Calls>" +
                    calls +
                    "</m_Calls></m_PersistentCalls></onPull></component>"
                    "<child as='rope' name='rope'/></asset><asset class='TextAsset' as='notes' "
                    "name='notes'/></bundle>",
                {&Bell::Type, &TextAsset::Type}};
    }
    Engine engine;
};

TEST_F(PersistentCallTest, EachModeFindsItsMethodOrIsPassedOver) {
    // The type name may carry its assembly after a comma. An argument that is missing or of
    // another type is passed as null, but an unknown type drops the whole call.
    const std::string asNode =
        " m_ObjectArgumentAssemblyTypeName='OmbraEngine.SceneNode, OmbraEngine, Version=0.0'";
    // The long case joins calls that can't be made: no target, methods that don't fit the mode, an
    // unknown mode, no method name. In the last case Unhook empties the list, so the second Ring
    // is not reached.
    const std::pair<std::string, const char*> cases[]{
        {call("Swing", 0), "float:1.5 "},
        {call("Ring", 1), "ring "},
        {call("Greet", 2, "m_ObjectArgument='rope'" + asNode), "node:rope "},
        {call("Greet", 2, "m_ObjectArgument='notes'" + asNode), "node:null "},
        {call("Greet", 2, asNode), "node:null "},
        {call("Count", 3, "m_IntArgument='-3'"), "int:-3 "},
        {call("Swing", 4, "m_FloatArgument='0.25'"), "float:0.25 "},
        {call("Say", 5, "m_StringArgument='hi'"), "text:hi "},
        {call("Ring", 1, "", "m_Target='bell' m_CallState='1'"), "ring "},
        {call("Ring", 1, "", "m_Target='bell' m_CallState='0'"), ""},
        {call("Greet", 2, "m_ObjectArgument='rope' m_ObjectArgumentAssemblyTypeName='Unknown'"), ""},
        {call("Ring", 1, "", "") + call("Ring", 0) + call("Count", 0) + call("Swing", 3) + call("Ring", 7) +
             call("", 1),
         ""},
        {call("Ring", 1) + call("Unhook", 1) + call("Ring", 1), "ring "},
    };
    for (const auto& [calls, expected] : cases) {
        Bell* bell = tower(calls).clone()->GetComponent<Bell>();
        // This listener hears each invoke after the stored calls, which proves that a call passed
        // over doesn't end the invoke.
        bell->onPull->AddListener(nullptr, [bell](float) { bell->heard += "last"; });
        bell->onPull->Invoke(1.5f);
        EXPECT_EQ(bell->heard, std::string(expected) + "last") << calls;
    }
}

TEST_F(PersistentCallTest, TheyLeadIntoTheCloneAndKeepTheirAssets) {
    Bell *first, *second;
    {
        // The bundle ends with this block, so the clones must hold on to what they need.
        const TestBundle bundle =
            tower(call("SetActive", 6, "m_BoolArgument='0'", "m_Target='rope'") +
                  call("Read", 2,
                       "m_ObjectArgument='notes' m_ObjectArgumentAssemblyTypeName='OmbraEngine.TextAsset'"));
        first = bundle.clone()->GetComponent<Bell>();
        first->onPull->AddListener(nullptr,
                                   [](float) { ADD_FAILURE() << "a clone has no run-time listeners"; });
        second = as<Bell>(EngineObject::Instantiate(first));
    }
    // The notes are referred to just by an argument of a stored call, and that has to be enough to
    // keep them loaded.
    engine.resources.UnloadUnusedAssets();
    engine.Step(0.1f);
    const auto ropeOf = [](Bell* bell) { return bell->transform()->Find("rope")->sceneNode(); };
    second->onPull->Invoke(0);
    // The target moved along with the copy: the second tower's call switches off its own rope and
    // leaves the first one's alone.
    EXPECT_TRUE(ropeOf(first)->activeSelf() && !ropeOf(second)->activeSelf());

    // The call to the destroyed rope is passed over. RemoveAllListeners spares the stored calls,
    // so the notes are read a second time.
    EngineObject::DestroyImmediate(ropeOf(second));
    second->onPull->RemoveAllListeners();
    second->onPull->Invoke(0);
    EXPECT_EQ(first->heard + second->heard, "paper:notes paper:notes ");
}

TEST_F(PersistentCallTest, OnlyWhatCanBeCalledIsAdded) {
    Bell* bell = SceneNode::Create("tower")->AddComponent<Bell>();
    PersistentCall greet{.target = bell, .methodName = "Greet", .mode = PersistentListenerMode::Object};
    greet.arguments.setOmbraObjectArgument(bell->sceneNode());
    EXPECT_TRUE(bell->onPull->AddPersistentListener(greet));
    // Without a mode the call takes the event's own float, which suits Swing but not Say.
    EXPECT_TRUE(bell->onPull->AddPersistentListener({.target = bell, .methodName = "Swing"}));
    EXPECT_FALSE(bell->onPull->AddPersistentListener({.target = bell, .methodName = "Say"}));
    // A method that doesn't fit is refused with false, but a missing target or name throws.
    EXPECT_THROW(bell->onPull->AddPersistentListener({.methodName = "Swing"}), ArgumentException);
    EXPECT_THROW(bell->onPull->AddPersistentListener({.target = bell}), ArgumentNullException);
    bell->onPull->RemovePersistentListener(bell, "Swing");
    bell->onPull->Invoke(2);
    // With Swing removed, Greet alone is left.
    EXPECT_EQ(bell->heard, "node:tower ");
    EXPECT_EQ(bell->onPull->persistent.calls.size(), 1u);
}

} // namespace
