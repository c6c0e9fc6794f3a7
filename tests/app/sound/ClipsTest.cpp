/*
 * Plays short clips through the sound cache and follows each player from its request through
 * fading and ending to its return to the pool. The Lua helpers log each end callback as
 * "name=true" if the clip played out and "name=false" if it was cut off or couldn't be loaded. A
 * story's steps play their frames first and then run their chunk, so the expected volumes and ends
 * follow from the count of frames. Most tests load their clips beforehand, because a clip that is
 * still loading would shift those counts.
 */
#include "tests/app/sound/SoundGame.h"

#include <fmt/format.h>

namespace {

// The clips a, b and c take 0.95 seconds each, so ten frames; "long" takes a minute.
class SoundClips : public SoundGame {
protected:
    // At 100 samples a second, 95 samples make the 0.95 seconds and 6000 make the minute. The node
    // bundle is there to be requested as a sound although it holds none.
    SoundClips() {
        for (const auto& [name, samples] : {std::pair{"a", 95}, {"b", 95}, {"c", 95}, {"long", 6000}})
            write(fmt::format("assets/clips/{}.ombext", name),
                  fmt::format("<bundle name='{}'><asset class='AudioClip' sampleFrequency='100' "
                              "lengthInSamples='{}'/></bundle>",
                              name, samples));
        write("assets/clips/node.ombext", "<bundle name='node'><asset class='SceneNode'/></bundle>");
        // told() empties the record as it returns it, so each step sees only the ends since the
        // last call. request() leaves the player silent, while sound() also plays it once with a
        // callback.
        run(R"(
            ended = ''
            function path(name) return 'clips/' .. name .. '.ombext' end
            function cache() return SoundCacheMan.get_Instance() end
            function request(name, priority, type) return GameUtil.RequestSound(path(name), type or 'fx', priority or 100) end
            function tell(word) return function(isOver) ended = ended .. word .. '=' .. tostring(isOver) .. ' ' end end
            function told() local all = ended ended = '' return all end
            function sound(name, priority, type)
                local player = request(name, priority, type)
                player:Play(0, false, tell(name))
                return player
            end
            function source(player) return player:GetComponent('AudioSource') end
            function under(name) return cache().transform:Find(name) end)");
    }

