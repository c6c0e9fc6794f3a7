/*
 * Pins the storage client's helpers to fixed values: file digests and the upload parts built from
 * them, the spelling of remote paths, and the filtering of parameters and headers. The digest test
 * reads real files from a temporary folder, while the other two work on values in memory.
 */
#include "services/storage/HttpUtils.h"
#include "services/storage/QuvCloud.h"
#include "services/storage/QuvSha1Pure.h"
#include "tests/support/TempFolder.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

using namespace Nimbrel::QuvApi;
using Api::QuvCloud;

namespace {

TEST(StorageDigests, MatchKnownValues) {
    const TempFolder folder;
    folder.write("abc", "abc");
    // The path goes in with quotation marks around it, since / binds tighter than +, and the file
    // must be found all the same.
    EXPECT_EQ(Util::SHA1::GetFileSHA1('"' + folder / "abc\""), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Util::SHA1::GetFileSHA1(folder / "none"), "");
    EXPECT_EQ(Util::QuvSha1Pure().GetDigest(), "0123456789abcdeffedcba9876543210f0e1d2c3");

    folder.write("two blocks", std::string(128, 'a'));
    const auto part = [](int offset, int length, const char* digest) {
        return fmt::format(R"({{"offset":{},"datalen":{},"datasha":"{}"}})", offset, length, digest);
    };
    const char* afterOneBlock = "eb6849da1f7c372e528f4e88eb4b5283bdbd4ee7";
    const char* whole = "ad5b3fdbcb526778c2839d2f151ea753995e26a0";
    // Digests run on from part to part and take in whole 64-byte blocks. The first 100 bytes hold
    // one such block, so their digest equals that of a 64-byte part; the other 36 bytes count with
    // the next part, whose digest is that of all 128.
    const std::pair<int, std::string> cases[]{
        {64, '[' + part(0, 64, afterOneBlock) + ',' + part(64, 64, whole) + ']'},
        {100, '[' + part(0, 100, afterOneBlock) + ',' + part(100, 28, whole) + ']'},
        {1000, '[' + part(0, 128, whole) + ']'},
        {0, ""},
    };
    for (const auto& [sliceSize, parts] : cases)
        EXPECT_EQ(QuvCloud::computeUploadParts(folder / "two blocks", sliceSize), parts);
    EXPECT_EQ(QuvCloud::computeUploadParts(folder / "none", 64), "");
}

TEST(StoragePaths, AreStandardisedAndEncoded) {
    const struct {
        const char *path, *folder, *encoded;
    } cases[]{
        {"", "", "/"},
        {"/", "/", "/"},
        {"a b/c/", "/a b/c/", "/a%20b/c/"},
        {"/a//b", "", "/a/b"},
        {"a:b?", "", "/a%3ab%3f"},
        {"1+1 #%2e/é", "/1+1 #%2e/é/", "/1%2b1%20%23%252e/%c3%a9"},
    };
    // A path with a doubled slash, or with ':' and '?', gives no folder but can still be encoded.
    // A %2e already in the path is encoded again, to %252e.
    for (const auto& c : cases) {
        EXPECT_EQ(Util::HttpUtils::StandardizationRemotePath(c.path), c.folder);
        EXPECT_EQ(Util::HttpUtils::EncodeRemotePath(c.path), c.encoded);
    }
}

TEST(StorageParameters, OnlyWhatTheServiceTakesIsPassedOn) {
    for (const auto& [asked, taken] :
         {std::pair{-5, 65536}, {65537, 65537}, {2097151, 1048576}, {2097152, 2097152}, {INT_MAX, 3145728}})
        EXPECT_EQ(QuvCloud::getSliceSize(asked), taken);

    const QuvCloud::Parameters given{
        {"insertOnly", "2"},         {"pattern", "eAll"},        {"order", "1"},
        {"authority", "eWRPrivate"}, {"x-quv-meta-hero", "Ann"}, {"Cache-Control", "no-cache"},
        {"Host", "elsewhere"}};
    Common::Data data;
    for (const auto add :
         {QuvCloud::addInsertOnly, QuvCloud::addPattern, QuvCloud::addOrder, QuvCloud::addAuthority})
        add(data, given);
    // The text is compared, so key order counts: it follows the calls above, not the alphabet.
    EXPECT_EQ(data.dump(), R"({"pattern":"eListBoth","order":"1","authority":"eWRPrivate"})");
    Common::Request::Headers headers;
    QuvCloud::addCustomerHeaders(headers, given);
    EXPECT_EQ(headers, (Common::Request::Headers{{"Cache-Control", "no-cache"}, {"x-quv-meta-hero", "Ann"}}));
}

} // namespace
