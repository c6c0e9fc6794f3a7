/*
 * Checks the object component and the small components around it: its Lua table, timers,
 * references, regions, model, head text and quitting. Some tests tell stories through the fixture,
 * others look at C++ state such as static counts, meshes and manager lists that scripts can't see.
 * The common thread is lifetime: what an object was given has to end with it, after a restart, or
 * on quitting, without touching what others own. The last test runs the Lua job beside the
 * rendering of a frame.
 */
#include "engine/rendering/MeshFilter.h"
#include "environment/grass/InteractiveGrass.h"
#include "environment/grass/InteractiveGrassManager.h"
#include "tests/app/objects/ObjectsGame.h"
#include "tests/support/Pairs.h"
#include "world/behaviours/KZAvatarMoveBehavior.h"
#include "world/objects/KZReturnComponent.h"
#include "world/objects/ModelParam.h"

namespace {

using ObjectsTest = ObjectsGame;
using ObjectsThreads = ObjectsGame;

TEST_F(ObjectsTest, EachPropertyReadsBackWhatWasWritten) {
    // Leaves the globals config and enhance behind, which supply values further down.
    run("object(0, 0, 0) dress()");
    EXPECT_EQ(run(eachPair(KZObjectComponent::Type, "object(0, 0, 0)")), "");
    EXPECT_EQ(run(eachPair(KZAvatarMoveBehavior::Type, "add('AvatarMove')")), "");
    EXPECT_EQ(run(eachPair(ModelParam::Type, "node('n'):AddComponent('ModelParam')")), "");
    // The value for MoveSpeedConfig is taken from the dressed model.
    EXPECT_EQ(run(eachPair(KZModelConfig::Type, "node('n'):AddComponent('KZModelConfig')",
                           {.values = "MoveSpeedConfig = config.MoveSpeedConfig"})),
              "");
    EXPECT_EQ(run(eachPair(KZReturnComponent::Type, "node('n'):AddComponent('KZReturnComponent')",
                           {.values = "TargetObj = ship"})),
              "");
    EXPECT_EQ(run(eachPair(AvatarControl::AnimatorMovementEnhance::Type,
                           "node('n'):AddComponent('AnimatorMovementEnhance')",
                           {.values = "TurnBodyNodes = enhance.TurnBodyNodes",
                            .linked = "PassengerMode ForceIsMoving ForbidAutoSetRotation"})),
              "");
    // This limit is static and outlives the test. At 90 degrees a second a frame of 0.1 s turns by
    // 9, the number the four-footed test expects.
    GroundTilt::maxSpeed = 90;
}

TEST_F(ObjectsTest, ItCallsItsTableAndNothingWithoutOne) {
    // OnClick arrives as OnClickEx with kind 0, and a cursor of 7.9 is cut to 7. The style
    // callback comes before the field changes, so it reads 0 while it hears 0 to 2; writing the
    // same style again says nothing, but enabling the object repeats it as 2 to 2. A component
    // without a table still moves and answers with 0 or with no value. A copy starts without the
    // table and the behaviours, and with its own model.
    stories({
        {"object(0, 0, 0) function me:OnClickEx(kind) see(self == me, kind) end function me.GetCursorID() "
         "return 7.9 end "
         "o:OnClick() o:OnClickEx(2) see(o:GetCursorID(), o:GetModelRadius(), o:GetKZObject() == me)",
         "true 0; true 2; 7 0.75 true"},
        {"object(0, 0, 0) function me.OnMoveStyleChange(_, ...) see(o.moveStyle, ...) end o.moveStyle = 0 "
         "o.moveStyle = 2 o.enabled = false o.enabled = true",
         "0 0 2; 2 2 2"},
        {"o = node('bare'):AddComponent('KZObjectComponent') o:OnClick() o.moveStyle = 1 "
         "add('Move'):SetData(v3(1, 0, 0), 99) "
         "wait(1) see(o:GetCursorID(), o:GetLuaKZObjectRef(), select('#', o:GetKZObject()), "
         "o:GetLocalPosThreadSafe())",
         "Move 1; 0 -2 0 1,0,0"},
        {"object(0, 0, 0) dress() add('Fly') GameUtil.AddTimer(body, 0.1, true, hear'timer') "
         "local twin = body:Instantiate():GetComponent('KZObjectComponent') "
         "see(twin:GetKZObject(), twin:GetBehavior(BehaviorType.Fly), twin.hostMoveSync == o.hostMoveSync, "
         "twin:GetAnimationObj() == model) destroy(body) wait(2)",
         "nil nil false false; Fly 2"},
    });
    expectQuietLog();

    // Giving a new reference lets go of the old one, so the registry no longer holds the other
    // table afterwards. A table that is a number, or one that throws on each lookup, must not keep
    // the object after it from getting its distance.
    stories({
        {"object(0, 0, 0) o:InitObjRef(o:GetLuaKZObjectRef(), true) wait(1) see(o:GetKZObject() == me, "
         "o.IsHost) "
         "local registry, other = debug.getregistry(), {} registry[90000] = other o:InitObjRef(90000, true) "
         "see(o:GetKZObject() == other) o:InitObjRef(90001, true) wait(1) see(o:GetKZObject(), "
         "registry[90000] == other)",
         "true true; true; nil false"},
        {"GameUtil.AddKZObjectComponent(5, node('number')) "
         "GameUtil.AddKZObjectComponent(setmetatable({}, {__index = function() error('no such thing') end}), "
         "node('odd')) "
         "object(3, 0, 4) wait(1) see(me.distance)",
         "5"},
        {"GameUtil.AddKZObjectComponent({}, node('mute')) wait(1)", ""},
    });
    expectLogged({"mute has no method SetDistToHost", "LuaError: set ObjRef only once",
                  "attempt to index a number", "no such thing"});
    // The first message runs the node's name, ground, straight into the text. The last two rows
    // expect a message about the second parameter.
    check({
        {"GameUtil.AddTimer(ship, 1, true, print)", "groundhas no KZObjectComponent", error},
        {"GameUtil.AddTimer(body, 1, true)", "AddTimer, cb is wrong", error},
        {"o:AddTimer(1, true, -2, -2)", "AddTimer, cb is wrong", error},
        {"GameUtil.RemoveTimer(ship, 1)", "param 1 has no KZObjectComponent", error},
        {"GameUtil.ClearRegions(ship)", "Lua traceback:", error},
        {"GameUtil.SetKZObjectComponentFourfeet(body, 1)",
         "SetKZObjectComponentFourfeet: param 2 must be boolean"},
        {"GameUtil.SetHudText(body, 'hello')", "SetHudText: param 2 must be HUDTextCfg"},
    });
}

TEST_F(ObjectsTest, TimersEndWithTheirObject) {
    // Taken before the first timer, so the comparison at the end covers only those made here.
    const int before = KZTimerList::total_count();
    // The reset after 0.2 s starts the 0.25 s again, so nothing rings in the next 0.2 s. By 0.6 s
    // after the reset it has rung twice, at 0.25 and 0.5, and then it is removed. In the second
    // story a timer destroys its object while the timers are being run: neither the one it has
    // just added nor the one that was due after it may ring.
    stories({
        {"object(0, 0, 0) local id = GameUtil.AddTimer(body, 0.25, false, hear'tick', 7) wait(2) "
         "GameUtil.ResetTimer(body, id) wait(2) see('later') wait(4) GameUtil.RemoveTimer(body, id) wait(9)",
         "later; tick 7; tick 7"},
        {"object(0, 0, 0) GameUtil.AddTimer(body, 0, true, function() GameUtil.AddTimer(body, 0, false, "
         "hear'added') "
         "destroy(body) end) GameUtil.AddTimer(body, 0, true, hear'second') add('Move') wait(3)",
         "Move 2"},
    });
    EXPECT_EQ(KZTimerList::total_count(), before);
    expectQuietLog();
}

TEST_F(ObjectsTest, AReferenceToANumberIsAParameterButAFreedOneIsNot) {
    // Once a timer that rings once is done, its references are free, and Lua keeps the index of
    // the next free place in a freed one. Such an entry is a number just like the 7 that was
    // passed on purpose, so the type alone can't tell them apart. The freed one has to arrive as
    // nil.
    stories({{R"(local registry = debug.getregistry()
                 object(0, 0, 0)
                 registry[90000], registry[90001], registry[90002] = hear'first', 7, hear'second'
                 o:AddTimer(0, true, 90000, 90001)
                 wait(3)
                 local freed = type(registry[90000]) == 'number' and 90000 or 90001
                 see(type(registry[freed])) -- it leads to the next free place
                 o:AddTimer(0, true, 90002, freed)
                 wait(2))",
              "first 7; number; second nil"}});
    expectQuietLog();
}

