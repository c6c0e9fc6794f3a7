/*
 * Drives the sky's blending, fog, colour grading and settings animations from Lua, then reads the
 * results back from the render settings, global shader values and materials. The fixture writes
 * two small bundles, puts an instance of the sky in the scene and hands it to EnvironmentUtility,
 * whose state the tests then change. Settings go in one after the other, a look to come from and a
 * look to go to, and a weight moves between them. An animation has to be added before it is
 * triggered by the name of its node. A blend shows at once, while fades and clips need frames to
 * be played.
 */
#include "tests/support/QuietGameTest.h"

#include "engine/rendering/LightmapSettings.h"
#include "engine/rendering/RenderSettings.h"
#include "environment/sky/EnvironmentSettingsAnimator.h"
#include "environment/sky/EnvironmentUtility.h"
#include "tests/support/Pairs.h"

namespace {

using namespace OmbraEngine;

// Day and dusk have different numbers, so a midpoint can't be mistaken for either end: fog from 0
// to 200 against 20 to 100 gives 10 to 150 halfway. The sky's mats have an empty slot between two
// domes, which a blend has to get past. The flash clip has a curve for the green of the fog alone,
// so the other channels read 0 while it is in charge.
constexpr const char* skyBundle = R"(<bundle name="sky">
  <asset class="SceneNode" name="sky">
    <component class="SkyBoxAndFog"><mats><item value="dome"/><item value=""/><item value="dome"/></mats></component>
    <child name="sun"><component class="Light"/></child>
    <child name="flare" active="0"><component class="LensFlare"/></child>
    <child name="day"><component class="EnvironmentSettings">
      <skyboxAndFogSettings fogColor="1 1 1 1" fogDistance="0 200" lightRotationEuler="80 0 0" seawaterMat="daySea">
        <mats><item value="daySky"/></mats></skyboxAndFogSettings></component></child>
    <child name="dusk"><component class="EnvironmentSettings">
      <skyboxAndFogSettings fogColor="1 0 0 1" fogDistance="20 100" lightRotationEuler="20 0 0" ambientIntensity="0.5"
                            seawaterMat="duskSea" enableFlare="1" flareBrightness="3" groundFogParams="5 0 100 0">
        <mats><item value="duskSky"/></mats></skyboxAndFogSettings></component></child>
    <child name="flash"><component class="EnvironmentSettingsAnimation" clip="flash" controlledParam="12"/></child>
    <child name="glow"><component class="EnvironmentSettingsAnimation" clip="glow" controlledParam="19"/></child>
  </asset>
  <asset class="Material" as="dome"/>
  <asset class="Material" as="daySky"><properties><item name="_TargetCloudColor" color="1 1 1 1"/></properties></asset>
  <asset class="Material" as="duskSky"><properties><item name="_TargetCloudColor" color="1 0 0 1"/></properties></asset>
  <asset class="Material" as="daySea"><properties><item name="_Speed" number="2"/></properties></asset>
  <asset class="Material" as="duskSea"><properties><item name="_Speed" number="4"/></properties></asset>
  <asset class="AnimationClip" as="flash"><curves>
    <item type="EnvironmentSettingsAnimator" property="fogColor.g">
      <curve><keys><item value="1"/><item time="0.45" value="0.25"/></keys></curve></item>
    <item type="EnvironmentSettingsAnimator" property="altitudeFogEnabled">
      <curve><keys><item value="1"/><item time="0.45" value="0"/></keys></curve></item></curves></asset>
  <asset class="AnimationClip" as="glow"><curves>
    <item type="EnvironmentSettingsAnimator" property="ambientColor.g"><curve><keys><item value="0.5"/></keys></curve></item>
    <item type="EnvironmentSettingsAnimator" property="ambientIntensity"><curve><keys><item value="3"/></keys></curve></item>
    <item type="EnvironmentSettingsAnimator" property="tevLightMapMultiply"><curve><keys><item value="0.25"/></keys></curve></item>
    <item type="EnvironmentSettingsAnimator" property="flareBrightness"><curve><keys><item value="6"/></keys></curve></item>
    <item type="EnvironmentSettingsAnimator" property="lightRotationEuler.x"><curve><keys><item value="30"/></keys></curve></item>
  </curves></asset>
</bundle>)";

