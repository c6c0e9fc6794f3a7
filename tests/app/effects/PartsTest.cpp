/*
 * Checks what the parts of a playing effect do: which children a level and side show, how trails
 * and billboards follow the player's scale, how hiding lasts for one play, and how rings settle on
 * the ground. Effects are put together from markup, where an item's value refers to a node or
 * component by its "as" name. The parallel lists of FxLOD belong together by index. Several tests
 * stop an effect and play it again, because an instance is reused and must not carry over the
 * state of its last play.
 */
#include "tests/app/effects/EffectsFixture.h"

#include "engine/rendering/TrailRenderer.h"
#include "native/AutoMove.h"
#include "ui/graphics/Image.h"

using namespace OmbraEngine;

namespace {

using EffectPartsTest = EffectsFixture;

// Gives, for the field flags and the values 0 and 1, a flags element that holds two item elements
// in that order. Values go in unescaped, so they must be free of quotes and angle brackets.
std::string listOf(std::string_view field, std::initializer_list<std::string_view> values) {
    std::string items;
    for (const std::string_view value : values) items += fmt::format("<item value='{}'/>", value);
    return fmt::format("<{0}>{1}</{0}>", field, items);
}

std::string lodOf(std::string_view lists) {
    return fmt::format("<component class='FxLOD'>{}</component>", lists);
}

TEST_F(EffectPartsTest, KeyObjectsShowByLevelAndSide) {
    std::string children;
    for (const char* name : {"plain", "core", "ally", "foe"})
        children += fmt::format("<child name='{0}' as='{0}'/>", name);
    addEffect("aura",
              lodOf(listOf("allKeySceneNodes", {"plain", "core", "ally", "foe"}) +
                    listOf("priorities", {"-1", "0", "3", "3"}) + listOf("flags", {"0", "0", "1", "2"})) +
                  children);
    warmUp("aura");
    // The priority -1 shows at level 0 alone, while 0 and 3 need a level above 0 that reaches
    // them: level 2 shows core, and level 3 adds ally or foe by side. A level of -1 takes
    // FxCacheMan's own, here 0 and so plain. With culling off the same call shows what level 3
    // does, although lodLevel is still 0.
    check({
        {R"(function shown(level, flags)
                local player = request('aura')
                player:Play2(-1, level, flags)
                for _, name in ipairs{'plain', 'core', 'ally', 'foe'} do
                    if part(player, name).activeInHierarchy then note(name)() end
                end
                player:Stop()
                return notes()
            end
            return shown(0, 0), shown(2, 0), shown(3, 0), shown(3, FxPlayFlags.EnemyEffect))",
         "plain, core, core ally, core foe"},
        {"FxCacheMan.lodLevel = 0 return shown(-1, 0)", "plain"},
        {"FxCacheMan.EnabledCulling = false return shown(-1, 0)", "core ally"},
    });
}

