/*
 * Checks the kinds of drama event one by one: the table of values each hands to Lua, when it ends,
 * and what it does to nodes and the camera. The perform() of the fixture builds a drama with a
 * single queue out of event nodes, and a test that needs to act on a start defines the Lua
 * function `started`. The notes hold preloads, releases and the frame of the end, counted from the
 * start of the play. Frames last an eighth of a second, as the countdowns show.
 */
#include "tests/support/Stage.h"

#include "engine/Random.h"

namespace {

class EventKindsTest : public Stage {
protected:
    // keysOf turns an event's table into one line of text. It sorts the pairs because pairs()
    // visits them in no fixed order, and writes vectors as three numbers, a colour as its red part
    // and other objects by their names. The Lua perform() passes two empty callbacks, so only the
    // global functions leave notes.
    EventKindsTest() {
        run(R"(
            function keysOf(data)
                local keys = {}
                for key, value in pairs(data) do
                    local text = type(value) == 'table' and xyz(value) or tostring(value)
                    if type(value) == 'userdata' then text = key == 'color' and value.r or value.name end
                    keys[#keys + 1] = key .. '=' .. text
                end
                table.sort(keys)
                return table.concat(keys, ' ')
            end
            function DramaEvent_Preload() hear('preloads') end
            function DramaEvent_Start(data, kind, _, event) if started then started(event, kind, data) end end
            function DramaEvent_Update() end
            function DramaEvent_Release() hear('released') end
            function Drama_Finish() hear('ends', Time.frameCount - first) end
            function perform(template)
                first, root = Time.frameCount, template:Instantiate()
                drama = root:GetComponent('CGLuaDrama')
                drama:PlayWithCallback(function() end, function() end)
            end)");
    }

    // Plays a drama of one queue with these nodes.
    void perform(const std::string& events, const std::string& beside = {}) {
        // Each scene is loaded under a name of its own, so a drama is never built from the asset
        // of an earlier call.
        const std::string name = "scene" + std::to_string(++scenes);
        // The queue's node is called "queue" both by name and by reference, which lets events
        // store it as initPos or mTarget.
        load(name, R"(<asset class="SceneNode" name="Scene">
            <component class="CGLuaDrama"><m_eventsQueues><item m_queueRoot="queue"/></m_eventsQueues></component>
            <child name="queue"><component class="Transform" as="queue"/>)" +
                       events + "</child>" + beside + "</asset>");
        // The old drama is destroyed and the notes are emptied first, so nothing it says while
        // going can be taken for a note of the new one.
        EXPECT_EQ(run("if root then root:DestroyImmediate() end heard() perform(" + name + ")"), "");
    }
    // The node is always named "event", and the expected log messages rely on that name.
    static std::string event(const std::string& kind, const std::string& fields = {},
                             const std::string& records = {}) {
        return fmt::format("<child name='event'><component class='{}' {}>{}</component></child>", kind,
                           fields, records);
    }

