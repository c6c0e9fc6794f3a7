/*
 * Checks beams between two nodes by reading the mesh that the beam draw call builds from them. The
 * constructor writes effect bundles, loads two of them and defines Lua helpers: link plays an
 * effect between hand and foe, drawn lists the visible segments and vertices reads positions. The
 * tests step whole frames and compare the resulting texts, so their numbers depend on the frame
 * length and on the order in which beams were started. Later cases cover how long draw calls and
 * materials live through bundle releases, a scene unload and a restart.
 */
#include "tests/app/effects/EffectsFixture.h"

#include "effects/FxCacheMan.h"
#include "effects/FxLinkingEffectDrawCall.h"

using namespace OmbraEngine;

namespace {

// Beams from the origin to (0, 0, 10), which grow and shrink in one second.
class BeamsTest : public EffectsFixture {
protected:
    // A width of 2 puts the edges 1 to either side of the line. A beam of n segments takes 2 * (n
    // + 1) vertices: 3 segments take 8, 5 take 12 and 1 takes 4.
    static std::string beam(std::string_view word, int segments) {
        return fmt::format(
            R"(<component class="FxLinkingEffect" as="{}" material="light" numSegments="{}" randomFreq="0">
            <m_oriCtrlPoints><item value="0 0 0"/><item value="0 0 5"/></m_oriCtrlPoints>
            <widthCurve><keys><item value="2"/></keys></widthCurve>
            <animSettings><item uvTiling="4 1"><vertexColorGradient><_gradient>
              <colorKeys><item color="1 0 0 1"/></colorKeys><alphaKeys><item alpha="1"/><item alpha="0" time="1"/></alphaKeys>
            </_gradient></vertexColorGradient></item></animSettings></component>)",
            word, segments);
    }
    static std::string driver(std::string_view items) {
        return fmt::format(
            "<component class='FxLinkingEffectMan'><m_allLinkingEffects>{0}</m_allLinkingEffects></component>"
            "<component class='FxLOD'><linkingEffects>{0}</linkingEffects></component>",
            items);
    }

    BeamsTest() {
        const char* light = "<asset class='Material' as='light' name='Light'/>";
        addEffect("ray", beam("a", 3) + driver("<item value='a'/>"), light);
        addEffect("twin", beam("a", 5) + beam("b", 1) + driver("<item value='a'/><item value='b'/>"), light);
        addEffect("keyed", "<child name='key' as='key'>" + beam("a", 3) + R"(</child>
                  <component class="FxLinkingEffectMan"><m_allLinkingEffects><item value="a"/></m_allLinkingEffects></component>
                  <component class="FxLOD"><allKeySceneNodes><item value="key"/></allKeySceneNodes>
                    <priorities><item value="99"/></priorities></component>)",
                  light);
        // link returns the driver that its begin-play callback fills in, so the callback must have
        // run by the time Play returns. Loading beforehand makes that possible.
        warmUp("ray");
        warmUp("twin");
        // link adds its callback between request and Play, as play would start too early. A
        // segment has six indices, and a hidden one is known by a zero as its second index,
        // because the first is zero for segment 0 too. So drawn gives an empty text for an enabled
        // renderer without visible segments, but 'none' for a disabled one. vertices takes indices
        // from zero and adds 1 for Lua's tables.
        run(R"(hand, foe = node('hand'), node('foe', v3(0, 0, 10))
               function link(name, parent)
                   local player, driver = request(name)
                   if parent then player.sceneNode:SetParent(parent, false) end
                   player:AddBeginPlayCallback(function()
                       driver = player.mFx:GetComponent('FxLinkingEffectMan')
                       driver:SetLinkingTransforms(hand.transform, foe.transform)
                       driver:Play()
                   end)
                   player:Play(-1)
                   return driver, player
               end
               function batch() return SceneNode.Find('/FxLinkingEffectDrawCallRoot/Light') end
               function drawn() -- the first vertex of each segment that is drawn
                   if not batch():GetComponent('MeshRenderer').enabled then return 'none' end
                   local indices = meshOf(batch()).triangles
                   for i = 1, #indices, 6 do if indices[i + 1] > 0 then note(indices[i])() end end
                   return notes()
               end
               function vertices(...)
                   local all, some = meshOf(batch()).vertices, {}
                   for i, index in ipairs{...} do some[i] = all[index + 1] end
                   return text(unpack(some))
               end)");
    }

    void expectAfter(int count, const char* segments) {
        frames(count);
        EXPECT_EQ(run("return drawn()"), segments) << "at " << engine.time.time;
    }
};

