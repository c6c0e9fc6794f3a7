/*
 * Checks the canvas root and the components that stand under it, mostly through Lua chunks whose
 * results are compared as text. The base fixture initialises the root and fails a test that leaves
 * messages in the log, so expected ones must be consumed first. A second fixture adds a scrolling
 * list of ten rows that hold a view while in sight and report show and hide callbacks into a Lua
 * table. The remaining tests cover an animation driven by scroll position, scrolling to a child,
 * cloning from templates and numeric helpers.
 */
#include "bindings/engine/rendering/module.h"
#include "bindings/ui/controls/module.h"
#include "bindings/ui/layout/module.h"
#include "bindings/ui/root/module.h"
#include "engine/animation/Animator.h"
#include "tests/support/Bundle.h"
#include "tests/support/UITest.h"
#include "ui/layout/ContentSizeFitter.h"
#include "ui/layout/LayoutElement.h"
#include "ui/layout/StackLayoutGroup.h"
#include "ui/root/GUIRoot.h"
#include "ui/root/ScrollAnimation.h"
#include "ui/root/ScrollLayoutElement.h"
#include "ui/root/ScrollRectController.h"

using namespace Bindings;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace {

struct Root : UITest<engineRenderingModule, uiLayoutModule, uiControlsModule, uiRootModule> {
    Root() { EXPECT_EQ(run("GUIRoot.Init() canvas = GUIRoot.GetZARNRootObj()"), ""); }
    // A message still in the log at teardown fails the test, so unexpected errors surface without
    // a check in the test body.
    ~Root() override { EXPECT_EQ(log, std::vector<std::string>()); }

    // Clears the whole log, not just the matching message. Two messages that are to be checked
    // separately must be produced in separate phases, or the second call finds nothing.
    void expectLogged(std::string_view fragment) {
        EXPECT_TRUE(logged(fragment)) << fragment;
        log.clear();
    }
    // The instance goes under the current canvas, so the root must be initialised before this is
    // called.
    SceneNode* open(const TestBundle& bundle) {
        return as<SceneNode>(EngineObject::Instantiate(bundle.asset<SceneNode>(),
                                                       GUIRoot::GetZARNRootObj()->transform(), false));
    }
};

TEST_F(Root, IsBuiltOnceAndForgottenInParts) {
    // The rows depend on their order. The canvas is 640 high and 640 * 16 / 9 = 1137.78 wide.
    // Release drops the root but GetZARNRootObj still answers with the old canvas; the next Init
    // builds a new canvas and keeps the event system. With the camera moved to x = 5, the
    // correction matrix takes that offset off again, so x = 5 becomes 0. ClearStaticState finally
    // forgets the canvas object and the event system as well.
    check({
        {"return canvas == SceneNode.Find('/ZARNRoot/Canvas'), canvas:get_layer(), "
         "rounded(canvas:get_transform():expand_get_sizeDelta())",
         "true, 5, 1137.78, 640"},
        {"GUIRoot:Init() return canvas == GUIRoot.GetZARNRootObj()", "true"},
        {"system = GUIRoot.GetZARNEventSystem() GUIRoot.Release() "
         "return GUIRoot.GetZARNRoot(), GUIRoot.GetZARNRootObj() == canvas",
         "nil, true"},
        {"GUIRoot.Init() return GUIRoot.GetZARNRootObj() == canvas, GUIRoot.GetZARNEventSystem() == system",
         "false, true"},
        {"root = GUIRoot.GetZARNRoot() GUIRoot.GetZARNCameraObj():get_transform():expand_set_position(5, 0, "
         "0) "
         "return rounded(UIHelper.MakeScreenSpaceCanvasCorrectionMatrix(root):expand_MultiplyPoint(5, 1, "
         "100))",
         "0, 1, 100"},
        {"SceneNode.DestroyImmediate(GUIRoot.GetZARNCameraObj()) return GUIRoot.GetZARNCamera()", "nil"},
        {"GUIRoot.ClearStaticState() return GUIRoot.GetZARNRootObj(), GUIRoot.GetZARNEventSystem()",
         "nil, nil"},
    });
}

// It shows two entries of 50 at a time.
constexpr const char* listBundle = R"(<bundle name="list">
  <asset class="SceneNode" name="list">
    <component class="RectTransform"/>
    <component class="ScrollRect" viewport="viewport" content="content" horizontal="0" verticalScrollBar="bar"/>
    <component class="ScrollRectController" as="controller"/>
    <child name="viewport"><component class="RectTransform" as="viewport"/>
      <child name="content">
        <component class="RectTransform" as="content" anchorMin="0.5 1" anchorMax="0.5 1" pivot="0.5 1"/>
        <component class="VerticalLayoutGroup"/>
        <component class="ContentSizeFitter" verticalMode="2"/>
      </child>
    </child>
    <child name="bar"><component class="RectTransform"/><component class="ScrollBar" as="bar"/></child>
    <child name="row" active="0">
      <component class="RectTransform"/>
      <component class="LayoutElement" preferredHeight="50"/>
      <component class="ScrollLayoutElement" m_template="view" m_scrollRectController="controller"/>
    </child>
    <child name="view" as="view" active="0"><component class="RectTransform" sizeDelta="90 50"/></child>
  </asset>
</bundle>)";

