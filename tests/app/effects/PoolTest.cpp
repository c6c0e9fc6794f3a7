/*
 * Exercises the effect pool from both sides: Lua snippets and native calls borrow players (FxOne)
 * from FxCacheMan, start them, move them about the scene and end them, and what they report is
 * compared with expected text. A player is requested by path, shows an instance of its template
 * once that is loaded and playback has started, and afterwards may serve a later request together
 * with that instance. Snippets in one test share Lua globals and the state of the pool, so their
 * order matters. Waits are counted in frames, and the expectations fit a step of 0.1 s. A playing
 * spark costs 18, so 72 means four of them.
 */
#include "tests/app/effects/EffectsFixture.h"

#include "effects/FxCacheMan.h"
#include "effects/FxOne.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

// Runs a host function in the middle of a node's destruction, the moment at which the pool is
// easiest to catch half dismantled. Set bury before the node can go: calling an empty
// std::function throws.
struct Mourner final : ScriptBehaviour {
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    void OnDestroy() override { bury(); }
    std::function<void()> bury;
};
// With constinit the description is a compile-time constant, so it is complete before any dynamic
// initialisation could ask for it.
constinit TypeInfo Mourner::Type{describe<Mourner, ScriptBehaviour>("Mourner")};

class PoolTest : public EffectsFixture {
protected:
    // The values here come back in the expectations: layer 3 is how a glow shows that it lies on
    // its template's own layer, 0.25 s is the length flash brings along, and costly has one cost
    // per detail level, counted from 0. The bundle words holds an asset but no effect, so a
    // request for it loads something that can't be played.
    PoolTest() {
        addEffect("spark", "<child name='glow' layer='3'><component class='MeshRenderer'/></child>");
        addEffect("flash", "<component class='FxDuration' duration='0.25'/>");
        addEffect("costly", "<component class='FxLOD'><costLevels><item value='0.1'/><item value='7.3'/>"
                            "<item value='40.7'/></costLevels></component>");
        addBundle("words", "<asset class='TextAsset'/>");
    }
    // Takes the last entry of the list of ordinary players, so at least one has to be borrowed:
    // back() on an empty list is undefined. Stable players are in another list and aren't found
    // here.
    static FxOne& newestPlayer() { return *FxCacheMan::Instance().GetFxList().back(); }
};

TEST_F(PoolTest, OneLifeFromItsRequestToTheNextBorrower) {
    // The template isn't loaded yet, hence known is false and the player counts as playing while
    // mFx is nil and the cost is 0. The path comes back in lower case with a forward slash, so
    // differently written requests meet under one name. The begin callback given to
    // PlayWithCallback is heard later, but 'dropped', added just before it, is not.
    check({{R"(hero = node('hero')
               holder, known = GameUtil.RequestFx('FX\\Spark.ombext', 3)
               holder:SetParent(hero, false) holder.layer = 9
               player = holder:GetComponent('FxOne')
               player.id = 5
               player:AddBeginPlayCallback(note('dropped'))
               player:PlayWithCallback(0.45, -1, 0, function(given) note(given == holder and 'begin')() end)
               player:AddBeforeLifeEndCallback(function() note(player.mFx and 'ending')() end)
               return known, player.mName, player:IsPlaying(), player.mFx, pool().currentFxCost, notes())",
            "false, fx/spark.ombext, true, nil, 0, "}});
    FxOne& player = newestPlayer();
    // Native handlers are added after the script's callback and still run before it at the start,
    // as 'host-begin begin' shows. At the end it is the other way round: 'ending host-end'.
    player.AddBeginPlayEventHander([&](SceneNode&) { run("note('host-begin')()"); });
    player.AddEndHandler([&](FxOne&, bool isDestroy) { run(isDestroy ? "" : "note('host-end')()"); });
    // The inner call yields the token that the outer one removes. If removal failed, the FAIL()
    // would go off when the life ends.
    player.RemoveEndHandler(player.AddEndHandler([](FxOne&, bool) { FAIL(); }));
    finishLoads();
    // The load has answered: the instance is there, its cost is counted, and the glow took layer 9
    // from the holder instead of its own 3. A begin callback added now runs at once, since the
    // start is already past. Play(9) and PlayDo on a running player change nothing: the duration
    // stays 0.45 and there is still one child.
    check({
        {"return notes(), pool().currentFxCost, part(player, 'glow').layer", "host-begin begin, 18, 9"},
        {"instance = player.mFx player:AddBeginPlayCallback(note('late')) player:Play(9) player:PlayDo() "
         "return notes(), round(player.mDuration), holder.transform.childCount, pool().currentFxCost",
         "late, 0.45, 1, 18"},
    });
    // Four frames make 0.4 s, short of 0.45, so nothing may have ended yet. The fifth brings 0.5 s
    // and with it the end.
    frames(4);
    check({{"return notes()", ""}});
    frame();
    // After the end the holder has left the hero, the instance is inactive but kept, and the
    // script's handles to player and holder are dead although the native objects live on. The next
    // request gets that same instance, with id back at 0 and the glow back on layer 3, so nothing
    // set by the last borrower leaks through.
    check({
        {"return notes(), pool().currentFxCost, #pool():GetFxList(), hero.transform.childCount, "
         "instance.activeSelf",
         "ending host-end, 0, 0, 0, false"},
        {"player:Stop()", "invalid userdata", error},
        {"return holder:get_name()", "invalid userdata", error},
        {R"(again, known = pool():RequestFxEx(path('spark'), 0)
            again:PlayWithCallback(-1, -1, 0, note('begin'))
            return known, again.mFx == instance, again.id, part(again, 'glow').layer, notes())",
         "true, true, 0, 3, begin"},
        {"again:AddEndHandler(nil) again:AddBeginPlayEventHander(print)", "expected, got function", error},
    });
    // The second life runs in the same native object as the first, which is what makes the invalid
    // script handles above necessary: an old handle would otherwise steer the new borrower's
    // effect.
    EXPECT_EQ(&newestPlayer(), &player);
    EXPECT_EQ(run(eachPair(FxOne::Type, "request('spark')", {.values = "mFx = hero"})), "");
    // Setting lodLevel also changes currentFxCost, so the two are named as linked. EnabledCulling
    // is skipped because lodLevel reads differently while it is off, as the budget test shows.
    EXPECT_EQ(run(eachPair(FxCacheMan::Type, "pool()",
                           {.linked = "lodLevel currentFxCost", .skipped = "EnabledCulling"})),
              "");
}

