/*
 * Checks what Lua scripts can do with updates: run one behind their own screens, read versions and
 * the server's directory, and show texts and bars, and also that a stop ends an update wherever it
 * waits. The game starts in a shipped prologue, and a script then fetches the real game through
 * callbacks. Those callbacks are noted in Lua globals, which the tests read back while they play
 * frames. New packages come into use only after a restart. The last tests stop the update while it
 * waits for a box, for the main thread or for a server.
 */
#include "tests/app/update/UpdatingGame.h"

#include "engine/TextAsset.h"
#include "tests/support/Widgets.h"
#include "update/resources/Patcher.h"

namespace {

// Runs the update behind screens of its own, and says yes to a box in its third frame. The function that
// `fails` names raises an error, or gives what `instead` is.
constexpr const char* updatingScript = R"(
    told, steps = '', 0
    local function at(name, work)
        return function(...)
            if not told:find(name) then told = told .. name .. ' ' end
            if fails == name then return instead or error('broken ' .. name) end
            if work then return work(...) end
        end
    end
    local step = at('step', function() steps = steps + 1 if steps < 3 then return 0 end end)
    local finish = at('finish', function(wentWell) return wentWell and 2 or 3 end)
    held = setmetatable({}, {__mode = 'k'})
    local callbacks = {at 'init',
        at('refresh', function(isDownloading, status, progress, size) if isDownloading then total = size end end),
        at('box', function(message, kind) box = message .. ' ' .. kind return step, finish end),
        at('all', function() GameUtil.SetGameResReadyFlag(true) end)}
    for _, callback in ipairs {step, finish, unpack(callbacks)} do held[callback] = true end
    GameUtil.StartResourceUpdate(unpack(callbacks))
)";

// An entry file without SkipPrologue makes the start end in the prologue, so the game at 110 is
// left for a script to fetch. On the carrier's network the update has to ask first, which brings
// the box, step and finish callbacks into play.
class UpdateScriptsTest : public UpdatingGame {
protected:
    UpdateScriptsTest() {
        configure("");
        shipBase(1, gameSaying("prologue"), "shipped/res_base/prologue/");
        server.publish(110, gameSaying("game"));
        engine.application.internetReachability = OmbraEngine::NetworkReachability::CarrierData;
    }
    // Globals such as `fails` must be set before, since the callbacks read them while they run. A
    // callback's name goes into `told` before it can fail, so the wait ends even if the last one
    // raises an error.
    void updateByScript() {
        ASSERT_EQ(run(updatingScript), "");
        playUntil([&] { return run("return told:find 'all' ~= nil") == "true"; });
    }
};

TEST_F(UpdateScriptsTest, ThePrologueFetchesTheGame) {
    ASSERT_EQ(startAnew(), started);
    // The prologue has no version of the game's resources, hence -1, and starting it fetches
    // nothing.
    EXPECT_EQ(seen() + server.fetched(), "prologue prologue -1");
    updateByScript();
    // A name is noted once, though step ran three times: it returned 0 twice and nothing the third
    // time, which closes the box and calls finish.
    EXPECT_EQ(run("return told, box, steps, total > 8000"),
              "init refresh box step finish all , confirm download via wireless network 2, 3, true");
    // The version is already the new one, while the running scripts still read the prologue's
    // files.
    EXPECT_EQ(seen(), "prologue prologue 110");
    run("GameUtil.RestartGame()");
    ASSERT_EQ(outcome(), started);
    EXPECT_EQ(seen() + server.fetched(), "game game 110/game/res_0_110.bin");
}

