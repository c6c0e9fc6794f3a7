/*
 * Covers the small helpers that are put on models: hang points, nested templates, effects and
 * sounds, orientation and visibility switches, a rectangle debugger and a bare Lua state. Much of
 * it asks what happens when a model is cloned, hidden or destroyed while a helper is at work,
 * since a clone has to get things of its own and nothing may stay behind in the effect pool.
 * Models come from `load`, or from `write` where the test waits with `playUntil` for an effect to
 * be loaded. The steps of `story` play their frames before their script.
 */
#include "tests/support/Stage.h"

#include "assets/ResourceManager.h"
#include "ui/controls/Button.h"
#include "world/assist/SimpleLuaState.h"

namespace {

using AssistTest = Stage;

// The list has 'right' twice, first without an object to hang on; the one with the hand is the one
// that counts. A point is found relative to the hand: 2 from the hand, 1 from the offset and 5
// from the hero give "2 1 5", and a quarter turn about y makes forward point along x.
TEST_F(AssistTest, ASwordHangsOnTheClonesOwnHand) {
    load("knight", R"(<asset class="SceneNode"><component class="HangPointList"><m_hangPoints>
          <item name="right"/><item name="right" hangObj="hand" offset="0 1 0" rotation="0 90 0"/><item name="lost"/>
        </m_hangPoints></component><child name="hand" as="hand"><component class="Transform" localPosition="2 0 0"/></child></asset>)");
    // The offset is changed on the clone's point and takes effect with the next attachment, while
    // the model's own point keeps 0 1 0. An unknown name is logged and nothing more.
    story({
        {0,
         R"(hero, sword = knight:Instantiate(), node('sword') hero.name, hero.position = 'hero', v3(0, 0, 5)
               points = hero:GetComponent('HangPointList') points:AttachSubObj(sword, 'right')
               return xyz(sword.position), xyz(sword.transform.forward))",
         "2 1 5, 1 0 0"},
        {0, R"(points:FindHangPoint('right').offset = v3(0, 3, 0) points:AttachSubObj(sword, 'right')
               return xyz(sword.position), xyz(knight:GetComponent('HangPointList'):FindHangPoint('right').offset))",
         "2 3 5, 0 1 0"},
        {0, "points:AttachSubObj(nil, 'left')", "", "not hang point with name: left, on: hero"},
    });
    // A point that exists but has nothing to hang on throws, unlike an unknown name.
    check({{"points:AttachSubObj(sword, 'lost')", "has no hangObj", error},
           {"points:FindHangPoint(nil)", "ArgumentNull", error}});
}

TEST_F(AssistTest, TemplatesUnfoldOnceAndNeverInACircle) {
    // The corner is inactive, so it doesn't unfold by itself; `RecursiveGenerate` reaches it
    // nonetheless, and goes on into the table to the mug.
    load(
        "inn",
        R"(<asset class="SceneNode"><child name="corner" active="0"><component class="NestedPrefab" prefab="table"/></child></asset>
        <asset class="SceneNode" as="table" name="Table"><component class="NestedPrefab" prefab="mug"/></asset>
        <asset class="SceneNode" as="mug" name="MUG"/>)");
    load(
        "hen",
        R"(<asset class="SceneNode" as="hen" name="Hen"><component class="NestedPrefab" prefab="egg"/></asset>
        <asset class="SceneNode" as="egg"><component class="NestedPrefab" prefab="hen"/></asset>)");
    // Activating the corner afterwards must not unfold it a second time, hence one child. The twin
    // copies what was already unfolded and doesn't add to it. `Clear` removes the children and
    // forgets the prefab as well, so the `Generate` that follows has nothing to make.
    story({
        {0,
         R"(room = inn:Instantiate() NestedPrefab.RecursiveGenerate(room) corner = below(room, 'corner') corner:SetActive(true)
               return corner.transform.childCount, below(corner, 'table/mug').name)",
         "1, mug"},
        {0,
         R"(local twin, nested = room:Instantiate(), corner:GetComponent('NestedPrefab') nested:Clear() nested:Generate()
               return corner.transform.childCount, nested.prefab, below(twin, 'corner').transform.childCount)",
         "0, nil, 1"},
    });
    // Hen and egg contain each other. The circle is noticed before a child is left behind, and it
    // is told in one line.
    EXPECT_EQ(run("local bird = hen:Instantiate() NestedPrefab.RecursiveGenerate(bird) return "
                  "bird.transform.childCount"),
              "0");
    ASSERT_EQ(log.size(), 1u) << takeLog();
    EXPECT_TRUE(logged("is a part of its own Template"));
    // The line has been checked; the steps below compare the log themselves.
    log.clear();
    // A node that is its own prefab is a circle and gets no child. A prefab that is merely a child
    // of its node is not: the clone has the copied lid and the generated one, which makes 2.
    story({
        {0,
         R"(ring = node('ring') ring:AddComponent('NestedPrefab').prefab = ring
               return ring:Instantiate().transform.childCount)",
         "0", "NestedPrefab 'ring' is a part of its own Template"},
        {0,
         R"(box, lid = node('box'), node('lid') lid:SetParent(box) box:AddComponent('NestedPrefab').prefab = lid
               return box:Instantiate().transform.childCount)",
         "2"},
    });
}

