/*
 * Lays out long and rich texts with a font of known letter widths, so that sizes, line breaks and
 * page cuts can be worked out by hand. The fixture writes the bundles, registers the font and
 * starts a game whose script offers the helper text; the tests then build widgets in Lua and play
 * frames until layout or loading is done. Pictures come from icon.ombext, and two tests also
 * follow that bundle until it is let go.
 */
#include "tests/support/FixedFont.h"
#include "tests/support/GameTest.h"
#include "tests/support/Touch.h"
#include "tests/support/Widgets.h"
#include "ui/text/Text.h"
#include "util/Utf8.h"

#include <thread>

namespace {

// This is appended to widgetScript and runs as one chunk with it. The root that the tests build on
// is set in StartGame, so it exists only once a game has started.
constexpr const char* script = R"(
    local function nothing() end
    GetGameDataSendFilter, EarlyTickGame, TickGame, LateTickGame, ReleaseGame = nothing, nothing, nothing, nothing, nothing
    function StartGame()
        GameUtil.SetLoadTimeLimit(1000)
        root = GUIRoot.GetZARNRootObj()
        root:AddComponent('GraphicRaycaster')
    end
    function text(part, class)
        local made = with(part, class or 'Text')
        made:set_font(Resources.Load('Fixed'))
        made:set_fontSize(20)
        return made
    end
    return function() return true end
)";

struct LongTexts : GameTest {
    LongTexts() {
        engine.screen.width = 1136, engine.screen.height = 640; // a unit is a pixel
        addFixedFont();
        write("assets/icon.ombext", R"(<bundle name="icon"><asset class="Texture2D" name="icon"/></bundle>)");
        write("assets/page.ombext", R"(<bundle name="page">
            <asset class="SceneNode">
              <component class="RectTransform" sizeDelta="300 200"/>
              <component class="TextTypesetting"><m_FontData m_Font="font" m_FontSize="18"/></component>
            </asset>
            <asset class="Font" as="font"/>
          </bundle>)");
        start({{"preload", std::string(widgetScript) + script}});
    }

    // Plays frames until the Lua condition holds, for at most 30 seconds, and yields between them
    // so that loading threads get on. The double not turns any value into true or false. Only
    // "false" keeps the loop going, so a result that is neither, such as an error text, ends the
    // wait at once and counts as failure.
    bool comesTrue(const std::string& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (run("return not not (" + condition + ")") == "false" && std::chrono::steady_clock::now() < end)
            frame(), std::this_thread::yield();
        return run("return not not (" + condition + ")") == "true";
    }
    // A Lua expression to be put into conditions; it is truthy while the manager lists the bundle.
    const std::string iconIsHeld = "ResourceManager.GetAllManualResInfo()['icon.ombext']";
};

TEST_F(LongTexts, ALabelGetsItsRoomOnAnyScreenOrEndsInDots) {
    const auto shownBy = [](const char* name) {
        const auto& layout =
            *SceneNode::Find(name)->GetComponent<OmbraEngine::UI::Text>()->cachedTextGenerator();
        // The visible count includes the characters of tags, so the tags appear in the expected
        // text.
        return utf8::fromUtf16(layout.LastInternalString().substr(0, layout.characterCountVisible()));
    };
    ASSERT_EQ(run(R"(
        fitted, cut = text(box(root, 0, 0, 9, 9)), text(box(root, 0, 100, 80, 20))
        fitted.name, fitted.text = 'fitted', 'one two\nthree'
        cut.name, cut.text, cut.ellipsisIfNeeded = 'cut', '<color=red>unbelievable</color>!', true
        local fitter = with(fitted, 'ContentSizeFitter')
        fitter.horizontalMode, fitter.verticalMode = 2, 2)"),
              "");
    frame();
    EXPECT_EQ(run("return fitted.transform:expand_get_sizeDelta()"), "70, 40");
    // A width of 80 has room for 8 letters: five of the word and three dots.
    EXPECT_EQ(shownBy("cut"), "<color=red>unbel...</color>");

    engine.screen.width = 852, engine.screen.height = 480; // letters are 7 pixels wide, not 7.5
    frame(), frame();
    // The screen is scaled by 0.75. Seven letters of 7 pixels are 49 pixels, and 49 / 0.75 is
    // 65.33 units.
    EXPECT_EQ(run("return rounded(fitted.transform:expand_get_sizeDelta())"), "65.33, 40");
    EXPECT_EQ(shownBy("fitted"), "one two\nthree");
}