    int scenes = 0;
};

// Each row is played as two sibling events, one with nothing stored and one with every field of
// the row stored, so one frame shows both the defaults and the stored values. The names in the
// asset often differ from the keys in Lua, such as mDriverType and driverType, and some numbers
// arrive as names: type 3 of a bubble becomes "shout".
TEST_F(EventKindsTest, EachHasItsDefaultsItsStoredNamesAndItsKeys) {
    // `stored` is written into the asset as it stands, while `defaults` and `keys` are what keysOf
    // must return, so their pairs have to be in alphabetical order. `takesCamera` is what the
    // drama says of itself after the first frame.
    struct Kind {
        std::string name, defaults, stored, keys;
        bool preloads = false, takesCamera = false;
    };
    constexpr bool yes = true, no = false;
    // clang-format off
    const Kind kinds[]{
        {"AttachObj", "attach=true attachmentid= bonename= hostid= hp= offset=0 0 0 rotation=0 0 0",
         "hostid='a' attachmentid='b' hp='c' bonename='d' attach='0' offset='1 2 3' rotation='4 5 6'",
         "attach=false attachmentid=b bonename=d hostid=a hp=c offset=1 2 3 rotation=4 5 6"},
        {"CameraAttach", "id=", "id='a'", "id=a"},
        {"ChangeCamera", "usePlayerCamera=true", "usePlayerCamera='0'", "usePlayerCamera=false", no, yes},
        {"ChangeSkyboxFog", "hasTransition=true", "targetSkyboxFog='dusk' hasTransition='0'", "hasTransition=false targetSkyboxFog=dusk"},
        {"Continue", "action=0 continueTime=0", "action='2' continueTime='1.5'", "action=2 continueTime=1.5"},
        {"ControlInGameObj", "action=0 object=0 objectId=0", "action='1' controlObject='2' objectId='3'", "action=1 object=2 objectId=3"},
        {"CreateHostPlayer", "hide=false id=hostplayer isMarried=false isMarriedMale=true scale=1",
         "id='a' isMarried='1' isMarriedMale='0' scale='1.5' hide='1' initPos='queue'",
         "hide=true id=a initPos=queue isMarried=true isMarriedMale=false scale=1.5", yes},
        {"CreateNPCByTID", "hide=false id= scale=1 templateID=0", "id='a' templateID='7' scale='1.5' hide='1' initPos='queue'",
         "hide=true id=a initPos=queue scale=1.5 templateID=7", yes},
        {"CreatePlayer", "hide=false id= isHumanoid=true resourceID=0 scale=1",
         "id='a' resourceID='7' scale='1.5' isHumanoid='0' hide='1' initPos='queue'",
         "hide=true id=a initPos=queue isHumanoid=false resourceID=7 scale=1.5"},
        {"Customer", "data= type=0", "type='4' data='a'", "data=a type=4"},
        {"DisplayBubble", "duration=0 targetID= textID=0 type=speak", "targetID='a' duration='1.5' textID='7' type='3'",
         "duration=1.5 targetID=a textID=7 type=shout"},
        {"DisplayName", "color=host_player_name isHide=false npcID=0 targetID=", "targetID='a' isHide='1' npcID='7' color='7'",
         "color=dead_name_color isHide=true npcID=7 targetID=a"},
        {"HideMapObj", "hide=true hierarchy=", "hide='0' hierarchy='a'", "hide=false hierarchy=a"},
        {"HideObj", "hide=true id=", "hide='0' id='a'", "hide=false id=a"},
        {"HideScene", "hide=true", "hide='0'", "hide=false", no, yes},
        {"Lightmap", "id= sourceHierarchy= targetHierarchy=", "id='a' sourceHierarchy='b' targetHierarchy='c'",
         "id=a sourceHierarchy=b targetHierarchy=c"},
        {"Move", "driverType=0 id= targetid=", "id='a' mDriverType='1' targetid='b'", "driverType=1 id=a targetid=b", no, yes},
        {"PlayAni", "animation= endtime=1 extraAni=false id= loop=1 resourceID=0 speed=1 starttime=0",
         "id='a' extraAniClip='1' resourceID='7' animationName='b' loop='2' speed='1.5' start='0.25' end='0.5'",
         "animation=b endtime=0.5 extraAni=true id=a loop=2 resourceID=7 speed=1.5 starttime=0.25", yes},
        {"PlayerChangeEquipment", "appearanceArmorTid=0 targetID=", "targetID='a' appearanceArmorTid='7'", "appearanceArmorTid=7 targetID=a"},
        {"PlayerChangeState", "durationTime=0 state=0 targetID=", "targetID='a' durationTime='1.5' state='4'", "durationTime=1.5 state=4 targetID=a"},
        {"PlayerChangeWeapon", "hide=false id= inHand=false", "inHand='1' hide='1' objectID='a'", "hide=true id=a inHand=true"},
        {"PlayFx", "id= resourceID=0 time=-1", "id='a' resourceID='7' duration='1.5'", "id=a resourceID=7 time=1.5", yes},
        {"PlayMovie", "disableWhenFinished=true isPckPath=false isSplitAlpha=false playAsFinished=false streamAssetPath=",
         "isPckPath='1' streamAssetPath='a' isSplitAlpha='1' disableWhenFinished='0' playAsFinished='1'",
         "disableWhenFinished=false isPckPath=true isSplitAlpha=true playAsFinished=true streamAssetPath=a"},
        {"PlayOther", "event= eventId=ui_cg type=0", "m_eventId='a' mEventName='b' mEventType='2'", "event=b eventId=a type=2", no, yes},
        {"RideDown", "id=", "id='a'", "id=a"},
        {"RideOn", "driverid= hide=false id= isHumanoid=true resourceID=0 scale=1 shadow=true", "id='a' initPos='queue' driverid='b' shadow='0'",
         "driverid=b hide=false id=a initPos=queue isHumanoid=true resourceID=0 scale=1 shadow=false"},
        {"Scale", "", "id='a'", "id=a scale=1 time=1"}, // without an id the scripts don't hear of it
        {"ScreenTint", "color=0", "tint='0.5 0 0 1'", "color=0.5"},
        {"Shake", "frequency=0 id= intensity=0 time=0", "m_id='a' intensity='0.5' frequency='2.5' m_time='1.5'",
         "frequency=2.5 id=a intensity=0.5 time=1.5"},
        {"ShowText", "bgFadeDelayTime=-1 hasTransition=false panelId=ui_cg resourceID=0 textIndex=0 time=3",
         "panelId='a' textIndex='2' time='1.5' hasTransition='1' bgFadeDelayTime='0.5' resourceID='7'",
         "bgFadeDelayTime=0.5 hasTransition=true panelId=a resourceID=7 textIndex=2 time=1.5"},
        {"Sound", "sound= soundId=0 soundType=0", "sound='a' soundType='2' soundId='7'", "sound=a soundId=7 soundType=2"},
        {"SystemSpeak", "speakId=0", "speakId='7'", "speakId=7"},
        {"TrapTrigger", "id= isHostPlayer=false radius=2", "id='a' isHostPlayer='1' radius='1.5'", "id=a isHostPlayer=true radius=1.5"},
        {"VisualEffect", "durationTime=0 effectName= targetID=", "targetID='a' durationTime='1.5' effectName='b'",
         "durationTime=1.5 effectName=b targetID=a"},
        {"WaitLoading", "suspend=false", "suspend='1'", "suspend=true"},
    };
    // clang-format on
    run("function started(event, kind, data) hear(kind, keysOf(data)) end DramaEvent_Release = function() "
        "end");
    // The rows share one log, which is looked at only after the last of them.
    for (const Kind& kind : kinds) {
        const std::string name = "CGLuaEvent" + kind.name;
        // The node "dusk" is there for every row, though only the skybox event refers to it.
        perform(event(name) + event(name, kind.stored),
                "<child name='dusk'><component class='EnvironmentSettings' as='dusk'/></child>");
        // One frame is enough for all the starts and too short for an end, which comes in frame 2
        // at the earliest.
        play(1);
        // A row that preloads is heard twice before the first start, once for each of its two
        // events. With empty defaults the first event is left out altogether, as for Scale. The
        // last value is printed as true or false.
        EXPECT_EQ(run("return heard(), drama.isCameraControlled"),
                  fmt::format("{}{}{} {}, {}", kind.preloads ? "preloads; preloads; " : "",
                              kind.defaults.empty() ? "" : name + " " + kind.defaults + "; ", name, kind.keys,
                              kind.takesCamera));
    }
    // All the scenes have the same name, so the root of the last one also gives the name that was
    // logged for the Move.
    const std::string pathless = "Move path is null or disabled: event, on drama: " + run("return root.name");
    // This has to be an ASSERT, since the next line reads the first entry of the log.
    ASSERT_EQ(log.size(), 3u) << takeLog();
    EXPECT_EQ(log[0], pathless);
    EXPECT_TRUE(logged("not set EventScale id,event"));
    // After all these calls into Lua nothing may be left on its stack, where leftovers would pile
    // up with every event.
    EXPECT_EQ(lua_gettop(LuaInterface::wLua::L->L()), 0);
}

// Every play gets eight frames, a full second, so a row without "ends" is one that the passing of
// its time does not finish. With 0.25 seconds a bubble started in frame 1 ends in 1 + 2 = 3. A
// change of state takes a frame longer and is released before the end, and an effect without a
// duration goes on.
TEST_F(EventKindsTest, EachCountdownEndsInItsOwnWay) {
    for (const auto& [kind, fields, heard] : std::initializer_list<std::array<std::string, 3>>{
             {"DisplayBubble", "", "ends 2"},
             {"DisplayBubble", "duration='0.25'", "ends 3"},
             {"PlayerChangeState", "durationTime='0.25'", "released; ends 4"},
             {"PlayFx", "duration='0.25'", "preloads; ends 3"},
             {"PlayFx", "", "preloads"},
             {"ShowText", "time='0'", ""},
             {"VisualEffect", "durationTime='0.25'", ""},
             {"Shake", "m_time='9'", "ends 2"}, // nobody gave it a node
         }) {
        perform(event("CGLuaEvent" + kind, fields));
        play(8);
        EXPECT_EQ(run("return heard()"), heard) << kind << " " << fields;
    }
}

// One play runs a scale, a tint and a shake side by side, then the shake is restarted, stopped,
// hidden and destroyed halfway. The rule throughout is that a node which is still being shaken
// goes back to its place, while one that has been left alone or moved since keeps its position.
TEST_F(EventKindsTest, AScaleATintAndAShake) {
    // A curve with a single key has the same value all the time, here an intensity of 2 or a
    // frequency of 8.
    const auto level = [](const char* name, int value) {
        return fmt::format("<{0}><keys><item value='{1}'/></keys></{0}>", name, value);
    };
    // With a fixed seed the shake takes the same course in every run, so the bounds on the swing
    // cannot fail by chance.
    OmbraEngine::Random::InitState(7);
    // The hut stands far from the origin, so a shake that forgot its place and worked around zero
    // would show up as a huge swing. swing() is the distance from that place. The shake is kept in
    // `shaking` for the later steps that act on it.
    run(R"(giant, hut, veil = node('giant'), node('hut'), node('veil'):AddComponent('Image')
           hut.position = v3(1000, 0, 0) veil:expand_set_color(0.5, 0, 0, 1)
           function started(event, kind)
               if kind == 'CGLuaEventScale' then event:Scale(giant, 3, 99) end
               if kind == 'CGLuaEventScreenTint' then event:SetSpriteImage(veil) end
               if kind == 'CGLuaEventShake' then shaking = event event:Shake(hut, 0, 0, 1) end
           end
           function swing() local p = hut.position return math.sqrt((p.x - 1000) ^ 2 + p.y ^ 2 + p.z ^ 2) end)");
    const std::string shake =
        event("CGLuaEventShake", "", level("m_IntencityCurve", 2) + level("m_FrequencyCurve", 8));
    // The tint's curve climbs from 0 to 0.5 in half a second with a slope of 1, so the alpha
    // equals the seconds since its delay ended.
    perform(event("CGLuaEventScale", "id='giant' time='0.5'") +
            event("CGLuaEventScreenTint", "mDelayTime='0.125'",
                  "<mAlphaCurve><keys><item outTangent='1'/><item time='0.5' value='0.5' "
                  "inTangent='1'/></keys></mAlphaCurve>") +
            shake);
    // In frame 2 the giant is at scale 2, halfway from 1 to 3, as the stored 0.5 seconds demand
    // and not the 99 of the call. The tint began a frame late and has an alpha of 0.125, while the
    // red of the veil stays as the script set it. In frame 11 all three are done: scale 3, alpha
    // 0.5 and the hut back in its place.
    story({
        {2, "return xyz(giant.localScale), veil.color.r, round(veil.color.a), swing() > 0.05, swing() < 2",
         "2 2 2, 0.5, 0.125, true, true"},
        {9, "return xyz(giant.localScale), veil.color.a, swing(), heard()", "3 3 3, 0.5, 0, ends 10"},
        // In mid-shake it is given another node, which comes back to its own place.
        {0, "drama:Restart() first = Time.frameCount"},
        {2, "giant.position = v3(0, 7, 0) shaking:Shake(giant, 0, 0, 0.5)"},
        {6, "return xyz(giant.position), heard()", "0 7 0, ends 8"},
        // A restart puts back what still shakes, but not what a script has finished.
        {0, "drama:Restart()"},
        {2, "local away = swing() drama:Restart() return away > 0.05, swing()", "true, 0"},
        {2, "local away = swing() shaking:Finish() drama:Restart() return away > 0.05, swing() == away",
         "true, true"},
        // One that was stopped in mid-shake leaves a node alone that has moved on since.
        {2, "drama:Stop() hut.position = v3(0, 5, 0) root:SetActive(false) root:SetActive(true)"},
        {0, "drama:PlayWithCallback() return xyz(hut.position)", "0 5 0"},
    });
    // Two quakes at once have the same place in mind, and either may be the last to move the node.
    const std::string later = event("CGLuaEventShake", "mDelayTime='0.2'",
                                    level("m_IntencityCurve", 2) + level("m_FrequencyCurve", 8));
    // The second quake starts while the first is swinging the hut, so the position it finds is not
    // the true one. Both orders of the nodes are tried because the order decides which of the two
    // puts the hut back last.
    for (const std::string& quakes : {shake, shake + later, later + shake}) {
        // Four ways to end a shake early, by a stop with a release, by hiding, by destroying, and
        // by a release just before destroying.
        for (const char* skip :
             {"drama:Stop() drama:ReleaseResource()", "root:SetActive(false)", "root:DestroyImmediate()",
              "drama:ReleaseResource() root:DestroyImmediate()"}) {
            perform(quakes);
            // Set before the first frame, and so before any shake has taken note of where the hut
            // stands.
            run("hut.position = v3(1000, 0, 0)");
            play(4);
            // Both swings are read within one script with no frame in between, so the hut must be
            // back at once and not only at the next update.
            EXPECT_EQ(run(fmt::format("local away = swing() {} return away > 0.05, swing()", skip)),
                      "true, 0")
                << skip;
        }
        // The same quakes again without a break. The last check has left the hut at its place, so
        // it need not be put back here.
        perform(quakes);
        play(20);
        // Something must have been heard too, or a drama that never ran would also show a swing of
        // 0.
        EXPECT_EQ(run("return swing(), heard() ~= ''"), "0, true");
    }
}

// The camera hangs on a rig, so its place in the world is that of the rig as long as its own
// position is zero. Moving the rig before the restart therefore moves the start of the flight from
// height 9 to height 5.
TEST_F(EventKindsTest, TheCameraFliesFromWhereItStandsAndNoPathStalls) {
    run(R"(rig, eye = node('rig'), node('eye') eye:SetParent(rig, false) eye.tag = 'MainCamera'
           lens = eye:AddComponent('Camera') lens.fieldOfView = 30 rig.position = v3(0, 9, 0))");
    const auto point = [](int x, int seconds) {
        return fmt::format("<child><component class='Transform' localPosition='{} 0 0'/><component "
                           "class='WPathPoint' mTime='{}' mFov='80'/></child>",
                           x, seconds);
    };
    // The legs last 1, 10 and 1 seconds, which makes 96 frames, well within the 400 allowed. The
    // target is the queue's node at the origin, so the camera looks straight down at first and
    // along negative x at the end.
    perform(event("WEventMove", "mPath='way' isCameraPosAdded='1' mDirType='2' mTarget='queue'"),
            "<child><component class='Transform' as='way'/><component class='WPath'/>" + point(10, 1) +
                point(20, 10) + point(30, 1) + "</child>");
    // The field of view starts at the lens's own 30 and ends at the 80 of the points. The second
    // flight begins elsewhere but must end in the same frame as the first, which shows that the
    // stored times count and not the length of the way.
    story({
        {1, "return xyz(eye.position), lens.fieldOfView, xyz(eye.transform.forward)", "0 9 0, 30, 0 -1 0"},
        {400,
         "took = heard() return took:sub(1, 4), xyz(eye.position), round(lens.fieldOfView), "
         "xyz(eye.transform.forward)",
         "ends, 30 0 0, 80, -1 0 0"},
        {0, "rig.position, first = v3(0, 5, 0), Time.frameCount drama:Restart()"},
        {1, "return xyz(eye.position)", "0 5 0"},
        {400, "return heard() == took", "true"},
    });
}

// The first move has no path, the second has one but nobody gives it a driver. Over 20 frames each
// logs a single message, and neither lets the drama end.
TEST_F(EventKindsTest, AMoveWithoutAPathOrADriverSaysSoOnceAndWaits) {
    perform(
        event("WEventMove") + event("CGLuaEventMove", "mPath='way'"),
        "<child><component class='Transform' as='way'/><component class='CGPath'/><child/><child/></child>");
    story({{20, "return heard()", "", "path is null:event\nevent (CGLuaEventMove) waits for its driver"}});
}

// The first event is told to wait for everything below the root, which includes itself and would
// never be over if it counted. The other waits for the node "aside", whose Customer event no
// script finishes.
TEST_F(EventKindsTest, OneThatWaitsForOthersWaitsNeitherForItselfNorForTheDestroyed) {
    run("function started(event, kind) if kind == 'CGLuaEventPlayOther' then event:SetEvent(root) end end");
    perform("<child><component class='CGLuaEventPlayOther'/>" + event("CGLuaEventContinue") + "</child>" +
                event("WEventPlayOther", "eventObj='aside'"),
            "<child name='aside' as='aside'>" + event("CGLuaEventCustomer") + "</child>");
    // Nothing has ended by frame 5. Once "aside" is destroyed the wait is over, and the drama ends
    // in frame 9.
    story({
        {5, "below(root, 'aside'):DestroyImmediate() return heard()"},
        {5, "return heard()", "ends 9"},
    });
}

// Each pair shares all that is below it. To walk that anew for each event would take for ever.
TEST_F(EventKindsTest, ALongDialogueOfPairsIsOverAtOnce) {
    // Opens a node without closing it, so that the next pair lands below this one.
    const std::string pair =
        "<child><component class='CGLuaEventShake'/><component class='CGLuaEventShake'/>";
    // The closing tags are gathered in `end`, one for each node opened, and added at the bottom.
    std::string dialogue = "<child><component class='WEventPlayOther' eventObj='aside'/>", end = "</child>";
    // With 40 levels of two events each, a walk that starts over for every event would make 2 to
    // the power of 40 visits, about a million million. Shakes without a node are over at once, and
    // the levels must not cost a frame each either: the drama ends in frame 4.
    for (int depth = 0; depth < 40; ++depth) dialogue += pair, end += "</child>";
    perform(dialogue + end, "<child name='aside' as='aside'>" + event("CGLuaEventShake") + "</child>");
    story({{100, "return heard()", "ends 4"}});
}

TEST_F(EventKindsTest, ADialogsLabelsGoByTheirNumbers) {
    load("dialog", R"(<asset class="SceneNode">
        <component class="CGDialogTextGroup"><m_textGroup><item value="a"/><item value=""/><item value="b"/></m_textGroup></component>
        <child><component class="Text" as="a"/></child><child><component class="FadeText" as="b"/></child></asset>)");
    story({{0, R"(local group = dialog:Instantiate():GetComponent('CGDialogTextGroup')
                  for i = -1, 3 do group:SetTextAtIndex(i, 'line ' .. i) end
                  return group:GetTextComponentAt(0).text, reflect(group:GetTextComponentAt(2), 'originText'), group:GetTextComponentAt(3))",
            "line 0, line 2, nil"}});
}

} // namespace
