#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/rendering/module.h"
#include "bindings/environment/posteffects/module.h"
#include "bindings/util/math/module.h"
#include "engine/graphics/Graphics.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/RenderPass.h"
#include "environment/posteffects/BloomRenderer.h"
#include "environment/posteffects/CcPsRenderer.h"
#include "environment/posteffects/MainPostCamera.h"
#include "environment/posteffects/TevBloom.h"
#include "tests/support/Bundle.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;
using namespace OmbraStandardAssets::CinematicEffects;

namespace {

constexpr std::string_view rigText = R"(<bundle name="rig">
  <asset class="SceneNode" name="Eye">
    <component class="Camera" backgroundColor="1 0 0 1"/>
    <component class="TevBloom" enableBloom="1" enableColorCC="1" enableDistortion="1"/>
    <component class="BloomRenderer" sunLight="sun"><currentSettings sunIntensity="2"/></component>
    <component class="CcPsRenderer"/>
    <child name="Sun">
      <component class="Transform" localRotation="0 1 0 0"/>
      <component class="Light" as="sun" type="0"/>
    </child>
  </asset>
</bundle>)";

class PostEffectsTest
    : public LuaTest<Bindings::engineModule, Bindings::utilMathModule, Bindings::engineGraphicsModule,
                     Bindings::engineRenderingModule, Bindings::environmentPostEffectsModule> {
protected:
    PostEffectsTest() {
        give("eye", &eye);
        give("bloom", eye.GetComponent<TevBloom>());
        give("cc", &correction);
        give("black", Texture2D::blackTexture());
        give("white", Texture2D::whiteTexture());
        EXPECT_EQ(run(R"(
            Record = require 'OmbraStandardAssets.CinematicEffects.TevBloom.Settings'
            function record(values)
                local settings = Record.defaultSettings
                for name, value in pairs(values) do settings[name] = value end
                return settings
            end
            function blend(from, to, t)
                bloom:AddSettings(record(from)) bloom:AddSettings(record(to)) bloom:Blend(t)
                return bloom.currentSettings
            end)"),
                  "");
    }

    SceneNode& build() {
        PostEffectAssets::add();
        return *rig.clone();
    }

    // Takes the place of the built-in shader, and notes each pass with the size that it draws.
    void spyOnPasses() {
        spy = make<Shader>();
        spy->setName("Test/Spy");
        spy->passCount = 19;
        spy->draw = [this](const Material& material, int pass, Texture*, RenderTexture* destination) {
            const Surface& target = Graphics::current().surfaceOf(destination);
            passes += fmt::format("{}:{}x{} ", pass, target.width(), target.height());
            values = material;
        };
        renderer.shaderPath = "Test/Spy";
    }
    std::string frame() {
        passes.clear();
        engine.Step(0.1f);
        return passes;
    }

    const TestBundle rig{
        rigText, {&Camera::Type, &Light::Type, &TevBloom::Type, &BloomRenderer::Type, &CcPsRenderer::Type}};
    SceneNode& eye = build();
    BloomRenderer& renderer = *eye.GetComponent<BloomRenderer>();
    CcPsRenderer& correction = *eye.GetComponent<CcPsRenderer>();
    Ref<Shader> spy;
    std::string passes;
    ShaderValues values;
};

TEST_F(PostEffectsTest, PropertiesReadBack) {
    give("target", make<RenderTexture>().get());
    run("light = SceneNode.SceneNode('light'):AddComponent('Light') "
        "function copy(kind) return SceneNode.Instantiate(eye):GetComponent(kind) end");
    EXPECT_EQ(
        run(eachPair(TevBloom::Type, "copy('TevBloom')",
                     {.values = "sunLight = light, _light = light, overrideLutTexture = white, "
                                "currentSettings = record{}, settingsA = record{}, settingsB = record{}",
                      .linked = "sunLight _light"})),
        "");
    EXPECT_EQ(run(eachPair(BloomSettings::Type, "record{}",
                           {.values = "distortionTex = white, lutTexture = white, lutTextureB = white"})),
              "");
    EXPECT_EQ(
        run(eachPair(
            MainPostCamera::Type, "SceneNode.SceneNode('post'):AddComponent('MainPostCamera')",
            {.values = "postCam = eye:GetComponent('Camera'), postShader = Shader.Find('Default/Surface')"})),
        "");
    EXPECT_EQ(run(eachPair(CcPsRenderer::Type, "copy('CcPsRenderer')",
                           {.values = "lutTextureA = white, _lutTextureA = white, lutTextureB = white, "
                                      "_lutTextureB = white, _BlendedLutTexture = target",
                            .linked = "lutTextureA _lutTextureA, lutTextureB _lutTextureB, BlendedLutTexture "
                                      "_BlendedLutTexture"})),
              "");
    EXPECT_EQ(run("return copy('TevBloom').currentSettings == bloom.currentSettings, "
                  "copy('TevBloom').currentSettings.sunIntensity"),
              "false, 2");
}