TEST_F(UpdateScriptsTest, AnErrorInACallbackIsLoggedOnceAndKeepsNothing) {
    // Where the broken callback only informs, the update goes on to 110. Where the answer to the
    // box is lost, nothing is fetched and the version is 0. `instead` replaces the error by a
    // wrong result: one function in place of two, or a string in place of a number.
    const struct {
        const char *script, *line, *version;
    } cases[] = {
        {"fails = 'init'", "broken init", "110"},
        {"fails = 'refresh'", "broken refresh", "110"},
        {"fails = 'box'", "broken box", "0"},
        {"fails, instead = 'box', print", "must return two functions", "0"},
        {"fails = 'step'", "broken step", "0"},
        {"fails, instead = 'step', 'soon'", "return value has wrong type", "0"},
        {"fails = 'finish'", "broken finish", "0"},
        {"fails = 'all'", "broken all", "110"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.script);
        end();
        // Without this the next round would find the game already updated, and no box would come.
        std::filesystem::remove_all(folder / "assets");
        ASSERT_EQ(startAnew(), started);
        run(c.script);
        updateByScript();
        // Exactly one line, so a callback that would be called again must not repeat its error.
        EXPECT_EQ(std::ranges::count_if(
                      log, [&](const std::string& line) { return line.find(c.line) != line.npos; }),
                  1);
        EXPECT_EQ(run("return GameUtil.GetLocalResourceVersion()"), c.version);
        // A frame lets the update drop what it still holds. `held` has weak keys, so after a
        // collection it is empty only if nothing refers to the callbacks any more.
        frame();
        EXPECT_EQ(run("collectgarbage() return next(held)"), "nil");
    }
}

TEST_F(UpdateScriptsTest, APreviewVersionStartsOnANewDevice) {
    UpdateServer preview;
    addPreviewServer(preview);
    preview.publish(110, gameSaying("game"));
    preview.publish(130, saying("preview"));
    // The server itself calls this program a preview, so the flag file appears although nobody has
    // chosen the mode.
    server.edit()->program += " preview_version='1'";
    preview.edit()->program =
        "value='1' compatible_version='1' minimum_resource_version='130' preview_version='1'";
    ASSERT_EQ(startAnew(), started);
    EXPECT_TRUE(has("assets/preview_mode.flag"));
    updateByScript();
    ASSERT_EQ(restart(), started);
    EXPECT_EQ(seen(), "preview preview 130");
    // Ended here because the preview server is destroyed before the fixture is.
    end();
}

TEST_F(UpdateScriptsTest, ScriptsReadVersionsAndTheDirectory) {
    // A revision that is no number, as "none", is given to the scripts as nil.
    write("shipped/buildsvninfo.xml", "<info code='1234' art='none'><svn_url path='svn://a/b'/></info>");
    // The code "12a" is no whole number and is read as 0.
    write("shipped/boundleversioninfo.xml", "<a boundle_version='1.2' boundle_version_code='12a'/>");
    ASSERT_EQ(startAnew(), started);
    // A third member marks a script that must raise an error with that text. The pattern for the
    // GUID asks for the layout of version 4; find gives just its first result there, the 1,
    // because it doesn't stand last in the list.
    check({
        {"return GameUtil.GetBundleVersionInfo()", "1.2, 0"},
        {"return GameUtil.GetProgramCurrentVersionInfo()", "1, 1.0, first"},
        {"return GameUtil.GetBaseLocalResourceVersion()", "res_base_version.xml is missing", error},
        {"local i = GameUtil.GetBuildSvnInfo() return i.codeSvnRevision, i.artSvnRevision, i.SvnUrl",
         "1234, nil, svn://a/b"},
        {"return GameUtil.GetAssetsPath() == GameUtil.GetAssetsPathEx(true)", "true"},
        {"local id = GameUtil.NewGUID() return #id, id:find '^%x+%-%x+%-4%x+%-[89ab]%x+%-%x+$', id == "
         "GameUtil.NewGUID()",
         "36, 1, false"},
        {"GameUtil.SetGameResReadyFlag()", "SetGameResReadyFlag: #1 param must be boolean", error},
        {"GameUtil.StartResourceUpdate(print, print, 3, print)", "function expected", error},
        {"GameUtil.DestroyGameUpdateBackgroundDialog() return GameUtil.GetGameUpdateBackgroundDialog()",
         "nil"},
    });

    // The first refresh gives up while the second still waits for its answer.
    server.edit()->directory = UpdateServer::Offer::IsSilent;
    const int before = server.questions();
    run("GameUtil.RefreshDirInfo(function(ok) first = ok end)");
    playUntil([&] { return server.questions() == before + 1; });
    // Goes past the 6 seconds of the first question, so the first refresh asks again, now with a
    // limit of 3.
    clock.advance(std::chrono::seconds(7));
    playUntil([&] { return server.questions() == before + 2; });
    server.edit()->versionList = "fresh";
    // While this is held the server can't answer, so the second refresh stays open until the reset
    // below.
    std::optional held = server.edit();
    (*held)->directory = UpdateServer::Offer::Answers;
    run("GameUtil.RefreshDirInfo(function(ok) second = ok end)");
    // Four seconds are more than the 3 of the first refresh's repetition, but less than the 6 that
    // the second one has for its first question.
    clock.advance(std::chrono::seconds(4));
    frame();
    held.reset();
    playUntil([&] { return run("return second") != "nil"; });
    // The refresh that gave up does not spoil the directory that the other one brought.
    EXPECT_EQ(run("return first, second, GameUtil.GetDirVersionList(), GameUtil.GetServerList()"),
              "false, true, fresh, <servers/>");
}