TEST_F(ObjectsTest, ANumberThatTheHostOwnsIsNeverTakenOver) {
    // The second object and a timer borrow the first one's table by its number, and neither may
    // free it. The second timer uses one number as both function and parameter. The entries 1 to 4
    // belong to the bridge and must still be tables after both objects are gone. Freeing a place
    // twice would close the chain of free places into a ring; the walk stops at a place it has
    // passed, and a nil at the end proves there was no ring.
    stories({{R"(local registry = debug.getregistry()
                 object(0, 0, 0)
                 local first, firstBody, firstTable = o, body, me
                 object(0, 0, 0)
                 o:InitObjRef(first:GetLuaKZObjectRef(), false)
                 registry[90000] = function(parameter) see(parameter == firstTable) end
                 o:AddTimer(0, true, 90000, first:GetLuaKZObjectRef())
                 o:AddTimer(0, true, 90000, 90000)
                 wait(2)
                 see(first:GetKZObject() == firstTable, o:GetKZObject() == firstTable)
                 for oneOfTheBridge = 1, 4 do o:InitObjRef(oneOfTheBridge, false) end
                 destroy(body) destroy(firstBody)
                 wait(2)
                 see(type(registry[1]), type(registry[2]), type(registry[3]), type(registry[4]))
                 local passed, place = {}, registry[0] -- the chain of free places
                 while place and not passed[place] do passed[place], place = true, registry[place] end
                 see(place))",
              "true; false; true true; table table table table; nil"}});
    expectLogged({"LuaError: set ObjRef only once"});
}

