/*
 * Checks how network messages are recorded to a file, reported as text and replayed, and what
 * becomes of damaged input and failing disks. A real local server supplies the messages for the
 * first test; Lua helpers then write them through a buffered writer and read them back, and the
 * raw bytes of the files are compared from C++. A restart matters in two tests, because it settles
 * writers that a script never ended. The others end or collect them themselves, so where a writer
 * is closed is part of what is checked.
 */
#include "tests/net/GameServer.h"
#include "tests/support/QuietGameTest.h"

#include <csignal>

#include <sys/resource.h>

namespace {

// A recording starts with 28 bytes, an integer and six floats, which replay skips in one go. After
// that an integer says what follows: 1 is a message and its time, other values carry plain floats,
// and 0 ends the file. record handles each message before writing it, so a body that handling used
// up would be missing from the replay. replay stops at the first mark that is not 1, which is the
// 3.
constexpr const char* recorder = R"(
    heard = {}
    function ProcessGameDataSend(command, reader) table.insert(heard, command .. ':' .. reader:ReadAllBytes()) end
    local function handle(type, protocol)
        if type == 34 then return GameUtil.OnPrtc_GameDataSend(protocol) end
        table.insert(heard, type .. '=' .. GameUtil.GetBase64FromProto(protocol))
    end
    local function floats(writer, count) for i = 1, count do writer:WriteSingle(i) end end

    function record(writer, protocols)
        writer:WriteInt32(1) floats(writer, 6)
        for i = 1, #protocols, 2 do
            handle(protocols[i], protocols[i + 1]) -- which reads the body
            writer:WriteInt32(1) GameUtil.RecordProtocol(writer, protocols[i + 1]) writer:WriteSingle(0.7 * (i + 1) / 2)
        end
        writer:WriteInt32(3) floats(writer, 3)
        writer:WriteInt32(2) writer:WriteSingle(0.0019)
        writer:WriteInt32(-1) floats(writer, 6)
        writer:WriteInt32(2) writer:WriteSingle(0 / 0)
        writer:WriteInt32(0)
    end
    function replay()
        local reader = GameUtil.ReplayProtocolBegin('protocol.dat')
        reader:ReadBytes(28)
        while reader:ReadInt32() == 1 do handle(GameUtil.ReadProtocol(reader)) reader:ReadSingle() end
        GameUtil.ReplayProtocolEnd(reader)
        return table.concat(heard, ' ')
    end
    function protocolOf(hex) return select(2, GameUtil.ReadProtocol(BinaryReader.CreateFromLuaString(unhex(hex)))) end)";

using RecordingThreads = QuietGameTest;
using RecordingTest = QuietGameTest;

TEST_F(RecordingThreads, WhatAServerSendsIsRecordedReportedAndReplayedAfterARestart) {
    const GameServer server([](Peer& peer) {
        for (const auto& [type, body] : {std::pair{34, "\x05\x39\x30hey"}, {502, "\x01\x02"}, {77, "hello"}})
            peer.send(KORV::CommonData(type, make<KORV::OctetsStream>(std::string_view(body))));
        // Keeps the connection open until the client leaves, so that the messages are not lost to
        // an early close.
        while (peer.receive()) {
        }
    });
    begin(recorder);
    run("session = KZGameSession.Instance() session:ConnectToServer('127.0.0.1', " +
        std::to_string(server.port) + ", 'me', 'secret')");
    ASSERT_TRUE(playUntil([&] { return run("return session:GetProtocolCount()") == "3"; }));
    const std::string calls = "12345:hey 502=AQI= 77=aGVsbG8=";
    // GetProtocols gives types and messages in turn, so index 2 is the first message. The writer
    // stays open on purpose: the restart below has to complete the file.
    EXPECT_EQ(run(R"(local protocols = session:GetProtocols()
                     writer = GameUtil.RecordProtocolBegin('protocol.dat') -- and never ended
                     record(writer, protocols)
                     return table.concat(heard, ' '), GameUtil.GetProtoRecvTime(protocols[2]) > 0)"),
              calls + ", true");
    restart();

    EXPECT_EQ(run("GameUtil.ReportProtocolRecord() return replay()"), calls);
    // Times are whole milliseconds, cut and not rounded: 0.7 gives 700, 0.0019 gives 1, and NaN
    // gives 0. The two bytes 1 and 2 are read as 1 * 256 + 2 = 258.
    EXPECT_EQ(asset("protolog.txt"), "    cmd = 12345 time = 700\r\n    ds = 258 time = 1400\r\n"
                                     "    pro = 77 time = 2100\r\nframe 0 time = 1\r\nframe 1 time = 0\r\n");
    EXPECT_FALSE(logged("wrong proto file"));

    const std::string whole = asset("protocol.dat"), report = asset("protolog.txt");
    // Cuts the recording at every possible length. Each must raise an exception and leave the
    // earlier report alone, so the report cannot be written piece by piece while reading. One byte
    // too many is milder: it is just logged.
    for (std::size_t size = 0; size < whole.size(); ++size) {
        write("assets/protocol.dat", whole.substr(0, size));
        EXPECT_NE(run("GameUtil.ReportProtocolRecord()").find("Exception"), std::string::npos) << size;
        EXPECT_EQ(asset("protolog.txt"), report);
    }
    write("assets/protocol.dat", whole + "x");
    EXPECT_EQ(run("GameUtil.ReportProtocolRecord()"), "");
    EXPECT_TRUE(logged("wrong proto file"));
}