// GoogleTest builds a new fixture for each test, so the constructor's work is repeated before each
// of them. It sets the sky but adds no settings to blend and triggers no animation.
class SkyTest : public QuietGameTest {
protected:
    // The files come first: the last step here loads sky.ombext, and a test loads sea.ombext
    // whenever it calls newSea().
    SkyTest() {
        write("assets/sky.ombext", skyBundle);
        write("assets/sea.ombext", R"(<bundle><asset class="SceneNode">
            <component class="MeshFilter"/><component class="MeshRenderer" sharedMaterial="water"/>
            <component class="Seawater"/></asset><asset class="Material" as="water"/></bundle>)");
        // round() prints each number with three significant digits and a blank, then cuts the last
        // blank, so 1 and 0.5 give "1 0.5" and float noise stays out of the expected strings.
        // newSea() marks the sea's material with a _Speed of 7. Day's 2, dusk's 4 and the values
        // between them can't give that, so a 7 read later means that no blend has reached this
        // sea.
        begin(R"(
            E, Record = EnvironmentUtility, require 'SkyBoxAndFog.Settings'
            function part(name, class) return sky.transform:Find(name):GetComponent(class or 'EnvironmentSettings') end
            function round(...) return (('%.3g '):rep(select('#', ...)):format(...):sub(1, -2)) end
            function fog() return round(RenderSettings.expand_get_fogColor()) end
            function hasAltitudeFog() return Shader.IsKeywordEnabled('TEV_ALTITUDE_FOG_ON') end
            function newSea()
                local sea = select(2, GameUtil.SyncLoadManually('sea.ombext')):Instantiate()
                sea.position = v3(0, 0, 5)
                sea:GetComponent('MeshFilter').sharedMesh =
                    SceneNode.CreatePrimitive(PrimitiveType.Cube):GetComponent('MeshFilter').sharedMesh
                sea:GetComponent('Renderer').material:SetFloat('_Speed', 7)
                return sea:GetComponent('Renderer').material
            end)");
        // A script without a return value answers with an empty string unless it failed, so a
        // broken bundle or setup shows up here.
        EXPECT_EQ(
            run("sky = select(2, "
                "GameUtil.SyncLoadManually('sky.ombext')):Instantiate():GetComponent('SkyBoxAndFog') "
                "E.SetSkyboxAndFog(sky) eye = node('eye') eye:AddComponent('Camera') eye.tag = 'MainCamera'"),
            "");
    }
    // Goes from the child "sun" up to the node that carries the component, so it relies on the
    // bundle being in the scene once.
    static SkyBoxAndFog& sky() { return *SceneNode::Find("sun")->parent()->GetComponent<SkyBoxAndFog>(); }
    // One colour all over, so any texel can stand for the image. A side of 128 gives eight mip
    // levels, 0 to 7, the last of which is a single texel.
    static Ref<Texture2D> plain(Color32 color, int side = 128) {
        return make<Texture2D>(ColorImage(side, side, color), TextureFormat::RGBA32, true);
    }
    // Takes the last texel of a mip level. The global texture must be set, so a test where it may
    // be null has to ask for that first.
    static Color32 fogTexel(int level) {
        return as<Texture2D>(Shader::globals().GetTexture("qx_FogTexture"))->GetPixels32(level).back();
    }
};