TEST_F(UpdateScriptsTest, TheBackgroundShowsTranslationsAndErrorsAndTakesNoTouch) {
    configure("CreateConsole='True'");
    engine.resources.add("launcher/stringtable", [] {
        // The table has an entry without attributes, which must do no harm, and the same origin
        // twice, of which the first translation counts.
        const std::string_view table = "<t><s origin='loading data' translation='lade'/><s/><s "
                                       "origin='loading data' translation='no'/></t>";
        return make<OmbraEngine::TextAsset>(OmbraEngine::TextAsset::Bytes(table.begin(), table.end()));
    });
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(shown("Txt_InitTip"), "lade");
    OmbraEngine::Log::error("it broke");
    // Only errors appear on the screen, so this warning must not show up in the text below.
    OmbraEngine::Log::warning("it creaks");
    EXPECT_EQ(shown("TipText"), "[error] it broke:\n");
    // Two levels up is a node that holds the label and its surroundings. A graphic there that took
    // touches would block what lies beneath.
    for (const auto* graphic : SceneNode::Find("Txt_InitTip")
                                   ->parent()
                                   ->parent()
                                   ->GetComponentsInChildren<OmbraEngine::UI::Graphic>())
        EXPECT_FALSE(graphic->raycastTarget) << graphic->ToString();
}

TEST_F(UpdateScriptsTest, TheSlowBarWaitsAndThenFollowsAFall) {
    ASSERT_EQ(startAnew(), started);
    run(widgetScript);
    ASSERT_EQ(run("bar, front, back = add 'ProgressBarSlowDecrease', add 'Slider', add 'Slider' front.value "
                  "= 0.8 back.value = 0.8 "
                  "bar.foreground = front bar.delay = 0.45"),
              "");
    // Runs the script first, then plays the frames, and gives the value of the rear bar.
    const auto backAfter = [&](const char* script, int frames) {
        run(script);
        while (frames-- > 0) frame();
        return run("return rounded(back.value)");
    };
    // The bar has no background yet, so there is nothing to move.
    EXPECT_EQ(backAfter("", 2), "0.8");
    // The front falls from 0.8 to 0.5 at once. The rear bar first waits out the delay, is at 0.7
    // ten frames later, and stops at 0.5.
    EXPECT_EQ(backAfter("bar.background = back front.value = 0.5", 5), "0.8");
    EXPECT_EQ(backAfter("", 10), "0.7");
    EXPECT_EQ(backAfter("", 30), "0.5");
    // A rise is not followed by itself; only SetDecreaseFinish() brings the rear bar to the
    // front's 0.9.
    EXPECT_EQ(backAfter("front.value = 0.9", 10), "0.5");
    EXPECT_EQ(backAfter("bar:SetDecreaseFinish()", 0), "0.9");
}

// ---- Stops

using UpdateThreadsTest = UpdateScriptsTest;

