#include "services/storage/QuvSha1Pure.h"

#include "engine/Log.h"
#include "native/File.h"

#include <array>
#include <bit>
#include <fmt/ranges.h>
#include <openssl/sha.h>

// Only OpenSSL's deprecated interface shows the state.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"

namespace Nimbrel::QuvApi::Util {

using Sha1Bytes = std::array<unsigned char, SHA_DIGEST_LENGTH>;

QuvSha1Pure::QuvSha1Pure() : m_state(std::make_unique<SHA_CTX>()) { SHA1_Init(m_state.get()); }
QuvSha1Pure::~QuvSha1Pure() = default;

void QuvSha1Pure::HashCore(std::string_view bytes) { SHA1_Update(m_state.get(), bytes.data(), bytes.size()); }

std::string QuvSha1Pure::GetDigest() const {
    static_assert(std::endian::native == std::endian::little);
    const std::array words{m_state->h0, m_state->h1, m_state->h2, m_state->h3, m_state->h4};
    return fmt::format("{:02x}", fmt::join(std::bit_cast<Sha1Bytes>(words), ""));
}

std::string QuvSha1Pure::FinalHex() const {
    SHA_CTX ending = *m_state;
    Sha1Bytes digest;
    SHA1_Final(digest.data(), &ending);
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

void QuvSha1Pure::HashCore(const OrvelMobile::FileRange& range) {
    std::string piece(std::min<std::int64_t>(range.length, 64 << 10), '\0');
    for (std::int64_t done = 0; done < range.length; done += std::ssize(piece)) {
        piece.resize(std::min(std::ssize(piece), range.length - done));
        if (range.file->read(piece.data(), piece.size(), range.offset + done) != piece.size())
            throw IOException(fmt::format("\"{}\" ends too early", range.file->path()));
        HashCore(piece);
    }
}

std::string SHA1::GetFileSHA1(std::string filePath) try {
    std::erase(filePath, '"');
    QuvSha1Pure digest;
    digest.HashCore(OrvelMobile::FileRange::wholeOf(filePath));
    return digest.FinalHex();
} catch (const IOException& failure) {
    OmbraEngine::Log::warning(failure.message());
    return {};
}

} // namespace Nimbrel::QuvApi::Util

#pragma GCC diagnostic pop
