/*
 * Runs the QuvCloud client, from Lua and from C++, against an HTTP server in the test itself.
 * Requests go to HttpServer, which asks ObjectStore::answer; that checks signature and form, notes
 * the step, and gives either a scripted answer or its own. StorageThreads prepares a file of
 * 150,000 bytes, a client aimed at the server and script helpers that sign and upload. Whole
 * uploads answer in a later frame through the callback, sliced ones before the call returns. The
 * store is shared with the running server, so the tests touch it only while server.pause() is
 * held.
 */
#include "services/storage/QuvCloud.h"
#include "tests/app/services/ServicesGame.h"
#include "tests/support/HttpServer.h"
#include "util/Base64.h"

#include <fmt/ranges.h>
#include <nlohmann/json.hpp>
#include <openssl/hmac.h>

#include <deque>

using Nimbrel::QuvApi::Api::QuvCloud;

namespace {

// The service. It checks signatures, forms and digests by itself, and keeps the files that it got whole.
struct ObjectStore {
    using Form = std::map<std::string, std::string>;
    // Also passed to the client by the fixture; both sides must use the same key or each signature
    // is refused.
    static constexpr std::string_view secretKey = "the-secret-key";

    // An empty deque means the same as "". One answer is used up per request, so {no, "", no}
    // refuses the first, lets the second through and refuses the third.
    std::map<std::string, std::deque<std::string>>
        scripted; // by operation: answers in place of its own, "" for its own
    // The last word of the operation followed by its offset, such as "data70000", in order of
    // arrival.
    std::vector<std::string> steps;
    std::map<std::string, std::string> files;
    // begun is the form that opened the sliced upload; later steps are measured against it.
    Form lastForm, begun;
    std::string slices;

    static std::string sha1(std::string_view bytes) {
        std::array<unsigned char, 20> digest;
        EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_sha1(), nullptr);
        // Two lower-case hex digits per byte, the form in which the client sends its digests.
        return fmt::format("{:02x}", fmt::join(digest, ""));
    }

    // A signature is Base64 of a 20-byte HMAC-SHA1 followed by the text that it covers. The check
    // computes the digest again over that text and then compares the fields of the text with the
    // request and the clock.
    static bool isSigned(const HttpServer::Request& request) {
        const std::string header = request.header("Authorization");
        // 40 Base64 characters hold at least 28 bytes, so there is something behind the 20 bytes
        // of the digest for substr to reach. A missing header or a bare 'x' ends here.
        if (header.size() < 40) return false;
        const std::string whole = Base64::decode(header), text = whole.substr(20);
        unsigned char digest[20];
        HMAC(EVP_sha1(), secretKey.data(), secretKey.size(),
             reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest, nullptr);
        // If the text does not have the expected form, expiry stays -1, which is neither 0 nor
        // later than the time, and the signature fails.
        long long expiry = -1, time = 0;
        std::sscanf(text.c_str(), "a=12&k=the-id&e=%lld&t=%lld&r=", &expiry, &time);
        // Expiry 0 marks a signature for one file, and the text must then name that file. It is
        // compared with the path as it was sent, still percent-encoded and without the query. With
        // another expiry the file field must be empty.
        const std::string file = expiry == 0 ? request.path.substr(0, request.path.find('?')) : "";
        return whole.starts_with(std::string(digest, digest + 20)) &&
               std::abs(time - std::time(nullptr)) < 600 && (expiry == 0 || expiry > time) &&
               text.ends_with("&f=" + file + "&b=pics");
    }

    // Splits a multipart body into its fields by searching for the divider, which is fit for
    // binary content because nothing is read as a C string.
    static Form formOf(const HttpServer::Request& request) {
        const std::string type = request.header("Content-Type"), &body = request.body;
        // The line break before the dashes belongs to the divider. Thus it is not counted as part
        // of a field's value, and the body itself has to begin with a line break.
        const std::string divider = "\r\n--" + type.substr(type.find("boundary=") + 9);
        EXPECT_TRUE(body.starts_with(divider) && body.ends_with(divider + "--\r\n"));
        Form form;
        // at stands on one divider and next on the following one, with the part in between. The
        // closing divider has none after it, which ends the loop.
        for (std::size_t at = 0, next; (next = body.find(divider, at + 1)) != body.npos; at = next) {
            // 17 is the length of the text searched for, so name points at the first letter of the
            // field's name; 4 skips the blank line that ends the part's headers.
            const std::size_t name = body.find("form-data; name=\"", at) + 17,
                              value = body.find("\r\n\r\n", at) + 4;
            const std::string key = body.substr(name, body.find('"', name) - name);
            form[key] = body.substr(value, next - value);
            // Keeps the file part's headers, from the field name to the blank line, so that a test
            // can check how the file name was escaped.
            if (key == "fileContent") form["head"] = body.substr(name, value - name);
        }
        return form;
    }

