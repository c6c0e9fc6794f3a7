/*
 * Plays small dramas from scene assets and checks which Lua functions are called for their events,
 * in which frame and in what order. The nodes of an asset hold events in queues. The director
 * script answers each call and notes it with the frame counted from perform(), and heard() hands
 * out the notes made since it was last asked. Each step of a story lets some frames pass, runs a
 * script and compares what that returns. A frame lasts an eighth of a second, so an event of 0.25
 * seconds takes two.
 */
#include "tests/support/Stage.h"

namespace {

// Nesting gives the order: the Move starts after the ShowText above it, the PlayAni after the
// TrapTrigger. The third item names no root and the Sound sits on an inactive node, and neither
// may leave a note. The wolf is created at x 2 and the path ends at x 10 after 0.5 seconds, so it
// covers 8 units in 4 frames, 2 in each.
constexpr const char* ambushText = R"(<asset class="SceneNode" name="Ambush">
  <component class="CGLuaDrama"><m_eventsQueues>
    <item m_queueRoot="cast" m_isCreationQueue="1"/><item m_queueRoot="talk"/><item/><item m_queueRoot="fight"/>
  </m_eventsQueues></component>
  <child><component class="Transform" as="cast"/>
    <child><component class="CGLuaEventCreateNPCByTID" id="wolf" initPos="den"/></child>
    <child active="0"><component class="CGLuaEventSound"/></child>
  </child>
  <child><component class="Transform" as="talk"/>
    <child name="group"><child><component class="CGLuaEventShowText" mDelayTime="0.25" time="0.25"/>
      <child><component class="CGLuaEventMove" id="wolf" mDriverType="1" mPath="way"/>
        <child><component class="CGLuaEventContinue" continueTime="0.25"/></child>
      </child>
    </child></child>
  </child>
  <child><component class="Transform" as="fight"/>
    <child><component class="CGLuaEventTrapTrigger"/><child><component class="CGLuaEventPlayAni"/></child></child>
  </child>
  <child><component class="Transform" as="way"/><component class="CGPath"/>
    <child><component class="Transform" as="den" localPosition="2 0 0"/></child>
    <child><component class="Transform" localPosition="10 0 0"/><component class="CGPathPoint" mTime="0.5"/></child>
  </child>
</asset>)";

// Each call is heard with the frame of the play. `on` has what the scripts do then.
constexpr const char* directorScript = R"(
    on = {
        StartCreateNPCByTID = function(data, event) wolf = node(data.id) wolf.position = data.initPos.position event:Finish() end,
        StartMove = function(_, event) event.mDriver = wolf.transform end,
        UpdateTrapTrigger = function(_, event) event:Finish() end,
        StartPlayAni = function(_, event) event:SetEndTime(0.25) end,
        Finish = function() drama:ReleaseResource() end,
    }
    local function note(...) hear(Time.frameCount - first, ...) end
    for _, step in ipairs{'Preload', 'Start', 'Update', 'Release'} do
        _G['DramaEvent_' .. step] = function(data, kind, identity, event)
            assert(identity == 'ambush' and (data.event or event) == event)
            data.event, kind = event, kind:sub(11)
            note(step, kind)
            if on[step .. kind] then on[step .. kind](data, event) end
        end
    end
    function Drama_Finish(identity, ended) note('Finish', identity, tostring(ended == drama)) on.Finish() end
    function again() drama:PlayWithCallback(function() note('ready') if on.ready then on.ready() end end, function() note('over') end) end
    function perform()
        first, root = Time.frameCount, ambush:Instantiate()
        drama = root:GetComponent('CGLuaDrama')
        drama.identity = 'ambush'
        again()
    end)";

// The director drops the ten letters of "CGLuaEvent" from a kind, so a test can put a function
// under a step and a kind, such as on.StartMove, to act in the middle of that call. By default
// on.Finish releases the resources from inside Drama_Finish, which is why the releases are noted
// between Finish and over.
class DramaTest : public Stage {
protected:
    DramaTest() { prepare(); }
    // Also called by the test that restarts the game, because the new game needs the template and
    // the director's functions again.
    void prepare() {
        load("ambush", ambushText);
        EXPECT_EQ(run(directorScript), "");
    }

    // PlayAni belongs to the last queue, yet it is preloaded in the first frame along with the
    // creation event, before anything starts.
    const std::string opening = "1 Preload CreateNPCByTID; 1 Preload PlayAni; 1 Start CreateNPCByTID";
    // The text starts at 2 + 2 = 4 because of its delay of 0.25 seconds. Its release here is not
    // the last one: it is released once more when the drama ends.
    const std::string talk = "2 ready; 4 Start ShowText; 5 Release ShowText; 6 Start Move";
    // The order within the frame is part of what is tested: Finish first, then the releases as
    // given, and the second callback last.
    static std::string ending(int frame, std::initializer_list<const char*> released) {
        std::string all = fmt::format("{} Finish ambush true; ", frame);
        for (const char* kind : released) all += fmt::format("{} Release {}; ", frame, kind);
        return all + fmt::format("{} over", frame);
    }
    // The reverse of the order in which they started, so what was created first goes last.
    static std::string wholeEnding(int frame) {
        return ending(frame, {"PlayAni", "TrapTrigger", "Continue", "Move", "ShowText", "CreateNPCByTID"});
    }
};