TEST_F(LongTexts, ALinkOverALineBreakIsTappedAndItsPictureLoaded) {
    // The second round repeats everything after a restart, so nothing may be left over from the
    // first game.
    for (int game = 0; game < 2; ++game) {
        ASSERT_EQ(run(R"(
            message = text(box(root, 100, 100, 100, 60), 'HyperText')
            message:AddOmbraEventListener(message.onClick, function(href) clicked = href end)
            message.hyperText = 'see <a href="item:7">this sword<image path="icon.ombext" width=20 height=10 color=#ffffff /></a>'
            picture = message.transform:GetChild(0):GetComponent('Image')
            box(message, 10, 25, 10, 10).name = 'second line')"),
                  "");
        ASSERT_TRUE(comesTrue("picture.sprite"));
        // "see this sword" would be 140 wide in a box of 100, so "sword" moves to the second line,
        // between 20 and 40 from the top. The tapped box lies there, from 25 to 35, and the
        // picture follows the five letters at x = 50.
        tap(SceneNode::Find("second line"));
        check({{"return clicked, picture.sprite.texture.name, "
                "rounded(picture.transform:expand_get_anchoredPosition())",
                "item:7, icon, 50, 18"}});
        EXPECT_TRUE(comesTrue(iconIsHeld));
        run("SceneNode.Destroy(message.sceneNode)");
        EXPECT_TRUE(comesTrue("not " + iconIsHeld));
        application->RestartGame({});
        // The next round needs the root that StartGame sets.
        playUntilStarted();
    }
}

TEST_F(LongTexts, ALongTextGoesThroughItsPagesOnceAndInOrder) {
    run("GameUtil.AsyncLoadManually('page.ombext', function(_, template) node = template:Instantiate() end)");
    ASSERT_TRUE(comesTrue("node"));
    // Each page takes what fits into its three texts and leaves the rest in RemainingText, which
    // becomes the text of the next page. Joined together and without the \v characters, the parts
    // must give the whole text again, so a character lost, repeated or cut in two shows up. The
    // limit of 1000 pages ends the loop if the rest never shrinks.
    check({{R"(
        node.transform:SetParent(root.transform, false)
        page = node:GetComponent('TextTypesetting')
        page:AddImageInfo{path = 'icon.ombext', width = 120, end_grid = 1}
        local whole, read, pages = '', '', 0
        for i = 1, 200 do whole = whole .. ('第%d章「天地玄黄」，and some Latin words 😀。'):format(i) end
        local rest = whole
        while rest ~= '' and pages < 1000 do
            page.text = rest
            for i = 0, 2 do read = read .. page.transform:GetChild(i):GetComponent('Text').text end
            rest, pages = page.RemainingText, pages + 1
        end
        return read:gsub('\v', '') == whole, pages > 20 and pages < 100)",
            "true, true"}});
    EXPECT_TRUE(comesTrue("page.ImageInfoList[1]:_Get_('rawImage').texture"));
    run("SceneNode.Destroy(node)");
    EXPECT_TRUE(comesTrue("not " + iconIsHeld));
}

TEST_F(LongTexts, ALogShowsWhatIsInViewFromEndToEnd) {
    // A number of ten letters fills one line of 100, and with " and more" it takes two, so odd
    // paragraphs are 20 high and even ones 40. above(n) adds up the paragraphs before n: above(3)
    // is (2 + 1) * 20 = 60. covered compares this with the scroll position and with the place and
    // height of the label, which may hold only a few paragraphs at a time.
    ASSERT_EQ(run(R"(
        view = with(box(root, 100, 100, 100, 200), 'ScrollRect')
        view.content, bar = box(view, 0, 0, 100, 200), with(box(root, 200, 100, 20, 200), 'ScrollBar')
        view.verticalScrollBar = bar
        label, log = text(box(view.content, 0, 0, 9, 9)), with(view, 'AutoResizeScrollText')
        log.paragraphHistory = 300
        for i = 0, 300 do log:Add(('number %03d'):format(i) .. (i % 2 == 0 and ' and more' or '')) end
        function covered() -- the view, and by the paragraphs that belong there
            local first, last = tonumber(label.text:match('%d+')), tonumber(label.text:match('(%d+)%D*$'))
            local function above(number) return (number - 1 + math.floor((number - 1) / 2)) * 20 end
            local top, height = view.content.anchoredPosition.y, label.transform.rect.height
            return above(first) <= top + 0.1 and above(last + 1) >= top + 199.9, last - first < 20,
                   above(first) == -label.transform.offsetMax.y, above(last + 1) - above(first) == height
        end)"),
              "");
    frame(), frame();
    // Of the 301 paragraphs the history keeps 300, so 000 is gone. 150 single and 150 double lines
    // make 450 lines of 20, which is 9000. A scroll value of 1 is the top.
    EXPECT_EQ(run("return view.content.rect.height, log.scrollValue, label.text:match('%d+')"),
              "9000, 1, 001");
    // Odd steps move the bar and even ones the log, so both ways of scrolling are tried. A step is
    // 88 of the 8800 units that lie outside the view.
    for (int percent = 100; percent >= 0; --percent) {
        run((percent % 2 ? "bar.value = " : "log.scrollValue = ") + std::to_string(percent / 100.0));
        frame();
        ASSERT_EQ(run("return covered()"), "true, true, true, true") << percent;
    }
    EXPECT_EQ(run("return label.text:match('(%d+)%D*$')"), "300");
}

} // namespace
