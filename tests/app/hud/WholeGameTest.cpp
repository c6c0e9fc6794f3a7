/*
 * Runs the HUD, model view and debug services inside a whole game and checks their properties,
 * their restart and what they hand to the phone, the disk and the camera. Most steps are Lua
 * chunks followed by frames, with results read back through `check`, the log or the engine's own
 * objects. One test needs no game: it works out cube map pixels by hand. Some settings are static
 * and outlive a single component, so tests either put them back or show that a restart does.
 */
#include "engine/Sensors.h"
#include "engine/graphics/BuiltInAssets.h"
#include "engine/text/Font.h"
#include "native/File.h"
#include "tests/app/hud/ScreenGame.h"
#include "tests/support/Pairs.h"
#include "ui/debug/ImGuiAgent.h"
#include "ui/debug/RenderCubemap.h"
#include "ui/debug/ShowMipmap.h"
#include "ui/hud/HUDFollowTarget.h"
#include "ui/hud/HUDTextItem.h"
#include "ui/hud/KZPateTextComponent.h"
#include "ui/views/ModelView.h"
#include "ui/views/ModelViewEnhance.h"
#include "util/image/ImageCodec.h"

#include <regex>

using namespace OmbraEngine;

namespace {

using ScreenServicesTest = ScreenGame;

TEST_F(ScreenServicesTest, EachPropertyReadsBackWhatWasWritten) {
    // These globals must exist before the loop, because the `values` below name them inside the
    // generated chunks.
    run("curve, shader = AnimationCurve.Linear(0, 0, 1, 1), Shader.Find('Default/Surface')");
    const struct {
        const TypeInfo& type;
        const char* make;
        PairOptions options;
    } tables[]{
        {HUDTextItem::Type,
         "HUDTextItem.HUDTextItem()",
         {.values = "alphaCurve = curve, scaleCurve = curve"}},
        {KZPateTextComponent::Type,
         "add('KZPateTextComponent')",
         {.values = "gameCamera = eye, hudRoot = root.transform"}},
        {HUDFollowTarget::Type,
         "add('HUDFollowTarget')",
         {.values = "gameCamera = eye, target = eye.transform"}},
        {UI::ModelView::Type, "add('ModelView')", {.skipped = "modelObj environmentObj"}}, // they give clones
        {UI::ModelViewEnhance::Type, "add('ModelViewEnhance')", {}},
        {ImGuiAgent::Type,
         "add('ImGuiAgent')",
         {.values = "worldCamera = ui, shader = shader, onRender = add('ImGuiAgent').onRender"}},
    };
    // The maker expression is printed on failure, as it is what tells one row of the table from
    // another.
    for (const auto& [type, make, options] : tables)
        EXPECT_EQ(run(eachPair(type, make, options)), "") << make;
    run("local P = KZPateTextComponent P.set_minHeight(1) P.set_maxHeightDistance(10) " // a stop leaves these
        "P.set_hostSortingOrder(0) P.set_nonhostSortingOrder(0)");
}

TEST_F(ScreenServicesTest, ARestartLeavesNothingOfWhatWasUnderWay) {
    // Sets one of everything going at once. The new `ReleaseGame` requests captures while the game
    // is already shutting down; their callback `late` would print a line, which the end of the
    // test looks for.
    const char* everything = R"(
        KZPateTextComponent.set_gameCamera(eye) KZPateTextComponent.set_hudRoot(root.transform)
        local item = HUDTextItem.HUDTextItem() item.liftTime = 100
        add('KZPateTextComponent'):SetHudTextString2(item)
        HUDFollowTarget.set_gameCamera(eye)
        add('HUDFollowTarget', root).target = node('sign').transform
        view = add('ModelView', root) view:SetModelObj(node('knight'), false)
        local agent = add('ImGuiAgent', root) agent.worldCamera = ui with(agent, 'LImGuiAgent')
        function ImGui_UpdateInfo() end
        function ImGui_OnGUI() drawn = ImGui.Begin('window') ImGui.End() end
        function OnShake() shaken = true end
        function ReleaseGame()
            local function late() print('too late') end
            view:CaptureHeadIcon(v3(), v3(), 30, 1, false, false, late)
            GameUtil.ScreenShot(0, 0, 8, 8, 0, late) GameUtil.ScreenShotWithLayerMask(0, 0, 8, 8, 0, 1, late)
        end)";
    const auto count = [] {
        return std::array{EngineObject::FindObjectsOfTypeAll(&SceneNode::Type).size(),
                          EngineObject::FindObjectsOfTypeAll(&RenderTexture::Type).size()};
    };
    // Taken before anything is made, so the same numbers after a restart mean that neither nodes
    // nor render textures have piled up.
    const auto before = count();
    // The second round repeats the first in the restarted game. `UIModel_1` is expected in both,
    // so the numbering has to start anew as well.
    for (int round = 0; round < 2; ++round) {
        // Two long samples at rest and then a brief one of strength 5 count as a shake. The list
        // must be used up by the frames, or old samples would be seen again.
        enginePart<Sensors>().accelerationEvents = {{{0, 0, 0}, 1}, {{0, 0, 0}, 1}, {{0, 5, 0}, 0.01f}};
        EXPECT_EQ(runAndPlay(everything, 3), "");
        EXPECT_TRUE(enginePart<Sensors>().accelerationEvents.empty());
        check({{"return drawn, shaken, view.UIModel.name, root.transform:Find('HUDText2/0') ~= nil",
                "true, true, UIModel_1, true"},
               {"KZPateTextComponent.set_maxHeight(5) HUDFollowTarget.set_maxSize(5) GameUtil.RestartGame()",
                ""}});
        // The limits were set to 5 just before the restart. Reading 3 and 10 now shows that they
        // went back to their starting values, though they belong to no single component.
        playUntilStarted();
        check({{"return KZPateTextComponent.get_maxHeight(), HUDFollowTarget.get_maxSize()", "3, 10"}});
        EXPECT_EQ(count(), before);
    }
    EXPECT_FALSE(logged("too late") || logged("Exception") || logged("LuaError") || logged("shows nothing"))
        << testing::PrintToString(log);
}

