/*
 * Checks the helpers that let scripts observe and change a scene: event logging of a node, the
 * debug component with its switches, layer and material changes over a branch, and a background
 * check of effect files. Lua builds the nodes and reads most results, while C++ steps the frames
 * and inspects what scripts cannot reach, such as the log, the files and a renderer's values.
 * Several tests restart the game midway to see which state survives.
 */
#include "tests/support/QuietGameTest.h"

#include "engine/rendering/Renderer.h"

namespace {

using SceneWatchTest = QuietGameTest;

TEST_F(SceneWatchTest, TheScriptsHearEachEventOfALoggedNodeOnce) {
    // Keeps the first line of messages about the watched node, without ids and type prefixes. For
    // other messages the match is nil, and inserting nil at the end of a table adds nothing.
    begin(R"(events = {}
             function OnOmbraLog(_, text)
                 table.insert(events, text:match('watched%(%d+%): (%a+)') and text:gsub('%(%d+%)', ''):gsub('%w*::', ''):match('[^\n]*'))
             end)");
    // Each step gets its own frame, since Start and a delayed Destroy take effect there. Moving
    // the parent below top and switching the child off are not events of the watched node, so they
    // add nothing to the list.
    for (const char* step :
         {"second = node('other'):AddComponent('KZDebug')", // hands nothing over
          "watched = node('watched') watched:AddComponent('ComponentEventLogger')",
          "above = node('above') watched:SetParent(above, false)", "above:SetParent(node('top'), false)",
          "child = node('child') child:AddComponent('RectTransform') child:SetParent(watched, false)",
          "child:SetActive(false)", "watched.transform.parent = nil", "SceneNode.Destroy(watched)", ""}) {
        EXPECT_EQ(run(step), "");
        frame();
    }
    EXPECT_EQ(run("return table.concat(events, ', ')"),
              "watched: Awake, watched: OnEnable, watched: Start, above/watched: OnParentChanged: above, "
              "top/above/watched: OnChildrenChanged, watched: OnParentChanged: , watched: OnDisable, "
              "watched: OnDestroy");
    EXPECT_TRUE(logged("test:1: in main chunk"));
}

TEST_F(SceneWatchTest, TheDebugComponentComesBackAndARestartTurnsItsSwitchesOff) {
    begin("function OnOmbraLog(_, text) last = text end "
          "function OnScreenSizeChange() error('too wide') end");
    // The instance is made anew when asked for after its destruction. Setting 0 reads back as true
    // because Lua counts every value except nil and false as true.
    check({
        {"SceneNode.DestroyImmediate(KZDebug.Instance) return KZDebug.Instance.name", "EntryPoint"},
        {"KZDebug.Instance.IsClientMove = 0 KZDebug.Instance:SetSuppressLog(true) "
         "return KZDebug.Instance.IsClientMove, KZDebug.Instance.IsSuppressLog",
         "true, true"},
    });
    // This frame lets the game take note of the present width, so that the next one sees a change.
    // The failing handler must not stop the frames that follow.
    frame();
    engine.screen.width += 1;
    frame();
    frame();
    EXPECT_TRUE(run("return last").starts_with("LuaError: failed to call OnScreenSizeChange: "));
    restart();
    check({
        {"return KZDebug.Instance.IsClientMove, KZDebug.Instance.IsSuppressLog", "false, false"},
        {"return OmbraDebugHelper.FormatSceneNodeTree(nil)", "(null)\n"},
        {"local d = ReflectionUtils.NewDictionary('System.String', 'System.Int32') "
         "return OmbraDebugHelper.FormatCollection(d)",
         ""},
        {"OmbraDebugHelper.FormatCollection(node('a'))", "is no collection", error},
        {"local a = node('a') OmbraDebugHelper.AddWeakReference(a) OmbraDebugHelper.AddWeakReference(a) "
         "local all = OmbraDebugHelper.GetAllWeakLiveObjs() return #all, all[1] == a",
         "1, true"},
        {"return EventModifiers.Alt, FullScreenMovieScalingMode.Fill, CalendarUnit.Second", "4, 3, 5"},
    });
}

TEST_F(SceneWatchTest, LayersAndValuesReachAWholeBranch) {
    begin();
    // The inactive cube is reached too, while top has neither collider nor renderer and keeps
    // layer 0. The mask -2 ^ 31 has just bit 31 set, which exempts layer 31. Distance is the root
    // of 9 + 144 + 16 = 13, and DistanceH drops the 144 of the height, leaving 5. Lerp holds its
    // factor to 1, so 7 gives the end value, and without one it gives the start.
    check({
        {R"(top, asleep, spared = node('top'), SceneNode.CreatePrimitive(PrimitiveType.Cube), node('spared')
            asleep:SetParent(top, false) asleep:SetActive(false) asleep.name = 'asleep'
            spared:SetParent(asleep, false) spared:AddComponent('BoxCollider') spared.layer = 31
            GameUtil.SetColliderLayer(top, 9, -2 ^ 31) return top.layer, asleep.layer, spared.layer)",
         "0, 9, 31"},
        {"GameUtil.SetRendererLayer(top, 12) return top.layer, asleep.layer, spared.layer", "0, 12, 31"},
        {"GameUtil.SetMaterialsFloat(top, '_Wet', 0.5) GameUtil.SetMaterialsColor(top, '_Tint', Color.green)",
         ""},
        {"return GameUtil.IsInstanceOfType(top.transform, 'Component'), GameUtil.IsInstanceOfType(top, "
         "spared.transform:GetType())",
         "true, false"},
        {"GameUtil.IsInstanceOfType(top, 'Lantern')", "The class name Lantern is not found!", error},
        {"local a, b = v3(1, 0, 0), v3(4, 12, 4) return GameUtil.Distance(a, b), GameUtil.DistanceH(a, b), "
         "GameUtil.Lerp(a, b, 0.5).y, GameUtil.Lerp(a, b, 7).y, GameUtil.Lerp(a, b).x",
         "13, 5, 6, 12, 1"},
    });
    // The argument true includes inactive nodes; without it the sleeping cube, whose renderer is
    // wanted here, would not be found.
    const auto& values = OmbraEngine::SceneNode::Find("top")
                             ->GetComponentsInChildren<OmbraEngine::Renderer>(true)[0]
                             ->propertyBlock;
    EXPECT_EQ(values.GetFloat("_Wet"), 0.5f);
    EXPECT_EQ(values.GetColor("_Tint").g, 1);
}

TEST_F(SceneWatchTest, TheCheckOfEffectsLoadsEachAndOutlastsNoStop) {
    // The entry without a path and the one of another kind are not counted, so the total is 2. The
    // missing file is counted, as it was tried.
    write("assets/Configs/SkillGfxData.xml",
          R"(<all><SkillGfx FilePath="fire.ombext"/><SkillGfx/><Sound FilePath="x"/>
                                                     <SkillGfx FilePath="none.ombext"/></all>)");
    write("assets/fire.ombext", "<bundle><asset class='SceneNode'/></bundle>");
    begin();
    run("GameUtil.CheckSkillGfx()");
    // Interrupts the first check. Had it gone on, the missing file would be reported twice and the
    // count at the end would fail.
    restart();
    log.clear();
    run("GameUtil.CheckSkillGfx()");
    ASSERT_TRUE(playUntil([&] { return logged("finished"); }));
    EXPECT_EQ(asset("checkskillgfx.txt"), "fire.ombext\nnone.ombext\nCheck skill gfx finished, count = 2");
    EXPECT_EQ(std::ranges::count(log, "load failed"), 1);
}

} // namespace