TEST_F(PoolTest, ATemplateThatComesTooLateOrNever) {
    // Three players wait for two templates. The first spark may last 0.15 s, the other two ask for
    // 9 s, and flash has a duration of its own that overrides the one asked for.
    run(R"(function waiting(name, duration)
               local player = request(name)
               player:PlayWithCallback(duration, -1, 0, note('begin-' .. name))
               player:AddBeforeLifeEndCallback(note('end-' .. name))
               return player
           end
           GameUtil.SetLoadTimeLimit(-1)
           waiting('spark', 0.15) waiting('flash', 9) patient = waiting('spark', 9))");
    frames(3);
    check({{"GameUtil.SetLoadTimeLimit(1000) return notes()", ""}});
    finishLoads();
    // Time spent waiting counts as life, but is judged when the template arrives. After 0.3 s the
    // 0.15 s spark and the flash with its own 0.25 s are over, so they end without a begin. The
    // patient spark has most of its 9 s left and begins. Players of one template are answered in
    // the order of their requests, hence end-spark before begin-spark.
    const std::string heard = run("return notes()"); // the two loads end in any order
    EXPECT_TRUE(heard == "end-spark begin-spark end-flash" || heard == "end-flash end-spark begin-spark")
        << heard;

    // One path has no bundle and the other has one without an effect. Both must end the waiting
    // player with its end callback and no begin.
    for (const std::string name : {"missing", "words"}) {
        run("name = '" + name + "' waiting(name, -1) early = request(name)");
        finishLoads();
        // The player that was requested but not started outlives the failed load and goes when
        // Play is called on it. From then on the path is known to have failed: a new request gives
        // nil with known set to true, which differs from the 'nil, false' of a request refused for
        // lack of room.
        check({{"early:Play(-1) return notes() == 'end-' .. name, isGone(early), "
                "pool():RequestFxEx(path(name), 0)",
                "true, true, nil, true"}});
    }
    run("nameless = pool():RequestFx('', 0) nameless:Play(-1) ResourceManager.ForceUseGC() unnumbered = "
        "play('costly')");
    finishLoads();
    // The two players left are the patient spark and the costly one. A nil path is rejected as a
    // bad argument and doesn't reach the pool as a request.
    check({
        {"return isGone(nameless), unnumbered.mFx ~= nil, #pool():GetFxList()", "true, true, 2"},
        {"pool():RequestFx(nil, 0)", "path", error},
    });
    log.clear();
}

TEST_F(PoolTest, UnusedTemplatesExpireAndIdlePlayersAreTrimmed) {
    warmUp("spark");
    warmUp("flash");
    // CacheTime is in seconds, and the limit of 3 concerns idle players, not playing ones. The
    // request for flash is held in kept to the end, so its template stays in use while that of
    // spark is left to age.
    check({{R"(FxCacheMan.CacheTime, pool().maxUnusedFxCount = 10, 3
               function shelf(name) return pool().transform:Find(name) end
               GameUtil.CreateUnusedFxCache(2)
               kept = request('flash')
               return shelf('assets').childCount, shelf('unused FxOne').childCount)",
            "4, 3"},
           {"pool().maxUnusedFxCount = 1", ""}});
    // 99 frames are 9.9 s, just under the CacheTime of 10, so the spark's template must still be
    // there. The idle players have meanwhile been cut to the new limit of 1.
    frames(99);
    check({{"return shelf('assets'):GetChild(0).name, shelf('unused FxOne').childCount",
            "fx/spark.ombext, 1"}});
    // Now the unused time is well past 10 s. The spark's cache object isn't destroyed but emptied
    // and renamed to 'unused', ready for another path, and its resources are let go. Those of
    // flash stay because a player still holds it.
    frames(62);
    check({{"local cache = shelf('assets'):GetChild(0) return cache.name, cache.childCount", "unused, 0"}});
    EXPECT_EQ(heldResources().find("spark"), std::string::npos);
    EXPECT_NE(heldResources().find("flash"), std::string::npos);

    // The cache is taken for another path before its first load has answered.
    run("request('spark'):Stop() pool():ClearUnusedCache() second = play('costly')");
    finishLoads();
    // The answer for spark must not land in a cache that by now belongs to costly. The count is
    // still 4, so costly took over an emptied cache instead of adding a fifth.
    check({{"return second.mFx.name, shelf('assets').childCount", "costly, 4"}});
}

