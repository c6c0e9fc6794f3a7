/*
 * Checks that the walking, water and height queries answer from the map of the active scene, and
 * answer as if there were none when it has no usable map. The fixture copies the sample maps into
 * the game's own folder, so tests can add or spoil maps there; the path is relative, so the tests
 * must run where sample/ lies. Scripts switch scenes through enter, and the queries are made from
 * Lua or directly in C++.
 */
#include "native/AutoMove.h"
#include "tests/support/GameTest.h"
#include "util/image/ImageCodec.h"

#include <thread>

using namespace OmbraEngine;

namespace {

class MapsThreads : public GameTest {
protected:
    MapsThreads() {
        std::filesystem::create_directories(folder / "assets");
        std::filesystem::copy("sample/assets/maps", folder / "assets/maps",
                              std::filesystem::copy_options::recursive);
        // The extra parentheses in canWalk keep only the first result of the call.
        start({{"preload", R"(
            local function nothing() end
            StartGame, EarlyTickGame, TickGame, LateTickGame, ReleaseGame = nothing, nothing, nothing, nothing, nothing
            function GetGameDataSendFilter() return {} end
            function enter(name) scene = SceneManager.CreateScene(name) SceneManager.SetActiveScene(scene) end
            function canWalk() return (GameUtil.CheckLinePointAvailable(v3(), v3(9))) end
            return function() return true end)"}});
    }
};

TEST_F(MapsThreads, TheMapFollowsTheActiveScene) {
    // This thread keeps asking while the scenes change below, and must see one of the two whole
    // answers at each moment. It is stopped and joined when the test leaves its scope.
    const std::jthread asking([](std::stop_token stop) {
        while (!stop.stop_requested()) {
            const float height = AutoMove::exp_GetHeightMapHeight(0, 0);
            ASSERT_TRUE(height == 0 || height == -1);
            std::this_thread::yield();
        }
    });
    check({
        {"return canWalk()", "false"},
        {"enter('meadow') return canWalk()", "true"},
        {"SceneManager.UnloadScene(scene) return canWalk()", "false"},
    });
    bool builtOnItsMap = false;
    // The callback asks while the scene is being built, so its map must be in place before its
    // content.
    engine.scenes.addToBuild("scenes/meadow.scene", [&] { builtOnItsMap = AutoMove::exp_InWater(0, 12); });
    EngineObject::DontDestroyOnLoad(application.get());
    // An additive load leaves the active scene as it is, so no map appears; only the single load
    // makes meadow active.
    for (const LoadSceneMode mode : {LoadSceneMode::Additive, LoadSceneMode::Single}) {
        engine.scenes.LoadSceneAsync("meadow", mode);
        frame();
        EXPECT_EQ(builtOnItsMap, mode == LoadSceneMode::Single);
        EXPECT_EQ(AutoMove::exp_InExtendedWater(0, 7), mode == LoadSceneMode::Single);
    }
    EXPECT_FALSE(AutoMove::exp_InWater(0, 7));
}

TEST_F(MapsThreads, HeightsLieAtTheMiddlesOfPixels) {
    GreyImage heights(2, 2);
    // Row 1 is white and means the high of 5; row 0 means the low of 3.
    heights.at(0, 1) = heights.at(1, 1) = 65535;
    const ImageCodec::Bytes png = ImageCodec::encodePng(heights);
    write("assets/maps/slope/map.xml", "<map x='10' z='-4' cell='2' low='3' high='5'/>");
    write("assets/maps/slope/height.png", std::string(png.begin(), png.end()));
    run("enter('slope')");
    // Cells of 2 from z = -4 have their middles at -3 and -1. So -2.5 lies a quarter of the way
    // up: 3 + 0.25 * 2 = 3.5. Rising 2 over a distance of 2 tilts the normal by 45 degrees.
    const auto [height, normal] = AutoMove::exp_GetHeightMapHeightAndNormal(12, -2.5f);
    EXPECT_EQ(height, 3.5f);
    EXPECT_EQ(normal, Vector3(0, 1, -1).normalized());
    // Past the last middle the height stays that of the edge pixel.
    EXPECT_EQ(AutoMove::exp_GetHeightMapHeight(10, -0.1f), 5);
    // The map covers x from 10 up to but not including 14.
    for (const float x : {9.9f, 14.0f, NAN}) EXPECT_EQ(AutoMove::exp_GetHeightMapHeight(x, -2), -1);
    EXPECT_EQ(AutoMove::exp_GetHeightMapHeight(12, -2, 1), -1);
    EXPECT_FALSE(AutoMove::exp_GetPixel(12, -2) || AutoMove::exp_GetBitImagePixel(3, 12, -2));
}

TEST_F(MapsThreads, ABrokenMapIsNoneAndSaysWhy) {
    const char* cases[][3]{
        {"map.xml", "<map x='0'", "map.xml is no XML"},
        {"map.xml", "<map x='0' z='nan' cell='1' low='0' high='1'/>", "z=\"nan\" is no number"},
        {"map.xml", "<map x='0' z='0' cell='0' low='0' high='1'/>", "a cell of 0"},
        {"map.xml", "<map x='0' z='0' cell='9000' low='0' high='1'/>", "passable.png reaches beyond"},
        {"height.png", "no picture", "maps/broken/height.png: "},
    };
    for (const auto& [file, text, complaint] : cases) {
        // Without this the copy would fail on the files of the case before.
        std::filesystem::remove_all(folder / "assets/maps/broken");
        std::filesystem::copy(folder / "assets/maps/meadow", folder / "assets/maps/broken");
        write(std::string("assets/maps/broken/") + file, text);
        // Entering meadow first shows that a broken map does not leave the former one in use.
        EXPECT_EQ(run("enter('meadow') enter('broken') return canWalk()"), "false");
        EXPECT_TRUE(logged(complaint)) << complaint;
    }
}

} // namespace
