/*
 * Tests the HTTP code against a local server whose handler picks its answer by the path. Response
 * is used directly for status, headers, limits and failures, and Client for requests that run side
 * by side and end in a callback. The helpers turn both into plain values: a body, a failure with
 * its status, or the text "error".
 */
#include "tests/support/HttpServer.h"
#include "tests/support/TempFolder.h"
#include "util/http/Client.h"
#include "util/http/Response.h"

#include <future>

using namespace Http;
using namespace std::chrono_literals;

namespace {

struct HttpThreads : testing::Test {
    TempFolder folder;
    // A redirect carries "Mark: old" and the final answer "Mark: new", which shows whose headers a
    // response reports. "/endless" states no length, so its body ends with the connection, and
    // "/cut" lacks the empty chunk that should close it.
    HttpServer server{[](const HttpServer::Request& request) {
        if (request.path.starts_with("/to:"))
            return HttpServer::reply("elsewhere", 302,
                                     "Mark: old\r\nLocation: " + request.path.substr(4) + "\r\n");
        if (request.path == "/circle") return HttpServer::reply("", 302, "Location: /circle\r\n");
        if (request.path == "/nowhere") return HttpServer::reply("moved", 302);
        if (request.path == "/gone") return HttpServer::reply("sorry", 410);
        if (request.path == "/endless") return std::string("HTTP/1.1 200 X\r\n\r\n123456");
        if (request.path == "/cut")
            return std::string("HTTP/1.1 200 X\r\nTransfer-Encoding: chunked\r\n\r\n2\r\nab\r\n");
        return HttpServer::reply(request.path, 200, "Mark: new\r\n");
    }};

    // Pieces of two bytes make even a short body take several reads. An empty piece means the end.
    static std::string bodyOf(Response& response) {
        std::string body;
        for (std::string_view piece; !(piece = response.read(2)).empty();) body += piece;
        return body;
    }
    static std::pair<Failure, int> failureOf(const std::string& url,
                                             std::chrono::milliseconds timeout = 30s) try {
        Response response({url}, timeout);
        // The body has to be read as well: the headers of "/cut" are fine, and the break comes
        // after them.
        bodyOf(response);
        return {};
    } catch (const WebException& failure) {
        return {failure.failure, failure.status};
    }
    static std::string fetch(Client& client, const std::string& url) {
        const auto result = std::make_shared<std::promise<Result>>();
        auto future = result->get_future();
        client.start({url}, [result](Result done) { result->set_value(std::move(done)); });
        // Waits for the callback, and the promise is shared so that it lives until that has run.
        const Result done = future.get();
        return done.error ? "error" : std::string(done.body.begin(), done.body.end());
    }
};

TEST_F(HttpThreads, AResponseIsThatOfTheLastServer) {
    Response response({server.url("/to:/there")}, 30s);
    EXPECT_EQ(response.status(), 200);
    EXPECT_EQ(response.contentLength(), 6);
    // Header names are found whatever their case.
    EXPECT_EQ(response.header("mark"), "new");
    EXPECT_EQ(response.serverAddress(), "127.0.0.1");
    EXPECT_EQ(bodyOf(response), "/there");
}

TEST_F(HttpThreads, SaysWhyItFailed) {
    EXPECT_EQ(failureOf(server.url("/gone")), std::pair(Failure::ErrorStatus, 410));
    // A redirect without a Location can't be followed, so it counts as an error with its own
    // status.
    EXPECT_EQ(failureOf(server.url("/nowhere")), std::pair(Failure::ErrorStatus, 302));
    EXPECT_EQ(failureOf(server.url("/cut")), std::pair(Failure::ConnectionClosed, 0));
    EXPECT_EQ(failureOf(server.url("/silent"), 30ms), std::pair(Failure::Timeout, 0));
    EXPECT_EQ(failureOf(server.url("/circle")), std::pair(Failure::Unknown, 0));
    EXPECT_EQ(failureOf("http://127.0.0.1:1/"), std::pair(Failure::Connect, 0));
    for (const char* url :
         {"", "nothing", "http://", "file:///etc/hosts", "gopher://host/", "http://a/\r\nb"})
        EXPECT_THROW(Response({url}, 1s), UriFormatException) << url;
    // A line break in a header value would start a header of its own, so it is refused.
    EXPECT_THROW(Response({server.url(), {{"A", "b\r\nInjected: c"}}}, 1s), ArgumentException);
}

TEST_F(HttpThreads, ABodyThatIsTooLongIsAFailure) {
    for (const bool isAnnounced : {true, false}) {
        const std::string url = server.url(isAnnounced ? "/12345" : "/endless");
        // The limit is inclusive: both bodies have six bytes, so 6 passes and 5 fails. The throw
        // may come from the constructor or from reading, as only one of the two servers' answers
        // states its length beforehand.
        Response fits({.url = url, .longestBody = 6}, 30s);
        EXPECT_EQ(bodyOf(fits).size(), 6u);
        EXPECT_THROW(
            {
                Response tooLong({.url = url, .longestBody = 5}, 30s);
                bodyOf(tooLong);
            },
            WebException);
    }
}

TEST_F(HttpThreads, AStopEndsTheWaitForABody) {
    std::stop_source stop;
    Response response({server.url("/stalls")}, 30s, stop.get_token());
    EXPECT_EQ(response.read(100), "begun");
    // The stop may come before or during the read below; both must end it with an exception.
    const std::jthread stopper([&] { stop.request_stop(); });
    EXPECT_THROW(response.read(100), WebException);
}

TEST_F(HttpThreads, ABodyMayStandStillForHalfAMinute) {
    Response response({server.url("/stalls")}, 30s);
    // "/stalls" sends "begun" and then nothing. The wait has to last about the 30 s of the
    // timeout, so this test takes that long too.
    const auto start = std::chrono::steady_clock::now();
    EXPECT_THROW(bodyOf(response), WebException);
    const auto waited = std::chrono::steady_clock::now() - start;
    EXPECT_GT(waited, 29s);
    EXPECT_LT(waited, 1min);
}

TEST_F(HttpThreads, ASlowServerHoldsUpNeitherOthersNorTheEnd) {
    Client client;
    // Neither callback may run, not even when the client is destroyed at the end with both
    // requests open.
    for (const char* path : {"/silent", "/stalls"})
        client.start({server.url(path)}, [](Result) { ADD_FAILURE() << "it never ends"; });
    server.requests(2);
    // The space is escaped, while the escapes already there are left alone, so %2F doesn't become
    // %252F.
    EXPECT_EQ(fetch(client, server.url("/a b%2F?c=d%26&e=f+g")), "/a%20b%2F?c=d%26&e=f+g");
    EXPECT_EQ(fetch(client, server.url("/gone")), "error");
}

TEST_F(HttpThreads, ReadsALocalFileButIsNeverLedToOne) {
    Client client;
    // The name has characters with a meaning in a URL. If %41 were decoded once too often, it
    // would turn into "A" and the file wouldn't be found.
    folder.write("a #%41?.txt", "odd");
    folder.write("secret", "kept");
    EXPECT_EQ(fetch(client, fileUrl(folder / "a #%41?.txt")), "odd");
    // The same kind of URL that works when asked for directly is an error as the target of a
    // redirect.
    EXPECT_EQ(fetch(client, server.url("/to:" + fileUrl(folder / "secret"))), "error");
    EXPECT_EQ(fetch(client, "file:///dev/zero"), "error");
}

} // namespace