TEST_F(PoolTest, AFullBudgetEndsTheOldestOfTheLeastImportant) {
    warmUp("spark");
    warmUp("costly");
    // The budget is a limit of 4 with four sparks playing, at 4 x 18 = 72. A fifth of priority 2
    // is refused, since equal priority isn't enough to push anyone out. A negative priority makes
    // a player stable: it goes into its own list and adds nothing to the cost. Priority 5 then
    // ends player 1, the oldest of those with priority 2.
    check({
        {R"(pool().maxFxCount = 4
            for i, priority in ipairs{2, 7, 2, 2} do play('spark', -1, priority):AddBeforeLifeEndCallback(note(i)) end
            return pool().currentFxCost, pool():RequestFxEx(path('spark'), 2))",
         "72, nil, false"},
        {"stable = play('spark', -1, -1) return pool().currentFxCost, #pool():GetStableFxList()", "72, 1"},
        {"play('spark', -1, 5) return notes(), pool().currentFxCost", "1, 72"},
        {"pool().maxFxCount = 1 return play('spark', -1, 3) ~= nil, notes(), pool().currentFxCost",
         "true, 3 4, 54"},
        {"FxCacheMan.EnabledCulling = false free = play('costly') return FxCacheMan.lodLevel, "
         "pool().currentFxCost",
         "2147483647, 72"},
        {"FxCacheMan.EnabledCulling = true FxCacheMan.lodLevel = -1 return FxCacheMan.lodLevel", "10"},
        {"FxCacheMan.lodLevel = 1 return round(pool().currentFxCost)", "61.3"},
        {"free.priority = -1 FxCacheMan.EnabledCulling = false pool():GiveBack(free) return "
         "pool().currentFxCost",
         "54"},
        {"FxCacheMan.ClearStaticState() return FxCacheMan.lodLevel, pool().maxFxCount, pool().currentFxCost",
         "10, 30, 0"},
    });
}

TEST_F(PoolTest, CallbacksMayEndTheLifeThatCallsThem) {
    warmUp("spark");
    // Stop and Play from within an end callback are ignored, since the life is already ending, and
    // the callbacks that follow are still heard.
    check({
        {R"(local player = play('spark')
            player:AddBeforeLifeEndCallback(function() player:Stop() player:Play(1) note('first')() end)
            player:AddBeforeLifeEndCallback(note('second'))
            player:Stop()
            return notes(), isGone(player))",
         "first second, true"},
        // One that adds itself again hears of the next end when it is added after this one.
        {R"(local aura, calls = play('spark', -1, -1), 0
            local function again()
                calls = calls + 1
                if calls < 9 then aura:AddBeforeLifeEndCallback(again) end
            end
            again()
            aura:Play(-1) aura:Play(-1)
            again()
            aura:Stop()
            return calls)",
         "4"},
        {R"(local player = request('spark')
            player:AddBeginPlayCallback(function()
                player:Stop()
                heir = request('spark')
                heir:AddBeginPlayCallback(note('heir'))
            end)
            player:AddBeginPlayCallback(note('second'))
            player:PlayWithCallback(-1, -1, 0, note('third'))
            return notes(), heir.sceneNode.activeSelf, heir:IsPlaying())",
         ", false, false"},
        {"heir:Play(-1) heir:Stop() return notes()", "heir"},
        {R"(local player = request('spark')
            player:AddBeginPlayCallback(FxCacheMan.ClearStaticState)
            player:AddBeginPlayCallback(note('second'))
            player:Play(1)
            return notes(), #pool():GetFxList())",
         ", 0"},
    });
}

TEST_F(PoolTest, GameUtilPlacesAndPlaysAndGivesNilForALifeThatIsOver) {
    warmUp("spark");
    // A duration of 0 or nan is over at once, so the caller gets nil instead of a node that is
    // about to be reused. The missing flags are reported before anything is borrowed, which the
    // count of 0 players and 0 children confirms.
    check({
        {R"(hero = node('hero', v3(1, 0, 0))
            function through(name, parent, duration, flags)
                return GameUtil[name](path('spark'), parent, v3(0, 2, 0), Quaternion.identity, duration, 0, -1, flags)
            end
            return through('PlayFx', hero, 0, 0), through('PlayFxAsChild', hero, nan, 0))",
         "nil, nil"},
        {"through('PlayFx', hero, 1, nil)", "bad argument #8", error},
        {"return #pool():GetFxList(), hero.transform.childCount", "0, 0"},
        {"return text(through('PlayFxAsChild', hero, 1, 0).position, through('PlayFx', nil, 1, 0).position)",
         "1,2,0 0,2,0"},
        {"return through('PlayFxAsChild', nil, 1, 0):GetComponent('FxOne'):IsPlaying()", "false"},
    });
}

