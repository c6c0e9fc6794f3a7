/*
 * Checks that a scrolling text puts just the paragraphs around the view into its label while the
 * content keeps the height of all of them. The fixed font lets line breaks and heights be worked
 * out by hand, and play gives the layout its frames before results are read.
 */
#include "bindings/ui/controls/module.h"
#include "bindings/ui/text/module.h"
#include "engine/SceneNode.h"
#include "engine/ui/Canvas.h"
#include "tests/support/FixedFont.h"
#include "tests/support/Pairs.h"
#include "tests/support/UITest.h"
#include "ui/controls/AutoResizeScrollText.h"

using namespace Bindings;
using namespace OmbraEngine;

namespace {

// A view of two lines of ten letters.
struct ScrollText : UITest<uiTextModule, uiControlsModule> {
    ScrollText() {
        give("font", addFixedFont());
        // In Lua, log is the control under test, not the C++ list of messages. In shown, the count
        // that gsub also returns is dropped because another value follows.
        EXPECT_EQ(run(R"(
            function newLog()
                view = with(box(canvas, 0, 0, 100, 40), 'ScrollRect')
                view.content, view.verticalScrollBar = box(view, 0, 0, 100, 40), with(box(canvas, 0, 0, 9, 9), 'ScrollBar')
                label = with(box(view.content, 0, 0, 9, 9), 'Text')
                label.font, label.fontSize = font, 20
                return with(view, 'AutoResizeScrollText')
            end
            log = newLog()
            function write(...) for _, paragraph in ipairs{...} do log:Add(paragraph) end end
            function shown() return label.text:gsub('\n', '|'), view.content.rect.height end)"),
                  "");
    }
    void play() {
        for (int i = 0; i < 3; ++i) engine.Step(0.02f);
    }
};

TEST_F(ScrollText, PropertiesReadBack) {
    EXPECT_EQ(run(eachPair(UI::AutoResizeScrollText::Type, "newLog()",
                           {.values = "m_Text = label", .linked = "scrollValue m_Text"})),
              "");
    // A value of 1.5 is cut to 1. Without a bar, writing 0 has no effect.
    check({
        {"log = newLog() log.scrollValue = 1.5 return log.scrollValue, view.verticalScrollBar.value", "1, 1"},
        {"view:set_verticalScrollBar(nil) log.scrollValue = 0 return log.scrollValue", "1"},
        {"with(box(canvas, 0, 0, 9, 9), 'AutoResizeScrollText'):Add('x')", "no scroll view", error},
    });
}

// Nine paragraphs with a history of 8 lose the first; seven short ones and one of two lines make 9
// x 20 = 180. With the history lowered to 2, Add(nil) drops one line and adds an empty one, so the
// height stays.
TEST_F(ScrollText, AChatStaysWithItsNewestAndForgetsItsOldest) {
    run("log.style, log.paragraphHistory = 1, 8");
    play();
    run("write(1, 2, 3, 4, 5, 6, 7, 8, 'a long last one')");
    play();
    check({
        {"return log.scrollValue, label.alignment, shown()", "0, 6, 8|a long last one|, 180"},
        {"log.scrollValue = 1 return shown()", "2|3|4|, 180"},
        {"log.paragraphHistory = 2 log:Add(nil) return shown()", "3|4|5|, 180"},
        {"log:Clear() return label.text", ""},
        {"log.paragraphHistory = -1 write('a', 'b') return shown()", "b|, 20"},
    });
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(ScrollText, ParagraphsAreCountedWholeAndAnewAtAnotherWidth) {
    // At ten letters a line the first paragraph takes three lines, so 5 x 20 = 100. At width 300
    // it fits on one: 3 x 20 = 60.
    run("write('one two three four five six', 'b', 'c')");
    play();
    EXPECT_EQ(run("return shown()"),
              "one two three four five six|b|c|, 100"); // the first is higher than the view
    run("view.content:SetSizeWithCurrentAnchors(0, 300)");
    play();
    EXPECT_EQ(run("return view.content.rect.height, label.transform.rect.width"), "60, 300");
}

} // namespace
