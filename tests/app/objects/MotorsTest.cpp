/*
 * Flies nodes with the three motors and compares where they are, and which callbacks come, with
 * the expected text. The scripts launch a motor on the node of a pooled effect, start a flight,
 * let frames pass and then land, which destroys the motor before it stops the effect. Point,
 * finish and clean-up callbacks report the node's position at the moment of the call. Because the
 * pool hands the same node to a later effect, much of the checking is about a flight that must not
 * touch its successor.
 */
#include "tests/app/objects/ObjectsGame.h"

namespace {

class MotorsTest : public ObjectsGame {
protected:
    MotorsTest() {
        addEffect("bolt", "<component class='FxLOD'/><component class='FxMotorController'/>");
        // Fills the pool first, so that launch gets an effect that is ready to play.
        warmUp("bolt");
        // The position is set back to the origin because a pooled node may still be where its last
        // flight ended. The helper through passes default callbacks, so a point, a finish or a
        // clean-up that wasn't expected shows up in the story.
        run(R"(function launch(kind) -- a motor on the node of an effect from the pool
                   fx = play('bolt', -1, -1)
                   body = fx.sceneNode
                   body.position = v3()
                   motor = body:AddComponent(kind)
               end
               function say(word) return function(where, ...) see(word, where.position, ...) end end
               function through(points, stop, seconds, stay, onPoint, onFinish)
                   motor:Fly(fx, nil, v3(), points, stop, seconds, stay, onPoint or say'point', onFinish or say'finish', say'cleanup')
               end
               function land() destroy(motor) fx:Stop() end)");
        // Loading may have logged something, and the tests compare the whole log.
        log.clear();
    }
};

TEST_F(MotorsTest, OneDestinationIsReachedInTime) {
    // The arrow ignores the start it is given. A quarter of 0.5 s takes it 2 of the 8 units; then
    // the target moves 6 away with 0.375 s left, so the next 0.125 s cover a third, 2, up to z 4.
    // Without a duration the finish comes with the node still at its start. A Projectile begun
    // inside a finish callback must first let the old flight clean up, and the new callbacks must
    // not be lost with the old ones.
    stories({
        // It sets out from where it stands, follows its target, and at last flies to where that was.
        {"body = node('arrow', v3(0, 0, 2)) local target = node('target', v3(8, 0, 2)) "
         "local child = play('bolt', -1, -1) child.sceneNode:SetParent(body, false) "
         "body:AddComponent('LinearMotor'):Fly(v3(9, 9, 9), target, 0.5, function() see('there', "
         "isGone(child)) end) "
         "wait(1, 0.125) see(body.position, body.transform.forward) target.position = v3(2, 0, 8) wait(1, "
         "0.125) "
         "see(body.position) destroy(target) wait(5, 0.125) see(body.position, body.transform.forward)",
         "2,0,2 1,0,0; 2,0,4; there true; 2,0,8 0,0,1"},
        {"body = node('arrow') body:AddComponent('LinearMotor'):Fly(v3(), v3(5, 0, 0), nil, say'there') "
         "wait(2)",
         "there 0,0,0"},
        {"launch('ProjectileMotor') motor:Projectile(fx, v3(), v3(1, 1, 0), v3(8, 0, 0), 0.5, hear'unread', "
         "say'finish', "
         "say'cleanup') wait(2, 0.125) see(body.position, body.transform.forward) wait(4, 0.125) land()",
         "4,2.12,0 1,0,0; finish 8,0,0; cleanup 8,0,0"},
        {"launch('ProjectileMotor') motor:Fly(v3(2, 2, 0), v3(6, 2, 0), 0.5, say'there') wait(2, 0.125) "
         "see(body.position) wait(2, 0.125) land()",
         "4,2,0; there 6,2,0"},
        {"launch('ProjectileMotor') motor:Projectile(fx, v3(), v3(), v3(1, 0, 0), 0.1, nil, function() "
         "motor:Projectile(fx, v3(), v3(), v3(2, 0, 0), 0.15, nil, say'second', say'its cleanup') end, "
         "say'old cleanup') "
         "wait(5) land()",
         "old cleanup 1,0,0; second 2,0,0; its cleanup 2,0,0"},
    });
    expectQuietLog();
    // The rows depend on each other: the second uses the motor made by the first, and the fourth
    // the one launched by the third.
    check({
        {"motor = node('n'):AddComponent('LinearMotor') motor:Fly(v3(), 5, 1, print)",
         "Motor.Fly #3 must be KZ.Vector3 or SceneNode", error},
        {"motor:Fly(v3(), v3(), 1)", "Motor.Fly #5 must be function", error},
        {"launch('MultiPointMotor') through({v3(), ship}, 0, 1, 0)", "can not be mixed Transform and Vector3",
         error},
        {"through({v3()}, 0, 1, 0, print, 5)", "function expected, got number", error},
    });
}

TEST_F(MotorsTest, AnEffectFliesThroughItsPoints) {
    // The way is 2 + 2 + 4 = 8 long and takes 1 s, so a frame of 0.125 s covers 1 unit, shown as
    // progress 0.13. The stay of 0.2 s outlasts one such frame after the finish and ends in the
    // second. With a duration of 0, points, finish and clean-up come before Fly returns, and the
    // stay isn't waited for. A point is reported before the node takes its step, which is why the
    // restarted flight reports 0,0,2 for the point at 0,0,3.
    stories({
        // It turns to the next point in the step that passes one, and ends 1 short of where the last one was.
        {"launch('MultiPointMotor') local control = fx.mFx:GetComponent('FxMotorController') "
         "local a, b, c = node('a', v3(2, 0, 0)), node('b', v3(2, 0, 2)), node('c', v3(2, 0, 6)) "
         "through({a, b, c}, 1, 1, 0.2, function(_, i) see('point', i) end) wait(1, 0.125) "
         "see(body.position, body.transform.forward, control.progress, control.totalDistance) destroy(c) "
         "wait(5, 0.125) see(control.progress) wait(2, 0.125) see('stays') wait(1, 0.125) see('on') wait(1, "
         "0.125) land()",
         "1,0,0 1,0,0 0.13 8; point 1; point 2; 0.75; point 3; finish 1.93,0,5; stays; on; cleanup 1.93,0,5"},
        {"launch('MultiPointMotor') through({v3(1, 0, 0), v3(2, 0, 0)}, 0, 0, 5) see('started') wait(2) "
         "land()",
         "point 0,0,0 1; point 0,0,0 2; finish 0,0,0; cleanup 0,0,0; started"},
        {"launch('MultiPointMotor') body:SetParent(ship, false) "
         "motor:Fly(fx, ship, v3(), {node('far', v3(204, 10, 0))}, 0, 0.2, 0, nil, say'finish') wait(3) "
         "land()",
         "finish 204,10,0"},
        // A callback starts it anew, or destroys it.
        {"launch('MultiPointMotor') through({v3(1, 0, 0), v3(2, 0, 0)}, 0, 0.05, 0, function() "
         "through({v3(0, 0, 3)}, 0, 0.15, 0) end, say'old finish') wait(4) land()",
         "point 0,0,2 1; finish 0,0,3; cleanup 0,0,3"},
        {"launch('MultiPointMotor') through({v3(1, 0, 0), v3(2, 0, 0)}, 0, 0.05, 0, function() see('point') "
         "destroy(body) end) wait(2)",
         "point"},
    });
    expectQuietLog();

    // The first flight puts the node at 1,0,0, and heard drops its reports. An empty list of
    // points then finishes where the node stands, without waiting for the 9 s, but still keeps the
    // stay of 0.15 s: one frame of 0.1 s isn't enough, two are.
    stories({{"launch('MultiPointMotor') through({v3(1, 0, 0)}, 0, 0.1, 0, print) wait(2) heard() "
              "through({}, 0, 9, 0.15) "
              "see('started') wait(1) see('stays') wait(1) land()",
              "started; finish 1,0,0; stays; cleanup 1,0,0"}});
    expectLogged({"Fly destPosArr must be non-null"});
}

TEST_F(MotorsTest, AnEffectWhoseLifeEndsInFlightIsLetGo) {
    // The assertion matters: if the pool gave another node, an old motor could go on unnoticed.
    // Progress and position are set to values that no flight here would produce, and six frames,
    // 0.6 s, outlast the flights of 0.5 s.
    run(R"(function recycle(look) -- its player serves a stranger
               local id = body:GetInstanceID()
               wait(1)
               fx:Stop()
               fx = play('bolt', -1, -1)
               assert(fx.sceneNode:GetInstanceID() == id)
               local control = fx.mFx:GetComponent('FxMotorController')
               control.progress, fx.sceneNode.position = 0, v3(0, 7, 0)
               wait(6)
               see(control.progress, fx.sceneNode.position)
               if look then look() end
               land()
           end)");
    // In the first story the motor sits on a node of its own and outlives the effect, so its
    // callbacks still come, with the place where the flight would have ended, while the new effect
    // stays at 0,7,0. In the others the motor is on the effect's node and goes with it, as do
    // tweens: the scale is 1 again for the next user. The last story keeps the node that the
    // clean-up was given and shows that it can't be used later.
    stories({
        {"launch('MultiPointMotor') destroy(motor) motor = node('carrier'):AddComponent('MultiPointMotor') "
         "through({v3(4, 0, 0)}, 0, 0.5, 0, function() end) recycle()",
         "finish 4,0,0; cleanup 4,0,0; 0 0,7,0"},
        // On the player's own node the flight ends with it.
        {"launch('MultiPointMotor') through({v3(4, 0, 0)}, 0, 0.5, 0) recycle()", "0 0,7,0"},
        {"launch('ProjectileMotor') motor:Projectile(fx, v3(), v3(), v3(4, 0, 0), 0.5, nil, say'finish') "
         "recycle()",
         "0 0,7,0"},
        {"launch('ProjectileMotor') motor:Fly(v3(), v3(4, 0, 0), 0.5, say'there') recycle()", "0 0,7,0"},
        {"launch('LinearMotor') motor:Fly(v3(), v3(4, 0, 0), 0.5, say'there') recycle(function() "
         "see(fx.sceneNode:GetComponent('LinearMotor')) end)",
         "0 0,7,0; nil"},
        {"launch('LinearMotor') "
         "Tween.Move_2(body, {target = v3(4, 0, 0), duration = 0.5, onFinish = 'Stop'}) Tween.Scale(fx.mFx, "
         "v3(3, 3, 3), 0.5) recycle(function() see(fx.mFx.localScale) end)",
         "0 0,7,0; 1,1,1"},
        // What hears of the finish ends the effect, and its node plays another. The clean-up comes all the
        // same.
        {"launch('ProjectileMotor') motor:Projectile(fx, v3(), v3(), v3(4, 0, 0), 0.1, nil, function() "
         "see('finish') fx:Stop() fx = play('bolt', -1, -1) end, hear'cleanup') wait(2) "
         "see(fx:IsPlaying()) land()",
         "finish; cleanup nil; true"},
        {"launch('MultiPointMotor') motor:Fly(fx, nil, v3(), {v3(4, 0, 0)}, 0, 0.1, 1, nil, function() "
         "fx:Stop() end, say'cleanup') wait(2)",
         "cleanup 4,0,0"},
        // A stable one that starts anew there is still the same.
        {"launch('MultiPointMotor') motor:Fly(fx, nil, v3(), {v3(4, 0, 0)}, 0, 0.1, 0, nil, function() "
         "fx:Play(-1) destroy(motor) end, say'cleanup') wait(2) fx:Stop()",
         "cleanup 4,0,0"},
        // What the clean-up does to the node by then doesn't reach the next effect.
        {"launch('ProjectileMotor') local id = body:GetInstanceID() "
         "motor:Projectile(fx, v3(), v3(), v3(4, 0, 0), 0.1, nil, function() fx:Stop() end, function(node) "
         "kept = node node:AddComponent('Light') end) wait(2) fx = play('bolt', -1, -1) "
         "see(fx.sceneNode:GetInstanceID() == id, fx.sceneNode:GetComponent('Light'), "
         "(pcall(kept.GetInstanceID, "
         "kept))) fx:Stop()",
         "true nil false"},
    });
    expectQuietLog();
}

TEST_F(MotorsTest, CallbacksThatAreLeftOverAreReleased) {
    // The table has weak keys, so a callback stays in it only while something else holds it. Each
    // one captures its motor, a circle that the collector can't break while the engine keeps a
    // reference to the callback. The second Fly replaces callbacks that were never called, and the
    // failing Fly has already been given a valid one before the 5 is refused; those must be
    // released too.
    stories({{R"(local kept = setmetatable({}, {__mode = 'k'})
                 local function callback()
                     local own = motor -- which would keep the motor alive in turn
                     local made = function() return own end
                     kept[made] = true
                     return made
                 end
                 launch('MultiPointMotor')
                 for _ = 1, 2 do motor:Fly(fx, nil, v3(), {v3(9, 0, 0)}, 0, 9, 0, callback(), callback(), callback()) end
                 pcall(motor.Fly, motor, fx, nil, v3(), {v3()}, 0, 9, 0, callback(), 5)
                 land()
                 launch('ProjectileMotor')
                 motor:Fly(v3(), v3(), 9, callback())
                 motor:Projectile(fx, v3(), v3(), v3(), 9, nil, callback(), callback())
                 land()
                 wait(2)
                 collectgarbage()
                 see(next(kept)))",
              "nil"}});
    // The finish callback restarts the game while the clean-up still waits for its 9 s, so the
    // motor holds a reference into a Lua state that is going away.
    tell("launch('MultiPointMotor') through({v3(1, 0, 0)}, 0, 0.1, 9, nil, GameUtil.RestartGame) isOld = "
         "true");
    frame();
    playUntilStarted();
    // The global is gone, so a new Lua state is running and the restart really happened.
    EXPECT_EQ(run("return isOld"), "nil");
}

} // namespace