TEST_F(PoolTest, WhatARequestEndsCarriesNoNewEffect) {
    warmUp("spark");
    // The limit of 1 forces the new effect to end the old one, to which the requested parent
    // belongs. After that the parent is no longer a valid place, so the request yields nil and
    // leaves no player and no cost behind.
    run(R"(pool().maxFxCount = 1
           function onto(find) -- a new effect onto a part of one that has to make room for it
               local old = play('spark')
               local parent = find(old)
               local made = GameUtil.PlayFx(path('spark'), parent, v3(), Quaternion.identity, -1, 5, -1, 0)
               return made, #pool():GetFxList(), pool().currentFxCost
           end
           function itself(player) return player.sceneNode end
           function glow(player) return part(player, 'glow') end
           function pet(player) -- which hangs on it
               local other = play('spark', -1, -1)
               other.sceneNode:SetParent(glow(player), false)
               return glow(other)
           end)");
    // Room for 0 or 3 idle players covers both fates of the ended one, destroyed or put back on
    // the shelf. The parent is checked on the player's node, within its instance, and on another
    // effect that hangs there.
    for (const char* idlePlayers : {"0", "3"})
        for (const char* parent : {"itself", "glow", "pet"}) {
            run(fmt::format("pool().maxUnusedFxCount = {} GameUtil.CreateUnusedFxCache(0)", idlePlayers));
            EXPECT_EQ(run(fmt::format("return onto({})", parent)), "nil, 0, 0") << idlePlayers << parent;
        }
}

// A spark still hangs on a missile that has ended, and more fire is put onto it.
TEST_F(PoolTest, NoPlayerOrInstanceServesWhatHangsOnIt) {
    warmUp("spark");
    for (const char* place : {"missile.sceneNode", "missile.mFx"}) {
        run(fmt::format("missile, spark = play('spark'), play('spark', -1, -1) "
                        "spark.sceneNode:SetParent({}, false) missile:Stop()",
                        place));
        // Reusing the missile's player or instance for the fire would close a ring, because the
        // spark still hangs below it: the fire would be the ancestor of its own parent. The count
        // is 1 because the spark is stable and so isn't in this list.
        check(
            {{R"(fire = GameUtil.PlayFx(path('spark'), spark.sceneNode, v3(), Quaternion.identity, -1, 5, -1, 0)
                   return fire.parent == spark.sceneNode, #pool():GetFxList())",
              "true, 1"},
             {"fire:GetComponent('FxOne'):Stop() spark:Stop()", ""}});
    }
}

TEST_F(PoolTest, WhatIsBeingDestroyedServesNobodyAnyMore) {
    warmUp("spark");
    // bury runs while the hero is being destroyed. An effect onto him must be refused, as it would
    // go down with him. One without a parent must succeed, but not with the player or instance of
    // the aura just stopped if those are going down too.
    run(R"(hero = node('hero') pet = node('pet') pet:SetParent(hero, false)
           aura = play('spark') aura.sceneNode:SetParent(hero, false)
           function bury()
               aura:Stop()
               local function smoke(parent)
                   return GameUtil.PlayFx(path('spark'), parent, v3(), Quaternion.identity, -1, 5, -1, 0)
               end
               note(smoke(hero) and 'on the hero' or 'refused')()
               other = smoke(nil):GetComponent('FxOne')
           end)");
    Weak<SceneNode> hero = SceneNode::Find("hero");
    SceneNode::Find("pet")->transform()->SetSiblingIndex(1); // so it goes first
    SceneNode::Find("pet")->AddComponent<Mourner>()->bury = [this] { run("bury()"); };
    EngineObject::DestroyImmediate(hero.get());
    frame();
    // Checked a frame later, so that destruction still under way would have taken the new effect
    // by now. The cost of 18 shows that the aura was taken off and the new one counted once.
    check({
        {"return notes(), other:IsPlaying(), other.mFx.activeInHierarchy, pool().currentFxCost, "
         "#pool():GetFxList()",
         "refused, true, true, 18, 1"},
        {"other:Stop() return pool().currentFxCost, play('spark').mFx.activeInHierarchy", "0, true"},
    });

    // A Destroy that comes due after the player's life takes no other effect with it.
    run("local spark = play('spark') SceneNode.Destroy(spark.sceneNode, 0.2) spark:Stop() other = "
        "play('spark')");
    // Three frames are 0.3 s, past the 0.2 s of the pending Destroy. It was meant for a life that
    // has ended, so it must not reach the next borrower.
    frames(3);
    check({{"return other:IsPlaying()", "true"}, {"other:Stop()", ""}});

    // Nor does that of an instance.
    run("local spark = play('spark') SceneNode.Destroy(spark.mFx, 0.2) spark:Stop() other = play('spark')");
    frames(3);
    check({{"return other.mFx ~= nil", "true"}, {"other:Stop()", ""}});

    // The pool's own end, with which all players go.
    run(R"(SceneNode.Find('fx').name, tree, far = 'last', node('tree'), play('spark')
           far.sceneNode:SetParent(tree, false)
           function bury() far:Stop() note(tostring(request('spark')))() end)");
    SceneNode::Find("last")->AddComponent<Mourner>()->bury = [this] { run("bury()"); };
    run("SceneNode.DestroyImmediate(pool().sceneNode)");
    frame();
    check({{"return notes(), tree.transform.childCount, play('spark'):IsPlaying()", "nil, 0, true"}});
}