// The wolf stands at x 2 when the move starts in frame 6, so it is at 6 in frame 8, and at 10 in
// frame 10. The animation starts in frame 21 and is given 0.25 seconds, hence the end in frame 23.
// The second play has no preload notes but creates the wolf again, since its resources were
// released at the end of the first.
TEST_F(DramaTest, TheScriptsHearEachStepInItsFrameAndAgainWhenItIsPlayedAnew) {
    story({
        {0, "perform() return drama.isCameraControlled, drama.stopWhenChangeScene", "false, true"},
        {8, "return heard(), xyz(wolf.position), xyz(wolf.transform.forward)",
         opening + "; " + talk + ", 6 0 0, 1 0 0"},
        {32, "return heard(), xyz(wolf.position)",
         "11 Start Continue; 15 Start TrapTrigger; 20 Update TrapTrigger; 21 Start PlayAni; " +
             wholeEnding(23) + ", 10 0 0"},
        {0, "first = Time.frameCount again()"},
        {40, "return heard()",
         "1 Start CreateNPCByTID; " + talk +
             "; 11 Start Continue; 15 Start TrapTrigger; 20 Update TrapTrigger; 21 Start PlayAni; " +
             wholeEnding(23)},
    });
}

// The stop is asked for before the first frame, but the play runs on until the trap has started in
// frame 15 and ends in the next one, without an update of the trap. PlayAni never started and is
// still released, because it was preloaded. The Stop at the end must add no note.
TEST_F(DramaTest, ADelayedStopWaitsForTheTrap) {
    story({
        {0, "perform() drama:DelayStop()"},
        {40, "drama:Stop() return heard()",
         opening + "; " + talk + "; 11 Start Continue; 15 Start TrapTrigger; " + wholeEnding(16)},
    });
}

// The trap is already set when again() hands over new callbacks in frame 2. The delayed stop must
// still find it, and the new pair is called, first ready and then over, in frame 3.
TEST_F(DramaTest, ADelayedStopSeesATrapThatWasSetBeforeNewCallbacks) {
    load("pit", R"(<asset class="SceneNode">
        <component class="CGLuaDrama"><m_eventsQueues><item m_queueRoot="queue"/></m_eventsQueues></component>
        <child><component class="Transform" as="queue"/><child><component class="CGLuaEventTrapTrigger"/></child></child></asset>)");
    story({
        {0, "ambush = pit perform()"},
        {2, "heard() again() drama:DelayStop()"},
        {1, "return heard()", "3 ready; " + ending(3, {"TrapTrigger"})},
    });
}

// Both events on the one node start in frame 1, and the 0.25 seconds of the Continue set the end
// at 1 + 2 = 3. Events that share a node are released in the order of their components, not in
// reverse. A drama that nobody plays stays silent, and an identity set while the drama is still
// inactive is not overwritten when it wakes.
TEST_F(DramaTest, ItWaitsToBePlayedAndALaterQueueStartsAllEventsOfANode) {
    load("duet", R"(<asset class="SceneNode">
        <component class="CGLuaDrama"><m_eventsQueues><item/><item m_queueRoot="queue"/></m_eventsQueues></component>
        <child><component class="Transform" as="queue"/>
          <child><component class="CGLuaEventContinue" continueTime="0.25"/><component class="CGLuaEventSound"/></child>
        </child></asset>)");
    story({
        {0, "ambush = duet perform()"},
        {6, "return heard()",
         "1 ready; 1 Start Continue; 1 Start Sound; " + ending(3, {"Continue", "Sound"})},
        {0, "node('idle'):AddComponent('CGLuaDrama')"},
        {3, "return heard()"},
        {0,
         "duet:SetActive(false) local hidden = duet:Instantiate() drama = hidden:GetComponent('CGLuaDrama') "
         "drama.identity = 'own' hidden:SetActive(true) return drama.identity",
         "own"},
    });
}

// The restart comes just after PlayAni has started in frame 21. It drops the delayed stop asked
// for right before it, for the trap is updated as usual in frame 19. There is no second creation,
// and the wolf moves from x 2 again: it is at 6 two frames after the move starts. As no script
// sets an end time now, the animation runs 80 frames, from 20 to 100.
TEST_F(DramaTest, ARestartPlaysLikeTheFirstTimeButKeepsItsActors) {
    story({
        {0, "perform() on.StartPlayAni = function(_, event) event:SetEndTime(0.125) end"},
        {21, "heard() on.StartPlayAni = nil drama:DelayStop() drama:Restart() first = Time.frameCount"},
        {6, "return xyz(wolf.position)", "6 0 0"},
        {94, "return heard()",
         "2 Start ShowText; 3 Release ShowText; 4 Start Move; 9 Start Continue; 13 Start TrapTrigger; "
         "19 Update TrapTrigger; 20 Start PlayAni; " +
             wholeEnding(100)}, // its own ten seconds
    });
}

