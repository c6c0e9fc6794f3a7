/*
 * Drives the layout components from Lua and compares what the chunks return, as text, with
 * expected strings. A shared fixture puts a RectOffset, a canvas and a box into Lua globals that
 * the scripts then name. One test writes and reads back properties type by type. The other two run
 * their chunks in order, and later rows build on the globals and layout left by earlier ones.
 */
#include "bindings/engine/module.h"
#include "bindings/engine/ui/module.h"
#include "bindings/ui/layout/module.h"
#include "bindings/ui/module.h"
#include "bindings/util/math/module.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"
#include "tests/support/Widgets.h"
#include "ui/layout/AspectRatioFitter.h"
#include "ui/layout/CanvasScaler.h"
#include "ui/layout/ContentSizeFitter.h"
#include "ui/layout/GridLayoutGroup.h"
#include "ui/layout/LayoutElement.h"
#include "ui/layout/LinearLayoutGroup.h"
#include "ui/layout/ReferLayoutElement.h"
#include "ui/layout/Snap.h"
#include "ui/layout/UIAdjustmentsByDevices.h"
#include "ui/layout/VariantTransform.h"

using namespace Bindings;
using namespace OmbraEngine;
using namespace OmbraEngine::UI;

namespace {

struct LayoutScripts : LuaTest<utilMathModule, engineModule, engineUiModule, uiModule, uiLayoutModule> {
    LayoutScripts() {
        give("margins", make<RectOffset>(1, 2, 3, 4).get());
        run(widgetScript);
        // Both names are Lua globals because later chunks and the value strings of the property
        // test refer to them.
        EXPECT_EQ(run(R"(
            canvas = add('Canvas')
            box = add('RectTransform', canvas))"),
                  "");
    }
};

TEST_F(LayoutScripts, PropertiesReadBack) {
    // The loop puts a type's short name into add, so a row needs a type that can be added under
    // that name. ReferLayoutElement skips minWidth because a read differs from the stored value:
    // in the list test 10 reads as 1 while disabled and as 11 once enabled, with a widthBias of 1.
    const std::pair<const TypeInfo&, PairOptions> classes[]{
        {AspectRatioFitter::Type, {}},
        {CanvasScaler::Type, {}},
        {ContentSizeFitter::Type, {}},
        {GridLayoutGroup::Type, {}},
        {LayoutElement::Type, {}},
        {LinearLayoutGroup::Type, {.values = "horizontalPadding = margins, verticalPadding = margins"}},
        {OrientationTransform::Type, {.values = "HorizontalTransform = box, VerticalTransform = box"}},
        {ReferLayoutElement::Type,
         {.values = "referRectContent = add('RectContent', box)",
          .linked = "widthBias preferredWidth, heightBias preferredHeight",
          .skipped = "minWidth minHeight"}},
        {ResizedSnap::Type, {.values = "Target = box"}},
        {ScaledSnap::Type, {.values = "Target = box"}},
    };
    for (const auto& [type, options] : classes)
        EXPECT_EQ(run(eachPair(type, fmt::format("add('{}')", type.shortName()), options)), "")
            << type.fullName;
    // The base type's pairs run on a VerticalLayoutGroup, so the expression cannot be built from
    // the type's own name as in the loop.
    EXPECT_EQ(run(eachPair(LayoutGroup::Type, "add('VerticalLayoutGroup')", {.values = "padding = margins"})),
              "");
}

TEST_F(LayoutScripts, AScriptLaysOutAListAndHearsItsContentChange) {
    // The elements total 10 + 20 + 30 = 60, and margins 3 and 4 make 67. The table heard outlives
    // its chunk, so once the padding is nil and the canvases are updated it holds 67, then 60.
    check({
        {R"(list = add('VerticalLayoutGroup', canvas)
            list:set_padding(margins)
            list:get_sceneNode():AddComponent('ContentSizeFitter'):set_verticalMode(2)
            for i = 1, 3 do add('LayoutElement', list):set_preferredHeight(10 * i) end
            content, heard = list:get_sceneNode():AddComponent('RectContent'), {}
            content:AddOmbraEventListener(content:get_onChanged(), function()
                heard[#heard + 1] = content:get_rectTransform():get_rect().height
            end)
            LayoutRebuilder.RebuildImmediately(list:get_transform())
            return list:get_preferredHeight(), content:get_canvas() == canvas, unpack(heard))",
         "67, true, 67"},
        {"list:set_padding(nil) Canvas.ForceUpdateCanvases() return list:get_padding(), unpack(heard)",
         "nil, 67, 60"},
        {"LayoutRebuilder.RebuildImmediately(nil) LayoutRebuilder.MarkForRebuild(nil)", ""},
        {"HorizontalLayoutGroup.SetLayoutVertical(list)", "HorizontalLayoutGroup", error},
        {R"(local frame = add('ReferLayoutElement')
            frame:set_minWidth(10) frame:set_minHeight(20) frame:set_widthBias(1)
            local without = frame:get_minWidth()
            frame:set_enableMinWidth(true) frame:set_enableMinHeight(true)
            return without, frame:get_minWidth(), frame:get_minHeight())",
         "1, 11, 20"},
    });
}

TEST_F(LayoutScripts, TheSafeAreaIsSetUpByScriptsAndABrokenFileMovesNothing) {
    // Left edge 7 moves the panel right and top edge 9 moves it down, hence 7, -9. The two failing
    // rows must leave that position alone, which the row after them reads. Simulating 'normal'
    // then returns the panel to 0, 0.
    check({
        {R"(A, panel = UIAdjustmentsByDevices, add('UIAdjustmentsByDevices', canvas)
            local yes = panel:_Get_('enabled')
            panel:get_TopSetting():_Set_('bEnabled', yes)
            panel:get_TopSetting():_Set_('bEdge', yes)
            panel:set_LeftSetting(panel:get_TopSetting())
            panel:set_RightSetting(nil)
            A.SetupDeviceWithConfigXML(nil, [[<a><d name="x" screen_res_w="1280" screen_res_h="720">
                <landscape_right><left edge="7"/><top edge="9"/></landscape_right></d></a>]])
            A.Simulate('x', 4)
            return panel:get_transform():expand_get_anchoredPosition())",
         "7, -9"},
        {"A.SetupDeviceWithConfigXML('x', '<a><d') A.Simulate('x', 3)", "device_uioffset_cfg.xml is broken",
         error},
        {"A.SetupDeviceWithConfigXML('x', nil) A.Simulate('x', 3)", "device_uioffset_cfg.xml", error},
        {"return panel:get_transform():expand_get_anchoredPosition()", "7, -9"},
        {"A.Simulate('normal', 0) return panel:get_transform():expand_get_anchoredPosition()", "0, 0"},
    });
}

} // namespace