TEST_F(SkyTest, ItsTablesKeepWhatIsWritten) {
    run("texture, material = Texture2D.whiteTexture, newSea()");
    // The values name what to write to members that take an engine object, here the sea's material
    // and the white texture made above. An empty answer means that what was written was also read
    // back.
    EXPECT_EQ(run(eachPair(SkySettings::Type, "Record.defaultSettings",
                           {.values = "mats = {material}, seawaterMat = material, mipFogTexture = texture",
                            .skipped = "flare"})),
              "");
    EXPECT_EQ(run(eachPair(SkyBoxAndFog::Type, "node('a'):AddComponent('SkyBoxAndFog')",
                           {.values = "CurrentSettings = Record.defaultSettings"})),
              "");
    EXPECT_EQ(run(eachPair(EnvironmentSettings::Type, "node('a'):AddComponent('EnvironmentSettings')",
                           {.values = "skyboxAndFogSettings = Record.defaultSettings, bloomSettings = "
                                      "part('day').bloomSettings"})),
              "");
    EXPECT_EQ(run(eachPair(EnvironmentSettingsAnimation::Type,
                           "node('a'):AddComponent('EnvironmentSettingsAnimation')",
                           {.values = "clip = part('flash', 'EnvironmentSettingsAnimation').clip, "
                                      "scaleCurve = AnimationCurve.Linear(0, 0, 1, 1)"})),
              "");
    // Requiring the module as Record must not leave a global named Settings behind. Null is
    // refused both as the current settings and as a replacement at an index.
    check({
        {"return Settings", "nil"},
        {"sky.CurrentSettings = nil", "NullReferenceException", error},
        {"sky:ReplaceSettingsAtIndex(nil, 0)", "NullReferenceException", error},
        {"return Shader.Find('Hidden/Image Effects/Cinematic/TevBloom') ~= nil, "
         "Shader.Find('Hidden/Image Effects/FogBlender') ~= nil",
         "true, true"},
    });
}

TEST_F(SkyTest, DayTurnsIntoDusk) {
    // The sky has nothing to blend yet, so this SetBlend must leave the sea at its marker of 7.
    // The eye moves to z -1 to show that the sky's node follows it.
    run("early = newSea() sky:SetBlend(0.5) GameUtil.AddSkyBoxBehavior(sky.sceneNode) eye.position = v3(0, "
        "0, -1)");
    play(2);
    EXPECT_EQ(run("return early:GetFloat('_Speed'), sky.transform.position.z"),
              "7, -1"); // no blend had a sea yet

    // The two textures differ in alpha as well as in colour, 100 against 200, so one texel tells
    // whether all channels are mixed.
    give("white", plain({255, 255, 255, 100}).get());
    give("red", plain({255, 0, 0, 200}).get());
    // Adding settings puts the blend at -1 until a new weight is given. At 0.5 the light is
    // between 80 and 20 degrees, at 50, and the sea between 2 and 4, at 3. The flare isn't halfway
    // to anything: it already has dusk's full brightness of 3. The late sea is made after the
    // blend, with no further call of Blend before it is checked.
    check({
        {R"(part('day').skyboxAndFogSettings.mipFogTexture, part('dusk').skyboxAndFogSettings.mipFogTexture = white, red
            E.AddSettings(part('day')) E.AddSettings(part('dusk')) return sky:GetBlend())",
         "-1"},
        {"E.Blend(0.5) return fog(), RenderSettings.fogStartDistance, RenderSettings.fogEndDistance",
         "1 0.5 0.5 1, 10, 150"},
        {"return round(sky:GetMainLight().transform.eulerAngles.x), "
         "Shader.GetGlobalFloat('tevLightDayNight')",
         "50, 0.5"},
        {"return part('flare', 'LensFlare').brightness, early:GetFloat('_Speed')", "3, 3"},
        {"late = newSea()", ""},
    });
    // Midway between dusk's 0.5 and the 1 that day, which names no intensity, has by default.
    EXPECT_EQ(enginePart<RenderSettings>().ambientIntensity, 0.75f);
    // The cloud colours aren't mixed on the CPU: the dome gets day's as the source, dusk's as the
    // target and the weight beside them.
    const Material& dome = *sky().mats[0];
    EXPECT_EQ(std::tuple(dome.GetFloat("_Blend"), dome.GetFloat("_Softness"),
                         dome.GetColor("_SourceCloudColor").g, dome.GetColor("_TargetCloudColor").g),
              std::tuple(0.5f, 15.f, 1.f, 0.f));
    // The full image and the single texel of level 7 must agree, so the mips are blended too.
    // Green goes from 255 to 0 and gives 128; alpha goes from 100 to 200 and gives 149, one below
    // the exact middle.
    for (const int level : {0, 7}) EXPECT_EQ(fogTexel(level), (Color32{255, 128, 128, 149}));
    // Only frames pass here, so the late sea has to pick up the current blend without a new call.
    play(2);
    EXPECT_EQ(run("return late:GetFloat('_Speed')"), "3");

    give("small", plain({}, 64).get());
    run("small.name = 'tiny' part('dusk').skyboxAndFogSettings.mipFogTexture = small E.Blend(0.75) "
        "E.Blend(0.25)");
    // Two blends meet the texture whose side of 64 doesn't match the other's 128, but it is logged
    // once.
    EXPECT_EQ(std::ranges::count_if(log, [](auto& line) { return line.starts_with("tiny"); }), 1);
    // The result is that of opaque white in the place of the small texture: the colour stays at
    // 255, and alpha goes a quarter of the way from 100 to 255, which is 138.75, cut to 138.
    EXPECT_EQ(fogTexel(3), (Color32{255, 255, 255, 138}));

    // EnvironmentUtility keeps the 7 as it was given, while the sky limits its own weight to 1.
    // With the player's height set, the fog doesn't end at dusk's 100 but starts out at 30.
    EXPECT_EQ(run("E.SetPlayerHeight(300) E.Blend(7) return E.GetBlend(), sky:GetBlend(), "
                  "RenderSettings.fogEndDistance"),
              "7, 1, 30");
    play(10);
    EXPECT_EQ(run("return round(RenderSettings.fogEndDistance)"), "40");
    // The first ten frames took the distance from 30 to 40. At that pace thirty more would make
    // 70, so 60 is a limit at which it stops.
    play(30);
    EXPECT_EQ(run("return RenderSettings.fogEndDistance"), "60");
}