TEST_F(PostEffectsTest, BlendsTheLastTwoRecords) {
    check({
        {"bloom:Blend(0.5) return bloom.enabled, bloom.currentSettings.sunIntensity", "false, 2"},
        {"local c = blend({enableColorCC = true, lutTexture = white}, {}, 0.25) "
         "return bloom.enabled, c.lutTextureB == white, c.lutBlend, c.lutAmount",
         "true, true, 1, 0.75"},
        {"local c = blend({}, {enableColorCC = true, lutTexture = black}, 0.25) "
         "return c.lutTexture, c.lutTextureB == black, c.lutAmount",
         "nil, true, 0.25"},
        {"local c = blend({lutTexture = white}, {enableColorCC = true, lutTexture = black, lutAmount = 0.5, "
         "blurStepB = 3}, 1.5) "
         "return c.lutBlend, c.lutAmount, c.blurStepB",
         "1.5, 0.5, 3"},
        {"bloom:ReplaceSettingsAtIndex(nil, 2) bloom:ReplaceSettingsAtIndex(nil, -1) bloom:Blend(0)", ""},
        {"bloom:ReplaceSettingsAtIndex(nil, 0) bloom:Blend(0)", "NullReferenceException", error},
        {"blend({enableBloom = true}, {}, 0) return bloom.enabled", "false"},
    });
}

TEST_F(PostEffectsTest, TheSunReachesARendererThatCameLater) {
    check({{"lone = SceneNode.SceneNode('lone'):AddComponent('TevBloom') sun = "
            "lone.sceneNode:AddComponent('Light') "
            "lone.sunLight = sun",
            "no BloomRenderer", error},
           {"return lone.sunLight == sun", "true"}});
    const BloomRenderer* late = SceneNode::Find("lone")->AddComponent<BloomRenderer>();
    EXPECT_EQ(run("lone.sunLight = sun"), "");
    EXPECT_TRUE(late->sunLight);
}

TEST_F(PostEffectsTest, TheChainHasItsSizesAndPasses) {
    spyOnPasses();
    run("blend({}, {enableBloom = true}, 1)");
    EXPECT_EQ(frame(), "0:640x360 3:640x360 4:640x360 4:320x180 5:320x180 7:1280x720 ");
    EXPECT_EQ(values.GetTexture("_BaseTex")->width(), 1280);
    EXPECT_LT((values.GetVector("_ScaleM2_7") - Vector4{-0.39830f, -0.39830f, 1.4142f / 640, 1.4142f / 360})
                  .length(),
              1e-5);
    EXPECT_LT((values.GetVector("_Curve") - Vector4{0.54f, 0.72f, 0.6944f, 0}).length(), 1e-3);
    engine.screen.width = engine.screen.height = 1;
    EXPECT_EQ(frame(), "0:1x1 3:1x1 4:1x1 4:1x1 5:1x1 7:1x1 ");
    EXPECT_FLOAT_EQ(values.GetVector("_ScaleM1_4").z, 1);

    run("bloom.colorCCMode = 0");
    renderer.ccDisabled = false;
    const std::pair<const char*, const char*> lastPasses[]{
        {"enableBloom = true, enableColorCC = true, lutBlend = 0.0005", "8"},
        {"enableBloom = true, enableColorCC = true, lutBlend = 0.5", "9"},
        {"enableBloom = true, enableDistortion = true, distortionTex = white", "16"},
        {"enableBloom = true, enableDistortion = true, distortionTex = white, enableColorCC = true, lutBlend "
         "= 0.5",
         "18"},
        {"enableColorCC = true, lutBlend = 0.9995", "10"},
        {"enableColorCC = true, lutBlend = 0.5", "11"},
        {"enableColorCC = true, enableDistortion = true", "14"},
        {"enableDistortion = true, distortionTex = white", "13"},
        {"enableDistortion = true", "12"},
    };
    for (const auto& [settings, pass] : lastPasses) {
        run(fmt::format("bloom.currentSettings = record{{{}}}", settings));
        EXPECT_TRUE((" " + frame()).ends_with(fmt::format(" {}:1x1 ", pass))) << settings << ": " << passes;
    }
    EXPECT_EQ(values.GetVector("_UserLutParams"), (Vector4{1 / 1024.0f, 1 / 32.0f, 31, 1}));
    EngineObject::DestroyImmediate(engine.resources.Load(PostEffectAssets::standardTable), true);
    run("bloom.currentSettings = record{enableColorCC = true}");
    EXPECT_EQ(frame(), "12:1x1 ");
    EXPECT_TRUE(log.empty()) << log[0];
}