// Each part starts an effect of its own as soon as it is there.
TEST_F(EffectPartsTest, WhatAPlayDoesNotShowNeverWakes) {
    // The priority 9 is above the level 3 used below, so fine stays hidden on either side, and its
    // inner effect must not start.
    std::string parts = lodOf(listOf("allKeySceneNodes", {"fine", "ally", "foe"}) +
                              listOf("priorities", {"9", "0", "0"}) + listOf("flags", {"0", "1", "2"}));
    for (const char* name : {"fine", "ally", "foe"}) {
        addEffect(name, "");
        warmUp(name);
        parts += fmt::format("<child name='{0}' as='{0}'><component class='OmbraAssist.PlayGfx' "
                             "m_GfxPath='fx/{0}.ombext' m_PlayOnStart='1'/></child>",
                             name);
    }
    addEffect("aura", parts);
    // The sides alternate so that a later play follows one that showed the other child. The third
    // round would catch a foe left awake by the second.
    for (const auto& [flags, shown] :
         {std::pair("0", "ally"), {"FxPlayFlags.EnemyEffect", "foe"}, {"0", "ally"}}) {
        run(fmt::format("aura = request('aura') aura:Play2(-1, 3, {}) aura:AddBeginPlayCallback(function() "
                        "note(part(aura, '{}').activeInHierarchy and 'shown')() end)",
                        flags, shown));
        finishLoads();
        check({{"return notes()", "shown"}}); // also while the first one begins
        // One entry means that neither the hidden side nor fine has started its effect.
        EXPECT_EQ(run(R"(local inner = pool():GetStableFxList()
                         local first = inner[1].mName
                         aura:Stop()
                         return #inner, first)"),
                  fmt::format("1, fx/{}.ombext", shown));
    }
    // A new start ends what it doesn't show any more.
    run("aura = request('aura', -1) aura:Play2(-1, 3, 0) aura:Play2(-1, 3, FxPlayFlags.EnemyEffect)");
    // Asked for with -1, aura is listed itself this time. The second entry is foe, and the ally
    // started by the first Play2 is gone.
    check({{"local all = pool():GetStableFxList() return #all, all[1].mName, all[2].mName",
            "2, fx/aura.ombext, fx/foe.ombext"}});
}

TEST_F(EffectPartsTest, TrailsAndBillboardsAreRescaledThereAndBack) {
    addEffect("comet", R"(<component class="FxLOD"/>
        <child name="tail"><component class="TrailRenderer" startWidth="0.4" endWidth="0.1"/></child>
        <child name="halo"><component class="MeshRenderer" sharedMaterial="halo"/></child>)",
              R"(<asset class="Material" as="halo" name="Halo" shader="facing"/>
        <asset class="Shader" as="facing" name="Billboard/VertexColor/Add">
          <properties><item name="_Scale" number="3"/></properties></asset>)");
    // Under an inactive parent the instance loads but doesn't wake, so the scale can be set before
    // its components have started.
    run("asleep = node('asleep') asleep:SetActive(false) player = request('comet') "
        "player.sceneNode:SetParent(asleep, false) player:Play(-1)");
    finishLoads();
    run("player.FxScale = 2 asleep:SetActive(true)"); // before the instance has woken
    const auto& tail = *SceneNode::Find("tail")->GetComponent<TrailRenderer>();
    const auto& halo = *SceneNode::Find("halo")->GetComponent<Renderer>();
    // Each step is measured against the original sizes and not the last ones: 0 wipes the widths,
    // yet 0.5 and 1 come out right after it. A change as small as 2 to 2.005 is passed over, and
    // nan leaves the 0.5 in place.
    const std::pair<const char*, float> cases[]{{"2", 2},      {"2.005", 2},  {"1", 1}, {"0", 0},
                                                {"0.5", 0.5f}, {"nan", 0.5f}, {"1", 1}};
    for (const auto& [scale, applied] : cases) {
        EXPECT_EQ(run(fmt::format("player.FxScale = {}", scale)), "");
        EXPECT_EQ((Vector3{tail.startWidth, tail.endWidth, halo.propertyBlock.GetFloat("_Scale")}),
                  (Vector3{0.4f, 0.1f, 3} * applied))
            << scale;
        // The billboard takes its size from _Scale, so its node gets the inverse, 0.5 for a scale
        // of 2. There is no inverse of 0, and the node then stays at 1.
        EXPECT_EQ(halo.transform()->localScale().x, applied > 0 ? 1 / applied : 1) << scale;
    }
    run("GameUtil.SetAllTrailRendererLayer(asleep, 12)");
    EXPECT_EQ(std::pair(tail.sceneNode()->layer(), halo.sceneNode()->layer()), std::pair(12, 0));
}

TEST_F(EffectPartsTest, TheTrailsOfAnInnerEffectAreScaledOnce) {
    addEffect("comet", R"(<component class="FxLOD"/><component class="TrailRenderer" startWidth="0.4"/>)");
    addEffect("shower",
              R"(<component class="OmbraAssist.PlayGfx" m_GfxPath="fx/comet.ombext" m_PlayOnStart="1"/>
        <component class="FxLOD"/>)");
    warmUp("comet");
    run("player = play('shower')");
    finishLoads();
    run("player.FxScale = 0.5");
    // The trail belongs to the inner effect, which has a player of its own. A width of 0.4 * 0.5 =
    // 0.2 would mean that the outer FxLOD had reached into it.
    EXPECT_EQ(SceneNode::Find("comet")->GetComponent<TrailRenderer>()->startWidth, 0.4f);
}

