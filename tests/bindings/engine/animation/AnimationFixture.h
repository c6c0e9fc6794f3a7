/*
 * Supplies the animation tests with a component for clips to drive and a fixture whose Lua helpers
 * build clips, play frames and read positions. A clip changes the Lantern's colour and its events
 * call the Lantern's methods, which append to one string, so a script can check both which events
 * came and in what order. A derived fixture has to define the Lua function prepare() before it
 * uses checkEach.
 */
#pragma once

#include "bindings/engine/animation/module.h"
#include "bindings/engine/module.h"
#include "bindings/util/math/module.h"
#include "engine/ScriptBehaviour.h"
#include "engine/UIListener.h"
#include "engine/animation/AnimationState.h"
#include "host/lua/Class.h"
#include "tests/support/LuaTest.h"
#include "util/math/Stored.h"
#include "util/object/Message.h"

#include <fmt/format.h>

// Is driven by clips, and notes what their events tell it.
struct Lantern final : OmbraEngine::ScriptBehaviour, OmbraEngine::UIListener {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields() {
        // Static, because the returned span only refers to the array and would dangle otherwise.
        static constexpr Field all[]{stored<&Lantern::color>("color")};
        return all;
    }

    // Comes once for a frame, however many colour curves were written in it.
    void onAnimated() override { ++writes; }
    void Text(std::string_view text) { heard += text; }
    void Number(float number) { heard += fmt::format("[{}]", number); }
    void Count(int count) { heard += fmt::format("[{}]", count); }
    void Node(OmbraEngine::SceneNode* node) { heard += *node->name(); }
    // Dereferences the state and its name, so it suits only events sent by a playing state.
    void Whole(OmbraEngine::AnimationEvent* event) { heard += *event->animationState()->name; }
    // Notes the colour at the moment of the event, which reveals whether curves are written before
    // events are sent.
    void Red() { Number(color.r); }
    // Lets an event run Lua in the middle of a frame, for instance to restart or destroy the
    // animation that sent it. The copy supplies the closing zero that luaL_dostring needs and a
    // string_view lacks.
    void Run(std::string_view chunk) {
        ASSERT_EQ(luaL_dostring(LuaInterface::wLua::L->L(), std::string(chunk).c_str()), 0);
    }

    // Green starts at 0.5 so that a channel without a curve can be seen to keep its value.
    OmbraEngine::Color color{0, 0.5f, 0, 1};
    std::string heard;
    int writes = 0;
};
// An event's functionName is looked up among these names, so a new handler has to be listed here
// too.
inline constexpr Message lanternMessages[]{
    message<&Lantern::Text>("Text"), message<&Lantern::Number>("Number"), message<&Lantern::Count>("Count"),
    message<&Lantern::Node>("Node"), message<&Lantern::Whole>("Whole"),   message<&Lantern::Red>("Red"),
    message<&Lantern::Run>("Run")};
inline constinit TypeInfo Lantern::Type{
    describe<Lantern, OmbraEngine::ScriptBehaviour>("Lantern", lanternMessages)};

inline const LuaInterface::Module& lanternModule() {
    static const LuaInterface::Module module{.classes{LuaInterface::Class<Lantern>()
                                                          .field<&Lantern::color>("color")
                                                          .field<&Lantern::heard>("heard")
                                                          .field<&Lantern::writes>("writes")},
                                             .enums{}};
    return module;
}

// Scripts get step(seconds), which plays a frame, and x(), which says where `node` is.
class AnimationFixture : public LuaTest<Bindings::engineModule, Bindings::utilMathModule,
                                        Bindings::engineAnimationModule, lanternModule> {
protected:
    AnimationFixture() {
        // Keeps long steps such as step(5) from being cut to the usual maximum.
        engine.time.maximumDeltaTime = 1e30f;
        // Lua takes a plain function pointer, so the lambda cannot capture `engine` and asks for
        // the current one instead.
        lua_register(LuaInterface::wLua::L->L(), "step", [](lua_State* L) {
            OmbraEngine::Engine::current().Step(float(lua_tonumber(L, 1)));
            return 0;
        });
        give("TransformType", &OmbraEngine::Transform::Type);
        give("LanternType", &Lantern::Type);
        // EXPECT, since gtest's ASSERT macros return and cannot be used in a constructor. round()
        // keeps three decimals to hide float noise.
        EXPECT_EQ(run(R"(
            function round(number) return math.floor(number * 1000 + 0.5) / 1000 end
            function x(of) return round((of or node).localPosition.x) end
            function line(from, to, property, path) -- a clip of one second
                local clip = AnimationClip.AnimationClip()
                clip:SetCurve(path or '', TransformType, property or 'localPosition.x', AnimationCurve.Linear(0, from, 1, to))
                return clip
            end)"),
                  "");
    }

    // Each case begins with a new scene, made by the scripts' function prepare().
    void checkEach(std::initializer_list<Case> cases) {
        for (const Case& c : cases) {
            // A failing prepare() leaves checkEach at once and skips the remaining cases.
            ASSERT_EQ(run("if node then SceneNode.DestroyImmediate(node) end prepare()"), "");
            check({c});
        }
    }
};
