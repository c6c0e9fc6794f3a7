#pragma once

#include "native/File.h"

#include <memory>
#include <string>
#include <string_view>

struct SHAstate_st; // OpenSSL's

namespace Nimbrel::QuvApi::Util {

// SHA-1, piece by piece, that also shows its state on the way. Digests are 40 lower-case hexadecimal digits.
class QuvSha1Pure {
public:
    QuvSha1Pure();
    ~QuvSha1Pure();

    void HashCore(std::string_view bytes);
    void HashCore(const OrvelMobile::FileRange& range); // or an IOException
    std::string GetDigest() const; // the five words of the state after the whole blocks, little end first
    std::string FinalHex() const;  // the ordinary digest of all so far

private:
    const std::unique_ptr<SHAstate_st> m_state;
};

namespace SHA1 {
// Quotes are taken out of the path. A failure warns, and gives the empty text.
std::string GetFileSHA1(std::string filePath);
} // namespace SHA1

} // namespace Nimbrel::QuvApi::Util
