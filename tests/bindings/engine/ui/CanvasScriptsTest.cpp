#include "bindings/engine/module.h"
#include "bindings/engine/ui/module.h"
#include "engine/SceneNode.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"
#include "tests/support/Widgets.h"

using namespace OmbraEngine;

namespace {

struct CanvasScripts : LuaTest<Bindings::engineModule, Bindings::engineUiModule> {
    CanvasScripts() {
        camera->transform()->SetPositionAndRotation({10, 20, 30}, Quaternion::Euler({20, 90, 0}));
        give("camera", camera);
        run(widgetScript);
        EXPECT_EQ(run(R"(
            U = RectTransformUtility
            function round(...)
                local all = {...}
                for i, n in ipairs(all) do
                    if type(n) == 'number' then all[i] = math.floor(n * 10 + 0.5) / 10 end
                end
                return unpack(all)
            end
            canvas = add('Canvas')
            box = add('RectTransform', canvas))"),
                  "");
    }
    Camera* camera = SceneNode::Create("camera")->AddComponent<Camera>();
};

TEST_F(CanvasScripts, PropertiesReadBack) {
    engine.sortingLayers.layers.push_back({1, "other"});
    EXPECT_EQ(run(eachPair(Canvas::Type, "add('Canvas')",
                           {.values = "worldCamera = camera",
                            .linked = "sortingLayerID sortingLayerName cachedSortingLayerValue"})),
              "");
    EXPECT_EQ(run(eachPair(CanvasGroup::Type, "add('CanvasGroup')")), "");
    EXPECT_EQ(
        run(eachPair(RectTransform::Type, "add('RectTransform')",
                     {.linked = "rect sizeDelta pivot offsetMin offsetMax, offsetMin offsetMax sizeDelta "
                                "anchoredPosition anchoredPosition3D"})),
        "");
}

TEST_F(CanvasScripts, ACameraCanvasFillsTheViewOfEitherLens) {
    camera->viewportRect = {0.5f, 0, 0.5f, 1};
    for (const bool orthographic : {false, true}) {
        camera->orthographic = orthographic;
        check({
            {"canvas:set_renderMode(RenderMode.ScreenSpaceCamera) canvas:set_worldCamera(camera) "
             "canvas:set_scaleFactor(2) return canvas:get_transform():expand_get_rect()",
             "-160, -180, 320, 360"},
            {"local a, _, c = canvas:get_transform():GetWorldCornersForLua() "
             "a, c = U.WorldToScreenPoint(camera, a), U.WorldToScreenPoint(camera, c) "
             "return round(a.x, a.y, c.x, c.y)",
             "640, 0, 1280, 720"},
            {"return round(U.expand_ScreenPointToLocalPointInRectangle(box, 1000, 300, camera))",
             "true, 20, -30"},
            {"return U.RectangleContainsScreenPoint(box, v2(1059, 360), camera), "
             "U.RectangleContainsScreenPoint(box, v2(1061, 360), camera)",
             "true, false"},
        });
    }
    EngineObject::DestroyImmediate(camera);
    check({{"Canvas.ForceUpdateCanvases() return canvas:get_worldCamera(), box:expand_get_position()",
            "nil, 640, 360, 0"}});
}

TEST_F(CanvasScripts, RectanglesAreMeasuredSnappedAndFlipped) {
    check({
        {"local corners = box:GetWorldCorners({}) return #corners, corners[2], (box:GetLocalCornersForLua())",
         "4, Vector3(590, 410, 0), Vector3(-50, -50, 0)"},
        {"box:expand_set_anchoredPosition(0.3, -0.25) return round(U.expand_PixelAdjustRect(box, canvas))",
         "-50.3, -49.7, 100, 100"},
        {"child = add('RectTransform', box) child:SetInsetAndSizeFromParentEdge(0, -30, 20) "
         "return U.CalculateRelativeRectTransformBounds_2(box):ToString()",
         "center (-15.0, 0.0, 0.0), extents (65.0, 50.0, 0.0)"},
        {"U.FlipLayoutOnAxis(box, 0, true, true) return child:expand_get_localPosition()", "70, 0, 0"},
        {"U.FlipLayoutAxes(child, false, false) return child:GetLocalCornersForLua(), "
         "child:get_localPosition()",
         "Vector3(-50, -10, 0), Vector3(0, 70, 0)"},
        {"box:expand_set_localPosition(0, 0, -10000) return U.ScreenPointToWorldPointInRectangle(box, v2(1, "
         "2))",
         "false, Vector3(0, 0, 0)"},
        {"U.RectangleContainsScreenPoint_2(nil, v2())", "RectTransform", error},
        {"local plain = SceneNode.SceneNode('n'):get_transform() "
         "plain:get_sceneNode():AddComponent('Canvas') "
         "return plain:get_position()",
         "destroyed", error},
    });
}

} // namespace