TEST_F(AssistTest, EffectsAndSoundsArePlayedByTheirComponentsAndBySavedListeners) {
    load("spark", "<asset class='SceneNode' name='spark'/>");
    // The path is written in capitals to show that it is brought to lower case. The button's saved
    // calls name their targets and methods in the data, so no script has to add a listener.
    load("forge", R"(<asset class="SceneNode" layer="9">
        <component class="PlayGfx" as="gfx" m_GfxPath="SPARK.ombext" m_Duration="0.5" m_PlayOnStart="1"/>
        <component class="PlaySound" m_SoundPath="event:/Hum" m_PlayOnStart="1"/>
        <child name="lever" active="0"><component class="PlayToggleSound" m_SoundPathOn="event:/On" m_SoundPathOff="event:/Off"/></child>
        <child name="knob"><component class="PlaySound" as="click" m_SoundPath="event:/On"/>
          <component class="Button"><onClick><m_PersistentCalls><m_Calls>
            <item m_Target="click" m_MethodName="Play" m_Mode="1"/><item m_Target="gfx" m_MethodName="Play" m_Mode="1"/>
          </m_Calls></m_PersistentCalls></onClick></component></child></asset>)");
    // The effect starts while the clone is made, becomes a child of the model and takes over its
    // layer 9. Its 0.5 seconds are four frames, so after eight it has ended. The lever's sounds
    // work although its node is inactive, and switching to Off replaces On. After muting, neither
    // `Play` nor `PlayOn` is heard.
    story({
        {0,
         R"(hearSounds() smithy = forge:Instantiate() gfx, hum = smithy:GetComponent('PlayGfx'), smithy:GetComponent('PlaySound')
               lever = below(smithy, 'lever'):GetComponent('PlayToggleSound')
               return gfx.GfxPath, gfx.fxOne.transform.parent == smithy.transform, gfx.fxOne.sceneNode.layer, sounds())",
         "spark.ombext, true, 9, event:/Hum"},
        {8, "hum:Stop() lever:PlayOn() lever:PlayToggle(false) return gfx:isPlaying(), sounds()",
         "false, event:/Off"},
        {3, "GameUtil.ShouldNotPlaySoundInChildren(smithy, true) hum:Play() lever:PlayOn() return sounds()"},
    });
    // Invoking from C++ takes the same path as a click, and both the sound and the effect start.
    OmbraEngine::SceneNode::Find("knob")->GetComponent<OmbraEngine::UI::Button>()->onClick()->Invoke();
    // `ContextMenu_Play` starts the effect with a delay: after three frames it isn't playing yet,
    // after five it is. Destroying the model ends the hum along with it.
    story({
        {0, "below(smithy, 'knob'):GetComponent('PlaySound'):Stop() return gfx:isPlaying(), sounds()",
         "true, event:/On"},
        {0, "gfx:Stop() gfx:ContextMenu_Play() hum.ShouldNotPlay = false hum:Play()"},
        {3, "return gfx:isPlaying(), sounds()", "false, event:/Hum"},
        {2, "local playing = gfx:isPlaying() smithy:DestroyImmediate() return playing, sounds()", "true, "},
    });
}