TEST_F(EffectPartsTest, RenderHideHoldsForAllRenderersAndOnlyForThatPlay) {
    // The four children differ in who switches their renderer: key wakes with its node, sudden
    // goes dark at StopPlay, off is disabled from the start, and scorch is enabled by its decal
    // once that is laid.
    addEffect("blast",
              lodOf(listOf("allKeySceneNodes", {"key"}) + listOf("priorities", {"0"}) +
                    listOf("suddenDisappearRenderers", {"sudden"})) +
                  R"(<child name="key" as="key" active="0"><component class="MeshRenderer"/></child>
           <child name="sudden"><component class="MeshRenderer" as="sudden"/></child>
           <child name="off"><component class="MeshRenderer" enabled="0"/></child>
           <child name="scorch"><component class="MeshRenderer"/><component class="MeshFilter" sharedMesh="flat"/>
             <component class="SimpleDecal"/></child>)",
              "<asset class='Mesh' as='flat'/>");
    warmUp("blast");
    // RenderHide is on just while the play starts, so the hiding has to be remembered by the play.
    // Neither StopPlay nor a new scale may bring a renderer back.
    run(R"(function drawn()
               for _, name in ipairs{'key', 'sudden', 'off', 'scorch'} do
                   if part(player, name):GetComponent('MeshRenderer').enabled then note(name)() end
               end
               return notes()
           end
           pool().RenderHide = true player = play('blast') pool().RenderHide = false
           player:StopPlay() player.FxScale = 2)");
    // The decal needs a frame to be laid, and would then enable its renderer in spite of the
    // hiding.
    frames(2);
    check({{"return drawn()", ""}, {"player:Stop() player = play('blast')", ""}});
    frames(2);
    // The renderer of off stays dark after a hidden play too, so showing again restores the former
    // state and doesn't simply enable everything.
    check({{"return drawn()", "key sudden scorch"}, {"player:StopPlay() return drawn()", "key scorch"}});

    // An effect that hangs on the instance of another is hidden, and shown again, by its own player.
    run(R"(player:Stop()
           pool().RenderHide = true outer, player = play('blast'), play('blast') pool().RenderHide = false
           player.sceneNode:SetParent(outer.mFx, false) outer.FxScale = 2
           player:Stop() outer:Stop() player = play('blast') outer = play('blast'))");
    frames(2);
    // Both instances are back in use by now, and both are looked at, since a renderer hidden twice
    // or restored by the wrong player would be missing in one of them.
    check({{"return drawn()", "key sudden scorch"}, {"player = outer return drawn()", "key sudden scorch"}});
}

TEST_F(EffectPartsTest, RenderHideHoldsForRenderersThatComeLater) {
    addEffect("blade",
              "<component class='SimpleTrail'/><child name='way'><component class='LineMesh'/></child>");
    // The trail gets its renderer when it wakes, and the line gets one for each piece when it is
    // painted. Both happen after the play has begun, so hiding what is there at the start wouldn't
    // be enough.
    run("pool().RenderHide = true asleep = node('asleep') asleep:SetActive(false) "
        "player = request('blade') player.sceneNode:SetParent(asleep, false) player:Play(-1)");
    finishLoads();
    check({
        {R"(asleep:SetActive(true)
            function shows(node) return node:GetComponent('MeshRenderer').enabled end
            function paint()
                local line = part(player, 'way'):GetComponent('LineMesh')
                line:SetCurvePointCount(2) line:RepaintMesh()
                return line.transform:GetChild(0).sceneNode
            end
            return shows(player.mFx), shows(paint()))",
         "false, false"},
        {"pool().RenderHide = false player:Stop() player = play('blade') return shows(player.mFx), "
         "shows(paint())",
         "true, true"},
    });
}

