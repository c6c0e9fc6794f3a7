/*
 * Checks the view that shows a model on the GUI through a camera and texture of its own, and that
 * captures icons from it. A model is cloned or lent, placed below the view's UIModel node, drawn
 * into the live texture and shown by the RawImage; a capture shows the icon in its place and
 * reports to a callback. The tests follow who owns models and textures at the end, and what
 * happens when a request is cancelled, replaced or cut short. The last ones cover zooming and the
 * settings panel.
 */
#include "ui/views/ModelView.h"
#include "engine/gui/GUI.h"
#include "engine/rendering/RenderSettings.h"
#include "tests/app/hud/Painter.h"
#include "tests/app/hud/ScreenGame.h"

using namespace OmbraEngine;

namespace {

class ModelViewTest : public ScreenGame {
protected:
    // The width 64.9 is cut to 64 before the capture level multiplies it: level 2 gives 128, where
    // 129.8 would have given 129. The helper capture() notes the name with the size, or with nil
    // if no icon came, and news() empties these notes as it returns them.
    ModelViewTest() {
        EXPECT_EQ(run(R"lua(
            function newView(width, height)
                local view = add('ModelView', root)
                view.transform.sizeDelta = v2(width or 64.9, height or 32)
                return view, view:GetComponent('RawImage')
            end
            view, image = newView()
            knight = node('knight', 5)
            add('MeshRenderer', knight).name = 'body'
            heard = {}
            function capture(name, andThen, level, destroys, handsOver)
                view:CaptureHeadIcon(v3(0, -1, 2), v3(0, 90), 30, level or 2, destroys, handsOver, function(texture)
                    icon = texture
                    heard[#heard + 1] = name .. (texture and '=' .. texture.width .. 'x' .. texture.height or '=nil')
                    if andThen then andThen() end
                end)
            end
            function news() local all = table.concat(heard, ' ') heard = {} return all end
            function shown() return image.enabled and image.texture and image.texture.name end)lua"),
                  "");
    }
    UI::ModelView& view() { return *global<UI::ModelView>("view"); }
};

TEST_F(ModelViewTest, AModelIsClonedOrLent) {
    // Assigning modelObj clones the knight, but assigning the view's own clone again keeps it. The
    // layer changes on the node with the renderer, not on the model's root. A second view stands
    // 100 units below the first, which keeps the models out of each other's pictures. Destroying a
    // copy of the view must not take the clone along.
    check(
        {{"view.modelObj = knight clone = view.modelObj view.modelObj = clone "
          "return clone ~= knight, clone == view.modelObj, clone.layer, "
          "clone.transform:Find('body').sceneNode.layer",
          "true, true, 0, 19"},
         {"return view.UIModel.name, view.UIModel.position, shown(), image.texture.width",
          "UIModel_1, Vector3(0, -100, 0), modelviewRT, 64"},
         {"view:AutoPosition() local at = view.viewCamera.transform.localPosition "
          "return rounded(at.y, at.z, clone.transform.localEulerAngles.y)",
          "1, -2.6, 180"},
         {"second = newView() second:SetModelObj(knight, false) second:SetEnvironment(node('hall'), false) "
          "hall = second.environmentObj return knight.position, rounded(hall.transform.localEulerAngles.y)",
          "Vector3(0, -200, 0), 180"},
         {"ModelView.SetCameraAllowMSAA(false) local allows = second.viewCamera.allowMultiSampleAntiAliasing "
          "ModelView.SetCameraAllowMSAA(true) return allows",
          "false"},
         {"destroy(view.sceneNode:Instantiate()) return view.modelObj == clone", "true"}});
    runAndPlay("view.modelObj = nil destroy(second)");
    // The lent knight comes back inactive and without a parent, while the clone and the
    // environment are gone. The one child left is the first view's UIModel.
    check({{"return knight.activeSelf, knight.transform.parent, view.UIModel.transform.parent.childCount",
            "false, nil, 1"},
           {"return clone.name", "destroyed", error},
           {"return hall.name", "destroyed", error}});

    // One that was never active gives back what it holds, too.
    runAndPlay(R"(local asleep = node('asleep') asleep:SetActive(false)
                  local third = asleep:AddComponent('ModelView') third:SetModelObj(knight, false)
                  wasActive = third.UIModel.activeSelf destroy(asleep))");
    // The view never woke up, yet the count of 1 shows that its UIModel is gone and that the
    // knight was taken out first.
    check({{"return wasActive, knight.transform.parent, view.UIModel.transform.parent.childCount",
            "false, nil, 1"}});
    EXPECT_EQ(log, emptyLog);
}

TEST_F(ModelViewTest, ItOutlivesTheMapThatItWasOpenedOn) {
    // The second view and the foe are made while the map is the active scene, so they would go
    // with it if the view did not keep its parts elsewhere.
    runAndPlay(R"(map = SceneManager.CreateScene('map') SceneManager.SetActiveScene(map)
                  second = newView() second:SetModelObj(node('foe'), false) view:SetModelObj(knight, false)
                  SceneManager.UnloadScene(map))",
               2);
    check(
        {{"foe = second.modelObj return foe.name, view.modelObj == knight, shown(), view.viewCamera.enabled",
          "foe, true, modelviewRT, true"}});
    // Given back, a model goes with the scene that it came from, or else with the present one.
    run("destroy(second) view.modelObj = nil");
    // The foe's own scene is unloaded by now, so it lands in the active one; the knight's still
    // exists.
    EXPECT_EQ(global<SceneNode>("foe")->scene(), engine.scenes.GetActiveScene());
    EXPECT_EQ(global<SceneNode>("knight")->scene().name(), "runtime");
}

TEST_F(ModelViewTest, ItsCameraDrawsWithoutFogAndOnlyIntoItsTexture) {
    run("view.modelObj = knight view.viewCamera.depth = 100");
    enginePart<RenderSettings>().fog = true;
    Shader::globals().EnableKeyword("TEV_ALTITUDE_FOG_ON");
    Shader::globals().SetFloat("tevLightMapMultiply", 3);
    // The three settings that the camera changes for its own drawing and has to put back.
    const auto air = [] {
        return std::tuple(enginePart<RenderSettings>().fog, Shader::globals().shaderKeywords().at(0),
                          Shader::globals().GetFloat("tevLightMapMultiply"));
    };
    int renderings = 0;
    // The painted pixel shows where a drawing went, and the counter how many there were.
    view().viewCamera()->sceneNode()->AddComponent<Painter>()->paint = [&](ColorImage& picture) {
        picture.at(3, 1) = {9, 8, 7, 6};
        ++renderings;
    };
    auto* listener = view().viewCamera()->sceneNode()->GetComponent<CameraListener>();
    // The hooks are called by hand because a whole frame would have put the settings back before
    // they could be read.
    listener->OnPreRender();
    EXPECT_EQ(air(), std::tuple(false, "TEV_ALTITUDE_FOG_OFF", 1.0f));
    listener->OnPostRender();
    frame();
    EXPECT_EQ(air(), std::tuple(true, "TEV_ALTITUDE_FOG_ON", 3.0f));
    EXPECT_EQ(view().GetTexture2dFromHeadIcon()->image().at(3, 1), (Color32{9, 8, 7, 6}));

    // The frame in which an icon is finished, and that in which the texture was lost, go without it.
    for (const char* cause : {"capture('a')", "", "", "view.viewCamera.targetTexture:Release()", "",
                              "view.viewCamera.targetTexture = nil"}) {
        runAndPlay(cause);
        EXPECT_EQ(Graphics::current().screen().plainColor(), (Color32{0, 0, 0, 255})) << cause;
    }
    // One frame before the loop and six within it make 7, less the two that go without a drawing.
    EXPECT_EQ(renderings, 5);
    // After the capture the texture has the icon's size, 64 times level 2.
    EXPECT_EQ(view().GetTexture2dFromHeadIcon()->width(), 128);
    EXPECT_EQ(view().GetTexture2dFromHeadIcon()->image().at(3, 1), (Color32{9, 8, 7, 6}));

    runAndPlay("view.enabled = false");
    check({{"return view.UIModel.activeSelf, view.viewCamera.targetTexture", "false, nil"},
           {"view.enabled = true return view.viewCamera.enabled, shown()", "true, modelviewRT"}});

    // With its texture destroyed the camera has to be off, or its next picture would go to the
    // screen.
    runAndPlay("destroy(view.viewCamera.targetTexture)");
    EXPECT_EQ(Graphics::current().screen().plainColor(), (Color32{0, 0, 0, 255}));
    check({{"return view.viewCamera.enabled", "false"}});
}

TEST_F(ModelViewTest, EveryRequestForAnIconHearsExactlyOnce) {
    constexpr const char *live = "modelviewRT", *icon = "ModelView_CapturedRenderTexture";
    // The first script starts a capture, the second runs a frame later while it is still under
    // way, and the others are the expected news and picture. A new request ends the running one
    // with nil, and so does cancelling, disabling or taking the model away. A view destroyed
    // midway reports nothing.
    const struct {
        const char *first, *whileDrawn, *heard, *shown;
    } cases[]{
        {"capture('a')", "", "a=128x64", icon},
        {"capture('a') capture('b')", "", "a=nil b=128x64", icon},
        {"capture('a')", "capture('b', nil, 3) assert(shown() == 'modelviewRT')", "a=nil b=192x96", icon},
        {"capture('a')", "view:CancelCurCapturing() view:CancelCurCapturing()", "a=nil", live},
        {"capture('a')", "view.enabled = false view.enabled = true", "a=nil", live},
        {"capture('a')", "view.modelObj = nil", "a=nil", live},
        {"view.modelObj = nil capture('a')", "", "a=nil", live},
        {"capture('a', function() capture('b') end)", "", "a=128x64 b=128x64", icon},
        {"capture('a', function() capture('c') end) capture('b')", "", "a=nil b=nil c=128x64", icon},
        {"capture('a', function() capture('b') end) view:CancelCurCapturing()", "", "a=nil b=128x64", icon},
        {"capture('a', function() destroy(view) end, 2, false, true)", "", "a=128x64", "nil"},
        {"capture('a')", "destroy(view)", "", "false"},
    };
    for (const auto& [first, whileDrawn, heard, shown] : cases) {
        SCOPED_TRACE(std::string(first) + " | " + whileDrawn);
        // A new view for each case, because some cases destroy theirs.
        run("view, image = newView() view.modelObj = knight");
        EXPECT_EQ(runAndPlay(first), "");
        EXPECT_EQ(runAndPlay(whileDrawn, 4), "");
        // Where a's callback asks for c while b is replacing a, the latest request wins: a and b
        // hear nil, and c gets the icon.
        EXPECT_EQ(run("return news(), shown()"), std::string(heard) + ", " + shown);
    }
    EXPECT_EQ(log, emptyLog);
}

TEST_F(ModelViewTest, AnIconOutlivesItsViewOnlyWhenItIsHandedOver) {
    // The last two arguments destroy the model and hand the icon over. The view's nodes go too,
    // and the lent knight is released, but the field of view set by the capture stays at 30.
    runAndPlay("view:SetModelObj(knight, false) capture('a', nil, 1, true, true)", 2);
    check({{"kept = icon return view.UIModel, view.viewCamera, view.modelObj, knight.transform.parent, "
            "view.FOV",
            "nil, nil, nil, nil, 30"}});
    runAndPlay("view.modelObj = knight capture('b')", 2);
    // This icon was not handed over, so it goes with the view, while the one kept from before
    // lives on.
    runAndPlay("destroy(view.sceneNode)");
    check(
        {{"return kept.name", "ModelView_CapturedRenderTexture"}, {"return icon.name", "destroyed", error}});
}

TEST_F(ModelViewTest, ASizeThatNoTextureCanHaveIsOneWarning) {
    // A width of 0.9 is cut to 0, and 1e30 is far beyond any texture. The other two sizes are fine
    // for the live picture and fail by their level alone, so the camera may be on or off; it must
    // match whether there is a texture.
    for (const char* start : {"view = newView(0.9) view.modelObj = knight capture('a')",
                              "view = newView(10, 1e30) view.modelObj = knight capture('a')",
                              "view = newView() view.modelObj = knight capture('a', nil, 0)",
                              "view = newView() view.modelObj = knight capture('a', nil, 2^31 - 1)"}) {
        log.clear();
        runAndPlay(start, 3);
        EXPECT_EQ(run("return news(), view.viewCamera.enabled == (view.viewCamera.targetTexture ~= nil)"),
                  "a=nil, true");
        // Three frames are played, so a warning repeated in each would show here.
        EXPECT_EQ(log.size(), 1u) << start;
    }
}

TEST_F(ModelViewTest, TheWheelZoomsWithinItsLimits) {
    // The offset 9 lies beyond the far limit, and a single step must already lead to a distance
    // within the limits.
    run("view.modelObj = knight view.offset = v3(0, 0, 9) with(view, 'ModelViewEnhance')");
    // 50 steps either way run into the ends: 0.5 near and 2.3 far.
    for (const auto& [steps, distance] : {std::pair{1.0f, 2.0f}, {50.0f, 0.5f}, {-50.0f, 2.3f}}) {
        engine.input.scroll({0, steps});
        frame();
        EXPECT_NEAR(view().viewCamera()->transform()->localPosition().z, -distance, 1e-5);
    }
}

TEST_F(ModelViewTest, ItsPanelIsClickedAndDragged) {
    runAndPlay(
        R"(add('MeshRenderer', knight).name = 'Bip01 Head' knight.transform:GetChild(1).localPosition = v3(0, 2)
                  view.modelObj = knight view.configModel = true)");
    // The mouse moves and is released in the same frame, so a control must take the last position
    // together with the release.
    const auto drag = [&](Vector2 from, Vector2 to) { // from the panel's corner
        engine.input.setMousePosition({320 + from.x, 620 - from.y});
        engine.input.pressMouseButton(0);
        frame();
        engine.input.setMousePosition({320 + to.x, 620 - to.y});
        engine.input.releaseMouseButton(0);
        frame();
    };
    const auto click = [&](float x) { drag({x, 10}, {x, 10}); };

    click(10);
    // The track begins at 50 and is 220 long, so 0.6875 of it gives -3 + 8 * 0.6875 = 2.5. The
    // release is far above the slider and must count all the same.
    drag({60, 240}, {50 + 220 * 0.6875f, 0}); // z, from -3 to 5
    // 900 lies past the end of the track, which leaves the upper limit of 90.
    drag({60, 340}, {900, 340});              // the field of view
    click(250);
    EXPECT_EQ(engine.application.clipboard,
              "[] = { offset = { x = 0, y = -1, z = 2.5 }, rotate = { x = 0, y = 180, z = 0 }, fov = 90 },");

    click(130); // what it aims at, a little above and before the head, is in the middle of the picture
    // The point is 0.12 above the head's height of 2 and 0.1 before it. With a field of view of 15
    // degrees, half the picture's height of 0.2 is seen at 0.2 / tan(7.5°), about 1.52.
    const Vector3 aim = view().viewCamera()->WorldToViewportPoint(
        view().modelObj()->transform()->TransformPoint({0, 2.12f, 0.1f}));
    EXPECT_NEAR(distanceBetween(aim, {0.5f, 0.5f, 0.2f / std::tan(toRadians(7.5f))}), 0, 1e-3);
    // 180 degrees plus 26.565, the angle whose tangent is one half.
    EXPECT_NEAR(view().rotate().y, 206.565, 1e-2);

    click(370);
    // The preview must be the live texture itself, not a copy that could fall behind.
    const auto preview = std::ranges::find(GUI::drawn(), GUI::Kind::Texture, &GUI::Control::kind);
    ASSERT_NE(preview, GUI::drawn().end());
    EXPECT_EQ(preview->texture, view().liveTexture());
    runAndPlay("view.configModel = false");
    EXPECT_TRUE(GUI::drawn().empty());
}

} // namespace