TEST_F(AssistTest, TheSoundsOfAnEffectEndWithIt) {
    write("assets/chord.ombext", R"(<bundle name="chord"><asset class="SceneNode">
        <component class="PlaySound" m_SoundPath="event:/Hum" m_PlayOnStart="1"/>
        <component class="PlaySound" m_SoundPath="event:/On" m_PlayOnStart="1"/>
        <component class="PlayToggleSound" m_SoundPathOn="event:/Hum"/></asset></bundle>)");
    run("hearSounds() player = FxCacheMan.Instance:RequestFx('chord.ombext', 0) player:Play(-1)");
    // The bundle is loaded over several frames, and until then the player has no effect object to
    // ask for components.
    ASSERT_TRUE(playUntil([&] { return run("return player.mFx") != "nil"; }));
    // The toggle plays the same event as the first component, so Hum counts twice. Stopping the
    // player ends both, though they belong to different components.
    story({
        {0, "player.mFx:GetComponent('PlayToggleSound'):PlayOn() return sounds():find('Hum=2') ~= nil",
         "true"},
        {0, "player:Stop() return sounds()", "event:/On"},
    });
}

TEST_F(AssistTest, ACloneOfAModelThatGlowsGlowsByItself) {
    write("assets/glow.ombext", R"(<bundle name="glow"><asset class="SceneNode">
        <component class="MeshRenderer" sharedMaterial="light"/></asset><asset class="Material" as="light" name="light"/></bundle>)");
    load("elf", R"(<asset class="SceneNode"><component class="PlayGfx" m_GfxPath="glow.ombext"/></asset>)");
    run("pool = FxCacheMan.Instance hero = elf:Instantiate() gfx = hero:GetComponent('PlayGfx') gfx:Play()");
    // The clone is to be taken from a glow that is fully loaded, not from one still waiting.
    ASSERT_TRUE(playUntil([&] { return run("return gfx.fxOne.mFx") != "nil"; }));
    // The twin has its effect at once and with one child only, so the copied glow isn't joined by
    // a second one. Stopping it leaves the hero's glow alone. Later the hero is destroyed and the
    // cache time set to 0; after 130 frames, about 16 seconds, the material must still be there
    // for the copy, and for a copy of that copy after the first is gone.
    story({
        {0,
         "twin = hero:Instantiate():GetComponent('PlayGfx') return twin.transform.childCount, twin.fxOne.mFx "
         "~= nil",
         "1, true"},
        {0, "twin:Stop() return twin.transform.childCount, gfx:isPlaying()", "0, true"},

        // A copy of the glow alone has its material for as long as it lives.
        {0, "copy = gfx.fxOne.sceneNode:Instantiate() hero:DestroyImmediate() FxCacheMan.CacheTime = 0"},
        {130, "return copy:GetComponentInChildren('MeshRenderer').sharedMaterial.name", "light"},
        {0, "local first = copy copy = first:Instantiate() first:DestroyImmediate()"},
        {130, "return copy:GetComponentInChildren('MeshRenderer').sharedMaterial.name", "light"},
        {0, "copy:DestroyImmediate()"},
    });
    // With the last copy gone, the bundle must be let go too; otherwise each copied glow would
    // hold it for good.
    play(2);
    const std::string held = AssetUtility::ResourceManager::Instance().GetAllManualResources(true);
    EXPECT_EQ(held.find("glow"), held.npos) << held;

    // One that is being destroyed plays nothing.
    run("gfx = elf:Instantiate():GetComponent('PlayGfx') GameUtil.AddKZObjectComponent({OnMoveStyleChange = "
        "type, SetDistToHost = type}, "
        "gfx.sceneNode, false):AddBehavior(BehaviorType.Move, function() gfx:Play() end):SetData(v3(9, 0, "
        "0), 1)");
    // Destroying the node breaks off its move, whose callback calls `Play` in the middle of that.
    // An empty pool shows that no player was left without an owner.
    story({{1, "gfx.sceneNode:DestroyImmediate() return #pool:GetStableFxList()", "0"}});
}