    // Plays each clip until its source runs, which proves that it is loaded, then stops it. The
    // three frames at the end let the players go back to the pool before the test begins.
    void load(std::initializer_list<const char*> names) {
        for (const char* name : names) {
            ASSERT_EQ(run(fmt::format("p = request('{}') p:Play(0, true)", name)), "");
            playUntil("source(p).isPlaying");
            run("p:Stop(0)");
        }
        play(3);
    }
    // Goes on to the next multiple of 60, by at least one frame, so that a following step of 60
    // frames ends exactly on the next cleanup.
    void playToCleanup() {
        do frame();
        while (engine.time.frameCount % 60 != 0);
    }
};

TEST_F(SoundClips, AFullTypeRefusesOrFadesOutItsLeastImportant) {
    load({"a", "b", "c", "long"});
    // A lower number is more important. With two places taken by 10 and 50, a request with 50 or
    // 60 gets nil, while 49 pushes out the 50, which fades over ten frames and reads 0.5 after
    // five. The 25 is the length of "a=true ", "long=false " and "c=true " together, whatever
    // their order. A limit of 0 refuses newcomers but lets the playing clip finish.
    story({
        {0, "GameUtil.SetSoundMaxCount('fx', 2) a, l = sound('a', 10), sound('long', 50)"},
        {0, "return request('b', 50), request('b', 60), request('b', 60, 'clips') ~= nil", "nil, nil, true"},
        {0, "c = sound('c', 49) return a.IsPlaying, l.IsPlaying, c.name, c.m_type",
         "true, false, clips/c.ombext, fx"},
        {5, "return round(l.currentVolume), told()", "0.5, "},
        {6, "return l.name, l.transform.parent.name, source(l).isPlaying, #told()",
         "sound, unused SoundOne, false, 25"},

        // The eviction stands although the clip refuses so soon again.
        {0, "GameUtil.SetSoundMaxCount('fx', 1) l = sound('long') return request('long', 1), l.IsPlaying",
         "nil, false"},
        {11, "return told()", "long=false "},
        {0, "sound('a') GameUtil.SetSoundMaxCount('fx', 0) return request('b', -1)", "nil"},
        {10, "return request('b', -1), told()", "nil, a=true "},
    });
}

TEST_F(SoundClips, FadesAndEndsGoByGameTime) {
    load({"a", "long"});
    // Volumes are the player's own times the fade: 0.5 after 0.4 of a one second fade-in is 0.2.
    // The fade goes on while the type is muted, so the full 0.5 is there afterwards, and 0.2 into
    // a fade-out of 0.5 leaves 0.3. The second Play() replaces the callback, so only "again" is
    // told.
    story({
        {0,
         "p = request('long') p.volume, p.maxDistance = 0.5, 7 p:Play(1, false, tell('long')) return "
         "p.currentVolume",
         "0"},
        {4, "return round(source(p).volume), source(p).maximumDistance", "0.2, 7"},
        {0, "GameUtil.SetSoundMute('fx', true, false) return p.mute, GameUtil.GetSoundMute('fx')",
         "false, true"},
        {0, "GameUtil.SetSoundMute('fx', true) return source(p).volume", "0"},
        {9, "GameUtil.SetSoundMute('fx', false) p:Stop(0.5) return source(p).volume, p.IsPlaying",
         "0.5, false"},
        {2, "return round(p.currentVolume), told()", "0.3, "},
        {4, "return told()", "long=false "},
        {0, "return request('a') == p, p.volume", "true, 0.5"}, // faded out, and not played at once
        {2, "return p.name, told()", "sound, "},
        {1, "p = sound('a') p:Play(0, false, tell('again'))"},
    });
    engine.time.timeScale = 0.5f;
    engine.Pause(true);
    engine.Pause(false);
    // At half speed a frame counts 0.05 seconds. After 18 frames the source is silent, but the
    // player has counted only 0.9 of 0.95 and still plays; two more frames end it. A loop drops
    // its callback, so stopping it tells nothing.
    story({
        {18, "return source(p).isPlaying, p.IsPlaying, round(p.currentVolume)", "false, true, 0.1"},
        {2, "p = request('a') p:Play(0, true, tell('loop')) return told()", "again=true "},
        {30, "p:Stop(0) return told()", ""},
    });
    EXPECT_EQ(takeLog(), "Loop sound should not be set over callback!");
}

TEST_F(SoundClips, WhatMovesASoundMovesNoOther) {
    load({"a", "b"});
    // The first sound follows a target to x 50. Once it is stopped, the next sound must start at 0
    // and stay there, so neither the position nor the Follow component may be passed on.
    story({
        {0, R"(local target = SceneNode.SceneNode('target') target.position = v3(50, 0, 0)
               p = sound('a') p.sceneNode:AddComponent('Follow').Target = target.transform)"},
        {2, "local there = p.sceneNode.position.x p:Stop(0) p = sound('b') return there", "50"},
        {2, "return p.sceneNode.position.x", "0"},
    });
}

TEST_F(SoundClips, AStoppedLoopEndsWhateverItsVolumeIs) {
    load({"a"});
    // A fade-out that waited for the volume to reach 0 could go wrong here: the volume is changed
    // from outside, or is NaN, for which every comparison is false.
    for (const char* stop : {"p:Play(5, true) p:Stop(1) p.currentVolume = 0.1", // as after a pause
                             "p.volume = 0/0 p:Play(0, true) p:Stop(1)"})
        story({{0, "p = request('a')"}, {0, stop}, {3, "return p.name", "sound"}});
}

TEST_F(SoundClips, AListIsPlayedFromTheEndCallbackPastWhatIsMissing) {
    // The next request is made inside the end callback of the one before. An absent file and a
    // bundle without a clip also call back, with false, so the list doesn't get stuck. One unused
    // player at the end shows that a single one served all five.
    run(R"(local list = {'a', 'missing', 'b', 'node', 'c'}
           function playNext()
               local name = table.remove(list, 1)
               if not name then over = true return end
               request(name):Play(0, false, function(isOver) tell(name)(isOver) playNext() end)
           end
           playNext())");
    playUntil("over");
    story({{3, "return told(), under('unused SoundOne').childCount",
            "a=true missing=false b=true node=false c=true , 1"}});

    // Until the cleanup forgets it, a clip that failed is refused at once.
    run("request('gone'):Play(0, false, tell('gone'))");
    playUntil("told() == 'gone=false '");
    EXPECT_EQ(run("return request('gone')"), "nil");
}

TEST_F(SoundClips, WhoEndsWhileItsClipIsLoadingGetsItNoMore) {
    load({"long"});
    // The limit of -1 holds loading back, so the player of "a" is stopped and reused for "long"
    // while its first clip is still on the way. That clip must not start in the reused player when
    // it arrives; only the player in "waiting" may get it.
    run("GameUtil.SetLoadTimeLimit(-1) p = sound('a') p:Stop(0) q = sound('long')");
    play(3);
    run("waiting = sound('a', 1, 'other') GameUtil.SetLoadTimeLimit(1000)");
    playUntil("source(waiting).isPlaying");
    story({{11, "return p == q, q.IsPlaying, told()", "true, true, a=false a=true "}});

    // The load comes back after its clip is gone.
    run("sound('b', 1, 'other') SceneNode.DestroyImmediate(under('clips').sceneNode)");
    playUntil("told() == 'b=false '");
    // Both requests are for the same clip, but only the one made after ClearStaticState() may
    // report its end.
    run("sound('c', 1, 'other') SoundCacheMan.ClearStaticState() sound('c')");
    playUntil("ended ~= ''");
    EXPECT_EQ(run("return told()"), "c=true ");
}

TEST_F(SoundClips, EachUseOfAClipEndsExactlyOnce) {
    load({"long"});
    // Eighteen uses are lost in three ways: destroyed before playing, destroyed while playing, and
    // given back by hand. The three frames between them matter, as a clip refuses a second request
    // that comes too soon.
    for (const char* lose :
         {"SceneNode.DestroyImmediate(request('long').sceneNode)",
          "SceneNode.DestroyImmediate(sound('long').sceneNode)", "cache():GiveBack(sound('long'))"})
        for (int i = 0; i < 6; ++i) story({{3, lose}});
    story({{3, "p = request('long') return p.IsPlaying, source(p).isPlaying", "false, false"}});
    // With the request above, these make five uses, and the next one gets nil. A lost use that
    // still counted would bring the nil earlier, and one that was taken off twice would bring it
    // later.
    for (int i = 0; i < 4; ++i) story({{3, "return request('long') ~= nil", "true"}});
    story({
        {3, "return request('long')", "nil"},
        {600, "return p.name, told()", "clips/long.ombext, "}, // no timer or callback from before
    });
}

TEST_F(SoundClips, TheCleanupFreesOneStaleClipAtATimeAndTheOldestPlayers) {
    load({"a", "b"});
    // Starts right after a cleanup, so each step of 60 frames below holds exactly one.
    playToCleanup();
    // The 0 isn't taken as a limit: one unused player is still kept, and it is the newer one.
    // RemoveSound() leaves the old clip's node in place, so the new request makes three. Each
    // cleanup then takes one away, until only the clip that still loops is left.
    story({
        {0,
         "cache().maxUnusedSoundCount = 1 cache().maxUnusedSoundCount = 0 "
         "template = SceneNode.SceneNode('template') template:AddComponent('AudioSource').pitch = 2 "
         "SoundCacheMan.set_goPrefab(template) "
         "first, second = sound('a', 1, 'x'), sound('b', 1, 'y') first:Stop(0) second:Stop(0) "
         "return source(second).pitch",
         "2"},
        {60, "return under('unused SoundOne').childCount, second.name, under('clips').childCount",
         "1, sound, 2"},
        {0,
         "cache():RemoveSound(path('a')) p = request('a') p:Play(0, true) return under('clips').childCount",
         "3"},
        {60, "return under('clips').childCount", "2"},
        {60, "return under('clips').childCount", "1"},
    });
    // The looping clip is in use and has to survive this, so the next request for it plays after a
    // single frame.
    engine.resources.UnloadUnusedAssets();
    story({{1, "q = sound('a', 1, 'x') return under('clips').childCount, source(q).isPlaying", "1, true"}});
    // Twenty frames are twice the length of the clip, so its callback would have come by then if
    // clearing the state had left it alive.
    run("told() SoundCacheMan.ClearStaticState()");
    story({{20, "return told(), SoundCacheMan.get_goPrefab()", ", nil"}});
}

TEST_F(SoundClips, WrongArgumentsAreRefused) {
    // The GameUtil functions name the parameter that is wrong, and a 1 doesn't pass for true. The
    // cache's own methods throw on null instead.
    check({
        {"GameUtil.RequestSound('a', {})", "RequestSound: param 2 must be string"},
        {"GameUtil.RequestSound('a', 'fx')", "RequestSound: param 3 must be number [0-255]"},
        {"GameUtil.SetSoundMute('fx', 1)", "SetSoundMute: param 2 must be boolean"},
        {"GameUtil.SetSoundMaxCount('fx')", "SetSoundMaxCount: param 2 must be number"},
        {"cache():RequestSound(nil, 'fx', 1)", "ArgumentNullException", error},
        {"cache():GetMute(nil)", "ArgumentNullException", error},
        {"cache():GiveBack(nil)", "NullReferenceException", error},
    });
}

} // namespace
