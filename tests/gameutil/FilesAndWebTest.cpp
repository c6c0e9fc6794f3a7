/*
 * Drives GameUtil's file, encoding, compression, texture and web functions from Lua scripts and
 * compares what the scripts return with expected text. The base fixture registers the functions,
 * defines the Lua helpers and fills a temporary folder. Rows given to one check run in order on
 * that folder, so a row may depend on what earlier rows moved or deleted. The web fixture adds a
 * local HTTP server, and there await runs a script until its done callback delivers the result.
 */
#include "bindings/net/module.h"
#include "engine/graphics/ImageConversion.h"
#include "files/AFileWrapper.h"
#include "game/KZGame.h"
#include "gameutil/GameUtil.h"
#include "net/Octets.h"
#include "tests/support/HttpServer.h"
#include "tests/support/JobsTest.h"

namespace {

struct GameUtilFiles : JobsTest<Bindings::netModule> {
    GameUtilFiles() {
        GameUtil::Register(LuaInterface::wLua::L->L());
        // The list helper sorts both results, since a directory has no fixed order, and joins them
        // as folders, a bar, then files: "in|x" is the folder in and the file x.
        run("G = GameUtil function read(name) return G.ReadSystemFileAllContent(dir .. name) end "
            "function list(name) local a, b = G.ListDir(dir .. name) table.sort(a) table.sort(b) "
            "    return table.concat(a, ' ') .. '|' .. table.concat(b, ' ') end");
        // A file's content is its own path, so reading it later shows which file ended up there.
        for (const char* file : {"a", "a.new", "b", "old/x", "old/in/y", "new/z"}) folder.write(file, file);
    }
};

TEST_F(GameUtilFiles, NoMoveLosesTheDestination) {
    // Copying replaces an existing file without being asked, while a move needs true as its third
    // argument. Even then a move onto itself, here spelt './b', must fail, because clearing the
    // destination first would destroy the one copy. The same goes for folders moved onto
    // themselves, into their own subfolder or over their parent. The content shows the path taken:
    // 'a.new' is copied to a, moved over b and at last moved to made/c.
    check({
        {"return G.CopyFile(dir .. 'a.new', dir .. 'a'), G.CopyFile(dir .. 'a', dir .. 'a'), read'a', "
         "read'a.new'",
         "true, true, a.new, a.new"},
        {"return G.CopyFile(dir .. 'b', dir .. 'old'), G.CopyFile(dir .. 'none', dir .. 'b'), read'b'",
         "false, false, b"},
        {"return G.MoveFile(dir .. 'a', dir .. 'b'), G.MoveFile(dir .. 'b', dir .. './b', true), read'b'",
         "false, false, b"},
        {"return G.MoveFile(dir .. 'a', dir .. 'b', true), read'a', read'b'", "true, nil, a.new"},
        {"return G.MoveFile(dir .. 'b', dir .. 'made/c'), read'made/c'", "true, a.new"},

        {"return G.MoveDir(dir .. 'new', dir .. 'old'), G.MoveDir(dir .. 'new', dir .. 'no/parent')",
         "false, false"},
        {"return G.MoveDir(dir .. 'old', dir .. 'old/', true), G.MoveDir(dir .. 'old', dir .. 'old/in', "
         "true), "
         "G.MoveDir(dir .. 'old/in', dir .. 'old', true), G.MoveDir(dir .. 'old', dir .. 'old/deeper')",
         "false, false, false, false"},
        {"return G.MoveDir(dir .. 'new/.', dir .. 'old', true), list'old'", "false, in|x"}, // fails half way
        {"return G.MoveDir(dir .. 'new', dir .. 'old/', true), list'old', list''",
         "true, |z, made old|a.new"},
    });
    EXPECT_TRUE(logged("destination file already exists."));
    EXPECT_TRUE(logged("Move Directory Exception: "));
}

TEST_F(GameUtilFiles, LooksAtTheDiskAndDeletes) {
    // Access times are given in seconds and come back in ticks of 100 ns: 86460 - 86400 = 60
    // seconds, or 600000000 ticks. 621356832e9 is the tick count for 2 January 1970, one day after
    // the Unix epoch, and the 14 hours of tolerance allow for the local time zone. Deleting a file
    // twice is accepted, but deleting one in a folder that doesn't exist is an error.
    check({
        {"return G.CheckFileExist(dir .. 'old'), G.CheckDirExist(dir .. 'a'), G.IsSystemFileExsit(dir .. "
         "'a'), list'none'",
         "false, false, true, |"},
        {"return read'old', G.ReadSystemFileAllContentBytes(dir .. 'a'):get_string()", "nil, a"},
        {"G.ClearFilesInDir(dir .. 'old') return list'old', list'old/in'", "in|, |y"},
        {"G.CreateDirectoryForFile(dir .. 'p/q/r') G.CreateDirectoryForFile(dir .. 'a/q/r') return list'p'",
         "q|"},
        {"G.SetFileLastAccessTime(dir .. 'a', 86400) G.SetFileLastAccessTime(dir .. 'b', 86460) "
         "local a, b = G.GetFileLastAccessTime(dir .. 'a'), G.GetFileLastAccessTime(dir .. 'b') "
         "return b - a, math.abs(a - 621356832e9) <= 14 * 3600e7",
         "600000000, true"},
        {"return G.GetDiskFreeSpace(nil, dir) > 0", "true"},
        {"G.DeleteFile(dir .. 'a') G.DeleteFile(dir .. 'a') G.DeleteDirectory(dir .. 'p', true) return "
         "list''",
         "new old|a.new b"},
        {"G.DeleteFile(dir .. 'none/a')", "there is no folder", error},
        {"G.DeleteFile()", "ArgumentNullException", error},
        {"G.DeleteDirectory(dir .. 'old')", "not empty", error},
        {"G.DeleteDirectory(dir .. 'old\\0/in', true)", "Illegal characters", error},
        {"G.CreateDirectoryForFile('bare')", "names no folder", error},
        {"G.CopyFile('a')", "CreateDirectoryForFile: param 2 must be string"},

        {"return G.ReadFileAllContent('z'), G.GetFileInfoInRealPckFile('z')", "nil, false, nil, 0, 0, false"},
        {"return G.AppendFilePackageLayer(dir .. 'new', true, true), G.ReadFileAllContent('z'), "
         "select(2, G.GetFileInfoInRealPckFile('z')) == dir .. 'new/z'",
         "true, new/z, true"},
    });
    // The last row adds a package layer to global state, where later tests would still find it.
    KZGame::ClearStaticState();
    AFileWrapper::exp_af_RemoveAllPackageLayers();
}

TEST_F(GameUtilFiles, EncodesAndCounts) {
    // U+1F600 lies beyond 16 bits and so becomes the pair D83D DE00, low byte first: 61, 216, 0,
    // 222. An odd byte at the end, or the invalid byte 255, turns into U+FFFD, whose UTF-8 form is
    // 77+9 in Base64. Compress pads its result with zeros to the size asked for, and Uncompress
    // gives nil when 3 bytes are offered for a text of 4. Were the sign of the seed random, 200
    // draws would almost surely show a negative one.
    check({
        {"return G.Utf8ToUnicode('A\U0001F600'):byte(1, -1)", "65, 0, 61, 216, 0, 222"},
        {"return G.UnicodeToUtf8('A\\0\\61\\216\\0\\222x')", "A\U0001F600\uFFFD"},
        {"return G.Base64Encode(''), G.Base64Encode('\u00e4'), G.Base64Encode('\\255')", ", w6Q=, 77+9"},
        {"return G.Base64Decode(' w6\\nQ= '), G.Base64Decode('/w=='), G.Base64Decode('')",
         "\u00e4, \uFFFD, "},
        {"for _, bad in ipairs{'w6Q', 'w===', 'w=Q=', 'w6Q=w6Q=', 'w6-_'} do assert(not "
         "pcall(G.Base64Decode, bad), bad) end",
         ""},
        {"return G.md5(nil), G.md5(''), G.md5(1)",
         "nil, D41D8CD98F00B204E9800998ECF8427E, C4CA4238A0B923820DCC509A6F75849B"},
        {"local packed = G.Compress('aaaa', 64) return #packed, packed:byte(64), G.Uncompress(packed, 4), "
         "G.Uncompress(packed, 3)",
         "64, 0, aaaa, nil"},
        {"return G.Compress('a', -1), G.Uncompress('a', -1), G.Compress('a', 1e18), G.Compress('a', 0/0)",
         "nil, nil, nil, nil"},
        {"G.Compress(nil, 1)", "ArgumentNullException", error},
        {"for i = 1, 200 do assert(G.GenRandomSeed() >= 0) end", ""},
        {"G.IssuePluginEvent(nil, 1) G.IssuePluginEvent({}, 1)", "lightuserdata expected", error},
        {"G.PlayFullScreenMovie('m', 1)", "PlayFullScreenMovie: #2 param must be boolean"},
    });
    EntryPointParam::AssetsPath = folder.path;
    give("octets", new KORV::Octets);
    // The globals a and b keep both arrays alive through the collection, which removes objects
    // left by the script rows. With the octets that makes the three objects in the report.
    run("a, b = G.ReadSystemFileAllContentBytes(dir .. 'a'), G.ReadSystemFileAllContentBytes(dir .. 'b') "
        "collectgarbage() G.PrintObjMapTypesInfo()");
    EXPECT_EQ(folder.read("typecount.txt"),
              "objcount: 3\nType: ByteArray, count: 2\nType: Octets, count: 1\n");
}

TEST_F(GameUtilFiles, ATextureTakesTheSizeOfItsFile) {
    using OmbraEngine::Texture2D;
    // The file is 5 by 3 while the script asks for 2 by 2, so the width tells which size was used.
    folder.write("png", KORV::textOf(OmbraEngine::ImageConversion::EncodeToPNG(*make<Texture2D>(5, 3))));
    const auto widthOf = [&](const std::string& file) {
        EXPECT_EQ(run("texture = G.LoadTexture2(dir .. '" + file + "', 2, 2)"), "");
        lua_State* L = LuaInterface::wLua::L->L();
        const LuaInterface::StackGuard stack(L);
        lua_getglobal(L, "texture");
        return LuaInterface::LuaStatic::CheckObj<Texture2D>(L, -1)->width();
    };
    EXPECT_EQ(widthOf("png"), 5);
    // This file holds the letter a and no image, so the texture keeps the size asked for.
    EXPECT_EQ(widthOf("a"), 2);
    check({{"G.LoadTexture2(dir .. 'none', 2, 2)", "IOException", error}});
}

TEST_F(GameUtilFiles, ReadsAndCopiesFilesThatDoNotTellTheirSize) {
    // A reader that trusted the reported size would return nothing for the first file and expect
    // too much of the second.
    for (const std::string path : {"/proc/version", "/sys/devices/system/cpu/possible"}) { // 0, and 4096
        if (!std::filesystem::exists(path)) continue;
        EXPECT_EQ(run("local path = '" + path +
                      "' local file = io.open(path) local all = file:read'*a' file:close() "
                      "return #all > 0, G.ReadSystemFileAllContent(path) == all, G.CopyFile(path, dir .. "
                      "'a'), read'a' == all"),
                  "true, true, true, true")
            << path;
    }
}

struct GameUtilWebThreads : GameUtilFiles {
    // The reply's body is the request's method, so a callback's result shows whether GET or POST
    // was sent.
    HttpServer server{[](const HttpServer::Request& request) {
        return HttpServer::reply(request.method, request.path == "/" ? 200 : 404);
    }};
    // The server must be declared above this member, whose initialiser asks it for its address.
    const std::string url = server.url("/");
    GameUtilWebThreads() { run("url = '" + url + "'"); }
    HttpServer::Request last() { return server.requests().back(); }
};

TEST_F(GameUtilWebThreads, GetsPostsAndDownloads) {
    // Each request starts in the callback of the one before, which fixes their order at the
    // server: the form is request 1, counting from 0.
    EXPECT_EQ(await("G.httpGet(url, 7, function() G.httpPostForm(url, 8, {['a b'] = 'c&d'}, function() "
                    "    G.downLoadUrl(url, dir .. 'a', done) end) end)"),
              "true, " + url + ", " + folder / "a" + ", [GET]");
    EXPECT_EQ(folder.read("a"), "GET");
    EXPECT_EQ(server.requests().at(1).body, "a%20b=c%26d");

    EXPECT_EQ(await("G.httpPost(url, 9, 'a\\0b', done, {Mark = 1, [2] = 'two'})"),
              "true, " + url + ", 9, [POST]");
    // The length 3 is needed because a plain C string would end at the zero byte. The header table
    // may have numbers as keys and values, so 2 becomes a header name and 1 a header value.
    EXPECT_EQ(last().body, std::string("a\0b", 3));
    EXPECT_EQ(last().header("Mark") + last().header("2"), "1two");

    give("octets", new KORV::Octets(std::string_view("eight")));
    // Octets among the fields make the form multipart: they travel as a file part, while the
    // string becomes a plain field named by its index, 1.
    await("G.httpPostForm(url, '', {'one', data = octets}, done)");
    for (const char* part : {"name=\"1\"\r\n\r\none\r\n", "name=\"data\"; filename=", "\r\n\r\neight\r\n"})
        EXPECT_NE(last().body.find(part), std::string::npos) << last().body;

    EXPECT_EQ(await("G.upLoadFile(url, 'n', G.ReadSystemFileAllContentBytes(dir .. 'old/x'), done)"),
              "true, " + url + ", n, POST");
    for (const char* part : {"name=\"Name\"\r\n\r\nuploadfile\r\n", "name=\"post\"", "\r\n\r\nold/x\r\n"})
        EXPECT_NE(last().body.find(part), std::string::npos) << last().body;
    EXPECT_EQ(await("G.LoadTexture(dir .. 'b', done)"), "true, file://" + folder / "b" + ", [b]");
}

TEST_F(GameUtilWebThreads, ReportsEveryFailure) {
    EXPECT_EQ(await("G.httpGet(url .. 'none', 1, done)"),
              "false, " + url + "none, 1, The requested URL returned error: 404");
    EXPECT_TRUE(logged("none  http error:True  The requested"));
    EXPECT_TRUE(await("G.downLoadUrl(url .. 'none', dir .. 'b', done)").starts_with("false"));
    EXPECT_TRUE(await("G.downLoadUrl(url, dir .. 'b\\0.txt', done)").starts_with("false"));
    // Neither the 404 nor the path with a zero byte in it may touch the file that was there.
    EXPECT_EQ(folder.read("b"), "b");
    EXPECT_TRUE(await("G.downLoadUrl(url, dir .. 'no/folder', done)").starts_with("false"));
    EXPECT_TRUE(logged("download exception:IOException"));
    EXPECT_EQ(await("G.LoadTexture(dir .. 'none', done)"), "false, file://" + folder / "none" + ", nil");

    const std::size_t asked = server.requests().size();
    // A line break in a header value would begin a second header, so that call returns false, as
    // the one with an empty address does. The other rows pass wrong arguments and get a usage
    // message.
    check({
        {"return G.httpGet('', 1, error), G.httpPost(url, 1, '', error, {A = '\\r\\nB: c'})", "false, false"},
        {"G.downLoadUrl(url, 'a')", "downLoadUrl: #3 param must be function"},
        {"G.httpGet(url)", "HttpPost:#1 #2 must be a string"},
        {"G.httpPost(url, 1, io.stdout, print)", "HttpPost: #3 param must be ByteArray"},
        {"G.httpPostForm(url, 1, {{}}, print)", "HttpPost: #3 param's item must be ByteArray or string"},
    });
    await(
        "G.httpGet(url .. 'silent', 1, error) G.httpGet(url, 1, done)"); // the end doesn't wait for the first
    // The two requests just made account for the whole difference, so none of the refused calls
    // above reached the server.
    EXPECT_EQ(server.requests(asked + 2).size(), asked + 2);
}

} // namespace