TEST_F(EffectPartsTest, ARingLiesOnASlopeOfCollidersAndOnTheMap) {
    addEffect(
        "ring",
        lodOf(listOf("alignGroundTransforms", {"west", "east"}) +
              listOf("alignGroundLocalPosition", {"-2 0.5 0", "2 0.5 0"}) +
              listOf("alignGroundLocalRotation", {"0 0 0 1", "0 0 0 1"})) +
            R"(<child name="west"><component class="Transform" as="west" localPosition="-2 0.5 0"/></child>
           <child name="east"><component class="Transform" as="east" localPosition="2 0.5 0"/></child>)");
    warmUp("ring");
    // The box is centred half its height below its node, so its upper face runs through the node.
    // Turned by 45 degrees, it gives a ground of y = x, as far as about 4.2 to either side.
    run(R"(slope = node('slope') slope.layer = LayerDef.Terrain slope.transform.eulerAngles = v3(0, 0, 45)
           local box = slope:AddComponent('BoxCollider') box.size, box.center = v3(12, 1, 20), v3(0, -0.5, 0)
           player = play('ring')
           function ring() return text(part(player, 'west').position, part(player, 'east').position, part(player, 'east').transform.up) end)");
    frames(2);
    // At x = -2 and 2 the ground is at -2 and 2, and both parts stand along its normal.
    check(
        {{"return ring()", "-2,-2,0 2,2,0 -0.71,0.71,0"}, {"player.sceneNode.position = v3(0.5, 0, 0)", ""}});
    frame();
    // After a level move the parts are carried along with their old heights: west is at x = -1.5
    // but still at y = -2. A change of the player's height sets off a new pass, which puts them at
    // -1.5 and 2.5.
    check({{"return ring()", "-1.5,-2,0 2.5,2,0 -0.71,0.71,0"},
           {"player.sceneNode.position = v3(0.5, 0.25, 0)", ""}}); // the end of a fall
    frames(2);
    check({{"return ring()", "-1.5,-1.5,0 2.5,2.5,0 -0.71,0.71,0"},
           {"player.sceneNode.position = v3(40, 0, 0)", ""}});
    frame();
    // West finds no ground and goes back to its saved 0.5. That ends the pass, so east keeps its
    // offset from before, 2.5 - 0.25 = 2.25, and its tilt.
    check({
        {"return ring()", "38,0.5,0 42,2.25,0 -0.71,0.71,0"}, // no ground below the first ends the pass
        {R"(SceneManager.SetActiveScene(SceneManager.CreateScene('meadow'))
            FxLOD.getNormalFromHeightmap = true
            player.sceneNode.position = v3(-38, 50, -44))",
         ""},
    });
    frame();
    const auto ground = AutoMove::exp_GetHeightMapHeightAndNormal(-36, -44);
    // On level ground a part that was never turned would pass as well, so the place has to be a
    // slope.
    ASSERT_LT(ground.normal.y, 0.99f);
    const Transform& east = *SceneNode::Find("east")->transform();
    EXPECT_LT(distanceBetween(east.position(), {-36, ground.height, -44}), 1e-3f);
    EXPECT_EQ(east.up(), ground.normal);
}

// A script starts it during the frame, and places it after that.
TEST_F(EffectPartsTest, WhatMovesInLateUpdatesDoesSoInTheFrameOfThePlay) {
    addEffect(
        "ring",
        lodOf(listOf("alignGroundTransforms", {"disc"}) + listOf("alignGroundLocalPosition", {"0 0.5 0"}) +
              listOf("alignGroundLocalRotation", {"0 0 0 1"})) +
            R"(<child name="disc"><component class="Transform" as="disc" localPosition="0 0.5 0"/></child>
            <child name="sign"><component class="YawCanceler"/></child>)");
    warmUp("ring");
    // TickGame is called in the frame, and cast puts the former function back first, so one
    // assignment gives one play. The player is moved after play has returned, which means that a
    // ring aligned inside play would miss the new place.
    run(R"(slope = node('slope') slope.layer = LayerDef.Terrain slope.transform.eulerAngles = v3(0, 0, 45)
           local box = slope:AddComponent('BoxCollider') box.size, box.center = v3(12, 1, 20), v3(0, -0.5, 0)
           players, wait = {}, TickGame
           function cast()
               TickGame = wait
               local player = play('ring')
               player.sceneNode.position, player.sceneNode.transform.eulerAngles = v3(2, 0, 0), v3(0, 90, 0)
               players[#players + 1] = player
           end
           function places()
               local words = {}
               for i, player in ipairs(players) do
                   words[i] = text(part(player, 'disc').position.y, part(player, 'sign').transform.forward)
               end
               return table.concat(words, ' ')
           end)");
    run("TickGame = cast");
    frame();
    // The disc is at x = 2, where the slope is 2 high. The player is turned by 90 degrees, and the
    // sign still faces along z.
    check({{"return places()", "2 0,0,1"}}); // an instance that has served before
    run("TickGame = cast");
    frame();
    // The first player hasn't been stopped, so the second can't get its instance.
    check({{"return text(part(players[2], 'disc').position.y)", "2"}}); // a new one
}

TEST_F(EffectPartsTest, ListsThatAreTooShortOrHaveHolesArePassedOver) {
    const std::string children =
        R"(<child name="a" as="node" active="0"><component class="Transform" as="place"/>
        <component class="TrailRenderer" as="trail"/><component class="ParticleSystem" as="dust" startLifetimeMultiplier="2"/></child>
        <child name="b" as="other" active="0"/>)";
    // The lists pair up by index, and each has a hole, ends early, or both. Of the key nodes, the
    // second has a priority and the third has none; of the ground transforms, the third has a
    // position but no rotation.
    const std::string lists =
        listOf("allKeySceneNodes", {"", "node", "other"}) + listOf("priorities", {"0", "0"}) +
        listOf("flags", {"1"}) + listOf("costLevels", {"1"}) + listOf("particleSystems", {"", "dust"}) +
        listOf("linkingEffects", {""}) + listOf("trailRenderers", {"", "trail"}) +
        listOf("oriTrailStartSize", {"1"}) + listOf("billBoards", {"", "trail", "trail"}) +
        listOf("oriBillBoardsSize", {"1", "1"}) + listOf("suddenDisappearRenderers", {""}) +
        listOf("oriHiddenSuddenDisappearRenderers", {""}) +
        listOf("alignGroundTransforms", {"", "place", "place"}) +
        listOf("alignGroundLocalPosition", {"0 0 0", "0 7 0", "0 9 0"}) +
        listOf("alignGroundLocalRotation", {"0 0 0 1", "0 0 0 1"});
    addEffect("ragged", "<component class='FxLOD' m_sizeInfoRecorded='1'>" + lists +
                            "</component><component class='FxLinkingEffectMan'>" +
                            listOf("m_allLinkingEffects", {""}) + "</component><component class='Fx_Bonus'>" +
                            listOf("directionObjs", {""}) + "</component>" + children);
    warmUp("ragged");
    run("player = play('ragged') player.FxScale = 2 player.mFx:GetComponent('FxLinkingEffectMan'):Play()");
    frames(2);
    // So a is shown, while b stays as inactive as it was made. There is no ground, and place goes
    // to the saved position of its second entry, 0,7,0, not to the 9 of the incomplete third.
    check({{"player:StopPlay() return part(player, 'a').activeSelf, part(player, 'b').activeSelf, "
            "text(part(player, 'a').localPosition), "
            "player:GetCost(), player:GetParticleSystemsMaxLifeTime()",
            "true, false, 0,7,0, 18, 2"}});
    // Passing over an entry is silent: a warning for a hole would fail here.
    EXPECT_EQ(log, std::vector<std::string>());
}

