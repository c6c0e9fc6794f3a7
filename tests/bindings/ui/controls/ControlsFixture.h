/*
 * Gives Lua scripts a canvas to touch and a record of the events that widgets raise.
 * testerModule() binds Tester's static functions to Lua, and ControlsFixture loads that module
 * beside the engine's and wraps the functions in shorter script ones. A script makes widgets with
 * box() or control(), names the events to follow with listen(), acts through down(), slide(),
 * up(), tap() and frames(), and then reads heard().
 */
#pragma once

#include "bindings/engine/animation/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/ui/module.h"
#include "bindings/ui/controls/module.h"
#include "bindings/ui/module.h"
#include "bindings/util/math/module.h"
#include "host/lua/Class.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Touch.h"
#include "ui/graphics/GraphicRaycaster.h"
#include "ui/graphics/Image.h"

// What the tests' scripts can do beyond a game's: touch the screen, let time pass, see tints. Points are
// counted from the middle of the canvas.
struct Tester {
    static TypeInfo Type;
    using Image = OmbraEngine::UI::Image;

    static Image* addImage(SceneNode& node) { return node.AddComponent<Image>(); }
    static OmbraEngine::Color tintOf(Image& image) { return image.canvasRenderer()->color; }
    // A member named tap would hide the free tap() called here; Lua still knows this one as tap.
    static void tapNode(SceneNode& node) { tap(&node); }
    // The canvas is looked up by its name at each call, so the node has to be called canvas.
    static void finger(TouchPhase phase, Vector2 point) {
        touch(SceneNode::Find("canvas")->transform()->position().xy() + point, phase);
    }
    // count must not be negative, because the loop stops only when it has counted down to zero.
    static void frames(int count) {
        while (count--) OmbraEngine::Engine::current().Step(touchFrameSeconds);
    }
    static Ref<OmbraEngine::EventSystems::PointerEventData> pointer() {
        return make<OmbraEngine::EventSystems::PointerEventData>(nullptr);
    }
    // Needs a current event system, which the fixture adds before anything else. The script's
    // move() fills in the direction.
    static Ref<OmbraEngine::EventSystems::AxisEventData> move() {
        using namespace OmbraEngine::EventSystems;
        return make<AxisEventData>(EventSystem::current());
    }
};
inline constinit TypeInfo Tester::Type{describeStatic("Tester")};

inline const LuaInterface::Module& testerModule() {
    // Built on the first call and kept, so later calls return a reference to the same module.
    static const LuaInterface::Module module{.classes{LuaInterface::Class<Tester>()
                                                          .function<&Tester::addImage>("addImage")
                                                          .function<&Tester::tintOf>("tintOf")
                                                          .function<&Tester::tapNode>("tap")
                                                          .function<&Tester::finger>("finger")
                                                          .function<&Tester::frames>("frames")
                                                          .function<&Tester::pointer>("pointer")
                                                          .function<&Tester::move>("move")},
                                             .enums{}};
    return module;
}

// A canvas that can be touched. heard() gives, and forgets, what was raised of the events given to listen().
class ControlsFixture
    : public LuaTest<Bindings::engineModule, Bindings::mathModule, Bindings::engineAnimationModule,
                     Bindings::engineUiModule, Bindings::uiModule, Bindings::controlsModule, testerModule> {
protected:
    ControlsFixture() {
        give("system", addEventSystem());
        canvas->AddComponent<OmbraEngine::Canvas>();
        canvas->AddComponent<OmbraEngine::UI::GraphicRaycaster>();
        give("canvas", canvas);
        // The expand_ functions take or give a vector or colour as separate numbers. down() lets a
        // frame pass before the finger lands; slide() and up() do not. listen() rounds whatever
        // tonumber() accepts to two decimals, so even the text '1.239' is recorded as 1.24, and
        // its ipairs stops at the first nil argument. heard() puts a new table in raised; the
        // listeners share that variable rather than the table, so they go on recording into the
        // new one.
        EXPECT_EQ(run(R"(
            tap, frames = Tester.tap, Tester.frames
            function down(x, y) frames(1) Tester.expand_finger(0, x, y) end
            function slide(x, y) Tester.expand_finger(1, x, y) end
            function up(x, y) Tester.expand_finger(3, x, y) end
            function move(direction) local record = Tester.move() record.moveDirection = direction return record end
            function round(number) return math.floor(number * 100 + 0.5) / 100 + 0 end
            function tint(image) local r, _, _, a = Tester.expand_tintOf(image) return round(r) .. '/' .. round(a) end

            function box(name, parent, x, y, width, height) -- gives the node, its rectangle and its image
                local node = SceneNode.SceneNode(name)
                node.transform:SetParent((parent or canvas).transform, false)
                local image, rectangle = Tester.addImage(node), node.transform
                rectangle.anchoredPosition, rectangle.sizeDelta = v2(x, y), v2(width or 100, height or 100)
                return node, rectangle, image
            end
            function control(class, name, x, y) return box(name or class, nil, x, y):AddComponent(class) end

            local raised = {}
            function listen(widget, prefix, ...)
                for _, event in ipairs{...} do
                    system:AddOmbraEventListener(widget[event], function(...)
                        local values = {...}
                        for i, value in ipairs(values) do values[i] = tostring(tonumber(value) and round(value) or value) end
                        raised[#raised + 1] = prefix .. event .. '(' .. table.concat(values, ' ') .. ')'
                    end)
                end
            end
            function heard() local all = table.concat(raised, ' ') raised = {} return all end)"),
                  "");
    }

    // Initialised before the constructor's body runs, which already adds components to it.
    SceneNode* canvas = SceneNode::Create("canvas");
};
