/*
 * Sets up a scene that Lua test scripts can drive with touches. The fixture hands an event system
 * and a canvas with a raycaster to the Lua state of its base class, then runs two scripts of
 * helper functions. Those call the static functions of Tester, which a module of their own binds
 * for Lua, and a touch made there plays a frame of the engine before it returns. What the widgets
 * raise is gathered in a Lua table until heard() hands it over and starts a new one.
 */
#pragma once

#include "bindings/engine/module.h"
#include "bindings/engine/ui/module.h"
#include "bindings/ui/graphics/module.h"
#include "bindings/ui/module.h"
#include "bindings/util/math/module.h"
#include "host/lua/Class.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Touch.h"
#include "tests/support/Widgets.h"

#include "ui/graphics/GraphicRaycaster.h"
#include "ui/graphics/Image.h"

// What the tests' scripts can do beyond a game's: touch the screen, let time pass, see tints.
struct Tester {
    static TypeInfo Type;

    // Reads the tint of the renderer, which a cross fade changes, and not the graphic's own
    // colour.
    static OmbraEngine::Color tintOf(OmbraEngine::UI::Graphic& graphic) {
        return graphic.canvasRenderer()->color;
    }
    static void tapNode(SceneNode& node) { tap(&node); }
    // Adds the offset to half the screen's size: on 1280 x 720, (10, -20) becomes (650, 340). The
    // script passes the phase as a number, 0 in down, 1 in slide and 3 in up, so these must keep
    // matching TouchPhase.
    static void finger(TouchPhase phase, Vector2 fromMiddle) {
        const OmbraEngine::Screen& screen = OmbraEngine::Engine::current().screen;
        touch(Vector2{float(screen.width), float(screen.height)} / 2 + fromMiddle, phase);
    }
    // Made without an event system, while move() passes on the current one.
    static Ref<OmbraEngine::EventSystems::PointerEventData> pointer() {
        return make<OmbraEngine::EventSystems::PointerEventData>(nullptr);
    }
    static Ref<OmbraEngine::EventSystems::AxisEventData> move() {
        using namespace OmbraEngine::EventSystems;
        return make<AxisEventData>(EventSystem::current());
    }
};
// With constinit this is ready before dynamic initialisation starts, so code that runs then can
// already refer to it.
inline constinit TypeInfo Tester::Type{describeStatic("Tester")};

inline const LuaInterface::Module& testerModule() {
    // Built at the first call and kept until the program ends, so the returned reference stays
    // valid for every test that uses the module.
    static const LuaInterface::Module module{.classes{LuaInterface::Class<Tester>()
                                                          .function<&Tester::tintOf>("tintOf")
                                                          .function<&Tester::tapNode>("tap")
                                                          .function<&Tester::finger>("finger")
                                                          .function<&playFrames>("frames")
                                                          .function<&Tester::pointer>("pointer")
                                                          .function<&Tester::move>("move")},
                                             .enums{}};
    return module;
}

// Points count from the middle: of the screen for fingers, of the parent for pictures.
inline constexpr std::string_view testerScript = R"(
tap, frames = Tester.tap, Tester.frames
function down(x, y) frames(1) Tester.expand_finger(0, x, y) end
function slide(x, y) Tester.expand_finger(1, x, y) end
function up(x, y) Tester.expand_finger(3, x, y) end
function move(direction) local record = Tester.move() record.moveDirection = direction return record end
function tint(graphic) local r, _, _, a = Tester.expand_tintOf(graphic) return rounded(r) .. '/' .. rounded(a) end

function picture(name, parent, x, y, width, height) -- gives the node, its rectangle and its image
    local image = add('Image', parent or canvas)
    local node, rectangle = image.sceneNode, image.transform
    node.name, rectangle.anchoredPosition, rectangle.sizeDelta = name, v2(x, y), v2(width or 100, height or 100)
    return node, rectangle, image
end
function control(class, name, x, y) return picture(name or class, nil, x, y):AddComponent(class) end

local raised = {}
function listen(widget, prefix, ...) -- to the events of these names
    for _, event in ipairs{...} do
        system:AddOmbraEventListener(widget[event], function(...)
            local values = {...}
            for i, value in ipairs(values) do values[i] = tostring(tonumber(value) and rounded(value) or value) end
            raised[#raised + 1] = prefix .. event .. '(' .. table.concat(values, ' ') .. ')'
        end)
    end
end
function heard() local all = table.concat(raised, ' ') raised = {} return all end -- since the last call
)";

// An overlay canvas that can be touched, with the tables up to the graphics and these:
// UITest<Bindings::uiControlsModule>. Scripts have `canvas`, the event `system`, and the functions above and
// of Widgets.h.
template <const LuaInterface::Module& (*... modules)()>
class UITest : public LuaTest<Bindings::utilMathModule, Bindings::engineModule, Bindings::engineUiModule,
                              Bindings::uiModule, Bindings::uiGraphicsModule, testerModule, modules...> {
protected:
    // The node in `canvas` exists by now, as members are initialised before this body runs. The
    // scripts look up `system` and `canvas` when their functions are called, but testerScript
    // reads the Tester table while it loads, so the module has to be there first. A result other
    // than "" fails the test and shows the text.
    UITest() {
        this->give("system", addEventSystem());
        this->give("canvas", canvas->AddComponent<OmbraEngine::Canvas>());
        canvas->AddComponent<OmbraEngine::UI::GraphicRaycaster>();
        EXPECT_EQ(this->run(widgetScript), "");
        EXPECT_EQ(this->run(testerScript), "");
    }

    SceneNode* canvas = SceneNode::Create("canvas");
};
