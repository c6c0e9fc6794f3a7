#include "tests/bindings/ui/text/TextScripts.h"

namespace {

TEST_F(TextScripts, ALabelKnowsHowMuchRoomItTakes) {
    run("function size(text, width) local l = label(text, width) return l.preferredWidth, l.preferredHeight "
        "end");
    OmbraEngine::Font::addBuiltIn();
    check({
        {"return size('')", "0, 20"},
        {"return size('one two three')", "130, 40"},
        {"return size('你好，世界。你好')", "160, 40"},
        {"return size('a\\n')", "10, 40"},
        {"return size('<b>ab</b><size=40>c</size><color=red>d</color>')", "52, 40"},
        {"return size('a<quad size=30 width=2 />')", "70, 30"},
        {"return size('<b>a<', 1000)", "50, 20"},
        {"return size('a😀', 10)", "30, 40"},
        {"return add('Text').font, add('Text').preferredWidth", "nil, 0"},
        {"local l = label('Hello 你') l.font = Resources.Load('Arial') return l.preferredWidth, "
         "l.preferredHeight",
         "70, 23"},
    });
}

} // namespace
