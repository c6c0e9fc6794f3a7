/*
 * Tests how pointer hits are put in order and how events reach their handlers. Two small
 * components stand in for real ones: a raycaster that returns prepared hits and a handler that
 * runs whatever function a test gives it. The fixture gathers log messages in a string, because a
 * handler's failure is logged rather than thrown to the caller. It also clears the static state of
 * ExecuteEvents after each test, as that would otherwise leak into the next one.
 */
#include "ui/EventSystem.h"
#include "engine/rendering/Camera.h"
#include "tests/support/Bundle.h"
#include "ui/EventTrigger.h"
#include "ui/ExecuteEvents.h"
#include "ui/SubPanel.h"
#include "ui/Triggers.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;
using namespace OmbraEngine::EventSystems;

namespace {

struct FixedRaycaster : BaseRaycaster {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    Camera* eventCamera() override { return camera; }
    int sortOrderPriority() override { return sortOrder; }
    int renderOrderPriority() override { return renderOrder; }
    // Ignores the pointer, so the order of the results depends on nothing but the properties set
    // by the test.
    void Raycast(const PointerEventData&, std::vector<RaycastResult>& results) override {
        results.insert(results.end(), hits.begin(), hits.end());
    }

    Camera* camera = nullptr;
    int sortOrder = 0, renderOrder = 0;
    std::vector<RaycastResult> hits;
};
constinit TypeInfo FixedRaycaster::Type{describe<FixedRaycaster, BaseRaycaster>("Test.FixedRaycaster")};

struct Handler : UIBehaviour, IPointerDownHandler, ISelectHandler {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void OnPointerDown(PointerEventData&) override { act(); }
    void OnSelect(BaseEventData*) override { act(); }
    // Must be set before an event arrives, since calling an empty std::function throws.
    std::function<void()> act;
};
constinit TypeInfo Handler::Type{describe<Handler, UIBehaviour>("Test.Handler")};

class EventSystemTest : public testing::Test {
protected:
    // The listener holds a pointer to this fixture and writes to `log`, so it has to go before the
    // members do.
    ~EventSystemTest() override {
        Log::received().remove(listener);
        ExecuteEvents::ClearStaticStates();
    }

