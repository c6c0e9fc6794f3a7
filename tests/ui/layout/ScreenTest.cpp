/*
 * Checks how a canvas and the components that depend on the screen turn pixels, orientation,
 * platform and device cut-outs into rectangles. Tests alter engine.screen or a node, run a frame
 * where the effect may wait for one, and compare areas given in the parent's units. The screen
 * starts at 1280x720, so a canvas scale of 2 leaves 640x360 units and halves an inset given in
 * pixels. Device tables and the forced platform are set through static members, so tests set up
 * what they need and put the platform back.
 */
#include "host/StartConfig.h"
#include "tests/ui/layout/Screens.h"

namespace {

// Against a reference of 160x360 the screen's ratios are 8 in width and 2 in height. Expand takes
// the smaller, Shrink the larger, and a weight of 0.5 gives the geometric mean, sqrt(8 * 2) = 4,
// not the average of 5. Physical size divides the dpi by 72, with 96 standing in for a dpi of 0,
// and turns 100 pixels per unit into 100 * 72 / 96 = 75.
TEST_F(Screens, TheScalerSetsItsCanvasByMode) {
    using enum CanvasScaler::ScaleMode;
    using enum CanvasScaler::ScreenMatchMode;
    const struct {
        CanvasScaler::ScaleMode mode;
        CanvasScaler::ScreenMatchMode match;
        float weight, dpi, factor, pixelsPerUnit = 100;
    } cases[]{
        {ConstantPixelSize, Expand, 0, 96, 3},
        {ScaleWithScreenSize, Expand, 0, 96, 2},
        {ScaleWithScreenSize, Shrink, 0, 96, 8},
        {ScaleWithScreenSize, MatchWidthOrHeight, 0, 96, 8},
        {ScaleWithScreenSize, MatchWidthOrHeight, 0.5f, 96, 4},
        {ConstantPhysicalSize, Expand, 0, 360, 5, 75},
        {ConstantPhysicalSize, Expand, 0, 0, 96 / 72.0f, 75},
    };
    auto* scaler = canvas->sceneNode()->AddComponent<CanvasScaler>();
    scaler->scaleFactor = 3;
    scaler->referenceResolution = {160, 360};
    for (const auto& c : cases) {
        scaler->uiScaleMode = c.mode;
        scaler->screenMatchMode = c.match;
        scaler->matchWidthOrHeight = c.weight;
        engine.screen.dpi = c.dpi;
        frame();
        EXPECT_FLOAT_EQ(canvas->rectTransform()->size().x, 1280 / c.factor) << &c - cases;
        EXPECT_EQ(canvas->referencePixelsPerUnit(), c.pixelsPerUnit) << &c - cases;
    }
    // Disabling puts the scale back to 1 without waiting for a frame.
    scaler->setEnabled(false);
    EXPECT_EQ(canvas->scaleFactor(), 1);

    // The rotator swaps the two reference sides to suit the screen's orientation, at once when it
    // is added and again on a turn.
    canvas->sceneNode()->AddComponent<CanvasScalerRotator>();
    EXPECT_EQ(scaler->referenceResolution, (Vector2{360, 160}));
    turnScreen();
    EXPECT_EQ(scaler->referenceResolution, (Vector2{160, 360}));
}

TEST_F(Screens, AContentBelowASingleCanvasTellsOfEachMoveOnce) {
    open(rectangle("") + child("content", rectangle("") + component("RectContent")));
    int told = 0;
    at<RectContent>("content")->onChanged->AddListener(nullptr, [&] { ++told; });
    // Positions are absolute, so the second 0.02 is no move at all, while 0.005 is a move too
    // small to be told.
    for (const auto& [x, expected] : {std::pair{0.005f, 0}, {0.02f, 1}, {0.02f, 1}, {7, 2}}) {
        at("")->setAnchoredPosition({x, 0});
        frame();
        EXPECT_EQ(told, expected) << x;
    }
    at("content")->setSizeDelta({5, 5});
    // No frame has run since the resize: a change of the content's own size is told directly,
    // whereas moves of its parent are looked for frame by frame.
    EXPECT_EQ(told, 3);
}

TEST_F(Screens, AnchoredEdgesFollowTheirTargetAndTheOthersStay) {
    canvas->setScaleFactor(2);
    open(rectangle("sizeDelta='400 200' anchoredPosition='30 40'") +
         child("target", rectangle("as='target' anchoredPosition='-100 0'")) +
         child("bar", rectangle("pivot='0 1' sizeDelta='50 20' localScale='2 2 1'") +
                          component("EdgeAnchor", "",
                                    "<leftAnchor target='target' relative='0.5' absolute='10'/>")));
    frame();
    EXPECT_EQ(area(at("bar")), "110 100 190x40");
    // The top anchor has no relative value set here and lands on the target's top edge at 30. With
    // the bottom still at 140, the height becomes 110.
    at<EdgeAnchor>("bar")->topAnchor.target = at("target");
    at("target")->setAnchoredPosition({0, 20});
    frame();
    EXPECT_EQ(area(at("bar")), "210 30 90x110");
}

TEST_F(Screens, SnapsCoverTheirTargetOnceForEachEnabling) {
    open(rectangle("") +
         child("target", rectangle("as='target' pivot='0 0' sizeDelta='20 10' localScale='2 3 1'")) +
         child("resized",
               rectangle("localEulerAngles='0 0 90'") + component("ResizedSnap", "m_Target='target'")) +
         child("scaled", component("ScaledSnap", "m_Target='target'")));
    // The target's 20x10, scaled by 2 and 3, covers 40x30. One snap reaches this by its size, even
    // though it starts out rotated, the other by its scale, which is why its own size is still
    // 100x100 below.
    EXPECT_EQ(childAreas(), "50 20 40x30, 50 20 40x30, 50 20 40x30");
    EXPECT_EQ(at("scaled")->size(), (Vector2{100, 100}));

    at("target")->setAnchoredPosition({5, 0});
    // A width of zero cannot be scaled up to 40. The snap still takes the position and the height,
    // and logs a message for the width.
    at("scaled")->setSizeDelta({0, 100});
    // Enabling again is what triggers another snap. The resized one is not enabled again and so
    // stays at x = 50 when the target moves to 55.
    at<ScaledSnap>("scaled")->setEnabled(true);
    frame();
    EXPECT_EQ(childAreas(), "55 20 40x30, 50 20 40x30, 55 20 0x30");
    // The exchange empties the log as it reads it, so the expected message does not linger there.
    EXPECT_EQ(std::exchange(log, ""), "ScaledSnap on 'scaled' self size is zero");
}

// A snap or anchor that works once must not spend that one time while the window or the target has
// no size. Here the window starts at scale 0, then the text vanishes, and the final placement has
// to wait until the text is back.
TEST_F(Screens, WhatRunsOnceWaitsForASize) {
    const std::string edges =
        "<leftAnchor target='text' absolute='-5'/><rightAnchor target='text' relative='1' absolute='5'/>"
        "<bottomAnchor target='text'/><topAnchor target='text' relative='1'/>";
    open(rectangle("localScale='0 0 1'") +
         child("text", rectangle("as='text' sizeDelta='40 20' anchoredPosition='-10 0'")) +
         child("resized", component("ResizedSnap", "m_Target='text'")) +
         child("scaled", component("ScaledSnap", "m_Target='text'")) +
         child("anchored", component("EdgeAnchor", "updateAnchors='0'", edges)));
    const auto scale = [&](std::string_view path, float factor) {
        at(path)->setLocalScale({factor, factor, 1});
        frame();
    };
    frame();
    scale("text", 0); // what frames it vanishes with it
    // The scale is tiny but not zero, so placing works, and the results must be exact despite the
    // division by it. The text is a point at 40 50, around which the anchored frame keeps its
    // margins of 5 on either side.
    scale("", 1e-7f); // as a curve may begin
    EXPECT_EQ(childAreas(), "40 50 0x0, 40 50 0x0, 40 50 0x0, 35 50 10x0");
    scale("text", 1);
    const std::string around = "20 40 40x20, 20 40 40x20, 20 40 40x20, 15 40 50x20";
    EXPECT_EQ(childAreas(), around);
    // By now the one placement is done, so the text grows alone. The comparison replaces the first
    // area and keeps the other three from before.
    at("text")->setSizeDelta({60, 60});
    scale("", 1);
    EXPECT_EQ(childAreas(), "10 20 60x60" + around.substr(around.find(',')));
}

TEST_F(Screens, VariantsAreChosenByScreenAndPlatformAndFollowTheirContent) {
    open(rectangle("") +
         child("wide", rectangle("as='wide' sizeDelta='80 20' pivot='0 1'") + component("RectContent")) +
         child("high", rectangle("as='high' sizeDelta='20 80'")) +
         child("turned",
               component("OrientationTransform", "HorizontalTransform='wide' VerticalTransform='high'")) +
         child("version", component("VersionTransform", "MobileTransform='high' DesktopTransform='wide' "
                                                        "ControlReferTransformActiveState='1'")));
    // The turned node follows its content's new width without a frame.
    at("wide")->setSizeDelta({60, 20});
    EXPECT_EQ(area(at("turned")), "50 50 60x20");
    // A square screen counts as upright, so the vertical variant is chosen.
    engine.screen.width = engine.screen.height;
    frame();
    EXPECT_EQ(area(at("turned")), "40 10 20x80");

    for (const auto& [platform, variant] :
         {std::pair{VersionMode::IOS, "high"}, {VersionMode::WINDOWS, "wide"}}) {
        // The platform is changed while the component is disabled, and enabling it makes the
        // choice anew. With control of the active state switched on, the variant about to be
        // chosen is inactive until then.
        at<VersionTransform>("version")->setEnabled(false);
        EXPECT_FALSE(at(variant)->sceneNode()->activeSelf());
        VersionMode::ForcedPlatform = platform;
        at<VersionTransform>("version")->setEnabled(true);
        EXPECT_EQ(area(at("version")), area(at(variant)));
    }
    // The forced platform is static and would otherwise carry over into later tests.
    VersionMode::ForcedPlatform = VersionMode::DEFAULT;
}

struct SafeArea : Screens {
    // The notch table is written for a screen 640 wide, so at 1280 its values count double. Of the
    // two left entries the later one holds, and the spaces around 4.0 are accepted.
    SafeArea() {
        UIAdjustmentsByDevices::SetupDevice("normal", 1920, 1080);
        UIAdjustmentsByDevices::SetupDeviceWithConfigXML("notch", R"(<devices>
            <d name="notch" screen_res_w="640" screen_res_h="360">
              <landscape_left>
                <left edge="1"/> <left edge="15" corner="20"/> <right edge="5"/> <bottom edge=" 4.0 "/>
              </landscape_left>
              <landscape_right><right edge="15" corner="20"/></landscape_right>
            </d>
            <d name="fractions"><landscape_left><left edge="0.05"/></landscape_left></d>
            <d name="broken" screen_res_w="wide"/>
        </devices>)");
    }
    static std::string side(std::string_view name, std::string_view fields = "bEdge='1'") {
        // Fields passed in replace the default, so a caller that still wants the edge has to name
        // bEdge itself.
        return fmt::format("<m_{}Setting bEnabled='1' {}/>", name, fields);
    }
    // The panel fills its canvas, so what differs from the canvas's area comes from the
    // adjustment. The uneven pivot shows up mistakes in converting insets to positions.
    void openPanel(const std::string& sides, std::string_view fields = "") {
        open(rectangle("anchorMin='0 0' anchorMax='1 1' sizeDelta='0 0' pivot='0.25 1'") +
             component("UIAdjustmentsByDevices", fields, sides));
    }
};

// One enabled side on an axis shifts the panel at full size, while two opposite sides shrink it:
// 1280 - 30 - 10 = 1240. The top counts as enabled although the table gives it nothing, so the
// height becomes 720 - 8 = 712. A corner of 20 * 2 = 40 is used in place of the edge's 30, not
// added to it, and symmetry gives both sides the larger inset: 1280 - 60 = 1220.
TEST_F(SafeArea, OneSideMovesAPanelAndTwoShrinkIt) {
    const std::string both = "bEdge='1' bCorner='1' ";
    const struct {
        std::string sides, expected, fields = "";
    } cases[]{
        {"", "0 0 1280x720"},
        {side("left"), "30 0 1280x720"},
        {side("left", both), "40 0 1280x720"},
        {side("left", both + "cornerFactor='-1'"), "-40 0 1280x720"},
        {side("right") + side("bottom"), "-10 -8 1280x720"},
        {side("left") + side("right") + side("top") + side("bottom"), "30 0 1240x712"},
        {side("left") + side("right"), "30 0 1220x720", "m_bHSymmetric='1'"},
    };
    for (const auto& c : cases) {
        openPanel(c.sides, c.fields);
        EXPECT_EQ(area(at("")), c.expected) << c.sides;
    }
    canvas->setScaleFactor(2);
    openPanel(side("left"));
    EXPECT_EQ(area(at("")), "15 0 640x360");
}

TEST_F(SafeArea, ABarIsAdjustedAgainWhenItsWindowGetsACanvasOrAnotherScale) {
    canvas->setScaleFactor(2);
    Canvas* other = SceneNode::Create("other")->AddComponent<Canvas>();
    const std::string whole = rectangle("anchorMin='0 0' anchorMax='1 1' sizeDelta='0 0'");
    const std::string clear = component("UIAdjustmentsByDevices", "", side("left"));
    // The rows vary where the canvas sits: none in the window, one above the bar, and one on the
    // same node, before or after the adjustment. The order of components must make no difference.
    const struct {
        std::string parts;
        const char *path, *atHome;
    } windows[]{
        {child("bar", whole + clear), "bar", "30 0 1280x720"},
        {component("Canvas") + child("bar", whole + clear), "bar", "30 0 1280x720"},
        {component("Canvas") + clear, "", "30 10 1280x720"}, // it filled the screen until it was moved
        {clear + component("Canvas"), "", "30 10 1280x720"},
    };
    for (const auto& [parts, path, atHome] : windows) {
        SCOPED_TRACE(parts);
        const TestBundle bundle("<bundle><asset class='SceneNode' name='window'>" + whole + parts +
                                    "</asset></bundle>",
                                {&Canvas::Type, &RectTransform::Type, &UIAdjustmentsByDevices::Type});
        window = as<SceneNode>(EngineObject::Instantiate(bundle.asset<SceneNode>()));
        RectTransform* bar = at(path);
        bar->setAnchoredPosition({0, -10});
        // The window was created outside the canvas, so the inset is worked out anew here: 30
        // pixels at scale 2 are 15 units. The script's vertical offset of 10 stays.
        window->transform()->SetParent(canvas->transform(), false);
        EXPECT_EQ(area(bar), "15 10 640x360");

        // The script's 100 units are kept apart from the inset, which alone is converted: 100 + 30
        // at scale 1, 100 + 15 at scale 2.
        bar->setAnchoredPosition(bar->anchoredPosition() + Vector2{100, 0});
        canvas->setScaleFactor(1);
        EXPECT_EQ(area(bar), "130 10 1280x720");
        canvas->setScaleFactor(2);
        EXPECT_EQ(area(bar), "115 10 640x360");

        window->SetActive(false);
        window->transform()->SetParent(other->transform(), false);
        window->SetActive(true);
        EXPECT_EQ(area(bar), atHome);
        EngineObject::DestroyImmediate(window);

        window = as<SceneNode>(EngineObject::Instantiate(bundle.asset<SceneNode>()));
        // This instance is activated after it has its parent, and must reach the same inset as one
        // that was moved there while active.
        window->SetActive(false);
        window->transform()->SetParent(canvas->transform(), false);
        window->SetActive(true);
        EXPECT_EQ(area(at(path)), "15 0 640x360");
        // Clearing the pointer keeps later code from finding a destroyed window in it.
        EngineObject::DestroyImmediate(std::exchange(window, nullptr));
    }
}

// The screen's new size is told before the scaler's update.
TEST_F(SafeArea, WhatAScriptHasMovedStaysThereWhenTheScreenChanges) {
    openPanel(side("left"));
    frame();
    auto* scaler = canvas->sceneNode()->AddComponent<CanvasScaler>();
    scaler->uiScaleMode = CanvasScaler::ScaleMode::ScaleWithScreenSize;
    scaler->referenceResolution = {1280, 720};
    at("")->setAnchoredPosition(at("")->anchoredPosition() + Vector2{100, 0});
    frame();
    EXPECT_EQ(area(at("")), "130 0 1280x720");
    // In this orientation the table has no left inset, so the 30 goes and the script's 100
    // remains.
    engine.screen.orientation = ScreenOrientation::LandscapeRight;
    frame();
    EXPECT_EQ(area(at("")), "100 0 1280x720");
    engine.screen.orientation = ScreenOrientation::LandscapeLeft;
    // The inset is now 15 pixels, but the scaler halves the canvas scale, so it is 30 units again.
    // An inset computed with the old scale must be replaced once the scaler has run.
    engine.screen.width = 640;
    engine.screen.height = 360;
    frame();
    EXPECT_EQ(area(at("")), "130 0 1280x720");
}

TEST_F(SafeArea, AdjustmentsFollowThePhoneAndNeverAddUp) {
    using A = UIAdjustmentsByDevices;
    openPanel(side("left") + side("right"));
    const auto turn = [&](ScreenOrientation orientation) { engine.screen.orientation = orientation; };
    // The steps build on each other. Insets scale with the width: 15 * 2 = 30 at 1280, 15 at 640.
    // Cloning an adjusted panel, or switching it off and on, must not apply the inset twice. A
    // simulated device outlasts a later SetupDevice, and a table entry that cannot be read leaves
    // the current one in force. Without its right setting the panel has one side left, so it moves
    // by 15 and keeps its 640.
    const std::pair<std::function<void()>, const char*> steps[]{
        {[&] { turn(ScreenOrientation::LandscapeRight); }, "0 0 1250x720"},
        {[&] { engine.screen.width = 640; }, "0 0 625x720"},
        {[&] { window = as<SceneNode>(EngineObject::Instantiate(window, canvas->transform(), false)); },
         "0 0 625x720"},
        {[&] { turn(ScreenOrientation::Portrait); }, "0 0 640x720"},
        {[&] { A::Simulate("fractions", ScreenOrientation::LandscapeLeft); }, "18 0 622x720"},
        {[&] { A::SetupDevice("notch", 1, 1), window->SetActive(false), window->SetActive(true); },
         "18 0 622x720"},
        {[&] { EXPECT_THROW(A::Simulate("broken", ScreenOrientation::Portrait), FormatException); },
         "18 0 622x720"},
        {[&] { at<A>("")->RightSetting = nullptr, A::Simulate("notch", ScreenOrientation::LandscapeLeft); },
         "15 0 640x720"},
        {[&] { at<A>("")->setEnabled(false); }, "0 0 640x720"},
    };
    for (int step = 0; const auto& [change, expected] : steps) {
        change();
        frame();
        EXPECT_EQ(area(at("")), expected) << step;
        ++step;
    }

    A::SetupDevice("normal", 1, 1); // the listeners of what is destroyed go all the same
    EngineObject::DestroyImmediate(window);
    frame();
    // The turn must no longer reach the destroyed clone, while the panel it was copied from is
    // still under the canvas.
    turnScreen();
}

} // namespace