    // Stores nothing unless the digest in the form fits the content, so a damaged upload cannot
    // pass as stored.
    std::string keep(const std::string& path, const std::string& content, Form& form) {
        if (sha1(content) != form["sha"]) return "wrong digest";
        files[path] = content;
        return "stored";
    }

    std::string carryOut(const std::string& path, Form& form) {
        if (form["op"] == "upload") return keep(path, form["fileContent"], form);
        if (form["op"] == "upload_slice_init") {
            begun = form;
            slices.clear();
            // 70000 is not what the client asked for. The steps in SlicedUploads show that it
            // follows the server's size: 150,000 bytes go out at 0, 70000 and 140000, the last
            // with 10,000.
            return R"({"code":0,"data":{"session":"s1","slice_size":70000}})";
        }
        if (form["session"] != "s1" || form["sha"] != begun["sha"]) return "no such upload";
        if (form["op"] == "upload_slice_data") {
            // Slices must arrive in order and without gaps. A slice that got a scripted answer was
            // not added, so its repetition has the same offset.
            EXPECT_EQ(form["offset"], std::to_string(slices.size()));
            slices += form["fileContent"];
            return R"({"code":0})";
        }
        EXPECT_EQ(form["fileSize"], begun["filesize"]);
        // The digest of the last part covers the whole file, not just the last slice.
        EXPECT_EQ(nlohmann::json::parse(begun["uploadparts"]).back()["datasha"], sha1(slices));
        return keep(path, slices, form);
    }

    std::string answer(const HttpServer::Request& request) {
        // Detection requests carry JSON and a signature of another kind, so they are echoed,
        // header first, before the signature check could refuse them.
        if (request.header("Content-Type") == "application/json")
            return HttpServer::reply(request.header("Authorization") + request.body);
        if (!isSigned(request) || request.header("User-Agent") != "quv-quell-sdk-v4.2")
            return HttpServer::reply("", 403);
        // The echoed path lets a test see the exact encoding and query that the client made.
        if (request.method == "GET") return HttpServer::reply(request.path);
        lastForm = formOf(request);
        // "upload_slice_data" becomes "data". In plain "upload" rfind finds nothing, and npos + 1
        // is 0, so the word stays whole.
        const std::string op = lastForm["op"].substr(lastForm["op"].rfind('_') + 1);
        steps.push_back(op + lastForm["offset"]);
        std::string reply;
        if (!scripted[op].empty()) {
            reply = scripted[op].front();
            scripted[op].pop_front();
        }
        // With a scripted answer the request is not carried out, so neither files nor slices
        // change.
        return reply.empty() ? HttpServer::reply(carryOut(request.path, lastForm)) : reply;
    }
};

