/*
 * Starts the game against local update servers and a folder on disk, and checks which packs it
 * fetches, what its scripts read afterwards, and which box or log line a failure gives. A test
 * lays out files and the server's offer, then calls startAnew for a fresh process or restart for
 * the running one. Both play frames until the start has ended or a box waits for an answer. The
 * results are then read through seen(), which gives the word of the lua package, the word of the
 * data package and the version, and through server.fetched(), which gives the packs requested
 * since it was last called. The last fixture puts the base into an expansion file, fetched from
 * the server or found in a folder that Android names.
 */
#include "tests/app/update/UpdatingGame.h"

#include "native/patcher/ResourceFolder.h"
#include "update/resources/PatcherDownload.h"

namespace {

// Compared with the text of an open box as outcome() returns it, so both must match the game's
// wording exactly.
constexpr const char* downloadFailed = "download failed, try again?";
constexpr const char* directoryFailed = "failed to check for update. click confirm to retry";

class ResourceUpdateTest : public UpdatingGame {
protected:
    // The game has version 110, and the server the next one.
    void beBehind() {
        // Some tests call this once per round, so the game of the round before has to be ended
        // before its files are removed.
        end();
        std::filesystem::remove_all(folder / "assets");
        // The key is the version a pack starts from. With 0 the pack holds a whole game, so no
        // base has to be shipped.
        server.offerPacks(110, {{"0", UpdateServer::packageOf(gameSaying("old"))}});
        ASSERT_EQ(startAnew(), started);
        // Offered only after the start above, otherwise the game would already have gone on to
        // 120.
        server.offerPacks(120, {{"110", nextPack}});
        // Empties the list of requests, so that a test sees only its own.
        server.fetched();
    }
    // Holds just the two words. The other scripts a start needs stay those of the old pack, so it
    // works only on top of 110.
    const std::string nextPack = UpdateServer::packageOf(saying("new"));
};

TEST_F(ResourceUpdateTest, AGameFetchesWhatItsBaseLacksAndLaterWhatIsNew) {
    Files base = gameSaying("base");
    // No later version has this file, so reading it shows that the base is still used beneath the
    // fetched packages.
    base["lua/kept.lua"] = "return 'from the base'";
    shipBase(100, base);
    server.publish(100, base);
    server.publish(110, saying("first"));
    // The first address answers with 404, so the game has to move on to the second.
    server.edit()->addresses = {server.url("/gone"), server.url()};
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(seen(), "first first 110");
    EXPECT_EQ(run("return require 'kept'"), "from the base");
    // A path is listed once however often it was asked for, and not in the order of the requests:
    // the one that worked came last.
    EXPECT_EQ(server.fetched(), "/game/res_100_110.bin /gone/game/res_100_110.bin");
    EXPECT_TRUE(logged("post update version: 110"));
    EXPECT_EQ(shown("Txt_InitTip"), "loading data");
    EXPECT_EQ(SceneNode::Find("ProgressBar"), nullptr);
    EXPECT_EQ(reported("StepLogReport", "stepCode"),
              "20210 20231 20233 30100 30101 30105 30210 30211 30210 30211 30210 30211 "
              "30210 30211 20234 20240 20241 20242 20243 20244");
    // Four tries were reported. Three met a 404, and the fourth has an empty message, which leaves
    // the blank at the end.
    EXPECT_EQ(reported("GameUpdate", "updatemessage"), "404 404 404 ");
    // This is the name in the description of local_version.xml.
    EXPECT_EQ(OrvelMobile::Telemetry::shared().setting("ClientVersion"), "1.0");

    server.edit()->addresses = {server.url()};
    // Only the script changes, so the word in the data package stays "first" while the version
    // becomes 120.
    server.publish(120, {{"lua/text.lua", "return 'second'"}});
    ASSERT_EQ(restart(), started);
    EXPECT_EQ(seen(), "second first 120");
    EXPECT_EQ(server.fetched(), "/game/res_110_120.bin");
    ASSERT_EQ(restart(), started);
    EXPECT_EQ(server.fetched(), "");
}

TEST_F(ResourceUpdateTest, ThePreviewLiesOverTheGameAndCanBeLeft) {
    UpdateServer preview;
    addPreviewServer(preview);
    for (UpdateServer* each : {&server, &preview}) each->publish(110, gameSaying("game"));
    preview.publish(130, saying("preview"));
    // The minimum of 130 can be reached only with the preview's own pack.
    preview.edit()->program = "value='1' compatible_version='1' minimum_resource_version='130'";
    // The file is empty; that it exists is what turns the preview on.
    write("assets/preview_mode.flag", "");
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(seen(), "preview preview 130");
    // Joined without a blank, so each server gave one pack: the game's server 0 to 110, the
    // preview's 110 to 130.
    EXPECT_EQ(server.fetched() + preview.fetched(), "/game/res_0_110.bin/game/res_110_130.bin");

    preview.publish(140, {{"lua/text.lua", "return 'newer'"}});
    ASSERT_EQ(restart(), started);
    EXPECT_EQ(seen(), "newer preview 140");
    EXPECT_EQ(server.fetched() + preview.fetched(), "/game/res_130_140.bin");

    // The choice counts from the next run on, so the current mode is still true while that of the
    // next run is false.
    EXPECT_EQ(run("local P = PreviewServerUtility P.SetPreviewModeForNextRun(false) "
                  "return P.GetPreviewMode(), P.GetPreviewModeForNextRun(), P.CanTurnOffPreviewMode()"),
              "true, false, true");
    // The game's own packages were kept at 110 beneath the preview, so leaving it shows them
    // again.
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(seen(), "game game 110");

    // A program that is one for the preview has no choice.
    for (UpdateServer* each : {&server, &preview}) each->edit()->program += " preview_version='1'";
    ASSERT_EQ(restart(), started);
    EXPECT_EQ(seen(), "newer preview 140");
    EXPECT_TRUE(logged("preview flag: False, while preview mode: True") && has("assets/preview_mode.flag"));
    // The preview server is a local and goes before the fixture's destructor would end the game,
    // so the game is ended here.
    end();
}

TEST_F(ResourceUpdateTest, NoPackagesGoForACopiedBaseThatCannotBeReadToday) {
    write("shipped/config/local_version.xml", "<local value='1' res_base_can_downgrade='true'>"
                                              "<description name='1.0' content='first'/></local>");
    shipBase(90, gameSaying("shipped"));
    // The copied base is newer than the shipped one, 100 against 90, and the pack to 110 builds on
    // it.
    shipBase(100, gameSaying("copied"), "assets/res_base/");
    server.publish(100, gameSaying("copied"));
    server.publish(110, saying("new"));
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(seen(), "new new 110");

    // From here on nothing can be fetched, so only what lies on the disk counts.
    configure("SkipPrologue='True' NoResourceUpdate='True'");
    // The first round starts with a version file that is malformed, the second with a proper one
    // again. Had the first start thrown away the packages of 110, the second could not show them.
    for (const char* version : {"<base", "<base value='100'/>"}) {
        write("assets/res_base/res_base_version.xml", version);
        ASSERT_EQ(startAnew(), started);
    }
    EXPECT_EQ(seen(), "new new 110");
}

TEST_F(ResourceUpdateTest, HalfADownloadIsResumed) {
    beBehind();
    server.edit()->breaksOff = true;
    ASSERT_EQ(startAnew(), downloadFailed);
    EXPECT_TRUE(logged("WebException occurs when downloading"));
    // The text shows the part and the whole; the whole pack has between 8 and 9 KB.
    EXPECT_NE(shown("Txt_Progress").find(" KB/8."), std::string::npos) << shown("Txt_Progress");
    // Yes tries again and meets the same break. No starts the game with the files it has.
    ASSERT_EQ(answer("Btn_Yes"), downloadFailed);
    ASSERT_EQ(answer("Btn_No"), started);
    EXPECT_EQ(seen(), "old old 110");

    server.edit()->breaksOff = false;
    server.fetched();
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(seen(), "new new 120");
    // The + marks a request for the rest of a file whose first part is already there.
    EXPECT_EQ(server.fetched(), "/game/res_110_120.bin+");
}

TEST_F(ResourceUpdateTest, AnUpdateThatWasCutOffLeavesAllOldFilesOrAllNewOnes) {
    // The stages stand in the order in which an update passes them, and the comparison with
    // Decided below relies on it. Downloaded means that the pack only lies in the cache; from
    // Decided on the folder has taken it and the update must be completed.
    enum Cut { Downloaded, Decided, BetweenFlushes, Appended, VersionWritten };
    // Opens the package from the disk each time, so it sees only what has been written there. The
    // file must exist, which beBehind() ensures.
    const auto holdsNew = [&](const char* package, const char* name) {
        return OrvelMobile::Package(folder / "assets/package" / package).find(name)->read().find("new") !=
               std::string::npos;
    };
    for (const Cut cut : {Downloaded, Decided, BetweenFlushes, Appended, VersionWritten}) {
        SCOPED_TRACE(cut);
        beBehind();
        // The game must not run while the test changes its folder by hand.
        end();
        OrvelMobile::ResourceFolder resources(folder / "assets");
        write("assets/cache/patch/110_120.pack", nextPack);
        if (cut >= Decided) resources.take(folder / "assets/cache/patch/110_120.pack", [](double) {});
        // Passed as the progress callback, and throws as soon as the packages on disk have reached
        // the wanted state: for BetweenFlushes once data.png is new, for Appended once lua.png is
        // new too.
        const auto cutOff = [&](double) {
            if (holdsNew("data.png", "text.txt") &&
                (cut == BetweenFlushes || holdsNew("lua.png", "text.lua")))
                throw std::range_error("cut");
        };
        if (cut == BetweenFlushes || cut == Appended) {
            EXPECT_THROW(resources.applyTakenPack(cutOff), std::range_error);
            // Shows that the cut fell where it was meant to: data.png is written first, so after
            // BetweenFlushes lua.png still has the old script.
            EXPECT_EQ(holdsNew("lua.png", "text.lua"), cut == Appended);
        } else if (cut == VersionWritten) {
            resources.applyTakenPack([](double) {});
            // The pack is put back after it was applied, as if the process had ended before
            // removing it. The next starts have to clear it away.
            write("assets/package/110_120.pack", nextPack);
        }

        // The first start has to finish or ignore the update from the disk alone.
        configure("SkipPrologue='True' NoResourceUpdate='True'");
        ASSERT_EQ(startAnew(), started);
        EXPECT_EQ(seen(), cut == Downloaded ? "old old 110" : "new new 120");
        configure("SkipPrologue='True'");
        ASSERT_EQ(startAnew(), started);
        // Nothing is fetched in any round. After Downloaded, the pack in the cache is used as it
        // is.
        EXPECT_EQ(seen() + server.fetched(), "new new 120");
        EXPECT_FALSE(has("assets/package/110_120.pack") || has("assets/cache/patch/110_120.pack"));
    }
}

TEST_F(ResourceUpdateTest, ABadPackLeavesTheOldFiles) {
    // The name is changed in the pack's index, which is then sealed again: no package takes such a name.
    std::string escaping = UpdateServer::packageOf({{"aa/x", "out"}});
    // Gives access to a 64-bit number inside the pack's bytes, so that it can be read and
    // overwritten in place.
    const auto number = [&](std::size_t at) {
        return reinterpret_cast<std::uint64_t*>(escaping.data() + at);
    };
    // Both names have the same length, so the offsets in the index stay right.
    escaping.replace(escaping.find("aa/x"), 2, "..");
    // The pack has two headers, at 0 and 4096, and both are sealed. The digest at 72 covers the
    // index, whose offset and length stand at 48 and 56. The digest at 96 covers the first 96
    // bytes of the header, the one at 72 included, so it has to come second.
    for (const std::size_t header : {0, 4096}) {
        *number(header + 72) =
            OrvelMobile::packageDigest(escaping.substr(*number(header + 48), *number(header + 56)));
        *number(header + 96) = OrvelMobile::packageDigest(escaping.substr(header, 96));
    }
    std::string damaged = nextPack; // before its md5 was taken
    damaged.replace(damaged.find("return 'new'"), 1, "R");
    const struct {
        // The version list describes what is announced. If something else is sent, the download
        // itself fails and can be tried again. If not, the md5 fits, and the fault shows only when
        // the pack is read, which ends in "update failed".
        std::string announced, sent;
        const char *box, *line;
    } cases[] = {
        {nextPack, std::string(nextPack.size(), 'x'), downloadFailed, "MD5 checked failed."},
        {nextPack, nextPack + std::string(100'000, 'x'), downloadFailed, "sends more than"},
        {nextPack.substr(0, 8200), "", "update failed", "ends too early"},
        {damaged, "", "update failed", "is damaged at byte"},
        {escaping, "", "update failed", "\"../x\" is no name of a file in a package"},
        {UpdateServer::packageOf({{"data.pk1/x", ""}}), "", "update failed", "belongs to no package"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.line);
        beBehind();
        server.offerPacks(120, {{"110", c.announced}});
        if (!c.sent.empty()) server.edit()->files["/game/res_110_120.bin"] = c.sent;
        EXPECT_EQ(startAnew(), c.box);
        EXPECT_TRUE(logged(c.line));
        // Nothing of the bad pack may stay, or a later start would take it for a finished or half
        // finished download.
        EXPECT_TRUE(std::filesystem::is_empty(folder / "assets/cache/patch"));

        // This start fetches no pack, so it shows what the bad one has left behind.
        server.edit()->versionList = "";
        ASSERT_EQ(startAnew(), started);
        EXPECT_EQ(seen(), "old old 110");
        server.offerPacks(120, {{"110", nextPack}});
        ASSERT_EQ(startAnew(), started);
        EXPECT_EQ(seen(), "new new 120");
    }
}

TEST_F(ResourceUpdateTest, ABadDirectoryIsToldAndTheNextStartWorks) {
    beBehind();
    for (const auto manner : {UpdateServer::Offer::IsSilent, UpdateServer::Offer::ClosesEarly}) {
        server.edit()->directory = manner;
        const int before = server.questions();
        beginAnew();
        // The first question may take 6 seconds and its repetition 3. At exactly the limit the
        // game still waits; one millisecond later it gives up. The clock is turned by hand, so no
        // real time passes.
        for (const int timeout : {6, 3}) {
            playUntil([&] { return server.questions() == before + (timeout == 6 ? 1 : 2); });
            clock.advance(std::chrono::seconds(timeout));
            // Removes the message of the time-out before, which would otherwise be found here.
            log.clear();
            frame();
            EXPECT_FALSE(logged("get dir info time out"));
            clock.advance(std::chrono::milliseconds(1));
        }
        ASSERT_EQ(outcome(), directoryFailed);
        EXPECT_TRUE(logged("get dir info time out"));
        EXPECT_EQ(reported("StepLogReport", "stepCode") + ", " + reported("Ping", "count"),
                  "20210 20232 20232, 30 30");
    }

    server.edit()->directory = UpdateServer::Offer::Answers;
    server.edit()->description = "no XML";
    // The box of the last round is still open, and its button asks the server again.
    EXPECT_EQ(answer("Btn_OK"), "update server has error");
    EXPECT_TRUE(logged("version.xml has format error"));
    server.edit()->description.reset();
    // The real list is kept, to be put back for the last start.
    const std::string list = std::exchange(server.edit()->versionList, "<versions/>");
    EXPECT_EQ(startAnew(), "update failed");
    EXPECT_TRUE(logged("the version list is malformed"));
    server.edit()->versionList = list;
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(seen(), "new new 120");
}

TEST_F(ResourceUpdateTest, WithoutAnAddressOnlyDevelopmentModeStarts) {
    write("shipped/config/update_entry.xml", "<update><dir_server/></update>");
    EXPECT_EQ(startAnew(), directoryFailed);
    EXPECT_TRUE(logged("no address of a dir server is configured"));

    configure("DevMode='True'");
    std::filesystem::remove(folder / "shipped/config/local_version.xml");
    // In development mode the scripts and data are read as loose files below assets, without
    // packages.
    for (const auto& [path, script] : gameSaying("loose")) write("assets/" + path, script);
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(run("return GameUtil.GetDirVersion(), GameUtil.GetLocalResourceVersion()"), "nil, -1");
    EXPECT_FALSE(logged("Exception"));
}

TEST_F(ResourceUpdateTest, ThePlayerDecidesOnTheCarriersNetworkUnlessTheGameIsTooOld) {
    constexpr const char* wireless = "confirm download via wireless network";
    beBehind();
    engine.application.internetReachability = OmbraEngine::NetworkReachability::CarrierData;
    ASSERT_EQ(startAnew(), wireless);
    EXPECT_EQ(engine.screen.sleepTimeout, -1);
    // None of these frames has a touch, and after that many the setting goes from -1 to -2.
    for (int i = 0; i < 310; ++i) frame();
    EXPECT_EQ(engine.screen.sleepTimeout, -2); // nobody seems to be there
    ASSERT_EQ(answer("Btn_No"), started);
    EXPECT_EQ(seen() + server.fetched(), "old old 110");

    // At 110 the game is below the minimum of 120, so the update can no longer be declined in
    // favour of the old files.
    server.edit()->program = "value='1' compatible_version='1' minimum_resource_version='120'";
    server.edit()->breaksOff = true;
    ASSERT_EQ(restart(), wireless);
    ASSERT_EQ(answer("Btn_OK"), downloadFailed);
    server.edit()->breaksOff = false;
    ASSERT_EQ(answer("Btn_OK"), started); // without being asked again
    EXPECT_EQ(seen(), "new new 120");

    // The server offers nothing beyond 120, so a minimum of 121 can't be reached.
    server.edit()->program = "value='1' compatible_version='1' minimum_resource_version='121'";
    EXPECT_EQ(restart(), "update failed");
    EXPECT_TRUE(logged("have version 120, but need at least 121"));
}

TEST_F(ResourceUpdateTest, ARegionHasItsOwnPartOfTheDescription) {
    shipBase(100, gameSaying("base"));
    write("shipped/config/update_entry.xml",
          "<update special_region='north'><dir_server>" + server.address() + "</dir_server></update>");
    // The server's usual description has no part for this region, which counts as an error.
    EXPECT_EQ(startAnew(), "update server has error");
    server.edit()->description =
        "<all><south/><north value='1' compatible_version='none' minimum_resource_version='' "
        "evaluation='true'><update method='msg'/><description name='' content=''/></north></all>";
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(run("return GameUtil.IsEvaluation(), GameUtil.IsNoResourceUpdate()"), "true, true");
}

TEST_F(ResourceUpdateTest, APlainDownloadTellsThePatcherHowItGoes) {
    // Static, so that the lambdas below can reach it without a capture.
    static std::string told;
    const PatcherDownloadCallback callback{
        .OnFileStart = [](void*, std::int64_t size) { told += fmt::format("start {} ", size); },
        .OnFileDone = [](void*) { told += "done"; },
        .OnProgressChange = [](void* cancels, std::int64_t) { return !cancels; },
        .OnRetError = [](void*, std::int32_t code) { told += fmt::format("error {}", code); },
        .OnNetError = [](void*, std::int32_t,
                         std::int32_t status) { told += fmt::format("status {}", status); }};
    server.edit()->files["/file"] = "content";
    const struct {
        std::string url, told;
        void* cancels = nullptr;
    } cases[] = {{server.url("/file"), "start 7 ", this},
                 {server.url("/none"), "status 404"},
                 {"no URL", "error 7"},
                 {server.url("/file"), "start 7 done"}};
    for (const auto& c : cases) {
        told.clear();
        const bool isThere = PatcherSpace::PatcherDownload(c.url, folder / "got", c.cancels, callback, {})
                                 .downloadFile(std::chrono::seconds(30));
        EXPECT_EQ(told, c.told);
        EXPECT_EQ(isThere, told.ends_with("done"));
        EXPECT_EQ(has("got"), isThere);
    }
}

// ---- Expansion files

class ExpansionFilesTest : public UpdatingGame {
protected:
    // Builds an expansion file that is itself a package and holds the game's packages below
    // res_base/. The file has to exist before its md5 can go into the name and into the list.
    ExpansionFilesTest() {
        Files shipped;
        for (const auto& [path, package] : packagesOf(gameSaying("inside")))
            shipped["res_base/" + path] = package;
        file = UpdateServer::packageOf(shipped, false);
        name = fmt::format("obb.7.part1.{}.obb", MD5Helper::CalcMD5(file));
        server.edit()->files["/bin/obb/" + name] = file;
        // Ships only the version file. The packages can come from nowhere but the expansion file.
        shipBase(100, {});
        list("");
    }
    void list(const char* attributes) {
        write("shipped/config/obb_config.xml",
              fmt::format("<obb {}><obb_file versionCode='7' md5='{}' size='{}'/></obb>", attributes,
                          MD5Helper::CalcMD5(file), file.size()));
    }
    std::string file, name;
};

TEST_F(ExpansionFilesTest, OneIsFetchedAndHoldsTheBase) {
    // A leftover under another name, which the start has to remove.
    write("assets/obb/of an earlier program.obb", "");
    server.edit()->breaksOff = true;
    ASSERT_EQ(startAnew(), "obb download failed, will retry");
    server.edit()->breaksOff = false;
    ASSERT_EQ(answer("Btn_OK"), started);
    EXPECT_EQ(seen(), "inside inside 100");
    EXPECT_EQ(server.fetched(), "/bin/obb/" + name + "+");
    EXPECT_TRUE(has("assets/obb/" + name) && !has("assets/obb/of an earlier program.obb"));

    ASSERT_EQ(restart(), started);
    EXPECT_EQ(seen() + server.fetched(), "inside inside 100");
    // Once the game has ended, the path into the expansion file must lead nowhere.
    end();
    frame();
    EXPECT_FALSE(AFileWrapper::exp_GetPackageFileLength("assets://res_base/package/lua.png"));
}

TEST_F(ExpansionFilesTest, ThoseOfTheStoreLieWhereAndroidSaysOnceItAllowsIt) {
    list("isGooglePlayStorePackage='true'");
    // Nothing answers calls to Android yet, so the start fails without a box.
    EXPECT_EQ(startAnew(), "failed");
    EXPECT_TRUE(logged("the folder of the store's expansion files can't be found"));

    engine.application.identifier = "our.game";
    engine.application.callAndroid = [&](const OmbraEngine::AndroidCall& call) {
        calls += call.method + ' ';
        return (folder / "card/obb").string();
    };
    // A file where a folder is needed blocks the path card/obb. It stands for a permission not yet
    // given.
    write("card", "is in the way, until the player agrees");
    beginAnew();
    // Several frames pass, yet both calls are noted once: the game waits and does not ask again
    // each frame.
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_EQ(calls, "getObbDir GetPermission ");
    std::filesystem::remove(folder / "card");
    // The store's name is made of the version code and the program's identifier, without an md5.
    write("card/obb/main.7.our.game.obb", file);
    ASSERT_EQ(outcome(), started);
    EXPECT_EQ(seen() + server.fetched(), "inside inside 100");
}

} // namespace