TEST_F(AssistTest, AGlowThatIsPlayedWhileItsModelIsHiddenGoesOnWhenThatIsShown) {
    load("glow", "<asset class='SceneNode' name='glow'/>");
    load(
        "elf",
        R"(<asset class="SceneNode" active="0"><component class="PlayGfx" m_GfxPath="glow.ombext"/></asset>)");
    // `hidden` gives a clone that is inactive, because its model is. `show` activates one and
    // tells whether it glows and how many children it has, so a doubled glow would show as 2.
    run(R"(pool = FxCacheMan.Instance
           function hidden() return elf:Instantiate():GetComponent('PlayGfx') end
           function copyOf(gfx) return gfx.sceneNode:Instantiate():GetComponent('PlayGfx') end
           function show(gfx)
               gfx.sceneNode:SetActive(true)
               return gfx:isPlaying(), gfx.transform.childCount
           end)");
    // While all are hidden there is one player, the original's; the copies only know that they are
    // to glow, and get a player when shown. Showing the original keeps its player, and playing it
    // again doesn't add one. With `calm` stopped, gfx, twin and busy make 3. An effect of 0.5
    // seconds also runs out while hidden: after eight frames neither it nor a new copy starts
    // again.
    story({
        {0, "gfx = hidden() gfx:Play() twin, calm, busy = copyOf(gfx), copyOf(gfx), copyOf(gfx)"},
        {0, "return gfx:isPlaying(), twin:isPlaying(), #pool:GetStableFxList()", "true, true, 1"},
        {0, "local player = gfx.fxOne return player == gfx.fxOne, show(gfx)", "true, true, 1"},
        {0, "gfx:Play() return #pool:GetStableFxList(), gfx.transform.childCount", "1, 1"},

        // Each copy gets a glow of its own, unless somebody has stopped that.
        {0, "return show(twin)", "true, 1"},
        {0, "calm:Stop() return calm:isPlaying(), show(calm)", "false, false, 0"},
        {0, "busy:Play() return show(busy)", "true, 1"},
        {0, "return #pool:GetStableFxList()", "3"},

        // Where a glow has ended, neither the model nor a copy of it glows anew.
        {0, "for _, one in ipairs{gfx, twin, busy} do one:Stop() end return show(copyOf(gfx))", "false, 0"},
        {0, "gfx = hidden() gfx:Play() gfx:Stop() return show(copyOf(gfx))", "false, 0"},
        {0, "gfx = hidden() gfx.Duration = 0.5 gfx:Play()"},
        {8, "return show(copyOf(gfx))", "false, 0"},
        {0, "return gfx:isPlaying(), show(gfx)", "false, false, 0"},
        {0, "return #pool:GetStableFxList()", "0"},
    });
}

TEST_F(AssistTest, AnEffectThatPlaysItselfIsRefused) {
    // One effect contains itself directly, the other two contain each other, so the circle closes
    // only at the second level.
    for (const auto& [name, inner] :
         {std::pair{"ouroboros", "ouroboros"}, {"head", "tail"}, {"tail", "head"}})
        load(name, fmt::format("<asset class='SceneNode' name='{0}'><child><component class='PlayGfx' "
                               "m_GfxPath='{1}.ombext' m_PlayOnStart='1'/></child></asset>",
                               name, inner));
    run("for _, path in ipairs{'ouroboros.ombext', 'head.ombext'} do "
        "FxCacheMan.Instance:RequestFx(path, -1):Play(-1) end");
    ASSERT_TRUE(playUntil([&] { return log.size() >= 2; }));
    // Further frames give a repeated attempt the time to show itself as a third line.
    play(8);
    const std::string errors = takeLog();
    // Two lines are joined by one line break.
    EXPECT_EQ(std::ranges::count(errors, '\n'), 1) << errors;
    EXPECT_NE(errors.find("can't play the effect ouroboros.ombext, which it is a part of"), errors.npos);
    EXPECT_NE(errors.find("can't play the effect head.ombext, which it is a part of"), errors.npos);
    // Three players remain: ouroboros, head, and the tail inside head, which was allowed since it
    // isn't yet a part of itself. Only the step back to head is refused.
    check({
        {"return #FxCacheMan.Instance:GetStableFxList()", "3"},
        {R"(local player, child = SceneNode.SceneNode('by hand'):AddComponent('FxOne'), SceneNode.SceneNode('mute')
            child:SetParent(player.sceneNode, false) player:Play(-1)
            return child:AddComponent('PlayGfx'):Play())",
         "nil"}, // neither has a path
    });
}

