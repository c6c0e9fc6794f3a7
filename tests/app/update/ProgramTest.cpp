/*
 * Takes the game through updates of the program itself, as opposed to its resources. A test
 * announces a version and a method on the local server, starts the game, answers its dialogs and
 * compares the text shown next. What the game asks of Android is gathered in calls and what it
 * downloads in server.fetched(), so an empty string proves that nothing was done. Installers, the
 * store and the copied base each have their tests.
 */
#include "tests/app/update/UpdatingGame.h"

#include "update/program/ProgramUpdate.h"
#include "util/object/Box.h"

namespace {

constexpr const char *offered = "newest version is next", *installing = "waiting for finish install";

class ProgramUpdateTest : public UpdatingGame {
protected:
    ProgramUpdateTest() {
        shipBase(100, gameSaying("base"));
        runOnAndroid();
        server.edit()->files["/setup.bin"] = installer;
        announce(2, 1, install);
    }
    // The running program counts as version 1. So (2, 1) makes an offer, (2, 2) a demand and (1,
    // 1) nothing.
    void announce(int newest, int compatible, const std::string& update) {
        server.edit()->program = fmt::format(
            "value='{}' compatible_version='{}' minimum_resource_version='0'", newest, compatible);
        server.edit()->update = update;
    }
    std::string accept() {
        EXPECT_EQ(startAnew(), offered);
        return answer("Btn_Confirm");
    }

    // Answers in place of the store, by a message to the node that waits for it, so the update
    // must have got that far. The outer element makes one XML document of several values.
    void storeSays(const char* method, const std::string& values) {
        SceneNode::Find("ProgramUpdateWRM")
            ->SendMessage(method, make<Box<std::string>>("<a>" + values + "</a>").get());
    }
    // Goes as far as the question to the store and answers it, or leaves it unanswered if
    // updateMethod is negative. The calls are cleared at the end, so a test sees only what
    // follows.
    void askStore(int updateMethod) {
        ASSERT_EQ(startAnew(), offered);
        calls.clear();
        press("Btn_Confirm");
        playUntil([&] { return calls == "PXCheckNeedUpdate()"; });
        calls.clear();
        if (updateMethod >= 0)
            storeSays("OnCheckNeedUpdateInfo",
                      fmt::format("<newApkSize>9</newApkSize><newFeature/><patchSize/><status>1</status>"
                                  "<updateDownloadUrl/><updateMethod>{}</updateMethod>",
                                  updateMethod));
    }

