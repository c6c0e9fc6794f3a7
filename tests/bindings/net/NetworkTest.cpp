/*
 * Checks the bindings with which scripts read and write network data, then plays a whole session
 * against a local server. Bodies are built from hex text and compared as hex, so that the expected
 * bytes can be read in the tables. In the session, Lua ticks the connection, takes the protocols
 * that have arrived and sends a reply from the same loop.
 */
#include "bindings/net/module.h"
#include "gameutil/GameUtil.h"
#include "net/KZGameSession.h"
#include "tests/net/GameServer.h"
#include "tests/support/LuaTest.h"

using namespace KORV;

namespace {

// Replaces the fixture's check with one that evaluates expressions, so the rows need no return of
// their own.
class NetworkThreads : public LuaTest<Bindings::netModule> {
protected:
    NetworkThreads() {
        // gsub also returns the number of replacements; the extra parentheses in hex and unhex
        // drop it, as it would otherwise slip into the results or arguments. written and wrote
        // call the named method on a fresh stream or writer and give the bytes as hex.
        EXPECT_EQ(run(R"(
            function hex(s) return (s:gsub('.', function(c) return ('%02X'):format(c:byte()) end)) end
            function unhex(s) return (s:gsub('%x%x', function(h) return string.char(tonumber(h, 16)) end)) end
            function stream(s) return OctetsStream.wrap(Octets.fromString(unhex(s))) end
            function written(name, ...) local s = OctetsStream.OctetsStream() s[name](s, ...) return hex(s:getBytes()) end
            function reader(s) return BinaryReader.CreateFromLuaString(unhex(s)) end
            function wrote(name, ...) local w = BinaryWriter.Create() w[name](w, ...) return hex(w:ToOctets():getBytes()) end
        )"),
                  "");
    }
    // The whole result; or after a "!" the start of the error.
    void check(std::initializer_list<std::pair<const char*, std::string_view>> cases) {
        // Several values come back joined by ", ", so one row can test several calls.
        for (const auto& [expression, expected] : cases) {
            const std::string result = run("return " + std::string(expression));
            if (expected.starts_with('!'))
                EXPECT_TRUE(result.starts_with(expected.substr(1))) << expression << "\n gives " << result;
            else
                EXPECT_EQ(result, expected) << expression;
        }
    }
};

TEST_F(NetworkThreads, ScriptsReadAndWriteProtocolBodies) {
    // 64-bit values cross to Lua as strings of eight bytes in the reverse of the stream's order,
    // and a ninth byte is ignored. A uint outside its range is clamped, so -1 gives 0 and
    // 4294967296 gives FFFFFFFF. A ushort wraps: 70000 - 65536 = 4464, which is 1170 in hex. The
    // number 0 marshals as true, as it does count as true in Lua. Octets are preceded by their
    // length, so 'abc' becomes 03616263. With two arguments, fromString uses the second.
    check({
        {"hex(stream('0102030405060708'):unmarshal_ulong())", "0807060504030201"},
        {"written('marshal_long', unhex('080706050403020199'))", "0102030405060708"},
        {"stream('FFFE'):unmarshal_ushort(), stream('FFFE'):unmarshal_short()", "65534, -2"},
        {"written('marshal_uint', -1), written('marshal_uint', 4294967296), written('marshal_ushort', 70000)",
         "00000000, FFFFFFFF, 1170"},
        {"written('marshal_byte', 257), written('marshal_boolean', 0), written('marshal_float', 1.5)",
         "01, 01, 3FC00000"},
        {"written('compact_uint32', 0x20000000), written('compact_sint32', -2147483648)",
         "E020000000, F080000000"},
        {"stream('F080000000'):uncompact_sint32()", "-2147483648"},
        {"written('marshal_Octets', Octets.fromString('ignored', 'abc'))", "03616263"},
        {"stream('0161'):unmarshal_Octets():getBytes()", "a"},
        {"OctetsStream.OctetsStream():eos()", "true"},
        {"Octets.Octets():replace('abc'):size()", "3"},
        {"stream('6100'):getStringUnicode()", "a"}, // a stream is octets too
        {"Octets.fromString(nil)", "!ArgumentNullException"},
        {"Octets.fromString()", "!ArgumentNullException"},
        {"OctetsStream.wrap(nil)", "!NullReferenceException"},
        {"written('marshal_Octets', nil)", "!NullReferenceException"},
        {"Octets.Octets():setStringUnicode(nil)", "!ArgumentNullException"},
        {"stream('80'):uncompact_uint32()", "!MarshalException"},
    });
    // OctetsStream2 copies its two bytes, while wrap takes them away and leaves o empty. The copy
    // has to come first, or it would find nothing.
    EXPECT_EQ(run(R"(
        local o = Octets.fromString('ab')
        local copy, taken = OctetsStream.OctetsStream2(o), OctetsStream.wrap(o)
        return o:size(), copy:size(), taken:size())"),
              "0, 2, 2");
}

TEST_F(NetworkThreads, ScriptsReadAndWriteCommands) {
    // Here the low byte comes first: FEFF reads as FFFE, which is -2. ReadBytes(10) is content
    // with the 4 bytes there are, but ReadInt32 raises an error when two of its four are missing.
    // Writing a UInt16 wraps, so 65536 gives 0000, while a negative UInt32 is clamped to 0.
    // WriteBytes writes nothing for nil and the digits for a number: 12 becomes 3132. The count of
    // ReadUnicodeString is in bytes, two for each of these letters.
    check({
        {"reader('02'):ReadBoolean(), reader('FEFF'):ReadInt16(), reader('FFFFFFFF'):ReadUInt32()",
         "true, -2, 4294967295"},
        {"reader('01020304'):ReadBytes(), #reader('01020304'):ReadBytes(10)", ", 4"},
        {"reader('41004200'):ReadUnicodeString(4), reader('4142'):ReadAllBytes()", "AB, AB"},
        {"hex(reader('FFFFFFFFFFFFFFFF'):ReadInt64()), reader('0102'):ReadOctets(1):size()",
         "FFFFFFFFFFFFFFFF, 1"},
        {"BinaryReader.Create(Octets.fromString('abc')).length", "3"},
        {"reader('0102'):ReadInt32()", "!EndOfStreamException: Failed to read past end of stream."},
        {"reader('0102'):ReadBytes(-1)", "!ArgumentOutOfRangeException: count: count is less than 0"},
        {"BinaryReader.CreateFromLuaString(nil)", "!ArgumentNullException"},
        {"wrote('WriteUInt16', -1), wrote('WriteUInt16', 65536), wrote('WriteUInt32', -5)",
         "FFFF, 0000, 00000000"},
        {"wrote('WriteString', ''), wrote('WriteBytes', nil), wrote('WriteBytes', 12)", "00, , 3132"},
        {"wrote('WriteInt64', unhex('0102030405060708')), wrote('WriteBoolean', nil)",
         "0102030405060708, 00"},
        {"wrote('WriteString', nil)", "!ArgumentNullException"},
        {"wrote('WriteUInt64', 'short')", "!ArgumentException"},
    });
}

TEST_F(NetworkThreads, AScriptPlaysASession) {
    GameUtil::Register(LuaInterface::wLua::L->L());
    // Declared before the server, whose callback writes into it, so that it is destroyed after the
    // server.
    std::string answer;
    GameServer server([&](Peer& client) {
        // The byte 5 is the length that unmarshal_Octets reads before the text. The size of 6
        // counts that byte together with "hello".
        client.send(CommonData(1000, make<OctetsStream>(bytesOf(std::string("\x05hello", 6)))));
        answer = client.receive()->GetData()->getString();
    });
    // GetProtocols appends to the table it is given, so 'kept' stays at index 1 and the pairs of
    // type and body start at 2. TickGame returns nil until OnDisConnect has stored a reason in
    // lost.
    EXPECT_EQ(run("port = " + std::to_string(server.port) + R"(
        session = KZGameSession.Instance()
        function OnDisConnect(reason) lost = reason end
        function TickGame()
            session:Tick(0)
            session:CheckConnection()
            local protocols = session:GetProtocols({'kept'})
            for i = 2, #protocols, 2 do
                local body = GameUtil.GetProtoStream(protocols[i + 1])
                heard = protocols[i] .. ' ' .. body:unmarshal_Octets():getBytes()
                GameUtil.ReleaseProtoToCache(protocols[i + 1])
                GameUtil.ReleaseProtoToCache(protocols[i + 1]) -- changes nothing
                local reply = OctetsStream.OctetsStream()
                reply:marshal_byte(65)
                session:SendLuaProtocol(1001, reply)
            end
            return lost
        end
        session:ConnectToServer('127.0.0.1', port, 'ann', nil))"),
              "");
    // Ticks until Lua has the reason 1 and the server has counted a farewell. Since the sleeps add
    // up to at least 10 s but the steps to 1 s at most, a slow connection gets real time while
    // little game time passes.
    for (int i = 0; i < 10000 && (run("return TickGame()") != "1" || server.farewells == 0); ++i) {
        engine.Step(0.0001f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // An argument that isn't a table does no harm to GetProtocols: it still returns a list, here
    // an empty one.
    EXPECT_EQ(run("return heard, lost, session:GetProtocolCount(), #session:GetProtocols(5)"),
              "1000 hello, 1, 0, 0");
    EXPECT_EQ(answer, "A");
    EXPECT_EQ(run("session:SendLuaProtocol(1, OctetsStream.OctetsStream())"), ""); // offline: nothing happens
    EXPECT_NE(run("session:Tick()").find("number expected"), std::string::npos);
    run("session:Close()");
}

} // namespace