TEST_F(ObjectsTest, OneThatOutlivesARestartMovesOnAndCallsNothing) {
    // The Turn has no data and ends in the next frame, so its callback restarts the game while the
    // timer and the other behaviours are still running.
    run(R"(object(0, 0, 0) SceneNode.DontDestroyOnLoad(body) body.name = 'survivor'
           GameUtil.AddTimer(body, 0.1, false, hear'timer') add('Move'):SetData(v3(90, 0, 0), 1)
           object(0, 0, 0, true) add('Fly'):SetData(v3(0, 90, 0), 1) add('Turn', GameUtil.RestartGame)
           GameUtil.EnableHudText(false) KZObjectMoveSync.syncInterval = 9 isOld = true)");
    frame();
    playUntilStarted();
    // Stops the test here if the old Lua state is still there, since the rest would prove nothing.
    ASSERT_EQ(run("return isOld"), "nil");
    EXPECT_FALSE(logged("LuaError") || logged("Exception")) << testing::PrintToString(log);
    // The new Lua state knows neither the helpers nor the hero, so the script has to run again.
    prepare();
    // Ten frames at speed 1 make 1 unit: the Move goes on without its callback. The two settings
    // changed before the restart are back at true and 0.4.
    stories({{"body = SceneNode.Find('survivor') o = body:GetComponent('KZObjectComponent') local x = "
              "body.position.x "
              "wait(10) see(body.position.x - x, o:GetKZObject(), KZObjectComponent.EnableHudText, "
              "KZObjectMoveSync.syncInterval) destroy(body)",
              "1 nil true 0.4"}});
    expectQuietLog();
}

