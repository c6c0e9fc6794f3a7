/*
 * Checks the stream filters from the bottom up: first the compressor and its counterpart against
 * exact bits, cut streams and damage, then the filters made by name or number, and last the reader
 * that splits a filtered stream into protocols. Filters change a buffer in place and keep state
 * between calls, so most tests feed them in pieces. Damaged input has to be refused without losing
 * what was decoded before it.
 */
#include "net/ProtocolReader.h"
#include "net/StreamCompression.h"
#include "tests/net/Hex.h"

#include <gtest/gtest.h>
#include <random>

using namespace KORV;

namespace {

TEST(StreamCompression, CodesAsTheProtocolHasIt) {
    struct Case {
        std::string text;
        const char* packed;
    };
    // Each result ends with 1111 000000, a copy from 0 back, filled up with zero bits to a whole
    // byte. AAAA is 01000001 for the letter, then 1111 000001 for 1 back, 0 for a length of 3, and
    // the end mark. In the last case eleven ones and a zero announce twelve more bits: 4096 + 4095
    // = 8191 copied bytes after the first.
    for (const auto& [text, packed] : std::vector<Case>{
             {"A", "41 F0 00"},
             {"\xC1", "A0 F8 00"},                             // 10 1000001, 1111 000000
             {"AAAA", "41 F0 5E 00"},                          // a copy of 3 from 1 back
             {"AAAAA", "41 F0 63 C0"},                         // and one of 4
             {std::string(8192, 'A'), "41 F0 7F FB FF FC 00"}, // and the longest
         }) {
        const std::vector<std::uint8_t> bytes = Compress().Update(bytesOf(text));
        EXPECT_EQ(hex(bytes), packed) << text.substr(0, 10);
        Octets output;
        EXPECT_TRUE(Decompress().Update(bytes, output));
        EXPECT_TRUE(textOf(output) == text);
    }
}

// Text with repeats at every distance, and noise.
std::string sample(std::size_t size) {
    // A fixed seed gives the same text in each run.
    std::minstd_rand random(7);
    std::string text;
    while (text.size() < size) {
        // Reaches up to 8999 bytes back, so some repeats lie further away than the 8192 bytes of
        // history. The minimum keeps the start within the text, and at its very end substr gives
        // an empty string.
        const std::size_t start = text.size() - std::min<std::size_t>(text.size(), random() % 9000);
        if (random() % 3)
            text += text.substr(start, random() % 400);
        else
            text += static_cast<char>(random() % 256);
    }
    // The last copy may have run past the size asked for.
    text.resize(size);
    return text;
}

TEST(StreamCompression, SurvivesEveryCut) {
    const std::string text = sample(40000);
    Compress compress;
    std::vector<std::uint8_t> packed;
    // 40,000 bytes make 51 blocks of 777 and a last one of 373.
    for (std::size_t at = 0; at < text.size(); at += 777) { // each call ends a block
        const std::vector<std::uint8_t> blocks =
            compress.Update(bytesOf(text).subspan(at, std::min<std::size_t>(777, text.size() - at)));
        packed.insert(packed.end(), blocks.begin(), blocks.end());
    }
    EXPECT_LT(packed.size(), text.size() / 2);

    // Pieces of 1 to 11 bytes cut through codes and blocks alike, so the decompressor has to keep
    // unfinished bits for the next call.
    for (std::size_t piece = 1; piece < 12; ++piece) {
        Decompress decompress;
        Octets output;
        for (std::size_t at = 0; at < packed.size(); at += piece)
            ASSERT_TRUE(
                decompress.Update(Bytes(packed).subspan(at, std::min(piece, packed.size() - at)), output));
        EXPECT_TRUE(textOf(output) == text) << piece;
    }
}

TEST(StreamCompression, DamageEndsTheStream) {
    struct Case {
        const char* what;
        const char* packed;
        std::int32_t soundBytes;
    };
    // The first asks for 2 back after one byte. The second has two bytes and copies 8191, one too
    // many for 8192, and nothing of that copy is kept. The third fills the history exactly and
    // adds a letter. The fourth has twelve ones where a length allows eleven.
    for (const auto& [what, packed, soundBytes] : std::vector<Case>{
             {"a copy from before the start", "41 F0 80", 1},
             {"a copy beyond the history", "41 41 F0 7F FB FF C0", 2},
             {"a byte beyond the history", "41 F0 7F FB FF D0 40", 8192},
             {"a length that doesn't exist", "41 F0 7F FC", 1},
         }) {
        Octets output;
        EXPECT_FALSE(Decompress().Update(unhex(packed), output)) << what;
        EXPECT_EQ(output.getString(), std::string(soundBytes, 'A')) << what;
    }

    // Anything at all either decodes or is refused.
    std::minstd_rand random(1);
    // The result isn't checked, since either is right. What counts is that each call returns.
    for (int i = 0; i < 2000; ++i) {
        std::vector<std::uint8_t> noise(100);
        for (std::uint8_t& byte : noise) byte = static_cast<std::uint8_t>(random());
        Octets decoded;
        Decompress().Update(noise, decoded);
    }
}

std::string apply(Security& filter, std::string_view text) {
    Octets o(text);
    EXPECT_TRUE(filter.Update(o));
    return hex(o);
}

TEST(Security, FindsFiltersByNameAndNumber) {
    // The byte F0 holds the first 8 bits of a code that needs at least 10, so it is kept back and
    // the letter alone comes out.
    EXPECT_EQ(apply(*Security::Create("DecompressSecurity"), "\x41\xF0"), "41");
    EXPECT_EQ(apply(*Security::Create(7), "\x41\xF0"), "41");
    // An unknown name or number gives a filter that changes nothing, not a null pointer, so
    // callers can use the result directly.
    for (const auto& unknown : {Security::Create(99), Security::Create(-1), Security::Create("ROT13")})
        EXPECT_EQ(apply(*unknown, "\x41\xF0"), "41 F0");
}

TEST(Security, DigestsAndCiphersGiveThePublishedResults) {
    const auto digest = [](const char* name, std::string_view key, std::string_view message) {
        const std::unique_ptr<Security> filter = Security::Create(name);
        filter->SetParameter(bytesOf(key));
        // Split after the first byte, to show that the digest covers all the updates until Final.
        apply(*filter, message.substr(0, 1));
        apply(*filter, message.substr(1));
        Octets result;
        filter->Final(result);
        return hex(result);
    };
    EXPECT_EQ(digest("MD5HASH", "", "abc"), "90 01 50 98 3C D2 4F B0 D6 96 3F 7D 28 E1 7F 72");
    EXPECT_EQ(digest("HMAC_MD5HASH", std::string(16, '\x0b'), "Hi There"),
              "92 94 72 7A 36 38 BB 1C 13 F4 8E F8 15 8B FC 9D");
    // With 80 bytes the key is longer than MD5's block of 64, so it is hashed before use.
    EXPECT_EQ(digest("HMAC_MD5HASH", std::string(80, '\xaa'),
                     "Test Using Larger Than Block-Size Key - Hash Key First"),
              "6B 1A B7 FE 4B D7 BF 8F 0B 62 E6 CE 61 B9 D0 CD");

    const std::unique_ptr<Security> cipher = Security::Create("ARCFOURSECURITY");
    cipher->SetParameter(bytesOf("Wiki"));
    EXPECT_EQ(apply(*cipher, "pe"), "10 21");
    EXPECT_EQ(apply(*cipher, "dia"), "BF 04 20"); // it goes on where it stopped

    // The number is room and not length: the buffer is still empty, and the filter finds nothing
    // to fill until it is resized.
    Octets noise(32);
    Security::Create("RANDOM")->Update(noise);
    EXPECT_EQ(noise.size(), 0);
    noise.resize(32);
    EXPECT_NE(hex(noise), hex(Octets(32).resize(32)));
}

TEST(Security, ACompressedAndEncipheredStreamComesBack) {
    // The order matters: one side compresses and then enciphers, so the other has to decipher
    // before it unpacks.
    const std::unique_ptr<Security> out = Security::Create("COMPRESSARCFOURSECURITY");
    const std::unique_ptr<Security> in = Security::Create("DECOMPRESSARCFOURSECURITY");
    out->SetParameter(bytesOf("key"));
    in->SetParameter(bytesOf("key"));
    Octets stream("one, two, three");
    out->Update(stream);
    std::string text;
    // Single bytes often don't complete a code and then yield an empty piece, so the text is
    // collected over the whole loop.
    for (const std::uint8_t byte : stream.bytes()) {
        Octets piece(Bytes(&byte, 1));
        EXPECT_TRUE(in->Update(piece));
        text += piece.getString();
    }
    EXPECT_EQ(text, "one, two, three");
}

TEST(ProtocolReader, HandsOutWhatCameBeforeTheFault) {
    const auto read = [](const char* filter, const std::vector<std::uint8_t>& bytes) {
        ProtocolReader reader;
        reader.setFilter(Security::Create(filter));
        Octets received(bytes);
        // Stands outside the EXPECT_THROW, so a fault found already here must wait until next()
        // has handed out the protocols before it.
        reader.add(received);
        int protocols = 0;
        EXPECT_THROW(for (; reader.next(); ++protocols);, ProtocolException);
        return protocols;
    };
    // Two protocols of type 0x22 with one byte each, then a type 0 that is refused.
    EXPECT_EQ(read("NULLSECURITY", unhex("22 01 AA | 22 01 BB | 00 00")), 2);
    std::vector<std::uint8_t> packed = Compress().Update(unhex("22 01 AA"));
    packed.insert(packed.end(), {0xFF, 0xFF, 0xFF});
    EXPECT_EQ(read("DECOMPRESSSECURITY", packed), 1);
}

} // namespace
