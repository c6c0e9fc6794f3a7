#include "util/Exceptions.h"
#include "util/MD5Helper.h"
#include "util/ZlibWrapper.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

TEST(MD5Helper, DigestsBytesStreamsAndFiles) {
    EXPECT_EQ(MD5Helper::CalcMD5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(MD5Helper::CalcMD5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");

    std::istringstream stream("skip:message digest");
    stream.seekg(5);
    EXPECT_EQ(MD5Helper::CalcMD5(stream), "f96b697d7cb7938d525a2f31aaf161d0");

    const std::string path = testing::TempDir() + "md5-of-a-file";
    const std::string large(200'000, 'x'); // more than one read
    std::ofstream(path, std::ios::binary) << large;
    EXPECT_EQ(MD5Helper::CalcFileMD5(path), MD5Helper::CalcMD5(large));
    std::filesystem::remove(path);
    EXPECT_THROW(MD5Helper::CalcFileMD5(path), IOException);
    EXPECT_THROW(MD5Helper::CalcFileMD5(testing::TempDir()), IOException);
}

TEST(ZlibWrapper, GivesExactlyTheStatedSizeOrNothing) {
    const std::string text = "servers servers servers servers servers";
    const auto packed = ZlibWrapper::compress(text, 100);
    ASSERT_TRUE(packed);
    EXPECT_EQ(packed->size(), 100u);
    EXPECT_EQ(packed->front(), '\x78'); // the zlib header
    const auto size = static_cast<std::int32_t>(text.size());
    EXPECT_EQ(ZlibWrapper::uncompress(*packed, size), text);
    EXPECT_EQ(ZlibWrapper::uncompress(*packed, size + 2), text + std::string(2, '\0'));

    EXPECT_FALSE(ZlibWrapper::compress(text, 5));
    EXPECT_FALSE(ZlibWrapper::uncompress(*packed, size - 1));
    EXPECT_FALSE(ZlibWrapper::uncompress("no zlib stream", 100));
    for (std::int32_t absurd : {-1, 2'000'000'000}) {
        EXPECT_FALSE(ZlibWrapper::compress(text, absurd));
        EXPECT_FALSE(ZlibWrapper::uncompress(*packed, absurd));
    }
}