TEST_F(ObjectsTest, TheHostWalksThroughRegionsAndOthersHearTheirDistance) {
    // The watcher is 7 higher and still hears 3, so height doesn't count. Distances are sent at
    // intervals, which is why it still hears 3 while the host is already on its way. At 0,0,4 the
    // distance is 5, from 3 and 4, and the host isn't told one of its own. With the host's place
    // overridden to 4,0,0 it becomes 1. Once the regions are cleared, no report of leaving
    // follows.
    stories({
        {"object(3, 7, 0) local watcher = me object(0, 0, 0, true) "
         "GameUtil.AddRegion(body, 5, -1, 1, 1, 3) o:AddRegion(6, -1, 2, 1, 4) add('Move'):SetData(v3(0, 0, "
         "4), 3) "
         "wait(1) see(watcher.distance) wait(5, 0.09) see(watcher.distance) wait(20) see(watcher.distance, "
         "me.distance) "
         "KZObjectComponent.OverrideHostPos(true, v3(4, 0, 0)) wait(6) see(watcher.distance)",
         "3; region 5; 3; region 6; Move 1; region -1; 5 nil; 1"},
        {"body.position = v3(0, 0, 2) wait(1) GameUtil.ClearRegions(body) wait(2)", "region 5"},
    });
    expectQuietLog();
}

TEST_F(ObjectsTest, ItBendsTheGrassWhileItsMoverIsOn) {
    using namespace OmbraEngine;
    SceneNode& lawn = *SceneNode::Create("lawn"); // 10 by 10 blades, of 8 vertices each
    MeshFilter& filter = *lawn.AddComponent<MeshFilter>();
    filter.sharedMesh = make<Mesh>();
    filter.sharedMesh->setVertices(std::vector<Vector3>(800));
    // A negative x marks a blade that nothing has touched.
    filter.sharedMesh->secondCoordinates.assign(800, {-1, -1, 0, 0});
    lawn.AddComponent<InteractiveGrass>();
    // Resets the blades first, so each count covers one walk. The walk of 2 units at speed 2 takes
    // ten frames, and the remaining ones let the grass react. The object made in the first call is
    // used again in the later ones.
    const auto bentByWalk = [&](const std::string& before) {
        filter.sharedMesh->secondCoordinates.assign(800, {-1, -1, 0, 0});
        EXPECT_EQ(tell(before + " body.position = v3(1, 0, 0) add('Move'):SetData(v3(1, 0, 2), 2) wait(25)"),
                  "Move 1");
        return std::ranges::count_if(filter.sharedMesh->secondCoordinates,
                                     [](Vector4 tip) { return tip.x >= 0; });
    };
    // Asking for the mover's settings must not switch it on.
    EXPECT_EQ(bentByWalk("object(1, 0, 0, true):GetInteractiveGrassMove().shakeAmount = 2"), 0);
    EXPECT_GT(bentByWalk("o:EnableInteractiveGrassMove()"), 0);
    EXPECT_EQ(bentByWalk("o:DisableInteractiveGrassMove()"), 0);
    // The copy answers with 1, not the 2 of its model, so it has settings of its own.
    check({{"o:EnableInteractiveGrassMove() mover = o:GetInteractiveGrassMove() "
            "return mover.shakeAmount, "
            "body:Instantiate():GetComponent('KZObjectComponent'):GetInteractiveGrassMove().shakeAmount",
            "2, 1"}});
    // Still one after the copy was made: the copy hasn't registered a mover.
    EXPECT_EQ(InteractiveGrassManager::moveObjects().size(), 1u);
    run("destroy(body)");
    // A mover left in the list would point to a destroyed node.
    EXPECT_TRUE(InteractiveGrassManager::moveObjects().empty());
}

