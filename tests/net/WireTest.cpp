#include "net/Command.h"
#include "net/ProtocolRecords.h"
#include "net/QuestRecords.h"
#include "tests/net/Hex.h"

#include <gtest/gtest.h>

using namespace KORV;

namespace {

TEST(OctetsStream, WritesAndReadsCompactNumbers) {
    struct Case {
        std::int64_t value;
        const char* asUnsigned;
        const char* asSigned;
    };
    for (const auto& [value, asUnsigned, asSigned] : std::vector<Case>{
             {0, "00", "00"},
             {0x3F, "3F", "3F"},
             {0x40, "80 40", "80 40"},
             {0x1FFF, "9F FF", "9F FF"},
             {0x2000, "A0 00", "C0 00 20 00"},
             {0x3FFF, "BF FF", "C0 00 3F FF"},
             {0x4000, "C0 00 40 00", "C0 00 40 00"},
             {0x0FFFFFFF, "CF FF FF FF", "CF FF FF FF"},
             {0x10000000, "D0 00 00 00", "E0 10 00 00 00"},
             {0x1FFFFFFF, "DF FF FF FF", "E0 1F FF FF FF"},
             {0x20000000, "E0 20 00 00 00", "E0 20 00 00 00"},
             {0xFFFFFFFF, "E0 FF FF FF FF", nullptr},
             {-1, nullptr, "41"},
             {-0x3F, nullptr, "7F"},
             {-0x40, nullptr, "A0 40"},
             {-0x1FFF, nullptr, "BF FF"},
             {-0x2000, nullptr, "D0 00 20 00"},
             {-0x0FFFFFFF, nullptr, "DF FF FF FF"},
             {-0x10000000, nullptr, "F0 10 00 00 00"},
             {-0x80000000LL, nullptr, "F0 80 00 00 00"},
         }) {
        if (asUnsigned) {
            OctetsStream os;
            os.compact_uint32(static_cast<std::uint32_t>(value));
            EXPECT_EQ(hex(os), asUnsigned);
            EXPECT_EQ(os.uncompact_uint32(), value);
            EXPECT_TRUE(os.eos());
        }
        if (asSigned) {
            OctetsStream os;
            os.compact_sint32(static_cast<std::int32_t>(value));
            EXPECT_EQ(hex(os), asSigned);
            EXPECT_EQ(os.uncompact_sint32(), value);
            EXPECT_TRUE(os.eos());
        }
    }
}

TEST(OctetsStream, ReadsBackWhatItWrote) {
    OctetsStream os;
    os.marshal(std::int8_t{-2});
    os.marshal(std::uint16_t{0xFFFE});
    os.marshal(0x01020304);
    os.marshal(std::uint64_t{0x0102030405060708});
    os.marshal(1.5f);
    os.marshal(-2.0);
    os.marshal(true);
    os.marshal("abc");
    EXPECT_EQ(
        hex(os),
        "FE FF FE 01 02 03 04 01 02 03 04 05 06 07 08 3F C0 00 00 C0 00 00 00 00 00 00 00 01 03 61 62 63");
    EXPECT_EQ(os.unmarshal<std::int8_t>(), -2);
    EXPECT_EQ(os.unmarshal<std::int16_t>(), -2);
    EXPECT_EQ(os.unmarshal<std::int32_t>(), 0x01020304);
    EXPECT_EQ(os.unmarshal<std::uint64_t>(), 0x0102030405060708u);
    EXPECT_EQ(os.unmarshal<float>(), 1.5f);
    EXPECT_EQ(os.unmarshal<double>(), -2);
    EXPECT_TRUE(os.unmarshal<bool>());
    EXPECT_EQ(os.unmarshal_String(), "abc");
    EXPECT_FALSE(OctetsStream(unhex("02")).unmarshal<bool>());
}

TEST(OctetsStream, MissingBytesAreAnErrorAndNotRead) {
    const auto fails = [](const char* bytes, std::int32_t positionAfter, auto read) {
        OctetsStream os(unhex(bytes));
        EXPECT_THROW(read(os), MarshalException) << bytes;
        EXPECT_EQ(os.position(), positionAfter) << bytes;
    };
    const auto compact = [](OctetsStream& os) { os.uncompact_uint32(); };
    const auto octets = [](OctetsStream& os) { os.unmarshal_Octets(); };
    fails("", 0, compact);
    fails("80", 0, compact);
    fails("C0 00 20", 0, compact);
    fails("01 02 03", 0, [](OctetsStream& os) { os.unmarshal<std::int32_t>(); });
    fails("03 61 62", 1, octets);
    fails("E0 FF FF FF FF 61", 5, octets);   // a length from a broken stream
    fails("01 02", 2, [](OctetsStream& os) { // scripts may shorten what they are reading
        os.position(2);
        os.replace(unhex("01"));
        os.unmarshal<std::uint8_t>();
    });
}

TEST(OctetsStream, MovesItsBytesOnlyOnceMuchWasRead) {
    OctetsStream os;
    os.resize(OctetsStream::MAXSPARE + 1);
    os.setByte(OctetsStream::MAXSPARE, 7);
    os.position(OctetsStream::MAXSPARE - 1);
    os.Commit();
    EXPECT_EQ(os.position(), OctetsStream::MAXSPARE - 1);
    os.unmarshal<std::uint8_t>();
    os.Commit();
    EXPECT_EQ(os.position(), 0);
    EXPECT_EQ(hex(os), "07");
    EXPECT_EQ(os.buffer()[OctetsStream::MAXSPARE], 0); // no copy stays behind
}

TEST(Octets, GrowsInPowersOfTwoAndKeepsWhatLiesBehind) {
    EXPECT_EQ(Octets().capacity(), 128);
    EXPECT_EQ(Octets(0).capacity(), 16);
    EXPECT_EQ(Octets(17).capacity(), 32);
    Octets o("0123456789abcdef");
    o.push_back('!');
    EXPECT_EQ(o.capacity(), 32);
    EXPECT_EQ(o.getString(), "0123456789abcdef!");
    o.clear();
    EXPECT_EQ(o.resize(10).getString(), "0123456789");
    o.wipe();
    EXPECT_EQ(o.resize(10).getString(), std::string(10, '\0'));
    EXPECT_EQ(o.buffer()[10], 'a'); // a wipe costs what is in use, not what there is room for
    EXPECT_THROW(o.resize(Octets::MAX_SIZE + 1LL), ArgumentOutOfRangeException);
}

TEST(Octets, EditsItsBytesWithinBounds) {
    Octets o("abcdef");
    o.erase(1, 3).insert(1, bytesOf("XYZ"), 1, 2);
    EXPECT_EQ(o.getString(), "aYZdef");
    EXPECT_THROW(o.erase(5, 7), ArgumentOutOfRangeException);
    EXPECT_THROW(o.erase(3, 2), ArgumentOutOfRangeException);
    EXPECT_THROW(o.insert(7, bytesOf("x")), ArgumentOutOfRangeException);
    EXPECT_THROW(o.replace(bytesOf("abc"), 2, 2), ArgumentOutOfRangeException);
    EXPECT_THROW(o.array(-1, 2), ArgumentOutOfRangeException);
    EXPECT_THROW(o.getByte(o.capacity()), ArgumentOutOfRangeException);

    // Its own bytes, though it has to grow for them.
    Octets self("0123456789abcdef");
    self.insert(1, self);
    EXPECT_EQ(self.getString(), "00123456789abcdef123456789abcdef");
    OctetsStream stream("0123456789abcdef");
    stream.marshal(stream);
    EXPECT_EQ(stream.getString(), "0123456789abcdef\x10"
                                  "0123456789abcdef");
}

TEST(Octets, ComparesByLengthFirst) {
    EXPECT_GT(Octets(unhex("01 02")).CompareTo(Octets(unhex("FF"))), 0);
    EXPECT_GT(Octets(unhex("80")).CompareTo(Octets(unhex("7F"))), 0);
    EXPECT_EQ(Octets().GetHashCode(), 1);
    EXPECT_EQ(Octets(unhex("01")).GetHashCode(), 32);
    const OctetsStream stream("ab");
    EXPECT_TRUE(Octets("ab").Equals(&stream) && stream.Equals(make<Octets>("ab").get()));
    EXPECT_FALSE(stream.Equals(make<BinaryWriter>().get()));
}

TEST(Octets, HoldsUtf16Text) {
    Octets o;
    o.setStringUnicode("aé😀");
    EXPECT_EQ(hex(o), "61 00 E9 00 3D D8 00 DE");
    EXPECT_EQ(o.getStringUnicode(), "aé😀");
    EXPECT_EQ(o.resize(7).getStringUnicode(), "aé\uFFFD\uFFFD");
}

std::string frame(const Protocol& protocol) {
    OctetsStream os;
    protocol.Encode(os);
    return hex(os);
}

TEST(Protocols, TravelAsTypeLengthAndBody) {
    Response response;
    response.identity.setString("ab");
    response.algo = 0x10;
    response.device_info.setString("pc");
    EXPECT_EQ(frame(response), "03 0C 02 61 62 00 00 00 00 10 00 02 70 63");
    EXPECT_EQ(frame(KeepAlive()), "80 5A 01 00");
    GameDataSend gameData;
    gameData.data.setString("123456789");
    EXPECT_EQ(frame(gameData), "22 0A 09 31 32 33 34 35 36 37 38 39");
    EXPECT_EQ(frame(DirInfo()), "9B BD 0F 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00");

    const Ref<OctetsStream> body = make<OctetsStream>(unhex("01 02 03"));
    body->unmarshal<std::uint8_t>(); // what was read of it is sent all the same
    EXPECT_EQ(frame(CommonData(34, body)), "22 03 01 02 03");
    body->resize(0x2000);
    EXPECT_EQ(frame(CommonData(34, body)).substr(0, 14), "22 C0 00 20 00");

    Challenge challenge;
    OctetsStream received(unhex("02 AA BB | 00 00 00 07 | 01 CC | 00 | 10 | 00 00 00 09"));
    challenge.unmarshal(received);
    EXPECT_EQ(challenge.version, 7u);
    EXPECT_EQ(hex(challenge.res_version), "CC");
    EXPECT_EQ(challenge.algo, Challenge::NoCompress);
    EXPECT_EQ(challenge.server_time, 9u);
    EXPECT_TRUE(received.eos());
}

TEST(Protocols, AreDecodedOnceTheyAreWhole) {
    const std::vector<std::uint8_t> bytes = unhex("22 03 AA BB CC | 80 A2 00 | C0 00 40 00 80 40");
    OctetsStream is(0);
    std::string found;
    for (const std::uint8_t byte : bytes) {
        is.push_back(byte);
        while (const Ref<CommonData> protocol = Protocol::Decode(is))
            found += fmt::format("{}:{};", protocol->getProtocolType(), hex(*protocol->GetData()));
    }
    EXPECT_EQ(found, "34:AA BB CC;162:;");
    EXPECT_EQ(is.remain(), 6); // the third one still lacks its body
}

TEST(Protocols, ABrokenHeaderIsAnError) {
    const auto error = [](const char* bytes) -> std::string {
        OctetsStream is(unhex(bytes));
        try {
            return Protocol::Decode(is) ? "a protocol" : "nothing yet";
        } catch (const ProtocolException& failure) {
            return std::string(failure.message());
        }
    };
    EXPECT_EQ(error("00 00"), "Protocol Decode Invalid Type: type=0");
    EXPECT_EQ(error("22 C0 A0 00 01"),
              "Protocol Decode Invalid Size: type=PROTOCOL_GAMEDATASEND, size=10485761");
    EXPECT_EQ(error("22 C0 A0 00 00"), "nothing yet");
}

std::string encoded(const Command& command) {
    GameDataSend carrier;
    EncodeCommand(command, carrier.data);
    return hex(carrier.data);
}

TEST(Commands, HaveTheLittleEndFirst) {
    player_move move;
    move.pos = {1, 2, 3};
    move.timestamp = 0x01020304;
    move.flags = GP_MOVE_WALK;
    move.move_dir = 5;
    move.use_time = 100;
    move.speed = 0x0180;
    move.move_stamp = 7;
    move.face_dir = 9;
    const std::string start = "01 00 00 00 80 3F 00 00 00 40 00 00 40 40 04 03 02 01 ";
    EXPECT_EQ(encoded(move), start + "80 00 05 00 64 00 80 01 07");
    move.flags |= GP_MOVE_DIR_DIFF;
    EXPECT_EQ(encoded(move), start + "80 08 05 00 64 00 80 01 07 09 00");
    EXPECT_EQ(encoded(player_skill_move()).substr(0, 5), "74 00");

    cmd_task_notify notify;
    notify.placeholder = unhex("AA BB CC");
    EXPECT_EQ(encoded(notify), "16 00 03 00 00 00 AA BB CC");
}

TEST(BinaryReader, ReadsWhatTheWriterWrote) {
    BinaryWriter bw;
    bw.Write(std::int16_t{-2});
    bw.Write(1.5);
    bw.WriteString(std::string(200, 'x'));
    bw.WriteString("");
    EXPECT_EQ(hex(bw.memory().array(10, 3)), "C8 01 78");
    BinaryReader br(bw.memory());
    bw.memory().wrap({}); // the reader keeps what it reads
    EXPECT_EQ(br.Read<std::uint16_t>(), 0xFFFE);
    EXPECT_EQ(br.Read<double>(), 1.5);
    EXPECT_EQ(br.ReadString(), std::string(200, 'x'));
    EXPECT_EQ(br.ReadString(), "");
    EXPECT_EQ(br.position(), br.length());
}

TEST(BinaryReader, StopsAtTheEnd) {
    const auto reader = [](const char* bytes) { return BinaryReader(Octets(unhex(bytes))); };
    BinaryReader br = reader("01 02 03");
    EXPECT_THROW(br.Read<std::int32_t>(), EndOfStreamException);
    EXPECT_EQ(br.position(), 3);

    br = reader("01 02 03");
    EXPECT_EQ(hex(br.ReadBytes(10)), "01 02 03");
    EXPECT_THROW(br.ReadBytes(-1), ArgumentOutOfRangeException);
    br.Close();
    EXPECT_THROW(br.ReadBytes(0), InvalidOperationException);

    EXPECT_EQ(reader("03 61 FF 62").ReadString(), "ab"); // what is no text is left out
    EXPECT_THROW(reader("FF FF FF FF FF").ReadString(), FormatException);
    EXPECT_THROW(reader("FF FF FF FF 0F").ReadString(), IOException);
    EXPECT_THROW(reader("05 61").ReadString(), EndOfStreamException);
}

TEST(QuestRecords, HoldBytesOfTheSizesStated) {
    cmd_task_data data;
    BinaryReader br(
        Octets(unhex("02 00 00 00 AA BB | 00 00 00 00 | 01 00 00 00 CC | 07 00 00 00 | 02 00 DD EE")));
    data.unmarshal(br);
    EXPECT_EQ(hex(data.active_list) + "," + hex(data.finished_list) + "," + hex(data.finished_time_list),
              "AA BB,,CC");
    EXPECT_EQ(data.timestamp, 7);
    cmd_task_var_data update;
    update.unmarshal(br);
    EXPECT_EQ(hex(update.data), "DD EE");

    BinaryReader lie(Octets(unhex("FF FF FF FF AA")));
    EXPECT_THROW(data.unmarshal(lie), EndOfStreamException);
}

} // namespace