    // Must stay above install, which is initialized from it in the order of declaration.
    const std::string installer = std::string(100'000, 'i');
    const std::string install =
        "method='install' url='setup.bin' size='100000' md5='" + MD5Helper::CalcMD5(installer) + "'";
};

TEST_F(ProgramUpdateTest, AnOfferMayBeDeclinedForGoodButNotADemand) {
    ASSERT_EQ(startAnew(), offered);
    EXPECT_EQ(shown("Txt_Detail"), "all is better");
    ASSERT_EQ(answer("Btn_Cancel"), started);
    ASSERT_EQ(restart(), offered);
    press("NoRemind/NoRemind");
    ASSERT_EQ(answer("Btn_Cancel"), started);
    // The refusal is remembered for version 2 only: 3 is offered again below, and a demand for 2
    // comes in spite of it.
    EXPECT_EQ(startAnew(), started);

    announce(3, 1, install);
    EXPECT_EQ(startAnew(), offered);
    server.edit()->program += " evaluation_version='1'";
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(shown("Txt_InitTip"), "loading data (evaluation)");

    announce(2, 2, install);
    ASSERT_EQ(startAnew(), offered);
    ASSERT_EQ(answer("Btn_Cancel"), "must update");
    EXPECT_EQ(answer("Btn_OK"), offered);
    EXPECT_EQ(calls + server.fetched(), "");
}

TEST_F(ProgramUpdateTest, ADemandOfThePreviewCanBeEscapedByLeavingIt) {
    UpdateServer preview;
    addPreviewServer(preview);
    announce(1, 1, install);
    // announce() writes to the ordinary server only, which has nothing new here.
    preview.edit()->program =
        "value='2' compatible_version='2' preview_version='2' minimum_resource_version='0'";
    write("assets/preview_mode.flag", "");
    ASSERT_EQ(accept(), "will update to preview specified version, confirm updating ?");
    ASSERT_EQ(answer("Btn_No"), offered);
    ASSERT_EQ(answer("Btn_Cancel"), "need turn off preview mode to skip update, skip it ?");
    EXPECT_EQ(answer("Btn_Yes"), started);
    EXPECT_FALSE(has("assets/preview_mode.flag"));
    // The preview server is local to this test, so the game has to end before it goes.
    end();
}

TEST_F(ProgramUpdateTest, TheInstallerIsResumedAndStartedOnce) {
    // A leftover of an older version, which the next update has to remove.
    write("assets/temp/launcher/installer_1.apk", "");
    server.edit()->breaksOff = true;
    EXPECT_EQ(accept(), "update failed");
    EXPECT_EQ(shown("Txt_State") + calls, "download error");
    server.edit()->breaksOff = false;
    // Reading the list of requests empties it, so that only the second attempt is seen below.
    server.fetched();
    EXPECT_EQ(accept(), installing);
    // The plus sign tells the resumed download from a fresh one, which the next test sees as the
    // bare path.
    EXPECT_EQ(server.fetched() + calls, "/setup.bin+InstallApk(installer_2.apk)");
    EXPECT_FALSE(has("assets/temp/launcher/installer_1.apk"));

    engine.application.callAndroid = {};
    EXPECT_EQ(accept(), "update failed");
    // The finished installer is still there and used again, though starting it fails this time.
    EXPECT_EQ(server.fetched(), "");
    EXPECT_TRUE(logged("Nothing here calls the Android method"));

    engine.application.platform = OmbraEngine::RuntimePlatform::Windows;
    engine.application.startProcess = [&](const std::string& program, const std::string& arguments) {
        calls = std::filesystem::path(program).filename().string() + ' ' + arguments;
        return true;
    };
    ASSERT_EQ(startAnew(), offered);
    press("Btn_Confirm");
    // After starting the installer the game ends itself, so there is no further dialog to wait
    // for.
    playUntil([&] { return killed; });
    EXPECT_EQ(calls, "installer_2.exe /SILENT /DIR=\".\"");
}

TEST_F(ProgramUpdateTest, NothingIsStartedThatIsNotTheAnnouncedInstaller) {
    const struct {
        std::string update;
        const char *outcome, *line, *fetched;
    } cases[] = {
        {"method='install' url='setup.bin' md5='" + std::string(32, '0') + "'", "update failed",
         "doesn't have the md5", "/setup.bin"},
        {"method='install' url='setup.bin'", "update failed", "without an md5", ""},
        {"method='open_url' url='http://shop/'", "update failed", "Nothing here opens the URL", ""},
        {"method='msg' url='see the shop'", "see the shop", "has new version: 2", ""},
        {"method='Install'", "failed", "unsupported program_update method: Install", ""},
    };
    for (const auto& c : cases) {
        announce(2, 1, c.update);
        EXPECT_EQ(accept(), c.outcome);
        EXPECT_TRUE(logged(c.line)) << c.line;
        EXPECT_EQ(server.fetched() + calls, c.fetched);
        EXPECT_FALSE(has("assets/temp/launcher/installer_2.apk"));
    }
    // 2^63 - 1 bytes divided by 2^30 give 8589934592 GB. The missing md5 isn't reported, because
    // the space is checked first.
    announce(2, 1, "method='install' size='9223372036854775807'");
    EXPECT_TRUE(accept().starts_with("no disk space, 8589934592.00 GB needed, "));
    engine.application.platform = OmbraEngine::RuntimePlatform::Linux;
    EXPECT_EQ(accept(), "auto update not supported, please update manually");
    EXPECT_EQ(answer("Btn_OK"), "update failed");
}

TEST_F(ProgramUpdateTest, TheBaseIsCopiedOutForAProgramThatComesWithoutIt) {
    shipBase(100, {{"data.hd/text.txt", "sharp"},
                   {"data.other/text.txt", "other"},
                   {"platandroid/text.txt", "of this platform"}});
    write("shipped/config/afile_default_diff_name_config.xml", "<a default_diff_name='hd'/>");
    announce(2, 1, install + " extract_res_base='true'");
    // The copy has to be complete before the installer is called, as the new program may come
    // without a base.
    engine.application.callAndroid = [&](const OmbraEngine::AndroidCall& call) {
        if (call.method == "InstallApk")
            calls += has("assets/res_base/res_base_version.xml") ? "after the copy" : "too early";
        return std::nullopt;
    };
    ASSERT_EQ(accept(), installing);
    EXPECT_EQ(calls, "after the copy");
    // Only the default variant, hd, and the files of the platform are copied.
    EXPECT_FALSE(has("assets/res_base/package/data.other.png"));
    EXPECT_TRUE(has("assets/res_base/package/platandroid.png"));

    end();
    // Plays the part of the new program: its base is just a marker. Its 200 must not win over the
    // 100 of the copy, which is the one with data.
    std::filesystem::remove_all(folder / "shipped/res_base");
    write("shipped/res_base/res_base_version.xml", "<base value='200' fake=''/>");
    announce(1, 1, install);
    ASSERT_EQ(startAnew(), started);
    EXPECT_EQ(seen(), "base sharp 100");

    // A later program has its own again. The copy goes, once it is known to be older.
    shipBase(200, gameSaying("later"));
    // An unreadable version keeps the copy on disk but unused. With 100 against the shipped 200 it
    // is deleted.
    for (const char* version : {"<base", "<base value='100'/>"}) {
        write("assets/res_base/res_base_version.xml", version);
        ASSERT_EQ(startAnew(), started);
        EXPECT_EQ(seen(), "later later 200");
        EXPECT_EQ(has("assets/res_base"), version == std::string("<base"));
    }
}

TEST_F(ProgramUpdateTest, TheStoreUpdatesInEitherStyle) {
    announce(2, 1, "method='wrm'");
    // Each style has its own numbers for success and failure.
    const struct {
        const char *button, *call;
        int succeeded, failed;
    } styles[] = {{"Btn_Type01", "PXStartSaveUpdate(true)", 4, 5},
                  {"Btn_Type02", "PXStartSaveUpdate(false)", 100, 102}};
    const auto state = [&](int number) {
        storeSays("OnDownloadAppStateChanged",
                  fmt::format("<state>{}</state><errorCode/><errorMsg>full</errorMsg>", number));
        return shown("Txt_State");
    };
    for (const auto& style : styles) {
        askStore(2);
        ASSERT_EQ(outcome(), "how to update?");
        press(style.button);
        EXPECT_EQ(calls, style.call);
        // 104 - 4 is 100 and 104 - 100 is 4, so this sends the number that means success only in
        // the other style.
        EXPECT_EQ(state(104 - style.succeeded), "preparing to update"); // the other style's success
        // A total of 0 must be shown as it is, without dividing by it.
        storeSays("OnDownloadAppProgressChanged",
                  "<receiveDataLen>1536</receiveDataLen><totalDataLen>0</totalDataLen>");
        EXPECT_EQ(shown("Txt_InitTip"), "downloading installer\n1.50 KB/0.00 B");
        EXPECT_EQ(state(style.succeeded), installing);
        state(style.failed);
        EXPECT_EQ(outcome(), "download error: full");
    }

    askStore(0);
    EXPECT_EQ(outcome(), "no update available");
    // The store never answers. Moving the clock by 11 seconds ends the wait without a real delay.
    askStore(-1);
    clock.advance(std::chrono::seconds(11));
    EXPECT_EQ(outcome() + calls, "update failed");

    // This method neither asks the store first nor lets the player choose a style.
    announce(2, 1, "method='pop_wrm'");
    ASSERT_EQ(startAnew(), offered);
    press("Btn_Confirm");
    EXPECT_EQ(calls, "PXStartSaveUpdate(true)");
}

TEST_F(ProgramUpdateTest, AVersionFileIsFetchedPastAllCaches) {
    // The path matches only if a further parameter r was added, with & because the address already
    // has a question mark. The 404 carries the same text, which must not be returned.
    HttpServer files([](const auto& request) {
        return HttpServer::reply("7", request.path.starts_with("/v?a&r=") ? 200 : 404);
    });
    for (const char* path : {"/v?a", "/none"}) {
        // The routine writes into this variable, so it has to live until the routine has ended.
        ReturnTuple<bool, std::string> result;
        const auto id =
            engine.routines.Start(nullptr, ProgramUpdate::GetProgramVersionByUrl(files.url(path), result));
        playUntil([&] { return !engine.routines.running(id); });
        EXPECT_EQ(result.value_1, result.value_0 ? "7" : "");
        EXPECT_EQ(result.value_0, path[1] == 'v');
    }
    EXPECT_TRUE(logged("Failed to download version file: " + files.url("/none")));
}

} // namespace