TEST_F(ObjectsTest, ATextHangsOverItsHead) {
    run(R"(GUIRoot.Init() KZPateTextComponent.set_hudRoot(GUIRoot.GetZARNRootObj().transform)
           function say()
               local item = HUDTextItem.HUDTextItem()
               item.text, item.liftTime = 'ouch', 1
               GameUtil.SetHudText(body, item)
               pate = body:GetComponent('KZPateTextComponent')
           end)");
    // With texts off, no component is made, and holding the text's place does nothing. The height
    // of 2.5 comes from the model's name node and doubles with the model's scale. When that node
    // is gone, the last height is kept instead of falling to 0.
    stories({
        {"object(1, 0, 1, true) dress() GameUtil.EnableHudText(false) say() see(pate) o:HoldHudOnCurPos()",
         "nil"},
        {"GameUtil.EnableHudText(true) say() see(pate.delatPos, pate.objRadius, pate.isHost, "
         "GUIRoot.GetZARNRootObj().transform:Find('HUDText2').childCount)",
         "0,2.5,0 0.75 true 1"},
        {"model.transform.localScale = v3(2, 2, 2) o:SetAnimationObj(model) see(pate.delatPos)", "0,5,0"},
        {"destroy(model.transform:Find('name').sceneNode) o:SetAnimationObj(model) see(pate.delatPos)",
         "0,5,0"},
    });
}

TEST_F(ObjectsTest, AFourFootedBodyTiltsNoFasterThanItMay) {
    // The pitch is the angle whose sine is the height of the direction. The direction is adjusted
    // after the wait, so each pass compares one frame with the one before.
    run(R"(function tilt(frames) -- where its nose ends, and the largest turn in a frame
               local function pitch() return math.deg(math.asin(ahead().y)) end
               local most = 0
               for _ = 1, frames do
                   local before = pitch()
                   wait(1)
                   o:AdjustDirectionBySupportPlane()
                   most = math.max(most, math.abs(pitch() - before))
               end
               see(pitch(), most)
           end)");
    // Until it is made four-footed, it stays level on the slope. Then it tilts by 9, 18 and 27
    // degrees and stops at the slope's 30. At x 500 there is no ground, and it levels out at the
    // same pace: 30 - 18 = 12, then 3, then 0.
    stories({
        {"object(20, 2 * math.tan(math.rad(30)), 2) tilt(3)", "0 0"},
        {"GameUtil.SetKZObjectComponentFourfeet(body, true) tilt(40)", "30 9"},
        {"body.position = v3(500, 0, 0) tilt(2) tilt(2)", "12 9; 0 9"},
    });
}