// Altitude fogs of one kind blend straight through: 2 to 4 gives 2.5 at 0.25. If the kinds differ,
// the first density falls to 0 by the middle and the second rises from 0 after it, so 0.25 gives 1
// and 0.75 gives 2. If one look has no altitude fog, the other's fades within its own half of the
// blend, and the colour changes in the remaining half: from 1 to 0, red is still 0 at 0.25 and is
// 0.5 at 0.75.
TEST_F(SkyTest, TheTwoKindsOfFogTakeTurns) {
    const struct {
        float fromKind, toKind, t; // a kind is the fourth parameter; 0: no altitude fog
        bool isOn;
        // Alpha is 255 while the altitude fog shows, and 127 halfway between that and the 0 of the
        // looks' own textures. Red runs from 0 to 1, so it equals the weight that the colour was
        // blended with.
        float density, red, alpha; // -1: as it was
    } cases[]{
        {1, -1, 0.25f, true, 1, 0.25f, -1},   {1, -1, 0.75f, true, 2, 0.75f, -1},
        {1, 1, 0.25f, true, 2.5f, 0.25f, -1}, {1, 0, 0.25f, true, 1, 0, 255},
        {1, 0, 0.75f, false, -1, 0.5f, 127},  {0, 1, 0.25f, false, -1, 0.5f, 127},
        {0, 1, 0.75f, true, 2, 1, 255},       {0, 0, 0.25f, false, -1, 0.25f, 0},
    };
    const auto look = [](float kind, float density, float red) {
        const Ref<SkySettings> settings = SkySettings::defaultSettings();
        settings->altitudeFogEnabled = kind != 0;
        settings->altitudeFogParams = {0, 0, density, kind};
        settings->fogColor = {red, 0, 0, 0};
        settings->mipFogTexture = plain({});
        return settings;
    };
    for (const auto& c : cases) {
        // The distance from the start of the array is the index of the case, which a failure then
        // prints.
        SCOPED_TRACE(&c - cases);
        // Two looks added in a row replace both ends of the blend, so the case before has no
        // influence on this one.
        sky().AddSettings(*look(c.fromKind, 2, 0));
        sky().AddSettings(*look(c.toKind, 4, 1));
        // Density and texture are marked beforehand: the -1 and the null can only be read back if
        // SetBlend left them alone.
        sky().CurrentSettings().altitudeFogParams.z = -1;
        Shader::globals().SetTexture("qx_FogTexture", nullptr);
        sky().SetBlend(c.t);
        // Both keywords are checked because exactly one of them may be on; shaders would otherwise
        // see neither or both.
        EXPECT_EQ(Shader::globals().IsKeywordEnabled("TEV_ALTITUDE_FOG_ON"), c.isOn);
        EXPECT_EQ(Shader::globals().IsKeywordEnabled("TEV_ALTITUDE_FOG_OFF"), !c.isOn);
        EXPECT_EQ(sky().CurrentSettings().altitudeFogParams.z, c.density);
        EXPECT_EQ(enginePart<RenderSettings>().fogColor.r, c.red);
        EXPECT_EQ(Shader::globals().GetTexture("qx_FogTexture") ? fogTexel(0).a : -1, c.alpha);
    }
}

