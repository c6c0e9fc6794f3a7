/*
 * Tests the reading and packing of raw data: digests of text, streams and files, compression to a
 * fixed size, and strings behind a length prefix. The cases lean towards bad input, where the
 * helpers have to report an error or return nothing instead of trusting a stated size.
 */
#include "util/BinaryReaderEx.h"
#include "util/MD5Helper.h"
#include "util/StringCacheByChars.h"
#include "util/ZlibWrapper.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

TEST(MD5Helper, DigestsBytesStreamsAndFiles) {
    EXPECT_EQ(MD5Helper::CalcMD5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(MD5Helper::CalcMD5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");

    std::istringstream stream("skip:message digest");
    // The digest covers what lies behind the current position, here the text after "skip:".
    stream.seekg(5);
    EXPECT_EQ(MD5Helper::CalcMD5(stream), "f96b697d7cb7938d525a2f31aaf161d0");

    const std::string path = testing::TempDir() + "md5-of-a-file";
    const std::string large(200'000, 'x'); // more than one read
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // it is digested.
    std::ofstream(path, std::ios::binary) << large;
    EXPECT_EQ(MD5Helper::CalcFileMD5(path), MD5Helper::CalcMD5(large));
    std::filesystem::remove(path);
    EXPECT_THROW(MD5Helper::CalcFileMD5(path), IOException);
    EXPECT_THROW(MD5Helper::CalcFileMD5(testing::TempDir()), IOException);
}

TEST(ZlibWrapper, GivesExactlyTheStatedSizeOrNothing) {
    const std::string text = "servers servers servers servers servers";
    // The second argument is the size of the result, not just a limit: the short stream is filled
    // up to 100 bytes.
    const auto packed = ZlibWrapper::compress(text, 100);
    ASSERT_TRUE(packed);
    EXPECT_EQ(packed->size(), 100u);
    EXPECT_EQ(packed->front(), '\x78'); // the zlib header
    const auto size = static_cast<std::int32_t>(text.size());
    EXPECT_EQ(ZlibWrapper::uncompress(*packed, size), text);
    // When more is asked for than the stream holds, the rest is zeros; one byte less than it holds
    // gives nothing.
    EXPECT_EQ(ZlibWrapper::uncompress(*packed, size + 2), text + std::string(2, '\0'));

    EXPECT_FALSE(ZlibWrapper::compress(text, 5));
    EXPECT_FALSE(ZlibWrapper::uncompress(*packed, size - 1));
    EXPECT_FALSE(ZlibWrapper::uncompress("no zlib stream", 100));
    for (std::int32_t absurd : {-1, 2'000'000'000}) {
        EXPECT_FALSE(ZlibWrapper::compress(text, absurd));
        EXPECT_FALSE(ZlibWrapper::uncompress(*packed, absurd));
    }
}

static std::string readText(std::string data) {
    std::istringstream stream(std::move(data));
    BinaryReaderEx reader(stream);
    return *StringUtility::StringCacheByChars::ReadUniqueUTF8String(reader);
}

TEST(BinaryReaderEx, ReadsLengthPrefixedText) {
    // The literal is split because "\x03abcd" would read as a single hex escape. The prefix 3
    // leaves the "d" unread.
    EXPECT_EQ(readText("\x03"
                       "abcd"),
              "abc");
    // Each byte of the prefix carries seven bits, the lowest first: 0 + (1 << 7) = 128.
    EXPECT_EQ(readText(std::string("\x80\x01", 2) + std::string(200, 'x')), std::string(128, 'x'));
    // A plain "\0" would turn into a string without any bytes, not even the prefix.
    EXPECT_EQ(readText(std::string(1, '\0')), "");
    EXPECT_EQ(readText("\x02"
                       "a\xFF"),
              "a\uFFFD");
    EXPECT_THROW(readText("\x04"
                          "abc"),
                 EndOfStreamException);
    EXPECT_THROW(readText("\xFF\xFF\xFF\xFF\x07"
                          "abc"),
                 EndOfStreamException); // announces 2 GB
    // The fifth byte still announces another one, more than a 32-bit length can need.
    EXPECT_THROW(readText("\xFF\xFF\xFF\xFF\xFF\x01"), FormatException);
    try {
        // These bytes give 2^32 - 1, which is -1 as a signed length.
        readText("\xFF\xFF\xFF\xFF\x0F");
        FAIL();
    } catch (const IOException& e) {
        EXPECT_EQ(e.message(), "Invalid binary file (string len < 0)");
    }
    std::istringstream stream("\xFE\xFF\xFF\xFF");
    EXPECT_EQ(BinaryReaderEx(stream).ReadInt32(), -2);
}