TEST_F(ScreenServicesTest, TheFontOfTheTextsIsLoadedAndItsTextureSaved) {
    // Has to be on disk before the preload is requested. The name `hud/bold` returns twice below:
    // as the font's name and, with an underscore for the slash, in the name of the saved file.
    write("assets/Fonts/hud.ombext", "<bundle name='hud'><asset class='Font' name='hud/bold'/></bundle>");
    runAndPlay("GameUtil.SetLoadTimeLimit(1) GameUtil.PreloadHUDFont('Fonts/hud.ombext')");
    run(R"(KZPateTextComponent.set_gameCamera(eye) KZPateTextComponent.set_hudRoot(root.transform)
           pate, item = add('KZPateTextComponent'), HUDTextItem.HUDTextItem())");
    // Gives nil for as long as the text has no font, which is what the loop below waits on.
    const char* showOne =
        "pate:SetHudTextString2(item) font = root.transform:Find('HUDText2/0'):GetComponent('Text').font "
        "return font and font.name";
    // Loading takes an unknown number of frames, so each try plays one and then sleeps a
    // millisecond. After 5000 tries the loop gives up, and the check that follows reports the
    // failure.
    for (int tries = 0; tries < 5000 && runAndPlay(showOne) == "nil"; ++tries) usleep(1000);
    check({{showOne, "hud/bold"},
           {"GameUtil.FontRequestCharactersInTexture(font, 'W', 40, 0) GameUtil.SaveFontTexture(font, 'a')",
            ""},
           {"GameUtil.PreloadHUDFont()", "PreloadHUDFont: param 1 must be string"}});
    // The entry is copied into `path` because the iterator is gone at the end of the statement.
    // Its name can't be predicted in full, so the first file of the folder is taken.
    const std::filesystem::path path =
        *std::filesystem::directory_iterator(folder / "assets/font_char_info/font_texture");
    const std::string file = path.filename();
    const ColorImage picture =
        ImageCodec::decode(ImageCodec::dataOf(OrvelMobile::FileRange::wholeOf(path).read())).image;
    // The texture needs a drawn character to hold both colours, which is why 'W' was requested
    // before saving.
    for (const Color32 each : {Color32{0, 0, 0, 255}, Color32{255, 255, 255, 255}})
        EXPECT_TRUE(std::ranges::find(picture.pixels, each) != picture.pixels.end()); // paper and ink
    EXPECT_TRUE(std::regex_match(file, std::regex(R"(hud_bold_-?\d+_\d{4}(_\d\d?){5}_\d+_a\.png)"))) << file;
}

