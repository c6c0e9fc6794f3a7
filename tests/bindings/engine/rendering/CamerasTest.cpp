/*
 * Covers cameras, lights, projectors and render settings through Lua: property round trips, what a
 * camera sees, conversions between world and screen, and rendering into a target. Cameras, cubes
 * and helper functions remain as Lua globals between rows, and two engine steps in the middle of
 * one test supply the frames that velocity and target contents depend on. The final test feeds
 * extreme numbers into camera properties and then renders a frame with all those cameras still in
 * the scene.
 */
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/rendering/module.h"
#include "bindings/util/math/module.h"
#include "engine/graphics/Texture2D.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Projector.h"
#include "engine/rendering/RenderSettings.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

class CamerasTest : public LuaTest<Bindings::engineModule, Bindings::utilMathModule,
                                   Bindings::engineGraphicsModule, Bindings::engineRenderingModule> {
protected:
    // The target is 64 x 32, so its aspect ratio of 2 differs from that of the screen. rounded
    // keeps two decimals to hide float noise, and its + 0 turns a negative zero into 0, which
    // would otherwise print as -0. shift is a matrix that can't be mistaken for the identity.
    CamerasTest() {
        give("target", make<RenderTexture>(64, 32, 0).get());
        give("picture", make<Texture2D>(1, 1).get());
        give("flare", make<Flare>().get());
        give("buffer", make<CommandBuffer>().get());
        EXPECT_EQ(run(R"(
            function add(kind) return SceneNode.SceneNode(kind):AddComponent(kind) end
            function rounded(...)
                local parts = {...}
                for i, number in ipairs(parts) do parts[i] = math.floor(number * 100 + 0.5) / 100 + 0 end
                return table.concat(parts, ' ')
            end
            shift = Matrix4x4.Translate(v3(1, 2, 3)))"),
                  "");
    }
};

TEST_F(CamerasTest, PropertiesReadBack) {
    const auto pairs = [&](const TypeInfo& type, const PairOptions& options) {
        EXPECT_EQ(run(eachPair(type, fmt::format("add('{}')", type.shortName()), options)), "")
            << type.fullName;
    };
    // The leading space and the trailing comma let this piece follow a property name and close the
    // group, as commas separate the linked groups.
    const std::string projections = " projectionMatrix nonJitteredProjectionMatrix cullingMatrix,";
    std::string linked =
        "worldToCameraMatrix cameraToWorldMatrix cullingMatrix, renderingPath renderingPathInEffect,"
        "viewportRect pixelRect targetTexture activeTexture aspectRatio pixelWidth pixelHeight "
        "scaledPixelWidth scaledPixelHeight" +
        projections;
    // Each lens property forms a group of its own with the matrices derived from it. The four are
    // thereby not declared linked to one another, as they would be in a single group.
    for (const char* lens : {"fieldOfView", "nearClipPlane", "farClipPlane", "orthographic"})
        linked += lens + projections;
    pairs(Camera::Type,
          {.values =
               "projectionMatrix = shift, nonJitteredProjectionMatrix = shift, worldToCameraMatrix = shift, "
               "cullingMatrix = shift, targetTexture = target, layerCullDistances = {1, 2}, "
               "scene = add('Light').sceneNode.scene",
           .linked = linked});
    // isBaked is set so that the value differs from a default LightBakingOutput.
    give("baked", make<Box<LightBakingOutput>>(LightBakingOutput{.isBaked = true}).get());
    pairs(Light::Type, {.values = "cookie = picture, flare = flare, bakingOutput = baked"});
    pairs(LensFlare::Type, {.values = "flare = flare"});
    pairs(Projector::Type, {.values = "material = Material.Material()"});
    EXPECT_EQ(
        run(eachPair(RenderSettings::Type, "RenderSettings", {.values = "skybox = Material.Material()"})),
        "");
    // Both names lead to one setting, so a value written through Light is read through
    // QualitySettings.
    EXPECT_EQ(run("Light.pixelLightCount = 7 return QualitySettings.pixelLightCount"), "7");
}

