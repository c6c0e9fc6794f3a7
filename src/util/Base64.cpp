/*
 * Converts bytes to Base64 and back with OpenSSL's block functions. Either way a string is sized
 * for the largest result, convert() writes into its storage, and a final resize cuts it to the
 * true length. decode() drops white space and checks letters and padding before the library sees
 * them.
 */
#include "util/Base64.h"

#include "util/Exceptions.h"

#include <openssl/evp.h>

namespace Base64 {
namespace {

constexpr std::size_t mostBytes = 1 << 30; // the library counts in 32 bits

int convert(decltype(&EVP_EncodeBlock) conversion, std::string_view from, std::string& room) {
    return conversion(reinterpret_cast<unsigned char*>(room.data()),
                      reinterpret_cast<const unsigned char*>(from.data()), static_cast<int>(from.size()));
}

} // namespace

std::string encode(std::string_view bytes) {
    if (bytes.size() > mostBytes) throw ArgumentOutOfRangeException("bytes", "too many for Base64");
    // Five bytes need (5 + 2) / 3 * 4 = 8 letters and one for the zero, so 9; the resize then cuts
    // back to 8.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // and the zero that the library puts behind it
    text.resize(convert(EVP_EncodeBlock, bytes, text));
    return text;
}

std::string decode(std::string_view text) {
    std::string letters(text);
    std::erase_if(letters, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
    const std::size_t end =
        letters.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/");
    // All from the first letter outside the alphabet counts as padding, so "QQ=A" yields "=A" and
    // is refused.
    const std::string padding = end == letters.npos ? "" : letters.substr(end);
    if (letters.size() % 4 != 0 || letters.size() > mostBytes ||
        (padding != "" && padding != "=" && padding != "=="))
        throw FormatException("the text is no Base64");
    std::string bytes(letters.size() / 4 * 3, '\0');
    convert(EVP_DecodeBlock, letters, bytes);
    // The library decodes each '=' as zero bits: "QQ==" gives 3 bytes, of which 3 - 2 = 1 is real.
    bytes.resize(bytes.size() - padding.size());
    return bytes;
}

} // namespace Base64
