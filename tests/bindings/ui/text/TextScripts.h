#pragma once

#include "bindings/engine/graphics/module.h"
#include "bindings/engine/text/module.h"
#include "bindings/ui/layout/module.h"
#include "bindings/ui/text/module.h"
#include "tests/support/FixedFont.h"
#include "tests/support/UITest.h"

// Scripts also have the `font`, and `label(text, width, height, class)`, which is set in the
// fixed font at size 20: Latin letters are 10 wide, and lines 20 high.
struct TextScripts : UITest<Bindings::engineGraphicsModule, Bindings::engineTextModule,
                            Bindings::uiLayoutModule, Bindings::uiTextModule> {
    TextScripts() {
        give("font", font);
        EXPECT_EQ(run(R"(
            function label(text, width, height, class)
                local made = add(class or 'Text', canvas)
                made.font, made.fontSize, made.text = Resources.Load('Fixed'), 20, text
                made.rectTransform:expand_set_sizeDelta(width or 100, height or 100)
                return made
            end)"),
                  "");
    }

    void frame() { engine.Step(0.02f); }

    OmbraEngine::Font* font = addFixedFont();
};