TEST_F(RecordingTest, ARecordIsWholeOrMissingAndLengthsAreNotTrusted) {
    begin(recorder);
    run("G, writer, memory = GameUtil, GameUtil.RecordProtocolBegin('a.dat'), BinaryWriter.Create()");
    // A count far beyond the data yields the bytes that are there, and a negative one is an error.
    // A writer on a file cannot give its bytes back or start over, unlike one in memory. Ending
    // the writer on the full device fails once; the second end finds it closed and passes.
    check({
        {"return G.GetBase64FromProto(protocolOf('07000000FFFFFF7F6162'))", "YWI="},
        {"protocolOf('07000000FFFFFFFF6162')", "count is less than 0", error},
        {"protocolOf('070000000100')", "EndOfStreamException", error},
        {"p = G.GetProtoFromBase64('/wCA') return G.GetBase64FromProto(p), G.GetProtoRecvTime(p)", "/wCA, 0"},
        {"return G.OctetsBase64Encode(G.OctetsBase64Decode('/wCA'))", "/wCA"},
        {"G.OctetsBase64Decode('?')", "FormatException", error},
        {"G.OctetsBase64Encode()", "Lua traceback:", error},
        {"G.RecordProtocolData(memory, 9, G.GetProtocolData(p)) return "
         "G.OctetsBase64Encode(memory:ToOctets())",
         "CQAAAAMAAAD/AIA="},
        {"G.ReleaseProtoToCache(p) G.RecordProtocol(writer, p)", "has no body", error},
        {"G.RecordProtocolData(writer, 9, nil)", "expected", error},
        {"writer:ToOctets()", "writes a file", error},
        {"writer:Reset()", "writes a file", error},
        {"writer:WriteBytes('a') writer:WriteBytes(('b'):rep(70000)) for i = 1, 70000 do "
         "writer:WriteByte(99) end",
         ""},
        {"G.RecordProtocolBegin('no/folder.dat')", "no/folder.dat", error},
        {"G.ReplayProtocolBegin('none.dat')", "none.dat", error},
        {"full = G.RecordProtocolBegin('/dev/full') for i = 1, 20000 do full:WriteInt32(i) end", "/dev/full",
         error},
        {"G.RecordProtocolEnd(full)", "/dev/full", error},
        {"G.RecordProtocolEnd(full) G.RecordProtocolBegin('/dev/full'):WriteByte(1) collectgarbage()", ""},
    });
    // The file is still open, so up to 64 KiB of the 140001 bytes may be waiting in the buffer.
    EXPECT_GE(asset("a.dat").size(), 140'001u - 65536);
    check({{"G.RecordProtocolEnd(writer) writer:WriteByte(1)", "the writer is closed", error}});
    // The single byte, the large block and the many small writes must keep their order, though
    // they may take different ways through the buffer.
    EXPECT_EQ(asset("a.dat"), "a" + std::string(70000, 'b') + std::string(70000, 'c'));
    // An error from a collected writer has no caller to go to, so it is logged, and a frame must
    // pass first.
    frame();
    EXPECT_TRUE(logged("No space left")); // of the writer that was only collected
}

TEST_F(RecordingTest, NeitherAnAbandonedWriterNorAFailedWriteLeavesBytesInARecording) {
    begin();
    // Both names lead to the same file. The first writer still holds its bytes when the second
    // opens, and they must not land in the new recording when it is cleaned up later.
    EXPECT_EQ(run(R"(GameUtil.RecordProtocolBegin('./a.dat'):WriteBytes('abandoned')
                     writer = GameUtil.RecordProtocolBegin('a.dat') writer:WriteBytes('new'))"),
              "");

    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{50000, before.rlim_max};
    // By default this signal ends the process. Ignored, it lets the oversized write fail with an
    // ordinary error. Only the soft limit is lowered, so it can be raised again straight after the
    // call, before anything else writes a file.
    const auto onTooLarge = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const std::string wrote = run("return (pcall(writer.WriteBytes, writer, ('b'):rep(70000)))");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, onTooLarge);
    EXPECT_EQ(wrote, "false");

    run("writer:WriteBytes('!') GameUtil.RecordProtocolEnd(writer)");
    restart();
    // The failed block of 70000 must leave nothing behind, neither in the file nor waiting in the
    // buffer. Twenty characters are enough to see that, and keep a failure message short.
    EXPECT_EQ(asset("a.dat").substr(0, 20), "new!");
}

} // namespace
