/*
 * Switches the village between its seasons and checks three things after each switch: how the
 * materials and the ground look, which bundles stay held, and what the callback reports. A switch
 * loads its assets over several frames, so the tests wait for reports before they look. Several
 * cases interrupt that wait by destroying the map, taking away the presets or asking for another
 * switch. Throughout, a bundle may be held only as long as something on the map shows its content.
 */
#include "engine/physics/Terrain.h"
#include "tests/app/map/MapGame.h"

#include <regex>

using namespace OmbraEngine;

namespace {

class Presets : public MapGame {
protected:
    // The map is already up when these bundles are written; they are there for the switches to
    // load.
    Presets() {
        addMaterial("ice", "<item name='_Snow' number='5'/>");
        addMaterial("twigs", "<item name='_Wet' number='6'/>");
        for (const char* texture : {"lawn", "snow", "slush", "drifts"}) addAsset(texture, "Texture2D");
        // The two materials are fetched once, so look later reads the very objects that were on
        // the map before any switch and shows whether these were changed.
        run(R"(function switch(name) GameUtil.SwitchMapPreset(map, name, report) end
               stone, leaves = rendererOf('wall').sharedMaterial, rendererOf('tree').sharedMaterials[2]
               function presets() return map:GetComponent('MapPresets') end)");
    }