// The effect ends with all that is its own, and he with neither his aura nor his listeners.
TEST_F(PoolTest, WhoSitsOnAnEffectThatEndsKeepsAllThatIsHis) {
    addEffect("carpet", "<child name='seat'><component class='OmbraAssist.AnimationEventTrigger'/></child>"
                        "<child name='fringe'/>");
    warmUp("spark");
    warmUp("carpet");
    run(R"(function listen(node, word)
               local bell = node:GetComponent('OmbraAssist.AnimationEventTrigger')
               bell:AddOmbraEventListener(bell.onTrigger, note(word))
               return bell
           end
           hero = node('hero')
           hero:AddComponent('OmbraAssist.AnimationEventTrigger')
           aura = hero:AddComponent('OmbraAssist.PlayGfx') aura.GfxPath = path('spark'))");
    // The hero sits in turn on a part of the instance, on its root and on the player's node. In
    // the last case the instance has also lost a part, so it is incomplete. The first element
    // names the pair type, from which the braced ones take theirs.
    for (const auto& [place, mishap] : {std::pair("part(carpet, 'seat')", ""),
                                        {"carpet.mFx", ""},
                                        {"carpet.sceneNode", ""},
                                        {"carpet.mFx", "part(carpet, 'fringe'):DestroyImmediate()"}}) {
        run(fmt::format(R"(carpet = play('carpet') {}
                           hero:SetParent({}, false)
                           local bauble = node('bauble') bauble:SetParent(hero, false)
                           SceneNode.DestroyEx(bauble, 0.25) SceneNode.DestroyEx(hero:AddComponent('Light'), 0.25)
                           glow, bells = aura:Play(), {{listen(hero, 'hero'), listen(part(carpet, 'seat'), 'carpet')}}
                           instance = carpet.mFx
                           carpet:Stop())",
                        mishap, place));
        frame();
        // The hero's bell still rings while that of the seat has lost its listener, so the notes
        // say 'hero' alone. An intact instance is used again for the next carpet; the one without
        // its fringe isn't, as the next borrower would miss that part.
        check({{"hero:SetParent(nil, false) for _, bell in ipairs(bells) do bell:Execute('') end "
                "return notes(), glow:IsPlaying(), hero.activeInHierarchy, play('carpet').mFx == instance",
                *mishap ? "hero, true, true, false" : "hero, true, true, true"}});
        // Together with the frame before, 0.4 s have passed, more than the 0.25 s after which the
        // bauble is due. A Destroy set on something of the hero's must still happen, even though
        // the effect he sat on has ended.
        frames(3);
        check({{"hero:GetComponent('OmbraAssist.AnimationEventTrigger'):RemoveOmbraEventListeners() "
                "for _, player in ipairs(pool():GetFxList()) do player:Stop() end return "
                "SceneNode.Find('bauble')",
                "nil"}});
    }
}

TEST_F(PoolTest, WhatIsDueToGoIsNotSeenInTheNextEffect) {
    warmUp("spark");
    for (const char* place : {"spark.sceneNode", "spark.mFx"}) {
        // The label has 0.5 s to go and one frame takes 0.1 s. If the pool handed the instance or
        // player out with the label still on it, the next effect would show it for a while.
        run(fmt::format("spark = play('spark') local label = node('label') label:SetParent({}, false) "
                        "SceneNode.DestroyEx(label, 0.5) spark:Stop()",
                        place));
        frame();
        check({{"spark = play('spark') return SceneNode.Find('label')", "nil"}, {"spark:Stop()", ""}});
    }
}

TEST_F(PoolTest, AnEffectServesAgainWhenWhatIsDueToGoFromItHasGone) {
    warmUp("spark");
    run(R"(spark, label = play('spark'), node('label')
           instance = spark.mFx
           label:SetParent(instance, false) SceneNode.Destroy(label) spark:Stop())");
    frame();
    // Counterpart to the test above: once the label has gone, nothing speaks against the instance,
    // and it must be the same one and not a fresh copy.
    check({{"spark = play('spark') return spark.mFx == instance, SceneNode.Find('label')", "true, nil"},
           {"spark:Stop()", ""}});
}

TEST_F(PoolTest, APartThatAScriptMovesWithinItsEffectEndsWithIt) {
    addEffect("orb", "<child name='ball'><component class='OmbraAssist.PlayGfx' m_GfxPath='fx/spark.ombext' "
                     "m_PlayOnStart='1'/></child><child name='hand'/>");
    warmUp("spark");
    warmUp("orb");
    // The spark that the ball starts by itself is stable and counts 1. Since the ball hangs below
    // the hand by then, the end of the orb must find it by belonging and not by its original
    // place.
    check({{"orb = play('orb') part(orb, 'ball'):SetParent(part(orb, 'hand'), false) "
            "local playing = #pool():GetStableFxList() orb:Stop() return playing, #pool():GetStableFxList()",
            "1, 0"}});
}