TEST_F(SkyTest, LayersOfColourGradingComeAndGoOverBothBlooms) {
    write("assets/eye.ombext",
          "<bundle><asset class='SceneNode'><component class='Camera'/>"
          "<component class='BloomRenderer'/><component class='TevBloom'/></asset></bundle>");
    // SetBloom(nil) comes after a bloom was set, yet the steps below expect the first bloom to go
    // on showing the layers, so null doesn't take it away.
    run(R"(local template = select(2, GameUtil.SyncLoadManually('eye.ombext'))
           blooms = {template:Instantiate():GetComponent('TevBloom'), template:Instantiate():GetComponent('TevBloom')}
           E.SetBloom(blooms[1]) E.SetBloomCG(blooms[2]) E.SetBloom(nil)
           warm, cold = Texture2D.whiteTexture, Texture2D.blackTexture
           function shown(b) return b.isOverrideLutTextureEnabled and (b.overrideLutTexture == warm and 'warm ' or 'cold ') ..
                                    round(b.overrideLutCCAmount) or 'none' end)");
    // The highest layer wins, so the full cold of layer 1 is never seen below 10 and 5. A fade of
    // 2 takes twenty frames: five frames after ClearCC(3, 2) a quarter is gone and 0.75 is left. A
    // change of texture goes down to 0 and then up again: on the way from warm 0.8 to cold 0.4
    // over twenty frames, five give warm 0.4 and fifteen give cold 0.2.
    const std::tuple<const char*, int, const char*> steps[]{
        {"map = SceneManager.CreateScene('map') SceneManager.SetActiveScene(map) E.SetOverrideCC(3, warm, 1, "
         "0)",
         1, "warm 1"},
        {"E.ClearCC(3, 2)", 5, "warm 0.75"},
        {"SceneManager.UnloadScene(map)", 1, "none"}, // the fade goes with its map
        {"E.SetOverrideCC(5, warm, 0.8, 0)", 1, "warm 0.8"},
        {"E.SetOverrideCC(10, cold, 0.4, 2)", 5, "warm 0.4"},
        {"E.SetOverrideCC(1, cold, 1, 0)", 10, "cold 0.2"},
        {"E.ClearCC(1, 0)", 6, "cold 0.4"},
        {"E.ClearCC(10, 0)", 1, "warm 0.8"},
        {"E.ClearCC(5, 1)", 5, "warm 0.4"},
        {"", 6, "none"},
    };
    for (const auto& [chunk, frames, expected] : steps) {
        // An empty chunk does nothing, so that step only lets the fade before it run out.
        EXPECT_EQ(run(chunk), "");
        play(frames);
        for (const char* bloom : {"return shown(blooms[1])", "return shown(blooms[2])"})
            EXPECT_EQ(run(bloom), expected) << chunk;
    }
    // A successful AddSettings would have set the blend to -1, so 0 shows that the error came
    // before the sky was touched.
    check({{"part('dusk').bloomSettings = nil E.AddSettings(part('dusk'))", "bloomSettings", error},
           {"return sky:GetBlend()", "0"}}); // and the sky didn't get its half
}