TEST_F(EffectPartsTest, EachInstanceHasItsOwnHangPoints) {
    addEffect("wings", R"(<component class="FxMultiParts"><hangToInfos>
        <item m_GfxPath="fx/feather" hangPointName="back"/><item value=""/><item hangPointName="foot"/></hangToInfos></component>)");
    warmUp("wings");
    // Renaming a point of the first instance must not show in the second, which still reads back.
    // An empty item comes out as nil but keeps its index, so foot is still the third. Reading the
    // list of a component that was never given one is an error and not an empty list.
    check({
        {R"(function wings() return play('wings').mFx:GetComponent('FxMultiParts') end
            one = wings() one.hangToInfos[1].hangPointName = 'head'
            local list = one.hangToInfos
            return list[1].hangPointName, list[1].GfxPath, list[2], list[3].GfxPath, wings().hangToInfos[1].hangPointName)",
         "head, fx/feather, nil, nil, back"},
        {"local entry = one.hangToInfos[3] one.hangToInfos = {entry} return one.hangToInfos[1] == entry",
         "true"},
        {"return node('bare'):AddComponent('FxMultiParts').hangToInfos", "NullReference", error},
    });
}

TEST_F(EffectPartsTest, ATogglesSavedListenerSwitchesAColour) {
    addEffect("box",
              R"(<component class="Image"/><component class="SwitchColor" as="colours" ColorOn="1 0 0 1"/>
        <component class="Toggle" m_Transition="0"><m_onValueChanged><m_PersistentCalls><m_Calls>
          <item m_Target="colours" m_MethodName="OnValueChanged"/></m_Calls></m_PersistentCalls></m_onValueChanged></component>)");
    warmUp("box");
    // Going to false first makes the step to true a change, whatever state the toggle begins in.
    // The listener comes from the saved markup, so no script has to add it.
    run("toggle = play('box').mFx:GetComponent('Toggle') toggle.isOn = false toggle.isOn = true");
    const auto& image = *SceneNode::Find("box")->GetComponent<UI::Image>();
    EXPECT_EQ(image.color(), Color::red()) << testing::PrintToString(log);
    run("toggle.isOn = false");
    // The markup gives no colour for the off state, so this gray is the component's default.
    EXPECT_EQ(image.color(), Color::gray());
}

} // namespace