TEST_F(PoolTest, AnInstanceThatWasTakenToAnotherLayerComesBack) {
    warmUp("spark");
    run(R"(player = play('spark')
           function replay()
               player:Stop()
               player = play('spark')
               return part(player, 'glow').layer
           end)");
    // Each replay ends one life and reads the glow's layer in the next. Whichever way the layer
    // was changed, through the parent or on the player's own node, the next borrower finds the
    // template's 3 again. The 5 set before Play does reach the glow, but for that one life.
    check({
        {"return replay()", "3"},
        {"hero = node('hero') player.sceneNode:SetParent(hero, false) GameUtil.SetRendererLayer(hero, 19) "
         "return replay()",
         "3"},
        {"hero = node('hero') player.sceneNode:SetParent(hero, false) hero:SetLayer(19) return replay()",
         "3"},
        {"player:Stop() player = request('spark') player.sceneNode.layer = 5 player:Play(-1) return "
         "part(player, 'glow').layer, replay()",
         "5, 3"},
    });
}

TEST_F(PoolTest, WhatScriptsAddedToAPlayerGoesWithItsLife) {
    warmUp("spark");
    run(R"(player, slider, told = play('spark', -1, -1), node('slider'):AddComponent('Slider'), ''
           local target = node('target', v3(5, 0, 0))
           player.sceneNode:AddComponent('Follow').Target = target.transform
           player:AddOmbraEventListener(slider.onValueChanged, function(value) told = told .. value .. ' ' end)
           slider.value = 0.5)");
    frame();
    check({{"return told, player.sceneNode.position.x", "0.5 , 5"}});
    run("player:Play(-1) slider.value = 0.25"); // a new start is the same life
    frame();
    check({{"return told, player.sceneNode.position.x", "0.5 0.25 , 5"}});
    // The assert makes sure that the same node is used again, as otherwise a fresh node would pass
    // without proof. The slider's 1 no longer arrives in told, and x is 0 because the Follow is
    // gone.
    run("local id = player.sceneNode:GetInstanceID() player:Stop() player = play('spark', -1, -1) "
        "assert(player.sceneNode:GetInstanceID() == id) slider.value = 1");
    frame();
    check({{"return told, player.sceneNode.position.x", "0.5 0.25 , 0"}});

    // What goes may tell a script, which plays the player once more, destroys it, or leaves more there.
    for (const char* act :
         {"player:Play(-1)", "player.sceneNode:DestroyImmediate()", "player.sceneNode:AddComponent('Follow')",
          "player:AddBeginPlayCallback(function() told = 'begun' end)"}) {
        SCOPED_TRACE(act);
        run(std::string("function act() told = 'gone' ") + act + " end");
        check({{R"(GameUtil.AddKZObjectComponent({OnMoveStyleChange = print}, player.sceneNode, true)
                       :AddBehavior(BehaviorType.Move, act):SetData(v3(9, 0, 0), 1)
                   told = '' player:Stop() player = play('spark', -1, -1)
                   return told, player.sceneNode.name, player:IsPlaying(), player.mFx ~= nil,
                       player.sceneNode:GetComponent('Follow'))",
                "gone, fx, true, true, nil"}});
    }
}

TEST_F(PoolTest, AStablePlayerStartsAnewAndAnyGoesWithItsParentOrItsPool) {
    warmUp("spark");
    run("hero = node('hero') aura = play('spark', 0.25, -2) aura.sceneNode:SetParent(hero, false) "
        "aura:AddBeforeLifeEndCallback(note('ending'))");
    std::string ends;
    FxCacheMan::Instance().GetStableFxList().back()->AddEndHandler(
        [&](FxOne&, bool isDestroy) { ends += isDestroy ? "destroyed" : "ended"; });
    frames(2);
    // The new start at 0.2 s sets the clock back. Two frames later 0.4 s have gone since the first
    // start, yet just 0.2 of the new 0.25 s, so the aura still plays. To scripts the restart is an
    // end and a begin.
    check({{"aura:PlayWithCallback(0.25, -1, 0, note('begin')) return notes(), aura.priority",
            "ending begin, -2"}});
    frames(2);
    check({
        {"return aura:IsPlaying(), aura.mFx.activeInHierarchy, hero.transform.childCount", "true, true, 1"},
        {R"(local other = node('other') local spark = play('spark')
            spark.sceneNode:SetParent(other, false)
            spark:AddBeforeLifeEndCallback(note('never'))
            SceneNode.DestroyImmediate(other:Instantiate())
            local withClone = pool().currentFxCost
            SceneNode.DestroyImmediate(other)
            return withClone, pool().currentFxCost, #pool():GetFxList(), notes())",
         "18, 0, 0, "},
        {"SceneNode.DestroyImmediate(pool().sceneNode) return hero.transform.childCount", "0"},
    });
    // The restart told the native handler nothing. It hears a single end, the one with the pool,
    // and is told that it is a destruction.
    EXPECT_EQ(ends, "destroyed");
    frames(2);
    EXPECT_TRUE(holdsNothing()) << heldResources();
}

