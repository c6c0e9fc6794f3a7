/*
 * Runs downloads against a local server and checks resuming, lists of URLs, stopping, reports and
 * the tasks of DownloadManager. The fixture's answer picks a reply by the path asked for, from
 * good ones to a wrong length, range or stamp. An unfinished download has a state file beside it,
 * file.fp, with the stamp and size of what is fetched; tests write or read both files to begin at
 * a given point or to see what was left. A finished one has the whole content and no state.
 */
#include "engine/Engine.h"
#include "files/download/DownloadManager.h"
#include "files/download/FileDownloader.h"
#include "files/download/PathClaim.h"
#include "files/download/ProgramUpdateHelper.h"
#include "tests/support/HttpServer.h"
#include "tests/support/TempFolder.h"
#include "util/MD5Helper.h"

#include <random>

using namespace Downloader;
using namespace ProgramUpdateHelper;
using Urls = std::vector<std::string>;

namespace {

// The generator starts from its default seed, so the bytes are the same in every run, and they are
// varied enough for a misplaced block to show.
std::string noise(std::size_t size) {
    std::string bytes(size, '\0');
    std::minstd_rand random;
    for (char& byte : bytes) byte = static_cast<char>(random() >> 8);
    return bytes;
}

struct DownloadThreads : testing::Test {
    const std::string content = noise(200'000);
    // The stamp has characters that must be escaped in the state file, whose exact text is given
    // below.
    const std::string stamp = "Last-Modified: <Monday's>\r\n";
    const std::string state = "<finger_print time_stamp=\"&lt;Monday&apos;s&gt;\"\nfile_size=\"200000\"/>\n";

    mutable std::atomic<bool> askedOnce = false;

    // The path says how the server behaves.
    std::string answer(const HttpServer::Request& request) const {
        const std::string& path = request.path;
        const std::string whole = HttpServer::reply(content, 200, stamp), range = request.header("Range");
        if (path == "/missing") return HttpServer::reply("", 404);
        // The first request gets 200 and later ones 404, which reaches a download that asks more
        // than once.
        if (path == "/once") return HttpServer::reply("", askedOnce.exchange(true) ? 404 : 200);
        if (path == "/huge") return "HTTP/1.1 200 X\r\nContent-Length: 9000000000000000\r\n\r\n" + content;
        if (path == "/changed") return HttpServer::reply(content, 200, "Last-Modified: Tuesday\r\n");
        if (path == "/no-length") return "HTTP/1.1 200 X\r\n" + stamp + "\r\n" + content;
        // The header promises 200,000 bytes, but only 50,000 of them come.
        if (path == "/short") return whole.substr(0, whole.size() - 150'000);
        if (range.empty() || path == "/no-ranges") return whole;
        if (path == "/bad-range") return HttpServer::reply("", 416);
        const auto part = [&](const char* bytes, const std::string& body, const std::string& lines) {
            return fmt::format("HTTP/1.1 206 X\r\nContent-Range: bytes {}\r\n{}\r\n{}", bytes, lines, body);
        };
        if (path == "/too-much") return part("1000-199999/200000", content, "Content-Length: 200000\r\n");
        if (path == "/too-much-untold") return part("1000-199999/200000", content, stamp);
        if (path == "/other-file") return part("1000-200499/200500", content.substr(500), stamp);
        if (path == "/other-day")
            return part("1000-199999/200000", content.substr(1000), "Last-Modified: Tuesday\r\n");
        // substr(6) drops "bytes=", so "bytes=1000-" gives 1000.
        const std::size_t from = path == "/other-range" ? 7 : std::stoul(range.substr(6));
        return HttpServer::reply(content.substr(from), 206,
                                 fmt::format("{}Content-Range: bytes {}-199999/200000\r\n", stamp, from));
    }

    TempFolder folder;
    const std::string file = folder / "file";
    // The server may be asked as soon as it is made, so what answer uses is declared above it and
    // destroyed after it.
    HttpServer server{[this](const auto& request) { return answer(request); }};
    FileDownloader downloader;
    DownloadReport report;

    bool isComplete() const {
        return folder.read("file") == content && !FileDownloader::IsFileInProgress(file);
    }
    std::string failureOf(const Urls& urls) try {
        downloader.Download(urls, file);
        return "";
    } catch (const std::exception& failure) {
        return failure.what();
    }
};

TEST_F(DownloadThreads, ResumesOnlyWhatIsOfTheSameFile) {
    // The wrong beginning is all x: if it were resumed, the result would differ from content. Only
    // begun is continued, which fetches 200,000 - 1000 = 199,000 bytes.
    const std::string begun = content.substr(0, 1000), wrong(1000, 'x');
    const struct {
        const char* path;
        std::string present, state;
        std::int64_t fetched;
    } cases[] = {
        {"/file", begun, state, 199'000},
        {"/file", content, state, 0},
        {"/file", content + "more", state, 200'000},
        {"/file", wrong, "<garbage", 200'000},
        {"/changed", wrong, state, 200'000},
        {"/no-length", wrong, state, 200'000},
        {"/no-ranges", wrong, state, 200'000},
        {"/bad-range", wrong, state, 200'000},
        {"/other-range", wrong, state, 200'000},
        {"/too-much", wrong, state, 200'000},
        {"/other-file", wrong, state, 200'000},
        {"/other-day", wrong, state, 200'000},
    };
    DownloadEventArgs last{};
    int completions = 0;
    downloader.DownloadComplete.add([&] { ++completions; });
    downloader.ProgressChanged.add([&](const DownloadEventArgs& now) {
        last = now;
        EXPECT_TRUE(FileDownloader::IsFileInProgress(file)); // or an interrupted file would pass as complete
    });
    for (const auto& c : cases) {
        SCOPED_TRACE(c.path);
        folder.write("file", c.present);
        folder.write("file.fp", c.state);
        EXPECT_TRUE(downloader.Download(server.url(c.path), file, report));
        EXPECT_TRUE(isComplete());
        EXPECT_EQ(report.downloadedSize, c.fetched);
        const bool isKnown = c.path != std::string("/no-length");
        EXPECT_EQ(report.totalSize, isKnown ? 200'000 : 0);
        EXPECT_EQ(last.CurrentFileSize, isKnown ? 200'000 : -1);
        EXPECT_EQ(report.ipAddress, "127.0.0.1");
    }
    EXPECT_EQ(completions, std::ssize(cases));
}

TEST_F(DownloadThreads, GivesTheSameBytesWhenStoppedAfterAnyBlock) {
    int blocksLeft = 0, stops = 0;
    // The count starts one higher each round, so the cut comes after the first block, then after
    // the second, until the download ends first. In the resuming call it goes on below 0 and never
    // cancels.
    downloader.ProgressChanged.add([&](const auto&) {
        if (--blocksLeft == 0) downloader.Cancel();
    });
    while (blocksLeft = stops + 1, !downloader.Download(server.url("/file"), file, report)) {
        ++stops;
        EXPECT_EQ(folder.read("file.fp"), state);
        const std::int64_t present = std::ssize(folder.read("file"));
        EXPECT_TRUE(downloader.Download(server.url("/file"), file, report));
        EXPECT_EQ(report.downloadedSize, 200'000 - present);
        EXPECT_TRUE(isComplete());
    }
    // Six blocks of 32,768 bytes hold 196,608, so blocks of at most that size make at least seven
    // of 200,000 bytes.
    EXPECT_GE(stops, 7);
}

TEST_F(DownloadThreads, TheNextOfAListGoesOnWhereOneFailed) {
    EXPECT_EQ(failureOf({}), "ArgumentException: Url list empty.");
    EXPECT_EQ(failureOf({server.url("/missing"), "x"}), "ArgumentException: Could not parse the URL \"x\" - "
                                                        "it's either malformed or is an unknown protocol.");
    EXPECT_TRUE(failureOf({server.url("/once")}).ends_with("a web page was returned from the web server."));
    EXPECT_EQ(failureOf({server.url("/short")}), "WebException: date transfer not completed");
    EXPECT_EQ(folder.read("file").size(), 50'000u);

    std::filesystem::remove(file);
    // The empty URL is passed over, /short leaves 50,000 bytes, /file goes on from there, and
    // /never isn't asked as the file is complete.
    EXPECT_EQ(failureOf({"", server.url("/short"), server.url("/file"), server.url("/never")}), "");
    EXPECT_TRUE(isComplete());
    EXPECT_EQ(server.requests().back().path, "/file");
    EXPECT_EQ(server.requests().back().header("Range"), "bytes=50000-");
}

TEST_F(DownloadThreads, WhatTurnsOutTooLongIsNotResumed) {
    folder.write("file", content.substr(0, 1000));
    folder.write("file.fp", state);
    // The reply claims 199,000 bytes but carries 200,000 and gives no length, so the surplus shows
    // only while reading. The next URL is then asked for the whole file, without a Range.
    EXPECT_EQ(failureOf({server.url("/too-much-untold"), server.url("/file")}), "");
    EXPECT_TRUE(isComplete());
    EXPECT_EQ(server.requests().back().header("Range"), "");
}

TEST_F(DownloadThreads, WaitsForOneThatWasStoppedToLetGoOfTheFile) {
    std::stop_source stop;
    std::optional<PathClaim> old(std::in_place, file, stop.get_token());
    // While the holder of the claim isn't told to stop, the download fails; after request_stop it
    // waits for the claim to go.
    EXPECT_TRUE(failureOf({server.url("/file")}).ends_with("is already being downloaded"));
    stop.request_stop();
    const std::jthread ending([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        // The waiting download must not have made the file while the claim is still held.
        EXPECT_FALSE(folder.has("file"));
        old.reset();
    });
    EXPECT_EQ(failureOf({server.url("/file")}), "");
}

TEST_F(DownloadThreads, TheEndOfTheEngineCancelsWhatItRuns) {
    const auto slow = std::make_shared<FileDownloader>();
    {
        OmbraEngine::Engine engine;
        slow->AsyncDownload({server.url("/stalls")}, file);
        // Waits for two requests, so that the download is under way when the engine goes.
        server.requests(2);
    }
    // The run holds a reference of its own to slow, so the count falls to 1 when it has ended. The
    // limit of 5000 rounds keeps a run that never ends from hanging the test.
    for (int i = 0; slow.use_count() > 1 && i < 5000; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(slow.use_count(), 1);
}

TEST_F(DownloadThreads, TheUpdateHearsHowItWent) {
    using enum DownloadFileResumableRet;
    const Urls urls{server.url("/file")};
    Report told;
    EXPECT_EQ(downloadFileResumable(server.url("/missing"), file, {}, told), FAILED);
    EXPECT_EQ(told.httpStatusCode, 404);
    // The announced 9e15 bytes are far more than the disk has room for, and this is found out
    // within the first 32,768 bytes.
    EXPECT_EQ(downloadFileResumable(server.url("/huge"), file, {}, told), NOSPACE);
    EXPECT_EQ(told.totalSize, 9'000'000'000'000'000);
    EXPECT_LE(told.downloadedSize, 32768);
    EXPECT_EQ(downloadFileResumable("malformed", file, {}, told), FAILED);
    EXPECT_EQ(downloadFileResumable(urls, file, [](auto, auto) { return false; }), FAILED);
    // file is a plain file, so nothing can be made below it; the missing folder new in the next
    // call is created.
    EXPECT_EQ(downloadFileResumable(urls, folder / "file/below", {}), FAILED);
    EXPECT_EQ(downloadFileResumable(urls, folder / "new/file", {}), SUCCESS);
    EXPECT_TRUE(folder.read("new/file") == content);

    folder.write("abc", "abc");
    // The letter case of the sum doesn't matter. A mismatch, as in the next call, deletes the
    // file.
    EXPECT_TRUE(VerifyFileMd5(folder / "abc", "900150983CD24FB0D6963F7D28E17F72"));
    EXPECT_FALSE(VerifyFileMd5(folder / "abc", "other"));
    EXPECT_FALSE(folder.has("abc"));
    // Removing would fail on a filled folder but succeed on a link to it, so the link's presence
    // shows that what can't be read isn't deleted.
    std::filesystem::create_directory_symlink(folder / "new", folder / "unreadable");
    EXPECT_FALSE(VerifyFileMd5(folder / "unreadable", "other"));
    EXPECT_TRUE(folder.has("unreadable"));

    // 1536 / 1024 is 1.50 KB. GB is the largest unit, so 5 * 1024 GB stays 5120.00 GB.
    EXPECT_EQ(FormatFileSize(1023) + FormatFileSize(1536) + FormatFileSize(5LL << 40),
              "1023.00 B1.50 KB5120.00 GB");
}

TEST_F(DownloadThreads, TheManagerEndsEveryTaskItStarts) {
    using enum DownloadTaskErrorCode;
    const std::string md5 = MD5Helper::CalcMD5(content);
    // The event comes from a worker thread, so the count is atomic, and it is declared before the
    // manager so as to outlive it.
    std::atomic<int> ended = 0;
    DownloadManager manager(folder / "root");
    manager.TaskEndEvent.add([&](const DownloadTaskInfo&) { ++ended; });
    const auto outcome = [&](const std::string& id, const std::string& url) {
        // Taken before the start, or a task that ends quickly would be missed and the loop below
        // would never finish.
        const int before = ended;
        manager.RemoveTask(id);
        manager.AddTask(id, url);
        EXPECT_TRUE(manager.StartTask(id));
        while (ended == before) std::this_thread::yield();
        return manager.GetTaskErrorInfo(id).value_or(DownloadTaskErrorInfo()).errorCode;
    };
    // The id is also the MD5 that the file must have: under the id other the right bytes fail, and
    // the file is removed.
    EXPECT_EQ(outcome("other", server.url("/file")), Md5Dismatch);
    EXPECT_FALSE(folder.has("root/other"));
    EXPECT_EQ(outcome(md5, server.url("/missing")), NetworkError);
    EXPECT_EQ(outcome(md5, server.url("/file")), Success);
    EXPECT_EQ(manager.FindTask(md5)->finishedSize, 200'000);
    EXPECT_FALSE(manager.StartTask(md5));
    // RemoveTask has left the finished file in root, and its sum fits the id, so the task succeeds
    // without its URL.
    EXPECT_EQ(outcome(md5, "it is there, so this isn't asked"), Success);
    for (int i = 0; i < 100; ++i)
        ASSERT_EQ(outcome("again", "malformed"), NetworkError); // as the worker ends

    { // paused while it waits for the server
        const auto held = server.pause();
        manager.AddTask("paused", server.url("/file"));
        manager.StartTask("paused");
        while (manager.FindTask("paused")->status != DownloadTaskStatus::Downloading)
            std::this_thread::yield();
        EXPECT_TRUE(manager.PauseTask("paused"));
    }
    EXPECT_EQ(outcome("again", "malformed"), NetworkError);
    EXPECT_EQ(manager.FindTask("paused")->status, DownloadTaskStatus::Paused);
    EXPECT_TRUE(folder.has("root/paused.fp"));

    // Counted before the start: two more requests mean that the task is running when the manager
    // is destroyed at the end of the test.
    const std::size_t asked = server.requests().size();
    manager.AddTask("slow", server.url("/stalls")); // which the manager's end doesn't wait for
    manager.StartTask("slow");
    server.requests(asked + 2);
}

} // namespace