    // The stone's wetness and snow, the leaves' wetness; the ground's textures, and its first normal map.
    std::string look() {
        const auto nameOf = [](const Ref<Texture2D>& texture) { return texture ? *texture->name() : "-"; };
        const auto& layers = componentOf<Terrain>("ground").terrainData->layers;
        // A switch exchanges the textures of a layer, but its tiling has to survive.
        EXPECT_EQ(layers.at(0).tileSize.x, 8);
        return fmt::format(
            "{}; {} {} {}",
            run("return stone:GetFloat('_Wet'), stone:GetFloat('_Snow'), leaves:GetFloat('_Wet')"),
            nameOf(layers[0].texture), nameOf(layers.at(1).texture), nameOf(layers[0].normalMap));
    }
    // What is held, without the map's own three bundles.
    static std::string held() {
        const std::string all = AssetUtility::ResourceManager::Instance().GetAllManualResources(true);
        // Strips the count, the map's own bundles, the file endings and trailing space, so
        // drifts.ombext is left as drifts and an empty text means that no switch holds anything.
        return std::regex_replace(
            all, std::regex(R"(count: \d+|\s+(village|stone|leaves)\.ombext|\.ombext|\s+$)"), "");
    }
    void expectSwitch(const std::string& name, std::string_view expectedLook, std::string_view expectedHeld) {
        SCOPED_TRACE(name);
        EXPECT_EQ(reportsAfter("switch('" + name + "')"), "true");
        EXPECT_EQ(look(), expectedLook);
        EXPECT_EQ(std::regex_replace(held(), std::regex(R"(\s+)"), " "), expectedHeld);
    }
};

TEST_F(Presets, TheSeasonsChangeAndEachSlotHoldsWhatItShows) {
    expectSwitch("", "1, 0, 2; n0 n1 -", "");
    expectSwitch("winter", "0, 5, 6; snow slush drifts", " drifts ice slush snow twigs");
    // Thaw replaces only a part of winter: the stone is restored and lawn takes the place of snow,
    // so ice and snow are released. Twigs, slush and drifts are still shown and stay held.
    expectSwitch("thaw", "1, 0, 6; lawn slush drifts", " drifts lawn slush twigs");
    // The good switches must have been silent; this also clears the way for the warnings of the
    // broken one.
    expectLog({});
    // A preset whose assets can't be used still reports true, but leaves look and holdings as they
    // were. One material is missing, and the other entry names snow, which is a texture.
    expectSwitch("broken", "1, 0, 6; lawn slush drifts", " drifts lawn slush twigs");
    expectLog({"LoadFile: lost", "AsyncLoadFile: lost", "assetbundle file: lost",
               "null material  @ lost.ombext   index: 3  i: 0",
               "null material  @ snow.ombext   index: 3  i: 1"});
    // Summer brings back the materials but not the ground, so the three textures remain from thaw.
    expectSwitch("summer", "1, 0, 2; lawn slush drifts", " drifts lawn slush");

    // A map that is left in winter is found as it was authored.
    EXPECT_EQ(reportsAfter("switch('winter')"), "true");
    run("destroy(map) map = template:Instantiate()");
    EXPECT_EQ(look(), "1, 0, 2; n0 n1 -");
    expectSwitch("summer", "1, 0, 2; n0 n1 -", "");

    // With the map gone and its own bundle released, even the three that held leaves out must go.
    run("destroy(map) GameUtil.AsyncReleaseManually(mapId)");
    for (int i = 0; i < 4; ++i) frame();
    EXPECT_TRUE(
        AssetUtility::ResourceManager::Instance().GetAllManualResources(true).starts_with("count: 0"));
}

TEST_F(Presets, AMapThatIsEnteredAnewBesideItsOldCopyCanLeaveItsSeason) {
    EXPECT_EQ(reportsAfter("switch('winter')"), "true");
    // Lua evaluates the right side first, so former gets the old map, still in winter, before map
    // names the new one.
    run("former, map = map, template:Instantiate()");
    expectLog({"same name: house", "same name: cave"});
    EXPECT_EQ(reportsAfter("switch('summer')"), "true");
    // The new copy must find the summer values although the shared materials were in winter when
    // it was made.
    EXPECT_EQ(run("return stone:GetFloat('_Snow'), leaves:GetFloat('_Wet')"), "0, 2");
    run("destroy(former)");
}

TEST_F(Presets, SwitchesTakeTurnsAndEachReportsOnce) {
    // The first three are asked for together and run in turn. Thaw is asked for in winter's
    // callback, so it comes after them and decides the final look; the one without a callback
    // reports nothing.
    EXPECT_EQ(reportsAfter(
                  "GameUtil.SwitchMapPreset(map, 'winter', function() report('winter') switch('thaw') end) "
                  "GameUtil.SwitchMapPreset(map, '', function() report('summer') end) "
                  "GameUtil.SwitchMapPreset(map, '')",
                  3),
              "winter summer true");
    EXPECT_EQ(look(), "1, 0, 6; lawn slush drifts");
    run("function ask(name) GameUtil.SwitchMapPreset(map, name, function() report(name) end) end");
    EXPECT_EQ(reportsAfter("GameUtil.SwitchMapPreset(map, 'summer', function() ask('winter') "
                           "GameUtil.AddGlobalTimer(0, true, function() ask('thaw') end) end)",
                           2),
              "winter thaw");
    EXPECT_EQ(look(), "1, 0, 6; lawn slush drifts");
    // An unknown name reports false, while an object without presets, such as the camera, reports
    // true and logs nothing.
    EXPECT_EQ(reportsAfter("switch('spring') GameUtil.SwitchMapPreset(eye, 'spring', report)", 2),
              "false true");
    expectLog({"no preset with name: spring, on village"});

    // The presets go while the first asset loads.
    EXPECT_EQ(reportsAfter("all = presets().presets switch('winter') switch('') presets().presets = {}", 2),
              "false false");
    // The log counts presets from 0: winter is the second, hence 1, and the empty name stands for
    // the first, hence index 0.
    expectLog({"the preset 1 was taken away", "index >= this.preset.length  index 0   length: 0"});
    // Without a terrain the materials still change to winter, and the ground keeps its textures.
    EXPECT_EQ(reportsAfter("presets().presets = all presets().terrain = nil switch('winter')"), "true");
    EXPECT_EQ(look(), "0, 5, 6; lawn slush drifts");

    // The callback destroys the map while a second switch waits; that one must still report, with
    // false.
    EXPECT_EQ(
        reportsAfter(
            "GameUtil.SwitchMapPreset(map, 'thaw', function(ok) report(ok) destroy(map) end) switch('')", 2),
        "true false");
    EXPECT_EQ(held(), "");
}

TEST_F(Presets, AMapThatIsDestroyedAmidASwitchLeavesNothingHeld) {
    // An inactive template gives an inactive map, so the second pass checks that the release does
    // not depend on the map being active.
    for (const bool active : {true, false}) {
        run(fmt::format("destroy(map) template:SetActive({}) map = template:Instantiate() switch('winter')",
                        active));
        // Waits until an asset of winter is held, so that the destruction falls in the middle of
        // the switch.
        ASSERT_TRUE(playUntil([&] { return held().find("snow") != std::string::npos; }));
        EXPECT_EQ(reportsAfter("destroy(map) map = nil"), "false");
        EXPECT_EQ(held(), "");
    }
}

TEST_F(Presets, MapsShareTheClonesOfTheirMaterials) {
    run("other = template:Instantiate()");
    expectLog({"same name: house", "same name: cave"});
    // The asker sits on the camera, outside both maps, so what it returns is shared among the
    // components. The clone carries the stone's values but is another object.
    EXPECT_EQ(afterFrame("asker = eye:AddComponent('MapPresets') function clone() return "
                         "asker:GetOriginMaterial(stone:GetInstanceID()) end",
                         "kept = clone() return kept:GetFloat('_Wet'), kept == stone"),
              "1, false");
    // The second case builds on the first. While the other map still uses the stone, its clone
    // survives the first map; once the last user is gone, the lookup gives nil and the clone
    // itself is destroyed.
    check({
        {"destroy(find('wall')) destroy(map) return clone() == kept", "true"},
        {"other:FindChildRecursively('wall'):GetComponent('MeshRenderer').sharedMaterial = leaves "
         "destroy(other) "
         "return clone(), (pcall(kept.GetFloat, kept, '_Wet'))",
         "nil, false"},
    });
}

} // namespace