class StorageThreads : public ServicesGame {
protected:
    StorageThreads() {
        // Running numbers keep the slices different from each other, so a swapped or repeated one
        // changes the digest. The length 3 is given because the separator starts with a zero byte,
        // at which a C string would end.
        for (int i = 0; content.size() < 150'000; ++i)
            content += std::to_string(i) + std::string("\0\r\n", 3);
        content.resize(150'000);
        write(fileName, content);
        // The path stands in [[ ]] because the file name has quotes and a line break. Doubled
        // braces are single ones after fmt::format. sign() collects each signature for TearDown,
        // and upload() looks up file and say when it is called, so tests can replace both.
        EXPECT_EQ(run(fmt::format(R"(
            base, file = '{}', [[{}]]
            cloud = QuvCloud.QuvCloud(12, 'the-id', '{}', 30)
            cloud.QUVAPI_CGI_URL, cloud.DETECTIONAPI_CGI_URL = base, base .. 'detect'
            signatures = {{}}
            function sign(path)
                table.insert(signatures, QuvCloud.GetSignatureOnce(12, cloud.secretId, cloud.secretKey, path, 'pics'))
                return signatures[#signatures]
            end
            function upload(path, ...) return cloud:UploadFile_WithSign('pics', path, file, sign(path), say, ...) end
        )",
                                  server.url("/"), (folder / fileName).string(), ObjectStore::secretKey)),
                  "");
    }

    void TearDown() override {
        frame();
        // After a restart the script's globals are gone, hence the "or {}". The secret key is
        // searched for in any case.
        std::istringstream secrets(run("return table.concat(signatures or {}, ' ')") + ' ' +
                                   std::string(ObjectStore::secretKey));
        for (std::string secret; secrets >> secret;) EXPECT_FALSE(logged(secret)) << secret;
    }

    const std::string fileName = "my \"file\"\n.bin";
    std::string content;
    ObjectStore store;
    // Declared last and so destroyed first: the server has ended before the store that its handler
    // uses goes away.
    HttpServer server{[this](const auto& request) { return store.answer(request); }};
};

// An empty answer stands for a request that failed, the reason being in the log. Folders get a
// slash at the end, and the signature must include it. In JSON a byte that is not UTF-8 becomes
// the replacement character, numbers in a list become strings, and nil gives an empty list.
TEST_F(StorageThreads, StateAndDetection) {
    const char* illegal = R"({"code":-3,"message":"ERROR_CODE_PARAMETER_ERROE,remotePath illegal"})";
    check({
        {"return cloud:GetFileStat_WithSign('pics', 'a b/c+d?', sign 'a b/c+d?')",
         "/12/pics/a%20b/c%2bd%3f?op=stat"},
        {"return cloud:GetFolderStat_WithSign('pics', 'a/b', sign '/a/b/')", "/12/pics/a/b/?op=stat"},
        {"return cloud:GetFileStat_WithSign('pics', 'a', sign 'b')", ""},
        {"return cloud:GetFileStat_WithSign('pics', 'a', sign 'a' .. '\\r\\nHost: elsewhere')", ""},
        {"return cloud:GetFolderStat_WithSign('pics', 'a//b', 'x')", illegal},
        {"return cloud:GetFolderStat_WithSign('pics', '.', 'x')", illegal},
        {"return cloud:GetFileStat_WithSign('pics', 'a/../../b', 'x')", illegal},
        {"return cloud:GetFileStat_WithSign('..', 'b', 'x')", illegal},
        {"return cloud:Detection_WithDetectSign('pics', 'u\"\\255', 'S')",
         "S{\"appid\":12,\"bucket\":\"pics\",\"url\":\"u\\\"\uFFFD\"}"},
        {"return cloud:DetectionUrl_WithDetectSign('pics', {'u', 2}, 'S')",
         R"(S{"appid":12,"bucket":"pics","url_list":["u","2"]})"},
        {"return cloud:DetectionUrl_WithDetectSign('pics', nil, 'S')",
         R"(S{"appid":12,"bucket":"pics","url_list":[]})"},
        {"return QuvCloud.GetSignatureOnce(12, 'id', nil, 'a', 'pics'), sign 'a' == sign 'a', "
         "cloud:ToString()",
         "-1, false, Nimbrel.QuvApi.Api.QuvCloud"},
    });
    // The two stats, the one signed for another file and the three detections. The signature with
    // a line break and the illegal paths were stopped before anything was sent.
    EXPECT_EQ(server.requests().size(), 6u);
    EXPECT_TRUE(logged("quv SendRequest catch 1") && logged("quv SendRequest catch 3"));

    for (const char* late : {"silent", "stalls"}) {
        // Each of the two addresses has to log a timeout of its own.
        log.clear();
        EXPECT_EQ(run(fmt::format("cloud.timeOut, cloud.DETECTIONAPI_CGI_URL = 200, base .. '{}' "
                                  "return cloud:Detection_WithDetectSign('pics', 'u', sign 'a')",
                                  late)),
                  "");
        EXPECT_TRUE(logged("quv SendRequest catch 2The request timed out"));
    }
}

TEST_F(StorageThreads, AWholeFileIsAnsweredInALaterFrame) {
    // The file has exactly the limit's size and still goes as a whole; slicing begins one byte
    // above. said() is empty here because the callback has not run yet. The entries without a
    // string key do not disturb the upload.
    EXPECT_EQ(run("cloud.SLICE_UPLOAD_FILE_SIZE = 150000 return upload('a b', {biz_attr = 'mine', insertOnly "
                  "= 0, 5, [true] = 1}), said()"),
              "true, ");
    EXPECT_EQ(nextSaid(), "stored");
    {
        const auto paused = server.pause();
        EXPECT_TRUE(store.files["/12/pics/a%20b"] == content);
        EXPECT_EQ(store.lastForm["biz_attr"] + store.lastForm["insertOnly"], "mine0");
        EXPECT_EQ(store.lastForm["head"], "fileContent\"; filename=\"my %22file%22%0A.bin\"\r\nContent-Type: "
                                          "application/octet-stream\r\n\r\n");
        // The second answer announces one byte more than 64 MiB and sends none of them, so the
        // client has to refuse it by its header.
        store.scripted["upload"] = {
            HttpServer::reply("", 500),
            fmt::format("HTTP/1.1 200 X\r\nContent-Length: {}\r\n\r\n", (64 << 20) + 1)};
    }
    // A text in place of the table of parameters is accepted, and an error raised by the callback
    // goes nowhere, not even to the log.
    run("cloud:UploadFile_WithSign('pics', 'a', file, sign 'a', function(text) say(text) error 'dropped' "
        "end, 'no table')");
    EXPECT_NE(nextSaid().find("500"), std::string::npos);
    EXPECT_FALSE(logged("dropped"));
    run("upload('a')");
    EXPECT_EQ(nextSaid(), "Maximum file size exceeded");

    // The first row makes three uploads that fail before sending. file keeps its added 'x'
    // afterwards, which is why it is cut off again further down.
    check({
        {"upload('a', {insertOnly = 'yes'}) upload('../a') file = file .. 'x' upload('a')", ""},
        {"cloud:UploadFile_WithSign('pics', 'a', file, 'x', {})",
         "UploadFile_WithSign: #6 param must be function"},
        {"cloud.UploadFile_WithSign(nil)", "nullobj call", error},
    });
    for (const char* refusal : {"parameter insertOnly value invalidate", "remotePath illegal",
                                R"({"code":-1,"message":"local file not exist"})"})
        EXPECT_TRUE(logged(refusal)) << refusal;
    // The whole upload, the 500 and the oversized answer; none of the refused calls got this far.
    EXPECT_EQ(server.requests().size(), 3u);

    run("file = file:sub(1, -2) upload('late')"); // its game is gone when the answer comes
    restart();
    // The fourth request has to reach the server before the frames are played, or the silence
    // would prove nothing.
    server.requests(4);
    frames(3);
    EXPECT_EQ(run("return said()"), "");
}

TEST_F(StorageThreads, SlicedUploads) {
    const auto reply = [](std::string_view text) { return HttpServer::reply(text); };
    // cut lacks the last three bytes of its body, so the connection ends before the announced
    // length is reached.
    const std::string no = reply(R"({"code":-9})"), cut = no.substr(0, no.size() - 3);
    // Takes the text that follows the session, so the slice size can be left out as well as be
    // wrong.
    const auto sliceSize = [&](std::string size) {
        return reply(R"({"code":0,"data":{"session":"s1")" + size + "}}");
    };
    // A refused slice is tried three times in all, and the count starts afresh with each slice:
    // two refusals at 70000 are overcome, a third ends the upload with the last answer. A refused
    // init or a cut connection is not repeated. An access_url in the answer to init ends the
    // upload with no slice sent. Answers that cannot be used raise an error, among them deep
    // nesting, more than 1 MiB, and a slice size of 0, with which the offset would never advance.
    const struct {
        const char* op;
        std::deque<std::string> answers;
        const char *steps, *heard; // by the callback, or "error"
    } cases[]{
        {"init", {}, "init data0 data70000 data140000 finish", "<stored>"},
        {"data",
         {no, "", no, no},
         "init data0 data0 data70000 data70000 data70000 data140000 finish",
         "<stored>"},
        {"data", {no, "", no, no, no}, "init data0 data0 data70000 data70000 data70000", R"(<{"code":-9}>)"},
        {"data", {"", cut}, "init data0 data70000", "<>"},
        {"data", {reply("{}")}, "init data0", "error"},
        {"init", {no}, "init", R"(<{"code":-9}>)"},
        {"init", {HttpServer::reply("", 500)}, "init", "<>"},
        {"init",
         {reply(R"({"code":0,"data":{"access_url":"u"}})")},
         "init",
         R"(<{"code":0,"data":{"access_url":"u"}}>)"},
        {"init", {reply("no JSON")}, "init", "error"},
        {"init",
         {reply(R"({"a":)" + std::string(100'000, '[') + std::string(100'000, ']') + R"(,"code":0})")},
         "init",
         "error"},
        {"init", {reply(R"({"code":-9})" + std::string(1 << 20, ' '))}, "init", "error"},
        {"init", {sliceSize("")}, "init", "error"},
        {"init", {sliceSize(R"(,"slice_size":0)")}, "init", "error"},
        {"init", {sliceSize(R"(,"slice_size":-1)")}, "init", "error"},
    };
    // One byte below the file's size, so the upload is sliced. The angle brackets tell a callback
    // with empty text, "<>", from a callback that never came.
    run("cloud.SLICE_UPLOAD_FILE_SIZE = 149999 local plain = say say = function(text) plain('<' .. text .. "
        "'>') end");
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        {
            const auto paused = server.pause();
            // Replaces the whole store, so steps and files of the case before are gone.
            store = {.scripted{{c.op, c.answers}}};
        }
        // said() can be read right after the call, since a sliced upload calls back before it
        // returns. A raised FormatException is shortened to "error"; another failure shows in
        // full.
        EXPECT_EQ(
            run("local ok, failure = pcall(upload, 'big', {slice_size = 1}) "
                "return said() .. (ok and '' or failure:find('FormatException') and 'error' or failure)"),
            c.heard);
        const auto paused = server.pause();
        EXPECT_EQ(fmt::format("{}", fmt::join(store.steps, " ")), c.steps);
        // The content is there exactly when the callback heard "<stored>"; a broken upload leaves
        // no partial file.
        EXPECT_EQ(store.files["/12/pics/big"] == content, c.heard == std::string("<stored>"));
        // Only here is begun sure to be filled, as a scripted init never reaches carryOut. The 1
        // that was asked for has been raised to 65536.
        if (c.op == std::string("data")) {
            EXPECT_EQ(store.begun["slice_size"], "65536");
        }
    }
    check({{"upload('big', {slice_size = 'large'})", "slice_size is no integer", error}});
}

// From C++ the answer is the return value, and the client makes its own signatures for uploads.
TEST_F(StorageThreads, TheClientAlsoSignsByItselfAndLists) {
    const auto cloud = make<QuvCloud>(12, "the-id", std::string(ObjectStore::secretKey), 30);
    cloud->QUVAPI_CGI_URL = server.url("/");
    EXPECT_EQ(cloud->UploadFile("pics", "whole", folder / fileName, {}), "stored");
    // With a limit of 0 the same file takes the sliced way.
    cloud->SLICE_UPLOAD_FILE_SIZE = 0;
    EXPECT_EQ(cloud->UploadFile("pics", "sliced", folder / fileName, {}), "stored");

    // Folder and prefix together form the signed path, so one signature for 'a/b c' fits folder
    // "a" with prefix "b c". The query is not part of it.
    const std::string sign = run("return sign 'a/b c'");
    EXPECT_EQ(cloud->GetFolderList_WithSign("pics", "a", sign, {{"prefix", "b c"}, {"context", "x&y"}}),
              "/12/pics/a/b%20c?op=list&num=1000&context=x%26y");
    EXPECT_EQ(cloud->GetFolderList_WithSign("pics", "a", sign, {{"num", "1001"}}),
              R"({"code":-3,"message":"parameter num value invalidate"})");
    // The prefix is checked like a path, so it cannot lead out of the bucket.
    EXPECT_TRUE(cloud->GetFolderList_WithSign("pics", "/", sign, {{"prefix", ".."}}).ends_with("illegal\"}"));
}

} // namespace
