/*
 * Drives the lightmap pieces of the village from Lua and compares a one-line summary of the
 * renderers' and terrain's lightmap state after each change. The summary is built from the global
 * LightmapSettings and from four named nodes, so a wrong list, slot or scale shows up in one
 * string comparison. The steps of the first test share one running game and build on one another,
 * so their order is part of what they expect.
 */
#include "engine/rendering/RenderSettings.h"
#include "environment/map/LightmapSavingData.h"
#include "tests/app/map/MapGame.h"

using namespace OmbraEngine;

namespace {

class Lightmaps : public MapGame {
protected:
    Lightmaps() { run("function piece(name) return find(name):GetComponent('LightmapSavingData') end"); }

    // The mode and the list; then slot and scale of the wall, the bat, the rock and the ground.
    std::string after(std::string_view change) {
        // The script's own result opens the text, so a chunk that fails spoils the comparison
        // instead of passing unnoticed.
        std::string text = run(change);
        const auto& [lightmaps, mode] = enginePart<LightmapSettings>();
        text += std::to_string(int(mode));
        // A slot with a direction map reads like n0+towards; one without shows its colour map
        // alone.
        for (const auto& [color, direction] : lightmaps)
            text += " " + *color->name() + (direction ? "+" + *direction->name() : "");
        const auto add = [&](const auto& lit) {
            text += fmt::format(", {}*{}", lit.lightmapIndex, lit.lightmapScaleOffset.x);
        };
        for (const char* name : {"wall", "bat", "rock"}) add(componentOf<Renderer>(name));
        add(componentOf<Terrain>("ground"));
        return text;
    }
};

TEST_F(Lightmaps, PiecesLoadTheirsInEachWay) {
    // Slots count on from what the list already holds. After dark and s0, north's n0 and n1 land
    // in slots 2 and 3, and the wall, which uses n1, gets 3. Applying north at 4, the length of
    // the list, or at -1 changes nothing; at 3 the list grows to five and the wall moves to 4.
    // ReplaceData(true) leaves the scale of 2 on the wall, and ClearLightMapAndLoadData brings
    // back 0.5.
    const std::pair<const char*, const char*> steps[]{
        {"rendererOf('bat').lightmapIndex = 7 piece('night'):LoadData()", "1 dark, -1*1, 7*1, -1*1, -1*1"},
        {"piece('south'):LoadLightmapIndex()", "0 dark s0, -1*1, 7*1, 1*1, 1*1"},
        {"piece('north'):LoadData()", "1 dark s0 n0+towards n1, 3*0.5, 7*0.25, 1*1, 1*1"},
        {"piece('south'):ApplyLightMapSettings(2)", "1 dark s0 s0 n1, 3*0.5, 7*0.25, 2*0.75, 2*0.125"},
        {"piece('north'):ApplyLightMapSettings(4) piece('north'):ApplyLightMapSettings(-1)",
         "1 dark s0 s0 n1, 3*0.5, 7*0.25, 2*0.75, 2*0.125"},
        {"piece('north'):ApplyLightMapSettings(3)",
         "1 dark s0 s0 n0+towards n1, 4*0.5, 7*0.25, 2*0.75, 2*0.125"},
        {"piece('south'):ReplaceData(false)", "0 s0, 4*0.5, 7*0.25, 0*0.75, 0*0.125"},
        {"rendererOf('wall').lightmapScaleOffset = v4(2) piece('north'):ReplaceData(true)",
         "1 n0+towards n1, 1*2, -1*0.25, 0*0.75, 0*0.125"},
        {"piece('north'):ClearLightMapAndLoadData()", "1 n0+towards n1, 1*0.5, -1*0.25, 0*0.75, 0*0.125"},
    };
    for (const auto& [step, expected] : steps) EXPECT_EQ(after(step), expected) << step;
    // These three warnings are the sum for all the steps above, since nothing takes them from the
    // log in between.
    expectLog(
        {"some renderers in LightmapSavingData is null on: south", "some terrains in", "some renderers in"});
}

TEST_F(Lightmaps, ScriptsSetTheListAndTheGlobals) {
    run("dark = piece('night'):GetOverrideTextureDatas()[1]:_Get_('lightmapFar')");
    // The camera node is no texture: it is reported as #2 and skipped, and leaves no gap between
    // the two others.
    EXPECT_TRUE(after("GameUtil.SetLightmaps{dark, eye, dark}").starts_with("0 dark dark,"));
    EXPECT_TRUE(logged("SetLightmaps #2 must be a Texture2D"));
    check({
        {"GameUtil.SetLightmaps{'dark'}", "Lua traceback:", error},
        {"GameUtil.SetLightmaps(5)", "SetLightmaps: param 1 must be table"},
        {"GameUtil.SetLightmapsDayNightBlend('dusk')", "SetLightmapsDayNightBlend: param 1 must be number"},
        {"GameUtil.SetTerrainPixelError(9) return find('ground'):GetComponent('Terrain').heightmapPixelError",
         "9"},
        {"return #piece('north'):GetOverrideTextureDatas()", "0"},
        {"eye:AddComponent('LightmapSavingData'):GetOverrideTextureDatas()", "NullReference", error},
    });
    // A string that reads as a number is accepted, unlike 'dusk' above, and the list stays as it
    // was.
    EXPECT_TRUE(after("GameUtil.SetLightmapsDayNightBlend('1.5')").starts_with("0 dark dark,"));
    run("GameUtil.SetLightmapsDayNightBlend(-1)");
    EXPECT_EQ(enginePart<RenderSettings>().fogColor, (Color{0.5f, 0.5f, 0.5f, 0}));
    // With an empty list the comma follows the mode at once, so the prefix shows that no map is
    // left.
    EXPECT_TRUE(after("GameUtil.SetLightmaps()").starts_with("0,"));
    EXPECT_TRUE(after("GameUtil.SetLightmaps{dark} GameUtil.ClearLightmaps()").starts_with("0,"));
}

} // namespace