TEST_F(PostEffectsTest, TheBloomFollowsTheSun) {
    run("blend({}, {enableBloom = true}, 1)");
    struct Case {
        float degreesAbove, fadeWidth, away, sunShare, intensity;
    };
    eye.GetComponent<Camera>()->setAspectRatio(2);
    for (const Case c : {Case{0, 25, 0, 1, 1},
                         {180, 25, 1, 0, 0.5f},
                         {31.25f, 20, 0.125f, 0.84375f, 0.4609f},
                         {35, 20, 0.5f, 0, 0},
                         {37.5f, 20, 0.75f, 0, 0.25f},
                         {29, 0, 0, 1, 1},
                         {31, 0, 1, 0, 0.5f}}) {
        renderer.sunLight->transform()->setEulerAngles({180 - c.degreesAbove, 0, 0});
        renderer.currentSettings->edgeFadeWidth = c.fadeWidth;
        frame();
        EXPECT_LT((Vector3{renderer.outPrecent, renderer.outDirRate, renderer.outIntensity} -
                   Vector3{c.away, c.sunShare, c.intensity})
                      .length(),
                  1e-3)
            << c.degreesAbove;
    }
    EXPECT_EQ(Graphics::current().screen().plainColor(), Color::red().toColor32()); // nothing was filled
    run("eye:GetComponent('Camera'):expand_set_viewportRect(0, 0.25, 1, 0.5) "
        "eye:GetComponent('Camera').backgroundColor = Color.blue");
    frame();
    EXPECT_EQ(Graphics::current().screen().plainColor({0, 180, 1280, 360}),
              Color::blue().toColor32()); // nor now
    renderer.sunLight = nullptr;
    frame();
    EXPECT_TRUE(logged("BloomRenderer \"Eye\" cannot find main light at scene"));
    EXPECT_EQ(renderer.outIntensity, 0.5f);
}

TEST_F(PostEffectsTest, KeywordsFollowTheCameraThatRenders) {
    run("local function camera(name, layer, depth) local node = SceneNode.SceneNode(name) node.layer = layer "
        "node:AddComponent('Camera').depth = depth end camera('ui', 5, 1) camera('map', 0, 2) "
        "blend({enableColorCC = true, lutTexture = white}, {lutTexture = black}, 0.25)");
    frame(); // it gets its tables only after it was switched on, and so switches itself off once
    EXPECT_FALSE(correction.enabled());
    const ShaderGlobals& globals = Shader::globals();
    RenderPass::current().beforeAnyCamera.add(
        [&](Camera&) { passes += fmt::format("{} ", fmt::join(globals.shaderKeywords(), "+")); });
    EXPECT_EQ(frame(), "QX_PS_LUT_ON QX_PS_LUT_ON QX_PS_LUT_OFF ");
    const Ref<Texture> blended = globals.GetTexture("qx_lut_tex");
    EXPECT_EQ(blended->image().at(1023, 31).g, 191);

    run("bloom.isOverrideLutTextureEnabled, bloom.overrideLutTexture, bloom.overrideLutCCAmount = true, "
        "black, 0.5 blend({}, {}, 1)");
    frame();
    frame();
    EXPECT_EQ(globals.GetTexture("qx_lut_tex"), Texture2D::blackTexture());
    EXPECT_EQ(globals.GetVector("qx_lut_scale_offset").w, 0.5f);

    run("bloom.enabled = false");
    EXPECT_EQ(frame(), "QX_PS_LUT_OFF QX_PS_LUT_OFF QX_PS_LUT_OFF ");
    EXPECT_TRUE(blended->destroyed());
    EXPECT_TRUE(log.empty()) << log[0];
    run("CcPsRenderer.blendShaderPath = nil local other = "
        "SceneNode.SceneNode('other'):AddComponent('CcPsRenderer') "
        "other.lutTextureA, other.lutBlend = white, 0.5 other.enabled = true");
    EXPECT_TRUE(logged("Blend Shader == null"));
}

TEST_F(PostEffectsTest, ASecondCameraRendersTheViewTwiceMore) {
    MainPostCamera& post = *eye.AddComponent<MainPostCamera>();
    post.postCam = SceneNode::Create("post")->AddComponent<Camera>();
    post.postShader = make<Shader>();
    post.CullMask = 2;
    post.PostCullMask = 4;
    eye.GetComponent<Camera>()->fieldOfView = 40;
    RenderPass::current().beforeAnyCamera.add([&](Camera& camera) {
        passes += fmt::format("{} {} {} {} {}; ", camera.cullingMask, camera.fieldOfView,
                              camera.clearFlags == CameraClearFlags::Nothing, camera.occlusionCulling,
                              bool(camera.replacement.shader));
    });
    EXPECT_EQ(frame(), "-1 40 false true false; 2 40 true false true; 4 40 true true false; ");
    EXPECT_FALSE(post.postCam->enabled());
    post.postCam = eye.GetComponent<Camera>();
    EXPECT_EQ(frame(), "-1 40 false true false; ");
    EXPECT_TRUE(logged("postCam must be a second camera"));
    EXPECT_EQ(post.postCam->cullingMask, -1);
}

} // namespace