TEST_F(BeamsTest, OneGrowsFollowsFadesAndIsPlayedAgain) {
    run("driver, player = link('ray')");
    expectAfter(3, "");
    expectAfter(1, "0");
    // Vertices 2 and 6 coincide at 3.7, as the segments that haven't grown yet are folded onto the
    // end of the first.
    check({{"return vertices(0, 1, 2, 6), batch().layer", "0,-1,0 0,1,0 0,-1,3.7 0,-1,3.7, 15"}});
    expectAfter(7, "0 2 4");
    // Lua counts from 1, so uv[7] and uv[8] belong to the last pair, where the tiling of 4 gives
    // 4. colors[3] is vertex 2, which lies at 3.7 of 10, so its alpha is 1 - 0.37 = 0.63.
    check({
        {"local mesh = meshOf(batch()) return text(mesh.uv[7], mesh.uv[8], mesh.colors[3].g, "
         "mesh.colors[3].a, mesh.bounds.size.x)",
         "4,0 4,1 0 0.63 100000000"},
        {"foe.position = v3(-10, 0, 0) driver:Play()", ""},
    });
    EXPECT_TRUE(logged("Play same linking effect again"));
    frame();
    check({{"return vertices(6)", "-10,-1,0"}, {"foe.position = v3(nan, 0, 0)", ""}});
    frame();
    // The mesh read here is still that of the NaN frame, which kept the last valid end. The new
    // position can show only after the next frame.
    check({{"foe.position = v3(0, 0, 10) return vertices(6)", "-10,-1,0"}});
    frame();

    run("driver:Stop(false)"); // and its FxLOD stops it once more
    // It shrinks from the hand's end, so segment 0 goes first.
    expectAfter(3, "2 4");
    run("player:StopPlay()");
    expectAfter(1, "4");
    run("driver:Play()");
    expectAfter(11, "0 2 4");
    // The 8 vertices stay in the mesh while the beam fades. The renderer is turned off some time
    // after the last segment has gone, hence the empty text before 'none'.
    check({{"player:Stop() return meshOf(batch()).vertexCount", "8"}});
    expectAfter(9, "");
    expectAfter(2, "none");

    // The draw call holds the material beyond the template's expiry.
    run("pool():ClearUnusedCache()");
    // These 29 seconds are not enough for the idle draw call to go. The 12 frames after them take
    // it past 30.
    frames(290);
    check({{"return batch():GetComponent('MeshRenderer').sharedMaterial.name", "Light"}});
    frames(12);
    check({{"return batch()", "nil"}});
    EXPECT_TRUE(holdsNothing()) << heldResources();
}

TEST_F(BeamsTest, SeveralShareAMeshAndAllFaceTheCamera) {
    run("first = link('ray') second = link('twin')");
    // Ray has the vertices 0 to 7. The beams of twin follow with 8 to 19 and 20 to 23, so their
    // segments start at 8 to 16 and at 20.
    expectAfter(11, "0 2 4 8 10 12 14 16 20");
    run("first:Stop(true)");
    // Without ray the others move down by 8: 8 becomes 0 and 20 becomes 12.
    expectAfter(1, "0 2 4 6 8 12");
    camera->transform()->setPosition({0, 10, 5});
    camera->transform()->setForward({0, -1, 0});
    frame();
    // Seen from above, the width lies along X instead of Y. Vertices 0 and 10 are at the two ends
    // of the long beam, 12 and 14 at those of the short one.
    check({{"return vertices(0, 10, 12, 14)", "1,0,0 1,0,10 1,0,0 1,0,10"}, {"foe:SetActive(false)", ""}});
    expectAfter(1, "none");
}

TEST_F(BeamsTest, OneWhoseEndIsNowhereWaitsForItAndOneWhoseDrawCallGoesHasStopped) {
    run("FxLinkingEffectMan.SetCurrentCamera(nil) foe.position = v3(0, nan, 0) driver = link('ray')");
    frames(2);
    // The foe gets its place here, but the vertices returned still come from the frames before,
    // when the beam had nowhere to end.
    check({{"foe.position = v3(0, 0, 10) return vertices(0, 7)", "0,0,0 0,0,0"}});
    frame();
    check({{"return vertices(7)", "0,1,10"}, {"SceneNode.DestroyImmediate(batch())", ""}});
    frame();
    // With a fade speed of 0 the whole beam is there after one frame.
    check({{"return batch()", "nil"}, {"driver:SetLinkingFadeSpeed(0) driver:Play()", ""}});
    expectAfter(1, "0 2 4");
    // The message would mean that the driver still counted as playing after its draw call was
    // destroyed.
    EXPECT_FALSE(logged("Play same"));
}

