#pragma once

#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/text/module.h"
#include "bindings/engine/ui/module.h"
#include "bindings/ui/graphics/module.h"
#include "bindings/ui/layout/module.h"
#include "bindings/ui/module.h"
#include "bindings/ui/text/module.h"
#include "bindings/util/math/module.h"
#include "tests/support/FixedFont.h"
#include "tests/support/LuaTest.h"

// Scripts have a `canvas`, `add(class, parent)`, and `label(text, width, height, class)`, which is set in the
// fixed font at size 20: Latin letters are 10 wide, and lines 20 high.
struct TextScripts : LuaTest<Bindings::mathModule, Bindings::engineModule, Bindings::graphicsModule,
                             Bindings::engineTextModule, Bindings::engineUiModule, Bindings::uiModule,
                             Bindings::layoutModule, Bindings::uiGraphicsModule, Bindings::uiTextModule> {
    TextScripts() {
        EXPECT_EQ(run(R"(
            function add(class, parent)
                local node = SceneNode.SceneNode('n')
                if parent then node.transform:SetParent(parent.transform, false) end
                return node:AddComponent(class)
            end
            function label(text, width, height, class)
                local made = add(class or 'Text', canvas)
                made.font, made.fontSize, made.text = Resources.Load('Fixed'), 20, text
                made.rectTransform:expand_set_sizeDelta(width or 100, height or 100)
                return made
            end
            canvas = add('Canvas'))"),
                  "");
    }

    void frame() { engine.Step(0.02f); }

    OmbraEngine::Font* font = addFixedFont();
};