TEST_F(ObjectsTest, AModelChoosesItsGaitAndTurnsItsBody) {
    run(R"(object(0, 0, 0) dress()
           function gaits(...)
               local all = {}
               for i, speed in ipairs{...} do config:SetupAnimationSpeed(speed) all[i] = gait() end
               see(unpack(all))
           end
           function pose()
               see(enhance:GetCurrentAngle(), model.transform:Find('Bip01/spine').localEulerAngles.y,
                   animator:GetLayerWeight(2), animator:GetLayerWeight(3), enhance.enabled)
           end)");
    // The gait changes at the geometric mean of neighbouring speeds: between 2 and 4 at 2.83,
    // between 4 and 8 at 5.66, so 5.6 still runs and 5.7 sprints. A body scaled by 2 halves the
    // speed first: 11 counts as 5.5. The spine turns back by a third of the body's angle: 344 is
    // -16 at 48 degrees, 300 is -60 at 180. Switching the function off straightens the pose in one
    // frame, and the component switches itself off in the next.
    stories({
        {"gaits(2.5, 3, 5.6, 5.7, -1, 0.0005)", "1 2 2 3 -1 0"},
        {"body.transform.localScale = v3(2, 2, 2) gaits(5, 11, 12) config.MoveSpeedConfig = nil gaits(1, 0)",
         "1 2 3; 3 0"},
        {"wait(1) pose()", "0 0 0 1 false"},
        // No clip sets the spine, and still it doesn't spin.
        {"enhance:Enable() enhance:SetDestFaceDir(v3(1, 0, 0), false) animator:SetFloat('speed', 1) wait(1) "
         "pose() "
         "wait(9) pose()",
         "48 344 0.5 1 true; 90 330 1 1 true"},
        {"enhance:SetDestFaceDir(v3(0, 0, -1), true) wait(9) pose() enhance.WholeBodyAnimation = true "
         "wait(1) pose()",
         "180 300 1 1 true; 180 300 0 0 true"},
        {"enhance.FunctionEnabled = false wait(1) pose() wait(1) pose() see(model.transform.forward)",
         "0 0 0 0 true; 0 0 0 1 false; 0,0,1"},
    });
    expectQuietLog();

    // The missing tail is left out, so two bones remain, and the name found is the one under
    // Bip01. A root that isn't found leaves the earlier bones in place.
    stories(
        {{"local skin = model:AddComponent('SkinnedMeshRenderer') "
          "GameUtil.SetSkinRenderBones(skin, model, 'Bip01', {'spine', 'tail', 'name'}) "
          "GameUtil.SetSkinRenderBones(skin, model, 'Bip02', {}) "
          "see(#skin.bones, skin.bones[1].name, skin.bones[2].parent.name) "
          "local twin = model:Instantiate() GameUtil.SetSkinRenderBones(skin, twin, 'Bip01', {'spine'}) "
          "see(skin.bones[1] == twin.transform:Find('Bip01/spine')) config.WarnDestroy = true destroy(body)",
          "2 spine Bip01; true"}});
    expectLogged({"LuaError:root_bone 'Bip02' not found on: ", "KZModel destroyed unexpectly: "});
}

TEST_F(ObjectsTest, SmallComponentsAlignNodesAndPressButtons) {
    addEffect("small", R"(
        <child name="sign"><component class="RotateToDirection" alignType="1" target="goal"/></child>
        <child name="vane"><component class="RotateToDirection" direction="0 1 -1" onlyYAxis="0"/></child>
        <child name="shadow"><component class="YawCanceler"/></child>
        <child name="goal"><component class="Transform" as="goal" localPosition="3 9 0"/></child>
        <child name="window">
          <component class="KZReturnComponent" nType="2" TargetObjName="back"/>
          <child name="frame"><child name="back"><component class="Button"/></child></child>
          <child name="back"><component class="CooldownButton"/></child>
        </child>)");
    run("GameUtil.AsyncLoadManually(path('small'), function(_, loaded) small = loaded:Instantiate() end) "
        "function of(name) return small.transform:Find(name) end");
    finishLoads();
    // The sign drops the height of its goal, so a goal straight above gives no direction and it
    // keeps the old one. The name back fits two nodes; the one deeper inside frame is found first.
    // Two dots lead to the parent, which has no button, so the click does nothing. The search by
    // panel finds its target only once the window hangs under the GUI root.
    stories({
        {"see(of'sign'.forward, of'vane'.forward) of'goal'.position = v3(0, 9, 0) wait(1) "
         "see(of'sign'.forward)",
         "1,0,0 0,0.71,-0.71; 1,0,0"},
        {"of'shadow'.localEulerAngles = v3(0, 70, 0) wait(1) see(of'shadow'.forward)", "0,0,1"},
        {"back = of'window':GetComponent('KZReturnComponent') "
         "local deep, near = of'window/frame/back':GetComponent('Button'), "
         "of'window/back':GetComponent('CooldownButton') "
         "deep:AddOmbraEventListener(deep.onClick, function() see('deep') end) "
         "near:AddOmbraEventListener(near.onClick, function() see('near') end) "
         "back:InvokeClick() back.TargetObj = near.sceneNode back:InvokeClick()",
         "deep; near"},
        {"back.TargetObj, back.TargetObjName = nil, '..' back:FindTargetObj() see(back.TargetObj == small) "
         "back:InvokeClick()",
         "true"},
        {"back.TargetObj, back.nType, back.TargetPanelName, back.TargetObjName = nil, 3, 'window', 'frame' "
         "back:FindTargetObj() see(back.TargetObj) GUIRoot.Init() small:SetParent(GUIRoot.GetZARNRootObj(), "
         "false) "
         "back:FindTargetObj() see(back.TargetObj.name)",
         "nil; frame"},
    });
}