// The stop takes effect inside the call that starts the move, so the wolf stays at x 2. Continue
// and TrapTrigger were never reached and get no release, while PlayAni gets one for its preload.
TEST_F(DramaTest, AScriptEndsItOutOfAStart) {
    story({
        {0, "on.StartMove = function(_, event) event.mDriver = wolf.transform drama:Stop() end perform()"},
        {40, "return heard(), xyz(wolf.position)",
         opening + "; " + talk + "; " + ending(6, {"PlayAni", "Move", "ShowText", "CreateNPCByTID"}) +
             ", 2 0 0"},
    });
}

// The drama is hidden in frame 6 and shown in frame 12. The move must neither be lost nor count
// the hidden time: the wolf still stands at x 2, and reaches 10 within the next eight frames, of
// which it needs four.
TEST_F(DramaTest, AMoveWhoseStartHidesTheDramaGoesOnWhenThatIsShown) {
    story({
        {0, "on.StartMove = function(_, event) event.mDriver = wolf.transform root:SetActive(false) end "
            "perform()"},
        {12, "root:SetActive(true) return xyz(wolf.position)", "2 0 0"},
        {8, "return xyz(wolf.position)", "10 0 0"},
    });
}

// The keys of `kept` are weak, so after a collection next(kept) is nil only if the host holds no
// reference to the event's table any more. Neither Finish nor a release is heard, and calls on the
// destroyed drama do nothing.
TEST_F(DramaTest, AScriptDestroysItOutOfAStartAndItsTablesGoWithIt) {
    story({
        {0, R"(kept = setmetatable({}, {__mode = 'k'})
               on.StartMove = function(data) kept[data] = true root:DestroyImmediate() end perform())"},
        {40, "drama:Stop() drama:ReleaseResource() collectgarbage() return heard(), next(kept)",
         opening + "; " + talk + ", nil"},
    });
}

// Lua calls __newindex only for a key that is absent, which is why the id is removed first: the
// host's next write of it then destroys the drama in the middle of filling the table. The preloads
// of that frame are still heard, but no start follows.
TEST_F(DramaTest, AScriptDestroysItWhileTheHostWritesIntoATable) {
    story({
        {0, R"(on.PreloadCreateNPCByTID = function(data)
                   data.id = nil
                   setmetatable(data, {__newindex = function() root:DestroyImmediate() end})
               end
               perform())"},
        {3, "return heard()", "1 Preload CreateNPCByTID; 1 Preload PlayAni"},
    });
}

// The second story step stops the drama before its first frame, and Finish asks for another play
// from within. The first pair of callbacks is called at once in frame 0, the second pair waits for
// the new play. In the last case nothing is preloaded or released, but both callbacks still come.
TEST_F(DramaTest, EachCallbackIsHeardOnceWhateverItDoes) {
    story({
        {0, "on.ready = function() drama:Stop() end perform()"},
        {10, "return heard()", opening + "; 2 ready; " + ending(2, {"PlayAni", "CreateNPCByTID"})},
        {0, "on.ready, on.Finish = nil, again perform() drama:Stop() return heard()",
         "0 Finish ambush true; 0 ready; 0 over"},
        {2, "root:DestroyImmediate() return heard()", opening + "; 2 ready"},
        {0, "on.Finish = function() end perform() drama:ReleaseResource()"}, // before its first frame
        {3, "return heard()", "1 ready; 1 Finish ambush true; 1 over"},
    });
}

// The one assignment sets both functions to nil, and the callbacks are left out. Without
// Drama_Finish nobody releases the resources, so the start of the animation is the last note.
TEST_F(DramaTest, MissingFunctionsAreLoggedAndItGoesOn) {
    run("DramaEvent_Preload, Drama_Finish = nil perform() drama:PlayWithCallback()");
    play(40);
    EXPECT_TRUE(run("return heard()").ends_with("21 Start PlayAni"));
    EXPECT_EQ(log.size(), 5u); // two preloads, the end, and both callbacks
    EXPECT_TRUE(logged("'DramaEvent_Preload'") && logged("'Drama_Finish'") &&
                logged("attempt to call a nil value"));
}

// The events begun in the first game must not be released into the second one's scripts, although
// the drama still ends there under its identity. The parentheses around gsub keep its second
// result, the count, out of the comparison.
TEST_F(DramaTest, OneThatOutlivesItsGameTellsTheNextNothingOfIt) {
    run("perform() root:DontDestroyOnLoad() root.name = 'survivor'");
    play(4); // the text is being shown
    restart();
    log.clear();
    story({
        {0, R"(DramaEvent_Start = function() end DramaEvent_Release = function(_, kind) hear(kind) end
               function Drama_Finish(identity) hear(identity) end
               drama = SceneNode.Find('survivor'):GetComponent('CGLuaDrama') drama:Stop() drama:ReleaseResource()
               return (heard():gsub('; CGLuaEventMove', '')))",
         "ambush"}, // the move may have begun in this game
    });
    // A new drama in the second game has to run exactly as in the first, with the survivor still
    // around.
    prepare();
    story({{0, "perform()"}, {8, "return heard()", opening + "; " + talk}});
}

} // namespace