// A buff is refreshed on a hero who is hidden, silent and in a window. Then it moves on to his rival.
TEST_F(PoolTest, AStableEffectThatStartsAnewStaysAsItsSurroundingsHaveIt) {
    addEffect(
        "buff",
        "<component class='OmbraAssist.PlaySound'/><component class='Animator' controller='states'/>"
        "<component class='FxLOD'><suddenDisappearRenderers><item value='r'/>"
        "</suddenDisappearRenderers></component>"
        "<child name='glow' layer='3'><component class='MeshRenderer' as='r'/></child>",
        R"(<asset class="AnimationClip" as="rise"><curves><item path="glow" type="Transform" property="localPosition.y">
                <curve><keys><item value="5"/></keys></curve></item></curves></asset>
              <asset class="AnimatorController" as="states"><layers><item name="Base"><states><item name="rest"/>
                <item name="risen" clip="rise"/></states></item></layers></asset>)");
    warmUp("buff");
    run(R"(hero, rival = node('hero'), node('rival')
           function look()
               local glow, sound = part(buff, 'glow'), buff.mFx:GetComponent('OmbraAssist.PlaySound')
               local drawn = glow:GetComponent('MeshRenderer')
               return glow.layer, drawn.enabled, drawn.sortingOrder, sound.ShouldNotPlay, glow.localPosition.y
           end)");
    // The parent is set once after the start and once before it, since what counts as the
    // surroundings may be recorded at either moment.
    for (const char* start :
         {"buff = play('buff', -1, -1) buff.sceneNode:SetParent(hero, false)",
          "buff = request('buff', -1) buff.sceneNode:SetParent(hero, false) buff:Play(-1)"}) {
        run(start);
        run("buff.mFx:GetComponent('Animator'):Play_2('risen')");
        frame();
        // Two starts in a row, because the second could take the state that the first had carried
        // over for the template's own and lose it.
        run(R"(hero:RenderHide(true) GameUtil.ShouldNotPlaySoundInChildren(hero, true)
               GameUtil.SetRendererLayer(hero, 19)
               part(buff, 'glow'):GetComponent('MeshRenderer').sortingOrder = 7
               buff:Play(-1) buff:Play(-1))");
        frame();
        // Under the same parent, layer 19, hidden, order 7, silent and the animated height 5 are
        // kept. After a move to the rival or a StopPlay, the template's values return. Going from
        // 9 back to 0 is a choice too, so the glow follows to 0 and not to its own 3.
        check({{"return look()", "19, false, 7, true, 5"},
               {"buff.sceneNode:SetParent(rival, false) buff:Play(-1) return look()", "3, true, 0, false, 0"},
               {"buff:StopPlay() buff:Play(-1) return look()", "3, true, 0, false, 0"},
               {"buff.sceneNode.layer = 9 buff:Play(-1) return part(buff, 'glow').layer", "9"},
               {"buff.sceneNode.layer = 0 buff:Play(-1) return part(buff, 'glow').layer", "0"},
               {"buff:Stop()", ""}});
    }

    // What the pool has hidden, or a script is about to destroy, doesn't stay.
    run("pool().RenderHide = true buff = play('buff', -1, -1) pool().RenderHide = false buff:Play(-1)");
    check({{"return look()", "3, true, 0, false, 0"}, {"SceneNode.Destroy(buff.mFx) buff:Play(-1)", ""}});
    frame();
    check({{"return look()", "3, true, 0, false, 0"}});
}

TEST_F(PoolTest, AnEffectThatComesLateLiesOnTheLayerOfItsSurroundings) {
    addEffect("wings",
              "<component class='MeshRenderer'/><child name='tip'><component class='OmbraAssist.PlayGfx' "
              "m_GfxPath='fx/spark.ombext' m_PlayOnStart='1'/></child>");
    warmUp("wings");
    run(R"(hero, view = play('wings').mFx:Instantiate(), node('window'):AddComponent('ModelView')
           function glowOf(model) return model:GetComponentInChildren('OmbraAssist.PlayGfx') end)");
    // Clearing the pool each time makes the spark load again, which the nil mFx confirms. The
    // layer is therefore set while there is no glow yet, and must still reach it when it comes.
    for (const char* show : {"GameUtil.SetRendererLayer(hero, 19) shown = hero",
                             "view:SetModelObj(hero, true) shown = view.modelObj",
                             "view:SetModelObj(hero, false) shown = hero"}) {
        run(std::string("FxCacheMan.ClearStaticState() glowOf(hero):Play() ") + show);
        check({{"return glowOf(shown).fxOne.mFx", "nil"}});
        finishLoads();
        check({{"return part(glowOf(shown).fxOne, 'glow').layer", "19"}});
    }

    // A ring that moves on from there lies on its own layer again, also when that was given by hand.
    for (const char* own : {"0", "9"}) {
        run(fmt::format(
            "ring = request('spark', -1) ring.sceneNode.layer = {} ring.sceneNode:SetParent(hero, false) "
            "ring:Play(-1) GameUtil.SetRendererLayer(hero, 31) ring:Play(-1) "
            "ring.sceneNode:SetParent(node('rival'), false) ring:Play(-1)",
            own));
        // A layer of 0 that the node had from the start counts as none given, so the glow falls
        // back to its own 3. The 9 was set by hand and survives both window layers.
        check({{"return part(ring, 'glow').layer", *own == '0' ? "3" : "9"}});
    }
}