TEST_F(ObjectsTest, QuittingEndsACharacterAndItsEffectWithoutAWord) {
    warmUp("hero");
    // The print callbacks would leave lines in the log if they were called while quitting.
    run("object(0, 0, 0) dress() add('Move', print):SetData(v3(9, 0, 0), 1) "
        "GameUtil.AddTimer(body, 0, false, function() seen = true end) "
        "effect = play('hero') effect:AddBeforeLifeEndCallback(print) "
        "function OnApplicationQuit() print 'quits' GameUtil.StopGame() end");
    frames(2);
    // Makes sure that the timer has run and the effect is still playing, so there is something to
    // end.
    EXPECT_EQ(run("return seen, effect:IsPlaying()"), "true, true");
    log.clear();
    engine.Quit();
    frames(2);
    // Comparing the whole log proves that neither callback came, and that nothing used Lua after
    // it was closed.
    EXPECT_EQ(log, (std::vector<std::string>{"LUA: quits", "lua_close"}));
    EXPECT_TRUE(OmbraEngine::EngineObject::FindObjectsOfTypeAll(&KZObjectComponent::Type).empty());
}

TEST_F(ObjectsThreads, TheJobReadsWhereAThousandStandWhileTheFrameIsRendered) {
    ThreadJobForLua::Init(false);
    // Each body walks 1 unit along x in a frame of 0.1 s, so a thousand of them add 1000 to the
    // sum. The object made in LateTickGame must already give the job its 7, without having had an
    // update.
    run(R"(all, sums = {}, {}
           for i = 1, 1000 do
               all[i] = object(0, 0, i)
               add('Move'):SetData(v3(100, 0, i), 10)
               add('Turn'):SetData(v3(1, 0, 0), 1)
           end
           function LateTickGame() object(7, 0, 0) ThreadJobForLua.SetHasPendingJob() end
           function DoThreadJob()
               local sum = 0
               for _, one in ipairs(all) do
                   sum = sum + one:expand_GetLocalPosThreadSafe()
                   one:expand_GetLocalForwardThreadSafe()
               end
               see(sum, o:GetLocalPosThreadSafe().x) -- the new one hasn't had an update yet
           end)");
    // Collected before the frames run, so the objects that LateTickGame adds are not among them.
    const auto bodies = OmbraEngine::EngineObject::FindObjectsOfType(&KZObjectComponent::Type);
    const auto rendering = engine.rendering.add([&] { // so a job that looked at the nodes would be found out
        for (OmbraEngine::EngineObject* object : bodies) {
            OmbraEngine::Transform& body = *as<KZObjectComponent>(object)->transform();
            // Writes back the same values: the nodes stay where they are, but a read from the
            // job's thread would collide with the write.
            body.SetPositionAndRotation(body.position(), body.rotation());
        }
    });
    frames(3);
    // The callback holds references to local variables, so it is removed before they go out of
    // scope.
    engine.rendering.remove(rendering);
    EXPECT_EQ(run("return heard()"), "1000 7; 2000 7; 3000 7");
    ThreadJobForLua::Destroy();
}

} // namespace