TEST_F(SkyTest, AnAnimationLastsAsLongAsItsMap) {
    // Both maps name their node "storm", and the global of that name is overwritten by the second
    // call, so the Destroy further down hits the second map's node.
    run(R"(function enter(name, clip, controls)
               local map = SceneManager.CreateScene(name)
               SceneManager.SetActiveScene(map)
               storm = node('storm')
               local animation = storm:AddComponent('EnvironmentSettingsAnimation')
               animation.clip, animation.controlledParam = part(clip, 'EnvironmentSettingsAnimation').clip, controls
               E.AddAnimation(animation) E.TriggerSettingsAnimation('storm')
               return map
           end
           function ambient() return round(RenderSettings.expand_get_ambientColor()) end
           sky:ApplyCurrentSettings() calm = ambient())");
    run("first = enter('first', 'flash', 4)");
    play(2);
    EXPECT_EQ(run("second = enter('second', 'glow', 1)"), "");
    play(2);
    // No frame lies between the unloading and the reading: the fog is back at its default at once,
    // while the ambient colour of the second map's animation stays.
    EXPECT_EQ(run("SceneManager.UnloadScene(first) return fog(), ambient()"), "0.1 0.7 0.9 1, 0 0.5 0 0");
    play(2);
    // Applying the sky's own settings must not push aside an animation that is still in charge.
    EXPECT_EQ(run("sky:ApplyCurrentSettings() return ambient()"), "0 0.5 0 0");
    run("storm:Destroy()");
    play(2);
    EXPECT_EQ(run("return ambient() == calm"), "true"); // though its clip is still loaded
}

TEST_F(SkyTest, ClonesOfAStormShareItAndItCountsFromItsTriggerOn) {
    // ready() clones the flash node as "storm" and adds its animation without triggering it. now()
    // applies the sky's settings first, so it returns what the animations make of them.
    run(R"(function ready()
               local storm = part('flash', 'Transform').sceneNode:Instantiate()
               storm.name = 'storm' E.AddAnimation(storm:GetComponent('EnvironmentSettingsAnimation'))
               return storm
           end
           function now() sky:ApplyCurrentSettings() return fog() end
           calm, map = now(), ready())");
    // Frames are played before the chunk runs. A trigger shows the first key, green 1, at once and
    // also restarts a storm that has come to rest at 0.25. The clone "story" may come and go
    // without disturbing it. Destroying the first clone ends the storm although "next" bears the
    // same name, because "next" was added after the last trigger.
    const std::tuple<int, const char*, const char*> steps[]{
        {2, "return now() == calm", "true"},
        {0, "E.TriggerSettingsAnimation('storm') return now()", "0 1 0 0"}, // no frame sees it black
        {6, "story = ready() return now()", "0 0.25 0 0"},
        {2, "E.TriggerSettingsAnimation('storm') story:Destroy()", ""},
        {6, "return now()", "0 0.25 0 0"},
        {0, "E.TriggerSettingsAnimation('storm') return now()", "0 1 0 0"},
        {1, "next = ready() map:Destroy()", ""}, // the next map is entered while the storm still plays
        {2, "return fog() == calm and now() == calm", "true"},
        {0,
         "local rain = part('glow', 'EnvironmentSettingsAnimation') rain.layer, rain.controlledParam = 1, 4 "
         "E.AddAnimation(rain) E.TriggerSettingsAnimation('glow')",
         ""},
        {1, "return now()", "0 0 0 0"}, // it drives no fog, and the storm has left none
        {0, "E.TriggerSettingsAnimation('storm') return now()", "0 1 0 0"},
    };
    for (const auto& [frames, chunk, expected] : steps) {
        play(frames);
        EXPECT_EQ(run(chunk), expected) << chunk;
    }
}