// Ten rows of 50 make the content 500 high, and the window shows 100 of it. Row n therefore covers
// (n - 1) * 50 to n * 50, from which the expected events of the tests below can be worked out.
struct VirtualList : Root {
    VirtualList() {
        give("list", open(bundle));
        // A requested row arrives inactive, so it is switched on after being parented. The show
        // callback records view ids as keys, which counts distinct views. The hide callback adds
        // its entry only if the row still has its view at that moment, so each '-' also proves
        // that the view is released after the callback.
        EXPECT_EQ(run(R"(
            view, controller = list:GetComponent('ScrollRect'), list:GetComponent('ScrollRectController')
            rows, heard, views = {}, {}, {}
            for i = 1, 10 do
                local node = controller:RequestScrollElement('row')
                node:get_transform():SetParent(view:get_content(), false)
                node:SetActive(true)
                node:AddComponent('LayoutElement'):set_minHeight(50) -- its room while it has a view
                rows[i] = node:GetComponent('ScrollLayoutElement')
                rows[i]:SetOnShowFunction(function()
                    heard[#heard + 1] = '+' .. i
                    views[rows[i]:GetViewInstance():GetInstanceID()] = true
                end)
                rows[i]:SetOnHideFunction(function() heard[#heard + 1] = rows[i]:GetViewInstance() and '-' .. i end)
            end
            function news() local all = table.concat(heard, ' ') heard = {} return all end)"),
                  "");
    }
    // Runs a chunk that must return nothing, lets two frames pass so that layout and visibility
    // settle, then returns the events since the last reading. news empties the table, so no event
    // is reported twice.
    std::string after(const char* chunk) {
        EXPECT_EQ(run(chunk), "") << chunk;
        playFrames(2);
        return run("return news()");
    }

    // Being a member, the bundle is ready when the constructor body opens it, and it stays alive
    // for the whole test body.
    const TestBundle bundle{listBundle,
                            {&RectTransform::Type, &ScrollRect::Type, &ScrollBar::Type,
                             &ScrollRectController::Type, &LayoutElement::Type, &ScrollLayoutElement::Type,
                             &VerticalLayoutGroup::Type, &ContentSizeFitter::Type}};
};

TEST_F(VirtualList, ScrollsOutAndBack) {
    // An offset y shows y to y + 100. At 10 row 3, from 100 to 150, comes in; at 150 rows 4 and 5
    // fill the window exactly and row 3 only touches it. Events come in row order, not hides
    // first, so the jump back to the top gives +1 +2 before -9 -10. Showing a row again reports
    // one +1, and hiding the already hidden row 5 reports nothing. Switching row 1 off moves the
    // others up by 50 and brings in row 3.
    const std::pair<const char*, const char*> steps[]{
        {"", "+1 +2"}, // the third only touches
        {"view:get_content():expand_set_anchoredPosition(0, 10)", "+3"},
        {"view:get_content():expand_set_anchoredPosition(0, 40)", ""},
        {"view:get_content():expand_set_anchoredPosition(0, 150)", "-1 -2 -3 +4 +5"},
        {"controller:ScrollToBottom()", "-4 -5 +9 +10"},
        {"list:FindDirect('bar'):GetComponent('ScrollBar'):set_value(1)", "+1 +2 -9 -10"},
        {"rows[1]:SetVisible(true) rows[1]:ShowLayoutElement() rows[5]:HideLayoutElement()", "+1"},
        {"rows[1]:get_sceneNode():SetActive(false)", "-1 +3"},
    };
    for (const auto& [step, expected] : steps) EXPECT_EQ(after(step), expected) << step;
    // Four views served all the rows. Three were in use at offset 10, and on the jump to the top
    // rows 1 and 2 are shown while 9 and 10 still hold theirs: 2 + 2 = 4. A hidden row has no
    // view, but its own LayoutElement is on and has the 90 width of the view template.
    check({
        {"local count = 0 for _ in pairs(views) do count = count + 1 end return count", "4"},
        {"return rows[2]:GetViewInstance():get_name(), rows[9]:GetViewInstance()",
         "view_instance_cache_0, nil"},
        {"local slot = rows[9]:GetComponent('LayoutElement') return slot:get_enabled(), "
         "slot:get_preferredWidth()",
         "true, 90"},
    });
}

TEST_F(VirtualList, OpensWhereItIsPutBeforeItsFirstFrame) {
    // Rows 1 and 2 must not be shown even briefly, so the position has to be applied before
    // visibility is first worked out.
    EXPECT_EQ(after("view:set_verticalNormalizedPosition(0)"), "+9 +10");
}

TEST_F(VirtualList, ShowsANewLineWholeThatItScrollsToAtOnce) {
    after("");
    // The new row counts 90, not 50, because its show callback raises the height while
    // ScrollToBottom is running. The content must already measure 500 + 90 = 590 and stand at the
    // bottom when the call returns, with no frame in between.
    EXPECT_EQ(run(R"(
        local node = controller:RequestScrollElement('row')
        node:get_transform():SetParent(view:get_content(), false)
        node:SetActive(true)
        local height = node:AddComponent('LayoutElement')
        node:GetComponent('ScrollLayoutElement'):SetOnShowFunction(function() height:set_minHeight(90) end)
        controller:ScrollToBottom()
        return view:get_content():get_rect().height, view:get_verticalNormalizedPosition())"),
              "590, 0");
    // Later frames must not move the list away from the bottom once the layout settles.
    playFrames(2);
    EXPECT_EQ(run("return view:get_verticalNormalizedPosition()"), "0");
}

TEST_F(VirtualList, IsFilledWhileItsWindowOpensFromNothing) {
    // With a scale of zero, sizes in world space collapse, so visibility must not depend on them.
    // Growing to full size afterwards brings no further events.
    EXPECT_EQ(after("list:get_transform():expand_set_localScale(0, 0, 0)"), "+1 +2");
    EXPECT_EQ(after("list:get_transform():expand_set_localScale(1, 1, 1)"), "");
}

TEST_F(VirtualList, PoolsItsEntries) {
    after("");
    // A name the controller does not know leaves the row active and gives nothing back on request.
    // Caching under 'row' hides the row at once, as news sees -1 in the same chunk, and moves it
    // below the viewport. The next request returns that same node, inactive. SetDestroy can be
    // called twice.
    check({
        {"first = rows[1]:get_sceneNode() controller:CacheScrollElement(first, 'unknown') "
         "return first:get_activeSelf(), controller:RequestScrollElement('unknown')",
         "true, nil"},
        {"controller:CacheScrollElement(first, 'row') "
         "return news(), first == "
         "list:FindDirect('viewport/scroll_element_cache/scroll_element_cache_0'):GetChild(0)",
         "-1, true"},
        {"return controller:RequestScrollElement('row') == first, first:get_activeSelf()", "true, false"},
        {"controller:RequestScrollElement(nil)", "ArgumentNullException", error},
        {"controller:CacheScrollElement(nil, 'row')", "no entry", error},
        {"with(box(canvas, 0, 0, 1, 1), 'ScrollLayoutElement'):ShowLayoutElement()",
         "has no ScrollRectController", error},
        {"controller:SetDestroy() controller:SetDestroy() controller:ScrollToBottom()", ""},
    });
    // After SetDestroy, ScrollToBottom logs a message instead of raising an error.
    expectLogged("Calling ScrollToBottom while scroll rect is null!");
    // Moving the view no longer shows or hides rows.
    EXPECT_EQ(after("view:set_verticalNormalizedPosition(0)"), "");
    EXPECT_EQ(run("return rows[1]:get_isnil(), controller:RequestScrollElement('row'):get_name()"),
              "true, scroll_element_cache_0");
}

TEST_F(VirtualList, SurvivesItsCallbacks) {
    // Row 1 has no show function, which logs an error, yet row 2 is still shown in the same pass.
    EXPECT_EQ(after("rows[1]:SetOnShowFunction(nil)"), "+2");
    expectLogged("LuaError: ");
    // Callbacks change the list while it is being walked: row 1 goes back to the pool, row 2 is
    // destroyed, row 9 starts a nested visibility update and row 10 destroys the whole list. Since
    // heard is replaced by 'gone' in the last one, the expected text also shows that no callback
    // adds anything afterwards.
    EXPECT_EQ(after(R"(
        rows[1]:SetOnHideFunction(function() controller:CacheScrollElement(rows[1]:get_sceneNode(), 'row') end)
        rows[2]:SetOnHideFunction(function() SceneNode.DestroyImmediate(rows[2]:get_sceneNode()) end)
        rows[9]:SetOnShowFunction(function() controller:UpdateScrollElementVisibility() end)
        rows[10]:SetOnShowFunction(function() SceneNode.DestroyImmediate(list) heard = {'gone'} end)
        controller:ScrollToBottom())"),
              "gone");
}

TEST_F(Root, ScrollAnimationFollowsThePlaceInTheViewport) {
    const TestBundle bundle(R"(<bundle name="fan">
      <asset class="SceneNode">
        <component class="RectTransform" as="own"/>
        <component class="ScrollRect" viewport="own" content="content" vertical="0" movementType="0"/>
        <component class="ScrollAnimation" m_animClip="grow"/>
        <child><component class="RectTransform" as="content"/>
          <child><component class="RectTransform"/><component class="Animator" controller="plain"/></child>
        </child>
      </asset>
      <asset class="AnimatorController" as="plain">
        <layers><item name="Base"><states><item name="ScrollAnimation" clip="empty"/></states></item></layers>
      </asset>
      <asset class="AnimationClip" as="empty" name="_ScrollAnim"/>
      <asset class="AnimationClip" as="grow"><curves><item type="Transform" property="localScale.y">
        <curve><keys><item value="1" outTangent="4"/><item time="1" value="5" inTangent="4"/></keys></curve>
      </item></curves></asset></bundle>)",
                            {&RectTransform::Type, &ScrollRect::Type, &ScrollAnimation::Type, &Animator::Type,
                             &AnimatorController::Type, &AnimationClip::Type});
    SceneNode* fan = open(bundle);
    RectTransform& content = *fan->GetComponent<ScrollRect>()->content;
    // Moves the content sideways and gives two frames for the position to reach the child's scale.
    const auto scaleAt = [&](float x) {
        content.setAnchoredPosition({x, 0});
        playFrames(2);
        return content.GetChild(0)->localScale().y;
    };
    // Over a width of 100, t = 0.5 + x / 100: x = 0 gives 3, -50 gives 1 and 25 gives 4. At 80 t
    // would be 1.3, so it stops at 1 and the scale at 5. The same values must hold with the whole
    // object scaled to zero.
    for (const Vector3 opening : {Vector3::one(), Vector3{}}) {
        fan->transform()->setLocalScale(opening);
        for (const auto& [x, scale] : {std::pair(0.0f, 3), {-50, 1}, {25, 4}, {80, 5}})
            EXPECT_NEAR(scaleAt(x), scale, 1e-3) << x;
    }
    // The loop ended at x = 80 with scale 5. Once disabled, the component must leave that value
    // alone, although x = 0 would otherwise give 3.
    fan->GetComponent<ScrollAnimation>()->setEnabled(false);
    EXPECT_NEAR(scaleAt(0), 5, 1e-3);
}

TEST_F(Root, ScrollsAChildIntoPlace) {
    // from puts the lower left corner of the window at x, y of the content and returns where it
    // ends up. An unknown align name is nil in the enum table and falls back to 0.
    run(R"(view = with(box(canvas, 0, 0, 100, 100), 'ScrollRect')
           view:set_viewport(box(view, 0, 0, 100, 100))
           content = box(view:get_viewport(), 0, 0, 1100, 1100)
           view:set_content(content)
           child = box(content, 500, 500, 20, 20):get_sceneNode()
           function from(x, y, align)
               content:expand_set_anchoredPosition(-x, -y)
               UIHelper.ScrollToChildObject(view, child, ScrollToChildAlign[align] or 0)
               local left, bottom = content:expand_get_anchoredPosition()
               return rounded(-left, -bottom)
           end)");
    // The child covers 500 to 520 on both axes and the window is 100 wide and high. Top needs 520
    // - 100 = 420 vertically and Middle 510 - 50 = 460. Insight moves only as far as needed, so it
    // stops at 420 coming from below and at 500 from above. Starting at 450, 7 nothing moves,
    // although the child is out of sight vertically. A nil child or one outside the content leaves
    // the position as it was.
    check({
        {"return from(0, 0, 'Top')", "500, 420"},
        {"return from(0, 0, 'Middle')", "460, 460"},
        {"return from(0, 0, 'Right')", "420, 500"},
        {"return from(0, 0, 'none')", "500, 500"},
        {"return from(0, 0, 'Insight')", "420, 420"},
        {"return from(900, 900, 'Insight')", "500, 500"},
        {"return from(0, 0, 'Insight2')", "500, 420"},
        {"return from(450, 7, 'Insight')", "450, 7"}, // in sight along the first axis
        {"view:get_transform():expand_set_localScale(0, 0, 0) return from(0, 0, 'Middle')", "460, 460"},
        {"child = nil return from(1, 2, 'Top')", "1, 2"},
        {"child = canvas return from(1, 2, 'Top')", "1, 2"},
    });
    expectLogged("ScrollToChildObject: sceneNode(Canvas) is not the scroll's child");
}

TEST_F(Root, AClonerKeepsItsCount) {
    // resized lists the cloner's children in order, with a plus before the active ones, so spare
    // items that are kept but switched off stay visible to the test.
    run(R"(cloner = with(box(canvas, 0, 0, 9, 9), 'SceneNodeCloner')
           box(cloner, 0, 0, 1, 1)
           function resized(count)
               cloner:set_ItemCount(count)
               local all, own = {}, cloner:get_transform()
               for i = 1, own:get_childCount() do
                   local child = own:GetChild(i - 1):get_sceneNode()
                   all[i] = (child:get_activeSelf() and '+' or '') .. child:get_name()
               end
               return table.concat(all, ' ')
           end
           cloner:set_Template(with(box(cloner, 3, 4, 1, 1), 'LayoutElement'):get_sceneNode()))");
    // Shrinking switches items off and growing uses them again; a negative count acts as zero.
    // GetItem counts from 0, so index 3 is item_4. After the CanvasGroup toggle a surplus item
    // stays active but gets alpha 0, leaves the layout and moves to z = -10000, keeping the
    // template's 3, 4. With IsDestroyDisappearedItems set, surplus items are removed. The canvas
    // is refused as a template because it contains the cloner.
    check({
        {"return resized(3)", "_hidden box +item_1 +item_2 +item_3"},
        {"return resized(1), cloner:GetItem(1)", "_hidden box +item_1 item_2 item_3, nil"},
        {"return resized(-5)", "_hidden box item_1 item_2 item_3"},
        {"return resized(4), cloner:GetItem(3):get_name()",
         "_hidden box +item_1 +item_2 +item_3 +item_4, item_4"},
        {"last = cloner:GetItem(3) UIHelper.ToggleLayoutElementClonerVisibleByCanvasGroup(cloner) return "
         "resized(3)",
         "_hidden box +item_1 +item_2 +item_3 +item_4"},
        {"return last:GetComponent('CanvasGroup'):get_alpha(), "
         "last:GetComponent('LayoutElement'):get_ignoreLayout(), "
         "last:get_transform():expand_get_anchoredPosition3D()",
         "0, true, 3, 4, -10000"},
        {"cloner:set_IsDestroyDisappearedItems(true) return resized(1)", "_hidden box +item_1"},
        {"cloner:GetItem(-1)", "ArgumentOutOfRangeException", error},
        {"resized(2^31 - 1)", "ArgumentOutOfRangeException", error},
        {"cloner:set_Template(canvas) cloner:Resize()", "its own Template", error},
    });
    // An index past the last active item gives nil and a message, while a negative one raises an
    // error.
    expectLogged("Item index too large, max: 0, got: 1");
    // A missing template is only logged, unlike a circular one.
    run("cloner:set_Template(nil) cloner:Resize()");
    expectLogged("SceneNodeCloner 'box' can not resize with no Template");
}

TEST_F(Root, ClonersRefuseACircleOfTemplates) {
    // a copies b, b copies holder, and holder contains c. The chain stays open until c is given a
    // template that leads back to a. c is inactive, so the check has to look at inactive nodes
    // too.
    run(R"(function cloner(parent) return with(box(parent or canvas, 0, 0, 9, 9), 'SceneNodeCloner') end
           function use(user, node) user:set_Template(node:get_sceneNode()) end
           a, b, holder, leaf = cloner(), cloner(), box(canvas, 0, 0, 9, 9), box(canvas, 0, 0, 9, 9)
           c = cloner(holder) c:get_sceneNode():SetActive(false)
           use(a, b) use(b, holder))");
    // With c pointing at a, resizing either a or b raises an error. Pointing c at leaf opens the
    // chain again, and two cloners sharing leaf do not count as a circle, so a can make its item.
    check({
        {"use(c, a) a:set_ItemCount(1)", "SceneNodeCloner 'box' is a part of its own Template", error},
        {"b:Resize()", "its own Template", error},
        {"use(c, leaf) use(cloner(holder), leaf) a:Resize() return a:GetItem(0):get_name()", "item_1"},
    });
}

// Interpolate does not clamp, so a factor of 2 gives 20. WrapIndex(-7, 3) is 2 because -7 + 9 = 2,
// and a length of 0 gives 0 instead of a division. WrapAngle takes 550 - 720 = -170 and keeps
// -180. ToBinary stops at 32 digits and puts a space before the last 24, 16 and 8, hence 32 + 3 =
// 35.
TEST_F(Root, SumsAndColours) {
    // The fifth point lies far outside and must be ignored: 13, 14 is 3 and 4 away from the corner
    // 10, 10, which gives 5.
    run("M, T = UIMath, UIText square = {v2(0, 0), v2(0, 10), v2(10, 10), v2(10, 0), v2(99, 99)}");
    // Rows share globals, so ui must be set before the rows that use it. Texture coordinates count
    // y from the bottom: 1 - 16 / 64 = 0.75. With a 90 degree view, height 50 at depth 100 is half
    // of the upper half, so 320 / 2 = 160. Text offsets count characters, not bytes, as é takes
    // one place, and the invalid digits zz read as FF. Reading six digits from offset 1 of a
    // six-character string raises an error. WriteAlpha clamps 7 to FF.
    check({
        {"return M.Interpolate(0, 10, 2), M.ClampIndex(9, 3), M.WrapIndex(-7, 3), M.WrapIndex(1, 0), "
         "M.Fraction(-0.25)",
         "20, 2, 2, 0, 0.75"},
        {"return M.WrapAngle(550), M.WrapAngle(-180), M.TurnTowards(350, 10, 5), M.TurnTowards(0, -3, 5)",
         "-170, -180, 355, -3"},
        {"local digit = M.ToHexadecimalDigit(11) return M.FromHexadecimalDigit(digit), "
         "T.IsHexadecimalDigit(digit)",
         "11, true"},
        {"M.FromHexadecimalDigit('a')", "bad argument", error},
        {"return M.ToHexadecimal8(0x1ab), M.ToHexadecimal24(-1), M.ToHexadecimal32(10)",
         "AB, FFFFFF, 0000000A"},
        {"return M.ToBinary(5, 8), M.ToBinary(5, 0), #M.ToBinary(5, 1e9)", " 00000101, , 35"},
        {"return M.expand_UnpackColor(M.expand_PackColor(1, 0, 1, 0))", "1, 0, 1, 0"},
        {"return M.expand_UnpackUnsignedColor(0xFF0000FF)", "1, 0, 0, 1"},
        {"return M.expand_ToTextureCoordinates(0, 0, 32, 16, 64, 64)", "0, 0.75, 0.5, 0.25"},
        {"return M.expand_ToPixels(0.01, 0.75, 0.5, 0.25, 64, 64, true)", "1, 0, 32, 16"},
        {"return M.expand_SnapToPixels_2(0.3, 0.2, 0.5, 0.5, 4, 4)", "0.25, 0.25, 0.5, 0.5"},
        {"return M.expand_OffsetIntoArea(-2, 8, 1, 13, 0, 0, 10, 10)", "2, -3"},
        {"return rounded(M.Spring(1, 5), M.Spring(9, 0), M.Spring_2(10, 20, 1, 1))", "0.63, 0, 16.32"},
        {"return rounded(M.expand_SpringDamp_2(10, 0, 2, 0.5))", "3.16, 0, 3.68, 0"},
        {"return M.expand_DistanceToRect(square, 5, 5), M.expand_DistanceToRect(square, 13, 14)", "0, 5"},
        {"M.DistanceToRect({v2(0, 0)}, v2(0, 0))", "4 corners", error},
        {"return M.AdjustToPixelDensity(101), M.AdjustToPixelDensity(0/0)", "102, 0"},
        {"ui = GUIRoot.GetZARNCamera() "
         "return rounded(M.expand_DistanceToRect_2(canvas:get_transform():GetWorldCorners(), 1300, 5, ui))",
         "20"},
        {"world = SceneNode.SceneNode('eye'):AddComponent('Camera') mark = box(canvas, 0, 0, 1, 1) "
         "world:set_fieldOfView(90) M.expand_PlaceAtWorldPoint(mark, 0, 50, 100, world, ui) "
         "return rounded(mark:expand_get_localPosition())",
         "0, 160, 0"},
        {"M.WorldToUIPoint(v3(0, 0, 0), nil, ui)", "Camera", error},
        {"return T.expand_ReadColor('é#ff00zz', 2)", "1, 0, 1, 1"},
        {"return rounded(T.ReadAlpha('33', 0), T.expand_ReadColorWithAlpha('00FF0000', 0))",
         "0.2, 0, 1, 0, 0"},
        {"T.ReadColor('ff00ff', 1)", "ArgumentOutOfRangeException", error},
        {R"(local function util(name, text) return ReflectionUtils.GetMethodInfo('UIUtil', name):Invoke(text) end
            return util('ConverString', [[a\nb\n\]]), util('StringToInt', ' -12'), util('StringToInt', '1.5'))",
         "a\nb\n\\, -12, 0"},
        {"T.ReadAlpha(nil, 0)", "ArgumentNullException", error},
        {"return T.expand_WriteColor_2(nil, 1, 0.5, 0, 0), T.WriteAlpha(7), T.expand_WriteColorWithAlpha(0, "
         "0, 1, 0.2)",
         "<color=#FF8000></color>, FF, 0000FF33"},
    });
}

} // namespace
