/*
 * Checks how an event treats its listeners when it is invoked: which are called, in what order,
 * and what a failure or a dead owner does. Listeners write into a string, so one comparison covers
 * both order and arguments. Observers and the copying of an event held as a member are covered as
 * well.
 */
#include "host/events/CustomOmbraEvent.h"

#include "engine/Engine.h"
#include "engine/SceneNode.h"

#include <gtest/gtest.h>

using namespace OmbraEngineEx::Events;
using OmbraEngine::Vector2;

namespace {

TEST(Event, ListenersMayChangeTheListAndAreSkippedOnceTheirOwnerIsGone) {
    OmbraEngine::Engine engine;
    OmbraEngine::SceneNode* owner = OmbraEngine::SceneNode::Create();
    const auto changed = make<CustomOmbraEvent<int>>();
    std::string heard;
    OmbraEventEx::Id first = 0;
    // The id is captured by reference, as it is known only once AddListener has returned.
    first = changed->AddListener(nullptr, [&](int value) {
        heard += "a" + std::to_string(value);
        // The listener removes itself and goes on using its captures, so the invoke has to keep it
        // alive until it returns.
        changed->RemoveListener(first);
        changed->AddListener(nullptr, [&](int) { heard += "new"; });
    });
    changed->AddListener(owner, [&](int) { heard += "b"; });
    changed->Invoke(1);
    // The listener added during the invoke waits for the next one.
    EXPECT_EQ(heard, "a1b");
    OmbraEngine::EngineObject::DestroyImmediate(owner);
    changed->Invoke(2);
    // The first listener removed itself and the owner of b is gone, which leaves the new one.
    EXPECT_EQ(heard, "a1bnew");
    changed->RemoveAllListeners();
    changed->Invoke(3);
    EXPECT_EQ(heard, "a1bnew");
}

TEST(Event, AnExceptionEndsTheInvoke) {
    const auto failed = make<CustomOmbraEvent<>>();
    int later = 0;
    failed->AddListener(nullptr, [] { throw InvalidOperationException("no"); });
    failed->AddListener(nullptr, [&] { ++later; });
    EXPECT_THROW(failed->Invoke(), InvalidOperationException);
    EXPECT_EQ(later, 0);
}

TEST(Event, ObserversGetTheArgumentsAsObjects) {
    const auto moved = make<CustomOmbraEvent<std::string, Vector2, Object*>>();
    std::string heard;
    // The base class knows no argument types, so the observer gets each value as an object; a null
    // pointer arrives as a null reference.
    static_cast<OmbraEventEx&>(*moved).AddObserver(nullptr, [&](std::span<const Ref<Object>> arguments) {
        for (const Ref<Object>& argument : arguments) heard += argument.get() ? argument->ToString() : "null";
    });
    moved->Invoke("at ", {1, 2}, nullptr);
    EXPECT_EQ(heard, "at (1.0, 2.0)null");
}

TEST(Event, ACloneHasAnEventOfItsOwn) {
    struct Button {
        OwnEvent<CustomOmbraEvent<>> onClick;
    };
    const Button original;
    Button clone;
    // Assigning a holder leaves the clone with its own event, whereas assigning a reference, even
    // a null one, replaces the event.
    clone = original;
    EXPECT_NE(clone.onClick.get(), original.onClick.get());
    clone.onClick = Ref<CustomOmbraEvent<>>();
    EXPECT_EQ(clone.onClick.get(), nullptr);
}

} // namespace