// Closed when it gets its model, then opened, closed and opened again. What is tapped stays on its own layer.
TEST_F(PoolTest, EachGlowOfAModelInAWindowLiesOnTheWindowsLayer) {
    warmUp("spark");
    constexpr auto glow =
        "<component class='OmbraAssist.PlayGfx' m_GfxPath='fx/spark.ombext' m_PlayOnStart='1'/>";
    addEffect("elf", fmt::format("<child name='hand' layer='9'>{0}</child><child name='chest' layer='9'>{0}"
                                 "<component class='BoxCollider'/></child>",
                                 glow));
    warmUp("elf");
    run(R"(view = node('window'):AddComponent('ModelView') view.sceneNode:SetActive(false)
           view.modelObj = play('elf').mFx
           function glowOf(model) return model:GetComponentInChildren('OmbraAssist.PlayGfx') end
           function look()
               local glow = glowOf(view.modelObj)
               return part(glow.fxOne, 'glow').layer, glow.transform.childCount
           end)");
    // The hand's glow follows the window to 19 and later to 12, while the chest stays on 9 because
    // it has a collider. The child count of 1 shows that reopening replaces the glow and doesn't
    // add a second.
    check({{"view.sceneNode:SetActive(true) return look()", "19, 1"},
           {"view.sceneNode:SetActive(false) view.sceneNode:SetActive(true) return look()", "19, 1"},
           {"glowOf(view.modelObj):Play() return look()", "19, 1"},
           {"return view.modelObj.transform:Find('chest').sceneNode.layer", "9"},
           {"GameUtil.SetRendererLayer(view.modelObj, 12) glowOf(view.modelObj):Play() return look()",
            "12, 1"}});
}

TEST_F(PoolTest, TheCostIsTheSumOverTheInstancesWhateverScriptsDo) {
    // The fixed seed makes a failure repeatable. Priorities run from -1 to 6, so one in eight
    // players is stable, and durations from -0.2 to 0.8 include lives that are over at once.
    // Callbacks take further steps, nested four deep at most. step and wrongBy are globals because
    // the callbacks and the later runs look them up by name.
    ASSERT_EQ(run(R"(
        math.randomseed(22)
        local random, names = math.random, {'spark', 'flash', 'costly', 'costly', 'words'}
        local players, parents, depth = {}, {}, 0
        pool().maxFxCount, pool().maxUnusedFxCount, FxCacheMan.CacheTime = 4, 3, 0
        callbacks, mostCost = 0, 0

        local function callback()
            callbacks = callbacks + 1
            if depth < 4 then step() end
        end
        local function borrow()
            local player = request(names[random(#names)], random(8) - 2)
            if not player then return end
            local at = random(4)
            parents[at] = parents[at] or node('parent')
            player.sceneNode:SetParent(parents[at], false)
            player:AddBeginPlayCallback(callback)
            player:AddBeforeLifeEndCallback(callback)
            players[random(12)] = player
            return player
        end
        local function start(player) if player then player:PlayWithCallback(random(6) * 0.2 - 0.4, -1, 0, callback) end end
        local onPlayer = {
            start, start,
            function(player) player:Stop() end,
            function(player) player:PlayDo() end,
            function(player) player:DelayLifeEnd(random(3) * 0.1 - 0.1) end,
            function(player) player:AddBeforeLifeEndCallback(callback) end,
            function(player) pool():GiveBack(player) end,
            function(player) if random(4) == 1 then pool():RemoveFx(player) end end,
        }
        local onGame = {
            borrow,
            function() FxCacheMan.lodLevel = random(4) - 1 end,
            function() pool():ClearUnusedCache() end,
            function()
                local at = random(12)
                local parent = parents[at]
                parents[at] = nil
                if parent then SceneNode[random(2) == 1 and 'Destroy' or 'DestroyImmediate'](parent) end
            end,
        }
        function step()
            depth = depth + 1
            local kind, player = random(4), players[random(12)]
            if kind == 1 then start(borrow())
            elseif kind == 2 then onGame[random(#onGame)]()
            elseif player and pcall(function() return player:get_name() end) then onPlayer[random(#onPlayer)](player) end
            depth = depth - 1
        end
        function wrongBy()
            local sum = 0
            for _, player in ipairs(pool():GetFxList()) do sum = sum + (player.mFx and player:GetCost() or 0) end
            mostCost = math.max(mostCost, sum)
            return math.floor(math.abs(sum - pool().currentFxCost) * 1000)
        end)"),
              "");
    for (int i = 0; i < 10000; ++i) {
        if (i % 10 == 0) frame();
        if (i % 50 == 0) finishLoads();
        // The sum over the listed players is compared with the running total after each step, so
        // the first step that breaks it is named. The difference is scaled by 1000 and rounded
        // down, which forgives rounding errors below 0.001.
        ASSERT_EQ(run("step() return wrongBy()"), "0") << "step " << i;
    }
    // Guards against a run that proves little: enough callbacks must have fired, and the cost must
    // have passed the 72 of four sparks. Then step is emptied first, so that the callbacks of the
    // players being stopped don't borrow new ones.
    check({
        {"return callbacks > 2000, mostCost > 72", "true, true"},
        {R"(step = function() end
            for _, list in ipairs{pool():GetFxList(), pool():GetStableFxList()} do
                for _, player in ipairs(list) do player:Stop() end
            end
            pool():ClearUnusedCache()
            return pool().currentFxCost, #pool():GetFxList(), #pool():GetStableFxList())",
         "0, 0, 0"},
    });
    finishLoads();
    EXPECT_TRUE(holdsNothing()) << heldResources();
}

} // namespace
