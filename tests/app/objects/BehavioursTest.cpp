/*
 * Plays short Lua scripts against the fixture's ground, water, wall and ship and compares the text
 * they report with the expected text. A script makes an object, adds a behaviour, gives it data
 * and lets frames pass. The end callbacks write into the same list as the script's own reports, so
 * the order of events is checked along with positions, gait and style. In these reports state 1 is
 * a behaviour that ended by itself, 0 one removed or replaced, and 2 one whose object was cleared
 * or destroyed.
 */
#include "tests/app/objects/ObjectsGame.h"
#include "world/objects/KZBehavior.h"

namespace {

using BehavioursTest = ObjectsGame;

TEST_F(BehavioursTest, EachKindEndsWhereItShould) {
    // A wait without seconds steps frames of 0.1 s. The first Move covers 2 * 0.1 * 4 = 0.8 in two
    // frames and needs 0.5 s for its 2 units. The Turn makes 45 degrees in five frames at 90 a
    // second, hence 0.71,0,0.71; the 5 in its height doesn't count. The SkillJump on the deck
    // peaks 2 above its start after 0.5 s and lands on the deck, not at the given 0.8. A SkillMove
    // whose place is changed after 0.25 s spends the remaining 0.75 s on the new way, so it is
    // halfway at z 1.5.
    stories({
        {"object(0, 0, 0) add('Move'):SetData(v3(0, 0, 2), 4) wait(2) see(body.position) wait(4) "
         "see(body.position)",
         "0,0,0.8; Move 1; 0,0,2"},
        // It takes the ground under itself, whatever the reference, and in the end the destination's height.
        {"object(20, 0, 0) add('Move'):SetData(v3(20, 0, 4), 2, true, ship) wait(10) see(body.position) "
         "wait(11) "
         "see(body.position)",
         "20,1.15,2; Move 1; 20,0,4"},
        {"object(1, 2, 3) add('Move'):SetData(v3(nan, 0, 0), 1) add('SkillMove'):ChangeTargetPos(v3()) "
         "add('SkillJump'):SetData(v3(), 1, 1, 1) add('Turn') wait(1) see(body.position, ahead())",
         "Move 1; SkillMove 1; SkillJump 1; Turn 1; 1,2,3 0,0,1"},
        {"object(0, 0, 0, false, ship) add('Turn'):SetData(v3(1, 5, 0), 90) wait(5) see(ahead()) wait(6) "
         "see(ahead(), body.transform.forward) o:SetDirection(v3()) o:SetLocalForward(v3()) see(ahead())",
         "0.71,0,0.71; Turn 1; 1,0,0 0,0,-1; 1,0,0"},
        {"object(0, 0, 0) dress() add('Fly'):SetData(v3(0, 3, 4), 6) wait(5) see(body.position, gait()) "
         "wait(5) "
         "see(body.position, enhance.FunctionEnabled)",
         "style 0 1; 0,1.8,2.4 3 false; Fly 1; 0,3,4 true"},
        {"object(-7.2, 1, 0) add('Fly'):SetData(v3(-20, 1, 0), 5) wait(3) see(body.position)",
         "style 0 1; Fly 1; -8.2,1,0"},
        {"object(48.1, 0, 0).SwimHeight = 0.5 add('AutoMove'):SetData(v3(53, 9, 0), 4) dress() wait(13) "
         "see(body.position, gait())",
         "style 0 2; AutoMove 1; 53,-0.5,0 2 true"},
        {"object(-7.1, 0, 0) add('AutoMove'):SetData(v3(-20, 0, 0), 4) wait(30) see(body.position) "
         "o:RemoveBehavior(BehaviorType.AutoMove) o:RemoveBehavior(BehaviorType.AutoMove)",
         "-8.3,0,0; AutoMove 0"},
        {"object(0, 0.5, 0, false, ship) add('SkillJump'):SetData(v3(2, 0.8, 0), 1, 0.5, 2) wait(2, 0.125) "
         "see(body.localPosition) wait(2, 0.125) see(body.localPosition) wait(6, 0.125) "
         "see(body.localPosition)",
         "0.5,2,0; 1,2.5,0; SkillJump 1; 2,0.5,0"},
        {"object(0, 0, 0) local jump = add('SkillJump') jump:SetData(v3(2, 0, 0), 1, 0.5, 2) "
         "jump:ChangeTargetPos(v3(20, 1, 2)) wait(4, 0.125) see(body.position) wait(6, 0.125) "
         "see(body.position)",
         "1,2,0; SkillJump 1; 20,1.15,2"},
        // The place is higher than the leap.
        {"object(20, 0, 0) add('SkillJump'):SetData(v3(20, 2.31, 4), 0.4, 0.8, 1) wait(5) see(body.position)",
         "SkillJump 1; 20,2.31,4"},
        {"object(0, 0, 0) dress() local move = add('SkillMove') move:SetData(v3(4, 0.5, 0), 1, true) wait(2, "
         "0.125) "
         "see(body.position, gait()) move:ChangeTargetPos(v3(1, 0, 3)) wait(3, 0.125) see(body.position) "
         "wait(3, 0.125) see(body.position, gait())",
         "1,0,0 2 true; 1,0,1.5; SkillMove 1; 1,0,3 0 false"},
        {"object(0, 0, 0) dress() local move = add('SkillMove') move:SetData(v3(4, 0, 0), 0.14, false) "
         "wait(1) "
         "move:ChangeTargetPos(v3(0, 0, 5)) see(body.position, gait()) wait(1, 0.01)",
         "0,0,5 0 false; SkillMove 1"},
    });
    expectQuietLog();
}

// A walk can't just add up its steps: far out each is rounded, and a ship sails on below it.
TEST_F(BehavioursTest, WalksEndWithoutALeapOnALargeMapAndOnASailingShip) {
    // At 60 frames a second a step is under 0.017, so a limit of 0.03 leaves room for the ship's
    // 0.005 but not for a jump at the end. Near 8000 a 32-bit float moves in steps of 1/2048: an x
    // step of 0.0153 would be rounded down, and adding up 457 of them would fall about 0.08 short.
    // The loop gives up after 480 frames, so a walk that never ends fails instead of hanging.
    run(R"(
        node('land', v3(8000, -1, 8000)):AddComponent('BoxCollider').size = v3(40, 2, 40)
        function stroll(kind, x, y, z, ...) -- at a speed of 1
            local from, hasEnded, frame, longest = body.position, false, 0, 0
            local place = v3(from.x + x, from.y + y, from.z + z)
            add(kind, function() hasEnded = true end):SetData(place, 1, ...)
            while not hasEnded and frame < 480 do
                local last = body.position
                ship.position = v3(ship.position.x + 0.005, 10, 0)
                wait(1, 1 / 60)
                local now = body.position
                frame, longest = frame + 1, math.max(longest, math.abs(now.x - last.x), math.abs(now.z - last.z))
            end
            local now = body.position
            see(hasEnded, longest < 0.03, now.x - place.x, now.y - from.y, now.z - place.z)
        end)");
    // The place is taken in world space before the start. In the ship's 216 frames the deck sails
    // 1.08 along x, and the walker must still end on the first place, not on one that was carried
    // along. The walk to -2 shows that a Move on the ground takes the destination's height at its
    // end.
    stories({
        {"object(8000, 0, 8000) stroll('AutoMove', 7, 0, 3)", "true true 0 0 0"},
        {"object(8000, 0, 8000) stroll('Move', 7, 0, 3)", "true true 0 0 0"},
        {"object(8000, 0, 8000) stroll('Move', 7, -2, 3, true)", "true true 0 -2 0"},
        {"object(0, 0.5, 0, false, ship) stroll('AutoMove', 2, 0, 3)", "true true 0 0 0"},
        {"object(0, 0.5, 0, false, ship) stroll('Move', 2, 0, 3)", "true true 0 0 0"},
    });
    expectQuietLog();
}

TEST_F(BehavioursTest, AWalkerKeepsToItsHillsideInAHitch) {
    // At speed 8 a frame of 0.3 s covers 2.4, a fall or rise of 1.39 on this slope, and the walker
    // has to be on the surface again after each. The slope is 4 wide, so the second walker leaves
    // it in its first frame and keeps its height. The last one's speed counts along the straight
    // line to its place, 8.02 long and falling by 0.58: 4.8 of it gives 4.79 in z, so 5.79, where
    // the ground is at 3.34.
    stories({
        {"object(20, 4.62, 8) add('AutoMove'):SetData(v3(20, 0, 1), 8) wait(3, 0.3) see(body.position)",
         "AutoMove 1; 20,0.58,1"},
        {"object(20, 4.62, 8) add('AutoMove'):SetData(v3(10, 0, 8), 8) wait(2, 0.3) see(body.position)",
         "style 0 3; 15.2,4.62,8"}, // over its side
        {"object(20, 0.58, 1) add('Move'):SetData(v3(20, 0, 9), 8, true) wait(2, 0.3) see(body.position)",
         "20,3.34,5.79"},
    });
    expectQuietLog();
}

TEST_F(BehavioursTest, WhoMovesAtNoSpeedStandsOnALift) {
    // The body isn't a child of the ship, so only a search for the ground can carry it up. The
    // deck rises from 10.5 to 10.8, and the Move has to follow although its step has no length.
    stories({{"object(200, 10.5, 0) add('Move'):SetData(v3(205, 10.5, 0), 0, true) wait(1) "
              "ship.position = v3(200, 10.3, 0) wait(1) see(body.position)",
              "200,10.8,0"}});
    expectQuietLog();
}

TEST_F(BehavioursTest, SwimmersTakeOffAndLand) {
    // A swimmer rests 1 below the surface: at -1 in the pond, at 2 in the lake whose surface is at
    // 3. That is why the flight to height 0 over the pond still ends at -1, in style 2. The
    // slope's flight is 8 long and takes 240 frames at speed 2; its missing style report proves
    // that rounding never lifts it off. At z 4 the ground is at 2.31, so a place at height 2 can't
    // be reached exactly.
    stories({
        {"object(60, -1, 0) add('Fly'):SetData(v3(60, 1, 0), 5) wait(5) see(body.position) "
         "add('Fly'):SetData(v3(62, -1, 0), 5) wait(7) see(body.position)",
         "style 0 1; Fly 1; 60,1,0; style 1 2; Fly 1; 62,-1,0"},
        // A flight over the pond may touch the water just before its end.
        {"object(60, -1, 0).moveStyle = 2 add('Fly'):SetData(v3(62, 0, 0), 5) wait(5) see(body.position)",
         "style 0 2; Fly 1; 62,-1,0"},
        {"object(60, -1, 0).moveStyle = 2 add('Fly'):SetData(v3(48, 0, 0), 5) wait(25) see(body.position)",
         "style 0 2; style 2 1; style 1 0; Fly 1; 48,0,0"}, // ashore
        // Up an even slope it stays on the ground, whatever is rounded.
        {"object(20, 0, 0) add('Fly'):SetData(v3(20, 4, 6.9282), 2) wait(245, 1 / 60) see(body.position)",
         "Fly 1; 20,4,6.93"},
        // A place just below the ground is reached on it.
        {"object(20, 5, 8) add('Fly'):SetData(v3(20, 2, 4), 6) wait(90, 1 / 60) "
         "see(body.position.y > 2.3, math.abs(body.position.z - 4) < 0.1)",
         "style 0 1; style 1 0; Fly 1; true true"},
        // It swims as deep as a step may be high.
        {"local lake = SceneNode.CreatePrimitive(PrimitiveType.Plane) "
         "lake.layer, lake.position = LayerDef.Water, v3(0, 3, 0) "
         "object(-3, 2, 0) add('AutoMove'):SetData(v3(3, 0, 0), 5) wait(13) see(body.position)",
         "style 0 2; AutoMove 1; 3,2,0"},
    });
    expectQuietLog();
}

// A script that hears of a skill after a stall begins it in that same long frame.
TEST_F(BehavioursTest, SkillsDontCarryPastTheirPlaceAfterAStall) {
    // The timer adds the skill inside the 0.3 s frame, which could hand the skill time from before
    // it began. The largest x is kept because the last position alone would hide an overshoot that
    // was corrected later.
    run(R"(
        function farthest(kind, ...)
            local place, data, x = v3(3, 0, 0), {...}, 0
            object(0, 0, 0)
            GameUtil.AddGlobalTimer(0, true, function() add(kind):SetData(place, unpack(data)) end)
            for frame = 1, 12 do
                wait(1, frame == 1 and 0.3 or 0.1)
                x = math.max(x, body.position.x)
            end
            see(x, body.position)
        end)");
    stories({
        {"farthest('SkillMove', 0.5, false)", "SkillMove 1; 3 3,0,0"},
        {"farthest('SkillJump', 0.8, 0.125, 2)", "SkillJump 1; 3 3,0,0"},
    });
    expectQuietLog();
}

TEST_F(BehavioursTest, CallbacksMayDoAnythingAndEachHearsOnce) {
    // A replaced behaviour hears of it while the new one is being added, so what it adds itself
    // wins: c stays and b ends with 0. In the same way a Turn added during ClearAllBehavior
    // survives the clearing. A callback that clears the object isn't called a second time, and a
    // behaviour added to a dying object is already invalid. When a style callback replaces Fly in
    // the middle of its tick, the old Fly must not write its step any more, so the body stays at
    // 0,0,0.
    stories({
        {"object(0, 0, 0) local a = add('Move', function(state) see('a', state) c = add('Move', hear'c') "
         "end) "
         "local b = add('Move', hear'b') see(o:GetBehavior(BehaviorType.Move) == c, a.IsValid, b.IsValid) "
         "wait(1)",
         "a 0; b 0; true false false; c 1"},
        {"object(0, 0, 0) add('Fly', function(state) see('Fly', state) add('Turn') end) add('Turn') "
         "o:ClearAllBehavior() see('cleared') wait(1)",
         "Fly 2; Turn 2; cleared; Turn 1"},
        {"object(0, 0, 0) add('Move', function() add('Turn') add('Move') end) wait(1) see('next') wait(1)",
         "Turn 1; next; Move 1"},
        {"object(0, 0, 0) add('Move', function() o:ClearAllBehavior() end) add('Turn') wait(2)", "Turn 2"},
        {"object(0, 0, 0) add('Move', function() destroy(body) end) "
         "add('Turn', function(state) see('Turn', state, add('Fly').IsValid) end) wait(2)",
         "Turn 2 false"},
        {"object(0, 0, 0) body:SetActive(false) local sleeper = node('sleeper') sleeper:SetActive(false) "
         "o = GameUtil.AddKZObjectComponent(me, sleeper) add('Move') destroy(sleeper)",
         "Move 2"},
        // What a script has kept steers nothing.
        {"object(0, 0, 0) local old = add('Move') wait(1) old.IsValid, old.KZObj = true, o "
         "old:SetData(v3(5, 0, 0), 99) old:Tick(1) see(old.IsValid, old.KZObj, body.position, add('Move') == "
         "old) "
         "o:GetBehavior(BehaviorType.Move).IsValid = false wait(1)",
         "Move 1; false nil 0,0,0 false"},
        // Scripts are also called in the middle of a tick.
        {"object(0, 0, 0) add('Fly'):SetData(v3(0, 9, 0), 5) function me.OnMoveStyleChange() destroy(body) "
         "end wait(2)",
         "Fly 2"},
        {"object(0, 0, 0) add('Fly'):SetData(v3(0, 9, 0), 5) function me.OnMoveStyleChange() add('Fly', "
         "hear'new') "
         "me.OnMoveStyleChange = function() end end wait(1) see(body.position) destroy(body)",
         "Fly 0; 0,0,0; new 2"},
        {"object(0, 0, 0) local b = add('AvatarMove') b:OnMove(v3(), 4, 0, 10, 1, 0) b:OnMove(v3(9, 0, 0), "
         "64, 0, 10, 1, 0) "
         "function me.OnJumpingChange(_, on) see(on) if on then destroy(body) end end wait(4)",
         "true; false; AvatarMove 2"},
    });
    expectQuietLog();

    // A number, the invalid kind and an unknown kind give nil and a log line each. A callback that
    // can't be called costs an error in the log, but the Turn beside it still ends in that frame.
    stories({{"object(0, 0, 0) see(o:AddBehavior(7), o:AddBehavior(BehaviorType.Invalid), o:AddBehavior(12)) "
              "add('Move', 5) add('Turn') "
              "wait(1) see(table.concat(ReflectionUtils.GetEnumValues('BehaviorType'), ' '))",
              "nil nil nil; Turn 1; 0 1 2 3 4 5 6 7 -1"}});
    expectLogged({"bad behaviorType: NumType", "bad behaviorType: Invalid", "bad behaviorType: 12",
                  "attempt to call"});
}

TEST_F(BehavioursTest, OneThatFailsInEveryFrameStopsNothingElse) {
    // Uses the kind Fly as its slot and throws from its tick, before it can report an end, so it
    // stays and fails again in the next frame.
    struct Failing : KZBehavior {
        Failing() : KZBehavior(BehaviorType::Fly) {}
        bool Tick(float) override { throw InvalidOperationException("broken wing"); }
    };
    run("object(3, 0, 4)");
    // Added from C++, since a script can only ask for a kind and not supply its own class.
    OmbraEngine::SceneNode::Find("body")->GetComponent<KZObjectComponent>()->AddBehavior(make<Failing>());
    // The distance 5 comes from 3 and 4 to the origin. It shows that the object's remaining work
    // goes on after the exception, not just the other behaviour.
    stories({{"add('Turn') wait(1) see(me.distance)", "Turn 1; 5"}});
    expectLogged({"broken wing"});
}

// Flags: 1 start, 4 jump, 16 landing, 64 stop, 128 walk, 2048 with a face direction.
TEST_F(BehavioursTest, PlaybackSpendsTheTimeOfAFrame) {
    // Moves keep the current local height, so on the deck they stay at 0.5. The duration is in
    // milliseconds, while wait takes seconds.
    run(R"(function other(parent)
               object(0, parent and 0.5 or 0, 0, false, parent)
               b = add('AvatarMove')
               b.JumpSpeed, b.Gravity, b.TurnSpeed = 6, 20, 720
           end
           function move(x, z, flags, ms, face) b:OnMove(v3(x, body.localPosition.y, z), flags, 0, ms, 4, face or 0) end
           function at() see(body.localPosition) end)");
    // The queue holds back at first: with 500 ms waiting, four frames of 0.125 s pass without a
    // step and the fifth makes a quarter of the way, 0.25. Time left over from one move goes to
    // the next: 50 ms finish the move of 30 ms and spend 20 on the one of 40, half of its 4 units,
    // so z is 2. The move that faces away from its direction walks with a gait of -1.
    // KZSubObjectMove switches itself off after a stop and is woken by the next move.
    stories({
        {"other() move(7, 7, 129, 999) move(1, 0, 128, 500) see(b:GetUsetimeInQueue()) wait(4, 0.125) at() "
         "wait(1, 0.125) at()",
         "500; 0,0,0; 0.25,0,0"},
        {"other() move(3, 0, 128, 30) move(3, 4, 128, 40) wait(1, 0.125) at() wait(1, 0.05) at()",
         "0,0,0; 3,0,2"},
        {"other() move(3, 0, 128, 0) move(3, 4, 128, 100) wait(1, 0.125) wait(1, 0.05) at() wait(1, 0.05) "
         "at()",
         "3,0,0; 3,0,2"},
        // A dry queue holds it, and the next move starts at once.
        {"other() move(1, 0, 128, 100) wait(9) move(2, 0, 64, 200) wait(1) at() wait(2) at() see(ahead())",
         "1.5,0,0; AvatarMove 1; 2,0,0; 1,0,0"},
        {"other() dress() move(1, 0, 64, 200) wait(2, 0.125) see(gait()) move(2, 0, 128, 100) wait(1, 0.08) "
         "see(gait()) "
         "wait(1, 0.05) at() wait(1, 0.05) at()",
         "2 true; 0 false; 1,0,0; 1.5,0,0"},
        // The jump gets a sliver of its first frame.
        {"other(ship) dress() move(0, 0, 4, 100) move(3, 0, 16, 700) wait(1, 0.125) wait(24, 1 / 60) "
         "see(body.localPosition.y, b:IsJumping(), animator:GetBool('isJumping')) wait(30, 1 / 60) at()",
         "jumping true; 1.45 true true; jumping false; 3,0.5,0"},
        // Hidden while he falls, he misses his landing among all that comes in meanwhile.
        {"other() move(0, 0, 4, 100) move(1, 0, 128, 500) move(1, 0, 16, 500) wait(13, 0.05) "
         "see(b:IsJumping(), body.localPosition.y > 0.3) body:SetActive(false) "
         "for _ = 1, 21 do move(2, 0, 128, 400) wait(4) end body:SetActive(true) wait(9) at()",
         "jumping true; true true; style 0 0; 2,0,0"},
        {"other() dress() move(4, 0, 2048 + 128, 1000, 27307) wait(9) see(enhance:GetCurrentAngle(), "
         "ahead(), gait())",
         "-30 -0.87,0,0.5 -1 true"},
        {"body = node('stone') b = body:AddComponent('KZSubObjectMove') move(1, 0, 64 + 4, 100) wait(3, "
         "0.125) "
         "see(body.position, b.enabled) move(3, 0, 128, 200) wait(1) see(body.position, "
         "body.transform.forward)",
         "1,0,0 false; 2,0,0 0,0,1"},
    });
    expectQuietLog();

    // A position that is no number and an infinite value are refused, so the queue is still empty.
    // Of 1000 moves of 10 ms only 200 ms stay queued, and the body still has to end at the last
    // place, 1000. A move that arrives after the behaviour has ended is not queued.
    stories(
        {{"other() o.LogMove = true move(nan, 0, 128, 10) b:OnMove(v3(), 128, 0, 10, 1 / 0, 0) "
          "see(b:GetUsetimeInQueue()) for i = 1, 1000 do move(i, 0, 128, 10) end see(b:GetUsetimeInQueue()) "
          "wait(6) at() o:ClearAllBehavior() move(1, 1, 128, 10) see(b:GetUsetimeInQueue())",
          "0; 200; 1000,0,0; AvatarMove 2; 0"}});
    expectLogged({"is ignored", "too many move notify, discard", "avatar move lag", "End move"});
}

} // namespace