TEST_F(BeamsTest, OneOnANodeThatWasNeverActiveEndsWithItsEffect) {
    warmUp("keyed");
    run("driver, player = link('keyed')");
    frames(12);
    run("player:Stop()");
    expectAfter(12, "none");

    // The effect is stopped in the same chunk, before a frame has passed under the inactive
    // parent.
    run("hidden = node('hidden') hidden:SetActive(false) driver, player = link('ray', hidden) player:Stop()");
    expectAfter(12, "none");
    run("link('ray')");
    expectAfter(4, "0");
    EXPECT_FALSE(logged("Play same linking effect again"));
}

TEST_F(BeamsTest, OneWhoseMaterialWentWithItsBundleLeavesTheDrawCallToTheNext) {
    addBundle("lamp", "<asset class='SceneNode'>" + beam("a", 3) + driver("<item value='a'/>") +
                          "</asset><asset class='Material' as='light' name='Lamplight'/>");
    // The second round loads the bundle again after only 40 frames, far fewer than an idle draw
    // call lasts, so one left by the first round must not get in the way of the new material.
    for (int i = 0; i < 2; ++i) {
        run("lamp = nil id = GameUtil.AsyncLoadManually(path('lamp'), function(_, loaded) lamp = loaded "
            "end)");
        finishLoads();
        run("lamp = lamp:Instantiate() local driver = lamp:GetComponent('FxLinkingEffectMan') "
            "driver:SetLinkingTransforms(hand.transform, foe.transform) driver:Play()");
        frame();
        check({{"local batch = SceneNode.Find('/FxLinkingEffectDrawCallRoot/Lamplight') "
                "return batch:GetComponent('MeshRenderer').sharedMaterial.name",
                "Lamplight"},
               {"lamp:GetComponent('FxLinkingEffectMan'):Stop(false)", ""}});
        frames(12);
        // The instance goes before its bundle is released. Afterwards no held resource may name
        // the lamp, so the draw call must not cling to this material.
        run("SceneNode.DestroyImmediate(lamp) GameUtil.AsyncReleaseManually(id)");
        frames(40);
        EXPECT_EQ(heldResources().find("lamp"), std::string::npos);
    }
}

TEST_F(BeamsTest, ThoseOfASurvivorOutliveTheSceneOfTheFirst) {
    // The first beam starts while cave is the active scene, the second in town. Each has 8
    // vertices, and unloading cave must take neither.
    run("town = SceneManager.GetActiveScene() SceneManager.SetActiveScene(SceneManager.CreateScene('cave')) "
        "link('ray') SceneManager.SetActiveScene(town) link('ray')");
    expectAfter(11, "0 2 4 8 10 12");
    run("SceneManager.UnloadScene(SceneManager.GetSceneByName('cave'))");
    expectAfter(1, "0 2 4 8 10 12");
}

TEST_F(BeamsTest, ARestartAmidLoadsEffectsAndFadesLeavesNothingBehind) {
    addEffect("late", "");
    // This leaves behind what could survive a change of scene: nodes kept by DontDestroyOnLoad, a
    // fading beam, a delayed end, changed static settings and a requested effect. The error
    // callback raises a Lua error if it is ever called.
    run(R"(SceneManager.SetActiveScene(SceneManager.CreateScene('elsewhere'))
           local fading = link('ray')
           local _, player = link('twin')
           player.sceneNode:SetParent(hand, false) player:DelayLifeEnd(0.5)
           SceneNode.DontDestroyOnLoad(hand) SceneNode.DontDestroyOnLoad(batch()) SceneNode.DontDestroyOnLoad(pool().sceneNode)
           fading:Stop(false)
           FxCacheMan.lodLevel, FxLOD.getNormalFromHeightmap, SimpleDecal.getHeightFromHeightmap = 1, true, true
           GameUtil.SetLoadTimeLimit(-1) play('late'):AddBeforeLifeEndCallback(error))");
    frame();
    restart();
    frames(10);
    for (const TypeInfo* type : {&FxCacheMan::Type, &FxLinkingEffectDrawCall::Type, &FxLinkingEffect::Type})
        EXPECT_TRUE(EngineObject::FindObjectsOfType(type).empty()) << type->fullName;
    check({{"player = play('late') return FxCacheMan.lodLevel, FxLOD.getNormalFromHeightmap, "
            "SimpleDecal.getHeightFromHeightmap",
            "10, false, false"}});
    finishLoads();
    check({{"return player.mFx.name, pool().currentFxCost", "late, 18"}});
}

} // namespace