TEST_F(CamerasTest, TwoCamerasSeeByLayerAndFrustum) {
    // main is the first enabled camera with the tag, in order of creation, so eye wins although
    // mirror was tagged before it. eye looks along +z; mirror is turned round and sees layer 9
    // alone, so the cube behind eye is visible just on that layer. Sideways, past the far plane or
    // at NaN it is seen by neither. The ray of ScreenPointToRay starts on the near plane, 0.3
    // ahead: the point lies 74 ^ 0.5 from the camera at depth 8, which leaves the share 1 - 0.3 /
    // 8 of that length.
    check({
        {"eye, mirror = add('Camera'), add('Camera') return Camera.main, Camera.current, "
         "Camera.allCameraCount",
         "nil, nil, 2"},
        {"mirror.sceneNode.tag = 'MainCamera' eye.sceneNode.tag = 'MainCamera' return Camera.main == eye",
         "true"},
        {"mirror.targetTexture = target mirror.cullingMask = 2 ^ 9 mirror.transform.eulerAngles = v3(0, 180, "
         "0) "
         "return mirror.pixelWidth, mirror.aspectRatio, eye.pixelWidth",
         "64, 2, 1280"},
        {"cube = SceneNode.CreatePrimitive(PrimitiveType.Cube) "
         "function seen(x, z, layer) cube.transform.position = v3(x, 0, z) cube.layer = layer "
         "return cube:GetComponent('Renderer').isVisible end "
         "return seen(0, 9, 0), seen(0, -9, 0), seen(0, -9, 9), seen(12, 9, 0), seen(0, 1001, 0), seen(0/0, "
         "9, 0)",
         "true, false, true, false, false, false"},
        {"eye.enabled = false return seen(0, 9, 0), Camera.main == mirror, #Camera.allCameras",
         "false, true, 1"},
        {"return rounded(mirror:expand_WorldToScreenPoint(0, 0, -8))", "32 16 8"},
        {"local pixel = mirror:WorldToScreenPoint(v3(3, 1, -8)) local ray = mirror:ScreenPointToRay(pixel) "
         "return rounded(mirror:expand_ScreenToWorldPoint(pixel.x, pixel.y, pixel.z)), "
         "rounded(ray:expand_GetPoint(74 ^ 0.5 * (1 - 0.3 / 8)))",
         "3 1 -8, 3 1 -8"},
        {"mirror.backgroundColor = Color.green "
         "function read() picture:ReadPixels(rect(0, 0, 1, 1), 0, 0, false) return "
         "rounded(picture:expand_GetPixel(0, 0)) end",
         ""},
    });
    // Velocity compares positions of two frames, so one step has to come before the move and one
    // after it: 1 unit in 0.1 seconds is 10. The steps also let mirror fill its target with green.
    engine.Step(0.1f);
    run("mirror.transform.position = v3(1, 0, 0)");
    engine.Step(0.1f);
    // read takes the pixel from whatever target is active. Render puts the active target and the
    // current camera back, so the green of mirror's target is read again; RenderWithoutRestoring
    // leaves eye and its red picture in place. CopyFrom takes over the culling mask and the
    // position but not the enabled state.
    check({
        {"return rounded(mirror:expand_get_velocity())", "10 0 0"},
        {"RenderTexture.active = target return read()", "0 1 0 1"},
        {"eye.backgroundColor = Color.red eye:Render() return Camera.current, read()", "nil, 0 1 0 1"},
        {"eye:RenderWithoutRestoring() return Camera.current == eye, read()", "true, 1 0 0 1"},
        {"eye:CopyFrom(mirror) return eye.enabled, eye.cullingMask, eye.transform.position.x",
         "false, 512, 1"},
    });
}