    // Comes first because the members below create their nodes in the running engine.
    Engine engine;
    EventSystem* system = SceneNode::Create()->AddComponent<EventSystem>();
    SceneNode* node = SceneNode::Create("node");
    const Ref<PointerEventData> pointer = make<PointerEventData>(system);
    std::string log;
    const Signal<>::Id listener =
        Log::received().add([this](const LogEntry& entry) { log += entry.text + "\n"; });
};

TEST_F(EventSystemTest, HitsAreSortedByRaycasterThenByPlace) {
    // Layers rank by their place in this list, not by id: 4 stands after 9 here, so "d" comes
    // before "e".
    engine.sortingLayers.layers = {{0, "Default"}, {9, "Low"}, {4, "High"}};
    const auto raycaster = [&](float cameraDepth, int sortOrder, int renderOrder) {
        auto* made = SceneNode::Create()->AddComponent<FixedRaycaster>();
        made->camera = made->sceneNode()->AddComponent<Camera>();
        made->camera->depth = cameraDepth;
        made->sortOrder = sortOrder;
        made->renderOrder = renderOrder;
        return made;
    };
    const auto hit = [](FixedRaycaster* by, const char* name, RaycastResult result = {}) {
        result.sceneNode = SceneNode::Create(name);
        result.module = by;
        by->hits.push_back(result);
    };
    // The hits are added in the reverse of the expected order, so leaving them as they came would
    // fail. For example, "g" beats "h" by its depth although it is farther away, and "h" beats "i"
    // by its distance although its index is higher.
    FixedRaycaster* last = raycaster(0, 0, 0); // each wins by one thing, and loses by what comes next
    hit(last, "j", {.distance = 2, .index = 1});
    hit(last, "i", {.distance = 2, .index = 0});
    hit(last, "h", {.distance = 1, .index = 2});
    hit(last, "g", {.distance = 3, .depth = 1});
    hit(last, "f", {.depth = -1, .sortingOrder = 1});
    hit(last, "e", {.sortingLayer = 9, .sortingOrder = -1});
    hit(last, "d", {.sortingLayer = 4, .sortingOrder = -2});
    hit(raycaster(0, 0, 1), "c");
    hit(raycaster(0, 1, -1), "b");
    // Camera depth counts before sort order, and sort order before render order: "a" wins with
    // depth 1 despite its -1, and "b" beats "c" with sort order 1 despite its own -1.
    hit(raycaster(1, -1, 0), "a");
    // Its camera depth of 9 would put "x" in front, but a disabled raycaster isn't asked.
    FixedRaycaster* off = raycaster(9, 0, 0);
    hit(off, "x");
    off->setEnabled(false);

    std::string order;
    for (const RaycastResult& result : EventSystem::RaycastAll(*pointer)) order += *result.sceneNode->name();
    EXPECT_EQ(order, "abcdefghij");
}

TEST_F(EventSystemTest, OneFailingHandlerLeavesTheOthersTheirEvent) {
    int heard = 0;
    node->AddComponent<Handler>()->act = [] { throw InvalidOperationException("broken"); };
    node->AddComponent<Handler>()->act = [&] { ++heard; };
    // The child has no handler, so the event climbs to its parent, which is returned as the one
    // that took it.
    EXPECT_EQ(ExecuteEvents::ExecuteHierarchy(SceneNode::Create("child", node->transform()), pointer.get(),
                                              EventKind::PointerDown),
              node);
    EXPECT_NE(log.find("broken"), log.npos);

    // Data of the wrong type, or none, still counts as handled because the node has handlers.
    // Their functions don't run, though, which is why `heard` is still 1 at the end.
    EXPECT_TRUE(ExecuteEvents::Execute(node, make<AxisEventData>(system).get(), EventKind::PointerDown));
    EXPECT_TRUE(ExecuteEvents::Execute(node, nullptr, EventKind::PointerDown));
    EXPECT_NE(log.find("Invalid type: OmbraEngine.EventSystems.AxisEventData passed to event expecting "
                       "OmbraEngine.EventSystems.PointerEventData"),
              log.npos);
    node->SetActive(false);
    EXPECT_FALSE(ExecuteEvents::Execute(node, pointer.get(), EventKind::PointerDown));
    EXPECT_EQ(heard, 1);
}

TEST_F(EventSystemTest, ASelectionIsRefusedInsideOfAnotherButNotAfterItsFailure) {
    // This hook throws outside of a handler, so the exception does reach the caller of
    // SetSelectedSceneNode.
    const auto failing = ExecuteEvents::onExecuteEvent().AddListener(
        nullptr, [](auto...) { throw InvalidOperationException("hook"); });
    EXPECT_THROW(system->SetSelectedSceneNode(node), InvalidOperationException);
    // The list of hooks is shared, so the hook would also break the selection below.
    ExecuteEvents::onExecuteEvent().RemoveListener(failing);

    // Selects another node from within the select event. That the log holds this one refusal and
    // nothing else shows two things: the failed attempt before didn't leave the system stuck in
    // "already selecting", and the handler ran.
    node->AddComponent<Handler>()->act = [&] { system->SetSelectedSceneNode(SceneNode::Create("other")); };
    system->SetSelectedSceneNode(node);
    EXPECT_EQ(system->currentSelectedSceneNode(), node);
    EXPECT_EQ(log, "Attempting to select other (OmbraEngine.SceneNode)while already selecting an object.\n");
}

TEST_F(EventSystemTest, SavedTriggersWorkInTheirClone) {
    // A saved call that switches on the node with this alias.
    const auto show = [](const std::string& lamp) {
        return "<m_PersistentCalls><m_Calls><item m_Target='" + lamp +
               "' m_MethodName='SetActive' m_Mode='6'>"
               "<m_Arguments m_BoolArgument='1'/></item></m_Calls></m_PersistentCalls>";
    };
    // Three lamps start switched off. "a" hangs on an EndDragTrigger, "b" and "c" on two entries
    // of an EventTrigger, and the SubPanel claims "b" as a panel that it generated itself.
    const TestBundle screen(
        "<bundle><asset class='SceneNode'><component class='EndDragTrigger'><m_OnEndDrag>" + show("a") +
            "</m_OnEndDrag></component><component class='EventTrigger'><m_Delegates><item "
            "eventID='14'><callback>" +
            show("b") + "</callback></item><item eventID='4'><callback>" + show("c") +
            "</callback></item></m_Delegates></component>"
            "<component class='SubPanel' m_panelInstance='b' m_generated='1'/>"
            "<child as='a' name='a' active='0'/><child as='b' name='b' active='0'/><child as='c' name='c' "
            "active='0'/>"
            "</asset></bundle>",
        {&EndDragTrigger::Type, &EventTrigger::Type, &UI::SubPanel::Type});
    SceneNode* clone = screen.clone();
    // Names the active nodes below the clone, in tree order.
    const auto shown = [&] {
        std::string names;
        for (const SceneNode* part : clone->branch(false))
            if (part != clone) names += *part->name();
        return names;
    };
    ExecuteEvents::Execute(clone, pointer.get(), EventKind::EndDrag);
    // Ending a drag fires the EndDragTrigger and the entry with id 14, but not the one with id 4.
    // The calls have to reach the clone's own children for this to show.
    EXPECT_EQ(shown(), "ab");
    clone->GetComponent<UI::SubPanel>()->Clear();
    // The first Clear takes away the generated panel "b"; the second finds nothing left and must
    // do so quietly.
    clone->GetComponent<UI::SubPanel>()->Clear();
    EXPECT_EQ(shown(), "a");
    EXPECT_EQ(log, "");
}

} // namespace