TEST_F(AssistTest, TheOrientationSwitchesItsElements) {
    load("menu", R"(<asset class="SceneNode"><component class="ScreenOrientationSelector">
          <landscapeElements><item value=""/><item value="wide"/></landscapeElements><portraitElements><item value="tall"/></portraitElements>
        </component><child name="wide" as="wide"/><child name="tall" as="tall"/></asset>)");
    // `heard` hands out what has come since the last call, so each use shows the events of its own
    // step.
    const std::string shown =
        "return below(root, 'wide').activeSelf, below(root, 'tall').activeSelf, heard()";
    // Before the first frame the orientation is -1, so even the first one counts as a change and
    // is announced, here as 0.
    story({
        {0, R"(root = menu:Instantiate() local selector = root:GetComponent('ScreenOrientationSelector')
               root:AddComponent('AnimationEventTrigger'):AddOmbraEventListener(selector.onOrientationChange, hear)
               OnScreenSizeChange = function() end return selector.orientation)",
         "-1"},
        {3, shown, "true, false, 0"},
    });
    // A square screen counts as portrait, since its width isn't greater than its height.
    engine.screen.width = engine.screen.height;
    story({{3, shown, "false, true, 1"}});
}

TEST_F(AssistTest, ABadgeFadesWhileItsTargetIsOutsideOfTheMask) {
    load("bag", R"(<asset class="SceneNode"><component class="Canvas"/>
        <child name="view"><component class="RectMask"/><child name="item"><component class="RectTransform" as="item"/></child></child>
        <child name="badge"><component class="CanvasGroup"/><component class="SyncCanvasVisibility" m_Target="item" HideWhenTargetDeactive="1"/></child></asset>)");
    // At 60 the item is outside of the mask, at 40 inside again. The alpha moves by 0.25 a frame:
    // 1 - 3 * 0.25 = 0.25, then one frame back up to 0.5. `SetToDestValue` skips the fading and
    // goes to 0 at once, as the target is inactive. A missing CanvasGroup is told once in three
    // frames.
    story({
        {0, R"(local root = bag:Instantiate() item, badge = below(root, 'view/item'), below(root, 'badge')
               group, fader = badge:GetComponent('CanvasGroup'), badge:GetComponent('SyncCanvasVisibility'))"},
        {2, "item.transform.anchoredPosition = v2(60, 0) return group.alpha", "1"},
        {3, "item.transform.anchoredPosition = v2(40, 0) return group.alpha", "0.25"},
        {1,
         "local alpha = group.alpha item:SetActive(false) fader:SetToDestValue() return alpha, group.alpha",
         "0.5, 0"},
        {0, "group:DestroyImmediate()"},
        {3, "", "", "badge (OmbraAssist.SyncCanvasVisibility) has no CanvasGroup to fade"},
    });
}

TEST_F(AssistTest, ARectanglesDebuggerTellsOfEachChangeOnce) {
    load("probe",
         R"(<asset class="SceneNode"><child name="plain"><component class="RectTransformDebugger"/></child>
        <child name="box"><component class="RectTransform"/><component class="RectTransformDebugger"/></child></asset>)");
    run("box = below(probe:Instantiate(), 'box')");
    play(3);
    run("box.transform.sizeDelta = v2(7, 7)");
    play(3);
    // The three lines are the complaint of the plain node, the box's first values and its one
    // change. The frames in which nothing changed add none.
    ASSERT_EQ(log.size(), 3u) << takeLog();
    EXPECT_TRUE(logged("has no RectTransform"));
    EXPECT_TRUE(log[2].find("\r\nsizeDelta = (7") != log[2].npos && log[2].ends_with("\r\ndrivenProps=None"))
        << log[2];
}

TEST_F(AssistTest, ABareStateThrowsWhereLuaWouldPanic) {
    {
        // The block ends this state without `Dispose`, which is what the log tells of below.
        OmbraAssist::SimpleLuaState state;
        lua_pushstring(state.L(), "ouch");
        // An error outside of a protected call would make Lua end the process; here it arrives as
        // an exception that C++ can catch.
        EXPECT_THROW(lua_error(state.L()), InvalidOperationException);
    }
    // A state that is disposed of properly adds no line, so the one expected comes from the state
    // above.
    OmbraAssist::SimpleLuaState().Dispose();
    EXPECT_EQ(takeLog(), "LuaError: LuaStateWrapper not disposed");
}

} // namespace