TEST_F(SkyTest, AClipFlashesOverTheFogUntilItsLastValueAndNoLongerThanTheGame) {
    check(
        {{"E.AddAnimation(node('a'):AddComponent('EnvironmentSettingsAnimation'))", "has no clip", error},
         {"E.AddAnimation(part('flash', 'EnvironmentSettingsAnimation')) E.TriggerSettingsAnimation('flash')",
          ""}});
    // After one frame the green has hardly left its first key of 1, and the altitude fog is still
    // on.
    frame();
    EXPECT_EQ(run("return RenderSettings.fogColor.g > 0.8, hasAltitudeFog()"), "true, true");
    // Six frames go past the last key at 0.45. The clip's end values are held from then on; the
    // sky's own fog doesn't come back.
    play(6);
    EXPECT_EQ(run("return fog(), hasAltitudeFog()"), "0 0.25 0 0, false");

    run("E.AddAnimation(part('glow', 'EnvironmentSettingsAnimation')) E.TriggerSettingsAnimation('glow')");
    // The clip's values replace those of the sky, except for the lightmaps: their 1.25 is 1 plus
    // the clip's 0.25.
    play(2);
    EXPECT_EQ(
        run("return round(RenderSettings.expand_get_ambientColor()), part('flare', 'LensFlare').brightness, "
            "Shader.GetGlobalFloat('tevLightMapMultiply'), "
            "round(sky:GetMainLight().transform.eulerAngles.x)"),
        "0 0.5 0 0, 6, 1.25, 30"); // the lightmaps get it on top of their own
    EXPECT_EQ(enginePart<RenderSettings>().ambientIntensity, 3);

    auto* second = SceneNode::Create("second")->AddComponent<EnvironmentSettingsAnimation>();
    second->clip = make<AnimationClip>();
    // This animation takes charge of the fog, but its empty clip has no curve to write to it with.
    second->controlledParam = second->Fog;
    EnvironmentUtility::AddAnimation(*second);
    EnvironmentUtility::TriggerSettingsAnimation("second");
    // Since the fog still has an owner, it isn't given back to the sky, and the green of 0.25 that
    // flash left stays, even through a new Blend.
    EnvironmentSettingsAnimator::Instance().RemoveAnimation("flash"); // the second still has the fog
    EXPECT_EQ(run("E.Blend(0.5) return fog()"), "0 0.25 0 0");

    // The component lives on without its clip, and that alone has to end its hold on the fog by
    // the next frame.
    EngineObject::DestroyImmediate(second->clip.get(), true); // with its map
    frame();
    EXPECT_EQ(run("return fog()"), "0.1 0.7 0.9 1");

    // Fog, keyword and lightmaps are all moved away from their start values, so that the checks
    // after the restart can tell a reset from a value that was never changed.
    run("sky.CurrentSettings.altitudeFogEnabled = true sky:ApplyCurrentSettings() "
        "GameUtil.SetLightmaps{Texture2D.whiteTexture}");
    enginePart<RenderSettings>().fog = true;
    restart();
    EXPECT_EQ(run("return fog(), hasAltitudeFog()"), "0.5 0.5 0.5 1, false");
    EXPECT_FALSE(enginePart<RenderSettings>().fog);
    EXPECT_TRUE(enginePart<LightmapSettings>().lightmaps.empty());
    // The blend is back at 1 after the 0.5 given above, and a new sky brings the default fog
    // colour with it.
    EXPECT_EQ(run("node('a'):AddComponent('SkyBoxAndFog'):ApplyCurrentSettings() return fog(), E.GetBlend()"),
              "0.1 0.7 0.9 1, 1");
    EXPECT_FALSE(Shader::globals().GetTexture("qx_FogTexture"));
}

} // namespace
