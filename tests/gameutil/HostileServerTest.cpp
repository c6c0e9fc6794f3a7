/*
 * Plays a server that sends cut, contradictory or no answers and checks how web requests and
 * downloads cope. The fixture's server returns the bytes last given to answerWith, and the tests
 * start Lua calls and wait for their done callback. Besides the answers, they cover two downloads
 * to one path, a stop with many jobs running, and logins inside addresses.
 */
#include "bindings/files/module.h"
#include "bindings/net/module.h"
#include "files/download/ProgramUpdateHelper.h"
#include "gameutil/GameUtil.h"
#include "tests/support/HttpServer.h"
#include "tests/support/JobsTest.h"

namespace {

struct HostileServerThreads : JobsTest<Bindings::netModule, Bindings::filesModule> {
    HostileServerThreads() {
        GameUtil::Register(LuaInterface::wLua::L->L());
        run("url = '" + server.url("/") + "' file = dir .. 'file'");
    }

    void answerWith(const std::string& bytes) {
        // The server reads the answer on its own side, so it is held until the new one is in
        // place.
        const auto held = server.pause();
        answer = bytes;
    }
    bool succeeds(const std::string& call) { return await(call).starts_with("true"); }

    // This must stand above the server, whose handler reads it: members are built in order and
    // destroyed in reverse.
    std::string answer;
    HttpServer server{[this](const HttpServer::Request& request) {
        return request.path == "/broken" ? "HTTP/1.1 30" : answer;
    }};
};

TEST_F(HostileServerThreads, NoBrokenAnswerReplacesAFile) {
    const auto reply = &HttpServer::reply;
    const auto range = [](const char* bytes) { return fmt::format("Content-Range: bytes {}\r\n", bytes); };
    // A 204 or 304 is a valid answer to a request but brings no file, so a download must fail on
    // it. A 206 counts when its range covers the whole: 0-2/3 is three bytes of three, 0-1/3 is
    // two. An empty 200 brings an empty file, which is why file tells "" from null.
    const struct {
        std::string answer;
        bool isAnAnswer = false;
        const char* file = nullptr; // that it brings
    } cases[] = {
        {"HTTP/1.1 200 OK\r\nContent-Type: te"},
        {"HTTP/1.1 200 OK\r\nContent-Length: 0\r\n"},
        {"HTTP/1.1 100 Continue\r\n\r\nHTTP/1.1 200 OK\r\n"},
        {reply("", 302, "Location: /broken\r\n")},
        {reply("page", 300, "")},
        {reply("page", 302, "")},
        {reply("page", 500, "")},
        {reply("ne", 206, range("0-1/3"))},
        {reply("ew", 206, range("1-2/3"))},
        {reply("ne", 206, range("0-1/*"))},
        {reply("ne", 206, range("0-2/3"))},
        {reply("new", 206, "")},
        {reply("", 304, ""), true},
        {reply("", 204, ""), true},
        {reply("new", 206, range("0-2/3")), true, "new"},
        {reply("", 200, ""), true, ""},
        {"HTTP/1.1 103 Hint\r\n\r\nHTTP/1.0 200 OK\n\nnew", true, "new"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.answer);
        answerWith(c.answer);
        for (const char* request : {"GameUtil.httpGet(url, 1, done)", "GameUtil.httpPost(url, 1, '', done)"})
            EXPECT_EQ(succeeds(request), c.isAnAnswer) << request;
        for (const char* download :
             {"GameUtil.downLoadUrl(url, file, done)", "FileDownloaderForLua.Start(url, file, done)"}) {
            SCOPED_TRACE(download);
            folder.write("file", "old");
            folder.write("file.fp", "state");
            EXPECT_EQ(succeeds(download), c.file != nullptr);
            EXPECT_EQ(folder.read("file"), c.file ? c.file : "old");
            // A failed download leaves the state file beside the old file, and a finished one
            // removes it.
            EXPECT_EQ(folder.has("file.fp") ? folder.read("file.fp") : "none", c.file ? "none" : "state");
        }
    }
}

TEST_F(HostileServerThreads, APathHasOneWriterAndAStopEndsAllJobs) {
    const auto awaitBegun = [&] {
        // Gives up after some 30 seconds, so a download that never begins fails the checks below
        // and doesn't hang the test.
        for (int i = 0; i < 30'000 && !(folder.has("file") && folder.read("file") == "begun"); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    };
    answerWith(HttpServer::reply("new"));
    run("FileDownloaderForLua.Start(url .. 'stalls', file, error)");
    awaitBegun();
    // The second path is the same file in another spelling and must be recognised as such.
    for (const char* second :
         {"GameUtil.downLoadUrl(url, file, done)", "FileDownloaderForLua.Start(url, dir .. './file', done)"})
        EXPECT_TRUE(await(second).ends_with("is already being downloaded")) << second;
    EXPECT_EQ(folder.read("file"), "begun");
    EXPECT_TRUE(folder.has("file.fp"));

    // The callback is error, so one that still ran after the stop would leave a LuaError in the
    // log.
    run("for i = 1, 40 do FileDownloaderForLua.Start(url .. 'silent', dir .. i, error) end");
    StopGameCleaner::ClearAll();
    MainThreadTask::Init();
    const auto restart = std::chrono::steady_clock::now();
    EXPECT_EQ(await("FileDownloaderForLua.Start(url, file, done)"), "true, ");
    EXPECT_LT(std::chrono::steady_clock::now() - restart,
              std::chrono::seconds(14)); // before any has timed out
    EXPECT_EQ(folder.read("file"), "new");
    EXPECT_FALSE(logged("LuaError"));
}

TEST_F(HostileServerThreads, ALoginReachesTheServerAndNoText) {
    answerWith(HttpServer::reply("", 500));
    const std::string withLogin = "http://anna:secret@" + server.url("/a@b").substr(7);
    for (const std::string& url : {withLogin, std::string("http://anna:se/cret@host/")}) {
        run("url = '" + url + "'");
        // A call that returns false never calls back, so the script calls done itself to end the
        // wait.
        await("if not GameUtil.httpGet(url, 1, done) then done() end");
        await("if not GameUtil.downLoadUrl(url, file, done) then done() end");
        // The message handed to the script joins the log, so the last check covers it too.
        log.push_back(await("FileDownloaderForLua.Start(url, file, done)"));
        ProgramUpdateHelper::Report report;
        ProgramUpdateHelper::downloadFileResumable(url, folder / "file", {}, report);
        ProgramUpdateHelper::downloadFileResumable({url, url, url}, folder / "file", {});
    }
    EXPECT_EQ(server.requests().at(0).header("Authorization"), "Basic YW5uYTpzZWNyZXQ=");
    EXPECT_TRUE(logged(server.url("/a@b") + "  http error:"));
    EXPECT_TRUE(logged("Could not parse the URL \"http://host/\""));
    // Both passwords end in "cret", with or without the slash, so one search finds either.
    EXPECT_FALSE(logged("anna") || logged("cret"));
}

} // namespace