TEST_F(ScreenServicesTest, TheSoftKeyboardIsThePhones) {
    run("GameUtil.HideSoftInput(0)");
    // Asserted rather than expected, as the next line reads `log[0]` and must not run on an empty
    // log.
    ASSERT_EQ(log.size(), 2u);
    EXPECT_EQ(log[0], "android hideSoftInput");

    AndroidCall last;
    // The comma stores the call first and then returns an empty string as the answer. From here on
    // calls land in `last` instead of the log.
    engine.application.callAndroid = [&](const AndroidCall& call) { return last = call, ""; };
    check({{"GameUtil.ToggleSoftInput(2, 1)", ""}, {"GameUtil.ShowSoftInput()", "bad argument #1", error}});
    EXPECT_EQ(
        std::tie(last.className, last.method, last.arguments),
        std::tuple("com.tarsin.QXUtility.QXUtility", "toggleSoftInput", std::vector<std::string>{"2", "1"}));
}

TEST_F(ScreenServicesTest, ACameraShowsMipLevelsWithTheShadersThatThereAre) {
    const Camera& camera = *global<Camera>("eye");
    ShowMipmap* tool = camera.sceneNode()->AddComponent<ShowMipmap>();
    // Plays a frame before it looks, since the tool acts on its switches during a frame. An empty
    // string stands for no replacement.
    const auto shader = [&] {
        frame();
        return camera.replacement.shader ? *camera.replacement.shader->name() : "";
    };
    // The tool is on but neither shader exists yet, so the camera must stay as it was.
    EXPECT_EQ(shader(), "");
    for (const char* name : {"Hidden/ShowMipmap", "Hidden/ShowPMap"})
        enginePart<BuiltInAssets>().addShader(name, [](Shader&) {});
    tool->showLightmap = true;
    EXPECT_EQ(shader(), "Hidden/ShowMipmap");
    // There is no shader for lightmaps here: the tool clears the switch itself and stays with the
    // mip levels.
    EXPECT_FALSE(tool->showLightmap);
    tool->showPMap = true;
    EXPECT_EQ(shader(), "Hidden/ShowPMap");
    tool->setEnabled(false);
    EXPECT_EQ(shader(), "");
}

TEST(RenderCubemap, EdgesAreRepeatedAndFacesFlipped) {
    const Color r = Color::red(), g = Color::green(), o;
    Texture2D face(3, 2);
    // Row 0 is o o r and row 1 is o o g. Expanding column 2 to the left changes column 1 alone,
    // giving o r r and o g g; the first flag then swaps the rows.
    face.SetPixels(0, 0, 3, 2, {o, o, r, o, o, g});
    RenderCubemap::ExpandEdge(face, 2, 0, 2, 2, RenderCubemap::Direction::left);
    EXPECT_EQ(RenderCubemap::FlipTextures(face.GetPixels(0, 0, 3, 2), 3, 2, true, false),
              (std::vector{o, g, g, o, r, r}));
    // Upwards, row 0 is copied over row 1, so both read o r r. The second flag mirrors each row to
    // r r o.
    RenderCubemap::ExpandEdge(face, 0, 0, 3, 2, RenderCubemap::Direction::up);
    EXPECT_EQ(RenderCubemap::FlipTextures(face.GetPixels(0, 0, 3, 2), 3, 2, false, true),
              (std::vector{r, r, o, r, r, o}));
}

} // namespace
