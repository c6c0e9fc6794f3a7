/*
 * Lets a script build a scene with two cameras, lights and blended colour settings, and checks
 * what is drawn, culled and reported. The stage bundle gives the main camera and its sun, while
 * StartGame adds a second camera that draws into a texture, and a cube. Everything runs twice with
 * a restart between, so the second game must behave as if it were the first. Checks depend on the
 * ones before, as they share Lua globals and need the frames between them.
 */
#include "tests/support/GameTest.h"

namespace {

constexpr std::string_view stage = R"(<bundle name="stage">
  <asset class="SceneNode" name="Eye">
    <component class="Camera" backgroundColor="1 0 0 1" cullingMask="1" depth="10"/>
    <component class="TevBloom" enableBloom="1" enableColorCC="1"/>
    <component class="BloomRenderer" sunLight="sun"/>
    <component class="CcPsRenderer"/>
    <child name="Sun"><component class="Light" as="sun" type="0"/></child>
  </asset>
</bundle>)";

// The two cameras share nothing they can see: Eye has mask 1, layer 0, and faces +z, while mirror
// has mask 2 ^ 9, layer 9, and is turned to -z. Their backgrounds are red and green, so one pixel
// tells who drew a target. colorOf leaves its target active.
constexpr const char* preload = R"(
    local function nothing() end
    EarlyTickGame, TickGame, LateTickGame, ReleaseGame, OnApplicationQuit = nothing, nothing, nothing, nothing, nothing
    function GetGameDataSendFilter() return {} end
    function OnScreenSizeChange(...) resized = table.concat({...}, ' ') end

    function StartGame()
        eye = select(2, GameUtil.SyncLoadManually('models/stage.ombext')):Instantiate()
        eye.tag = 'MainCamera'
        mirror = SceneNode.SceneNode('mirror'):AddComponent('Camera')
        mirror.targetTexture = RenderTexture.RenderTexture(64, 32, 16)
        mirror.backgroundColor, mirror.cullingMask, mirror.depth = Color.green, 2 ^ 9, 11
        mirror.transform.eulerAngles = v3(0, 180, 0)
        cube = SceneNode.CreatePrimitive(PrimitiveType.Cube):GetComponent('Renderer')
    end

    function isSeen(z, layer)
        cube.sceneNode.position, cube.sceneNode.layer = v3(0, 0, z), layer
        return cube.isVisible
    end
    function colorOf(target)
        local pixel = Texture2D.Texture2D(1, 1, TextureFormat.RGB24)
        RenderTexture.active = target
        pixel:expand_ReadPixels(5, 5, 1, 1, 0, 0)
        return ('%g %g %g'):format(pixel:expand_GetPixel(0, 0))
    end
    function look(table)
        local settings = require('OmbraStandardAssets.CinematicEffects.TevBloom.Settings').defaultSettings
        settings.enableBloom, settings.enableColorCC, settings.lutTexture = true, true, table
        return settings
    end
    return function() return true end)";

using RenderingTest = GameTest;

TEST_F(RenderingTest, AScriptBuildsWhatPlayersSeeAndAgainAfterARestart) {
    // The script loads this as models/, so the lookup must not mind upper and lower case.
    write("assets/Models/stage.ombext", stage);
    start({{"preload", preload}});
    for (const char* game : {"the first game", "the second"}) {
        SCOPED_TRACE(game);
        log.clear();
        frame();
        // The cube is seen only where side and layer fit the same camera. Setting material gives
        // the twin a colour of its own, so the cube's shared one stays white with r = 1. resized
        // is still nil right after SetResolution, as the script hears of it in a later frame.
        check({
            {"return Camera.main.name, #Light.GetLights(LightType.Directional, 0), "
             "Shader.IsKeywordEnabled('QX_PS_LUT_ON')",
             "Eye, 1, false"},
            {"return isSeen(9, 0), isSeen(9, 9), isSeen(-9, 0), isSeen(-9, 9)", "true, false, false, true"},
            {"local pixel = mirror:WorldToScreenPoint(v3(3, 1, -8)) "
             "return ('%.2f %.2f %.2f'):format(mirror:expand_ScreenToWorldPoint(pixel.x, pixel.y, pixel.z))",
             "3.00 1.00 -8.00"},
            {"local twin = cube.sceneNode:Instantiate():GetComponent('Renderer') twin.material.color = "
             "Color.blue "
             "return cube.sharedMaterial.color.r, twin.sharedMaterial.color.r",
             "1, 0"},
            {"bloom = eye:GetComponent('TevBloom') "
             "bloom:AddSettings(look(Resources.Load('LUT_Standard_1024x32'))) "
             "bloom:AddSettings(look(Texture2D.whiteTexture)) bloom:Blend(0.5) "
             "width = Screen.width Screen.SetResolution(width / 2, 360, false, 0) return resized",
             "nil"},
        });
        frame();
        frame();
        // The first number passed on is the former width. After whole frames the keyword is off
        // again; after rendering Eye alone it is on, and that render must put back the target that
        // colorOf left active.
        check({
            {"return tonumber(resized:match('%d+')) == width, Camera.main.pixelWidth == width / 2",
             "true, true"},
            {"return colorOf(nil), colorOf(mirror.targetTexture)", "1 0 0, 0 1 0"},
            {"return Shader.GetGlobalTexture('qx_lut_tex').name, Shader.IsKeywordEnabled('QX_PS_LUT_ON')",
             "lut texture RT, false"},
            {"Camera.main:Render() return Shader.IsKeywordEnabled('QX_PS_LUT_ON'), "
             "RenderTexture.active == mirror.targetTexture",
             "true, true"},
        });
        // log[0] is read only if the check fails, and then there is an entry.
        EXPECT_TRUE(log.empty()) << log[0];
        application->RestartGame();
        playUntilStarted();
    }
}

} // namespace
