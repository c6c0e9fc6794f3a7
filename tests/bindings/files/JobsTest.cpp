#include "tests/support/JobsTest.h"
#include "bindings/files/module.h"
#include "tests/support/HttpServer.h"

namespace {

struct FileJobsThreads : JobsTest<Bindings::filesModule> {
    HttpServer server{
        [](const auto& request) { return HttpServer::reply("abc", request.path == "/abc" ? 200 : 500); }};
    FileJobsThreads() { run("url = '" + server.url() + "'"); }
};

TEST_F(FileJobsThreads, TellTheScriptHowTheyEnded) {
    EXPECT_EQ(run("slow = FileDownloaderForLua.Start(url .. '/silent', dir .. 'slow', error) return "
                  "slow:GetProgress()"),
              "0, 0"); // it holds up no other job
    EXPECT_EQ(await("job = FileDownloaderForLua.StartEx({url .. '/down', url .. '/abc'}, dir .. 'a', done)"),
              "true, ");
    EXPECT_EQ(run("return FileDownloaderForLua.IsFileInProgress(dir .. 'a'), job:GetProgress()"),
              "false, 3, 3");
    EXPECT_EQ(await("FileMd5ForLua.Start(dir .. 'a', done)"), "900150983cd24fb0d6963f7d28e17f72, ");

    EXPECT_EQ(await("FileDownloaderForLua.StartEx({}, dir .. 'b', done)"),
              "false, ArgumentException: Url list empty.");
    EXPECT_EQ(await("FileDownloaderForLua.Start(url .. '/abc', nil, done)"),
              "false, ArgumentException: The destination path is empty.");
    EXPECT_TRUE(await("FileMd5ForLua.Start(dir .. 'none', done)").starts_with(", IOException"));
    EXPECT_EQ(await("ExtractZipFileForLua.Start(dir .. 'a', dir, done)"), "false, exp_extractZipFile failed");
    EXPECT_EQ(await("ExtractZipFileForLua.Start(nil, nil, done)"), "false, exp_extractZipFile failed");

    folder.write("empty.zip", "PK\5\6" + std::string(18, '\0'));
    EXPECT_EQ(
        await(
            "FileMd5ForLua.Start(dir .. 'a') "
            "ExtractZipFileForLua.Start(dir .. 'empty.zip', dir, function(...) done(...) error('own') end)"),
        "true, ");
    EXPECT_TRUE(logged("LuaError: test:1: own"));
}

TEST_F(FileJobsThreads, DoNotReachTheNextGame) {
    {
        const auto held = server.pause();
        run("FileDownloaderForLua.Start(url .. '/abc', dir .. 'a', done)");
        LuaInterface::closeLua();
        openLua();
        prepare();
    }
    while (!folder.has("a") || folder.has("a.fp")) std::this_thread::yield(); // the job runs to its end
    EXPECT_EQ(await("FileMd5ForLua.Start(dir .. 'a', done)"), "900150983cd24fb0d6963f7d28e17f72, ");
    EXPECT_FALSE(logged("Error"));
}

TEST_F(FileJobsThreads, ShippedFilesAreReadAtOnce) {
    folder.write("shipped/a", "plain");
    engine.application.streamingAssetsPath = folder / "shipped";
    check({
        {"local S = StreamingAssetHelper return S.ReadFileBytes('a'):get_string(), S.ReadFileBytes('b')",
         "plain, nil"},
        {"StreamingAssetHelper.SetDebugBaseDir(nil)", "ArgumentNullException", error},
        {"AFilePackageDiffUtility.SetDiffNameForNextRun(nil)", "ArgumentNullException", error},
    });
}

} // namespace