TEST_F(UpdateThreadsTest, AStopEndsWhateverTheStageWaitsFor) {
    configure("SkipPrologue='True'");
    // Stops the game while the patcher is at work, then starts it again for the next stage. The
    // limit is measured in real time, because the game's own clock stands still and no time-out
    // could end a wait. The frames afterwards show that no box comes from the stopped update.
    const auto stopAndStartAgain = [&] {
        const auto before = std::chrono::steady_clock::now();
        EXPECT_TRUE(PatcherSpace::Patcher::instance().isBusy());
        end();
        EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(5));
        EXPECT_TRUE(logged("Patcher release end"));
        for (int i = 0; i < 3; ++i) frame();
        EXPECT_EQ(question(), std::nullopt);
        beginAnew();
    };
    ASSERT_EQ(startAnew(), "confirm download via wireless network");
    stopAndStartAgain();

    // Without frames the main thread never says which network it is on.
    playUntil([&] { return logged("Status: checking resources"); });
    // No frames are played here, so the worker goes on alone until it needs an answer from the
    // main thread.
    while (!has("assets/cache/patch") || PatcherSpace::Patcher::instance().getServerVersion().ver != 110)
        std::this_thread::yield();
    // Nothing visible tells that the worker has begun to wait, so it gets a moment to arrive
    // there.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    engine.application.internetReachability = OmbraEngine::NetworkReachability::LocalNetwork;
    // What the game appends to this address falls behind the #, so its requests go to /silent.
    server.edit()->addresses = {server.url("/silent#")};
    stopAndStartAgain();

    // Now the stop comes in the middle of a download.
    playUntil([&] { return !server.requests().empty(); });
    server.edit()->addresses = {server.url()};
    stopAndStartAgain();
    ASSERT_EQ(outcome(), started);
    EXPECT_EQ(seen(), "game game 110");
}

TEST_F(UpdateThreadsTest, AStopEndsTheDownloadsOfInstallerAndExpansionFile) {
    runOnAndroid();
    engine.application.internetReachability = OmbraEngine::NetworkReachability::LocalNetwork;
    const std::string md5(32, 'a');
    write("shipped/config/obb_config.xml",
          "<obb><obb_file versionCode='1' size='9' md5='" + md5 + "'/></obb>");
    server.edit()->addresses = {server.url("/silent#")};
    // The server's program is 2 and this one is 1, but still compatible, so the player may install
    // the new one or go on.
    server.edit()->program = "value='2' compatible_version='1' minimum_resource_version='0'";
    server.edit()->update = "method='install' url='setup' md5='" + md5 + "'";
    ASSERT_EQ(startAnew(), "newest version is next");
    // Confirm fetches the installer. Cancel goes on with this program, which then needs its
    // expansion file. Both downloads hang at the silent address.
    for (const char* button : {"Btn_Confirm", "Btn_Cancel"}) {
        const std::size_t requests = server.requests().size();
        press(button);
        playUntil([&] { return server.requests().size() > requests; });
        const auto before = std::chrono::steady_clock::now();
        application->RestartGame();
        // `calls` must be empty: the installer that never arrived is not handed to Android.
        EXPECT_EQ(outcome() + calls, "newest version is next");
        EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(8));
    }
}

TEST_F(UpdateThreadsTest, TwoUpdatesOfAScriptTakeTurns) {
    // On this network no box is needed. The empty function given for it would be an error, as it
    // returns no two functions.
    engine.application.internetReachability = OmbraEngine::NetworkReachability::LocalNetwork;
    ASSERT_EQ(startAnew(), started);
    run("done = 0 local function nothing() end "
        "for i = 1, 2 do GameUtil.StartResourceUpdate(nothing, nothing, nothing, function() done = done + 1 "
        "end) end");
    playUntil([&] { return run("return done") == "2"; });
    // The pack is fetched once, because the second update begins after the first and finds version
    // 110 in place.
    EXPECT_EQ(seen() + server.fetched(), "prologue prologue 110/game/res_0_110.bin");
}

} // namespace
