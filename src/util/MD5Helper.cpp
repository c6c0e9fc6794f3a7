/*
 * Computes MD5 digests with OpenSSL and writes them as hexadecimal text. A file is opened and
 * passed on as a stream, the stream is fed to a Digest block by block, and data in memory goes in
 * at once. Failures of the library, the file or the reading leave as exceptions, never as a
 * digest.
 */
#include "util/MD5Helper.h"

#include "util/Exceptions.h"

#include <array>
#include <cerrno>
#include <cstring>
#include <fmt/ranges.h>
#include <fstream>
#include <memory>
#include <openssl/evp.h>
#include <vector>

namespace MD5Helper {
namespace {

// Good for one calculation: add() as often as needed, then text() once, since finalising ends the
// context's use.
class Digest {
public:
    Digest() { check(EVP_DigestInit_ex(m_context.get(), EVP_md5(), nullptr)); }
    void add(std::string_view data) { check(EVP_DigestUpdate(m_context.get(), data.data(), data.size())); }
    std::string text() {
        std::array<unsigned char, 16> digest;
        check(EVP_DigestFinal_ex(m_context.get(), digest.data(), nullptr));
        return fmt::format("{:02x}", fmt::join(digest, ""));
    }

private:
    static void check(int done) {
        if (!done) throw InvalidOperationException("MD5 is not available");
    }
    // As a member it is freed even when the constructor's check throws.
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> m_context{EVP_MD_CTX_new(), EVP_MD_CTX_free};
};

} // namespace

bool isDigest(std::string_view text) {
    // The length test comes first because an empty text has no wrong letter either.
    return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == text.npos;
}

std::string CalcMD5(std::string_view data) {
    Digest digest;
    digest.add(data);
    return digest.text();
}

std::string CalcMD5(std::istream& stream, const std::stop_token& stop) {
    Digest digest;
    std::vector<char> buffer(64 * 1024);
    // Looks at gcount() and not at the stream's state, because the last short block sets the fail
    // bit yet holds data. 100 KiB arrive as 64, then 36, and a count of 0 ends the loop.
    while (stream.read(buffer.data(), buffer.size()), stream.gcount() > 0 && !stop.stop_requested())
        digest.add({buffer.data(), static_cast<std::size_t>(stream.gcount())});
    // The loop also ends on a read error or a stop; without this test the digest of a part would
    // pass for that of the whole.
    if (stream.bad() || stop.stop_requested()) throw IOException("the data cannot be read to its end");
    return digest.text();
}

std::string CalcFileMD5(const std::string& filePath, const std::stop_token& stop) {
    std::ifstream file(filePath, std::ios::binary);
    if (!file) throw IOException(fmt::format("cannot open \"{}\": {}", filePath, std::strerror(errno)));
    return CalcMD5(file, stop);
}

} // namespace MD5Helper