TEST_F(CamerasTest, ListsAndTheirErrors) {
    // Light b is limited to layer 0, so layer 31 finds just a, and a layer of 32 finds none
    // instead of wrapping round to 0. The same buffer may be added twice to one event; removing it
    // there takes out both entries, leaving 2 of 4 on the camera. Eyes count from 0 while Lua
    // tables start at 1, and an eye without a matrix of its own uses worldToCameraMatrix.
    // GetAllCameras fills the given array and returns how many it wrote, leaving the length at 2.
    check({
        {"c, a, b = add('Camera'), add('Light'), add('Light') b.cullingMask = 1 "
         "return #Light.GetLights(LightType.Point, 0), #Light.GetLights(LightType.Point, 31), "
         "#Light.GetLights(LightType.Spot, 0), #Light.GetLights(LightType.Point, 32)",
         "2, 1, 0, 0"},
        {"a.enabled = false return Light.GetLights(LightType.Point, 0)[1] == b", "true"},
        {"for _, owner in ipairs{c, a} do for _, event in ipairs{11, 11, 3, 4} do "
         "owner:AddCommandBuffer(event, buffer) end end "
         "c:RemoveCommandBuffer(11, buffer) a:RemoveCommandBuffers(3) "
         "return c.commandBufferCount, #c:GetCommandBuffers(11), a:GetCommandBuffers(11)[2] == buffer, "
         "a.commandBufferCount",
         "2, 0, true, 3"},
        {"c:AddCommandBuffer(1, nil)", "CommandBuffer", error},
        {"c:SetStereoViewMatrix(1, shift) local both = c:GetStereoViewMatrices() "
         "return both[1] == c.worldToCameraMatrix, both[2] == shift, "
         "c.stereoViewMatricesWithinSingleCullTolerance",
         "true, true, false"},
        {"c:GetStereoProjectionMatrix(2)", "there is no eye 2", error},
        {"local room = {c, c} return Camera.GetAllCameras(room), #room", "1, 2"},
        {"Camera.GetAllCameras({})", "an array of 0 is too short", error},
        {"c:GetFrustumCorners(rect(0, 0, 1, 1), 1, 2, {v3(), v3(), v3()})", "an array of 3 is too short",
         error},
        {"c:SetTargetBuffers_2({target.colorBuffer}, target.depthBuffer) return c.targetTexture == target",
         "true"},
        {"c:SetTargetBuffers_2({}, target.depthBuffer)", "got 0", error},
        {"c:CopyFrom(nil)", "Camera", error},
    });
}

TEST_F(CamerasTest, NoNumberBreaksTheFrame) {
    // Six values times eight properties make 48 cameras, which stay in the scene for the step
    // below. Comparisons with NaN are false, so the assert also catches a pixel size that isn't a
    // number. Asking for isVisible runs the frustum test with the spoilt values.
    EXPECT_EQ(run(R"(
        local cube = SceneNode.CreatePrimitive(PrimitiveType.Cube):GetComponent('Renderer')
        for _, bad in ipairs{0, -1, 0/0, 1/0, -1/0, 1e38} do
            for _, name in ipairs{'fieldOfView', 'nearClipPlane', 'farClipPlane', 'aspectRatio', 'depth', 'clearFlags',
                                  'viewportRect', 'pixelRect'} do
                local c = add('Camera')
                c[name] = name:find('Rect') and rect(bad, 0, 1, bad) or bad
                c:expand_set_backgroundColor(bad, bad, bad, bad)
                c:ScreenPointToRay(c:WorldToScreenPoint(v3(bad, 1, 2)))
                c:GetObliqueProjectionMatrix(v4(bad, 0, 0, 0))
                assert(c.pixelWidth >= 0 and c.pixelHeight <= 720 and cube.isVisible ~= nil)
            end
        end)"),
              "");
    // The broken cameras now take part in a real frame, which must neither fail nor log anything.
    engine.Step(0.1f);
    EXPECT_TRUE(log.empty()) << log[0];
}

} // namespace
