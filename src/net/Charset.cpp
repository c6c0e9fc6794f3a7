/*
 * Converts text between UTF-8 and a named encoding through iconv, in pieces that are collected in
 * a string. UTF-8 as the named encoding goes around iconv: encoding copies the bytes unchanged,
 * while decoding runs them through sanitise.
 */
#include "net/Charset.h"

#include "util/Exceptions.h"
#include "util/Utf8.h"

#include <cerrno>
#include <memory>

#include <fmt/format.h>
#include <iconv.h>

namespace KORV {

namespace {

std::string convertText(std::string_view text, const std::string& from, const std::string& to) {
    // An empty name is refused here, as iconv may take it for the encoding of the locale.
    const iconv_t opened = from.empty() || to.empty() ? iconv_t(-1) : ::iconv_open(to.c_str(), from.c_str());
    if (opened == iconv_t(-1))
        throw ArgumentException(fmt::format("no way leads from \"{}\" to \"{}\"", from, to));
    const std::unique_ptr<void, int (*)(iconv_t)> converter(opened, &::iconv_close);

    std::string converted;
    char* in = const_cast<char*>(text.data());
    for (std::size_t left = text.size();;) {
        const bool isEnd = left == 0; // an encoding with states then returns to its first
        char part[1024], *out = part;
        std::size_t room = sizeof part;
        // E2BIG just means that part is full, and the next round goes on from in. So 3000 ASCII
        // characters to GBK take rounds of 1024, 1024 and 952 bytes, then one with a null input
        // that ends the text. A character cut off at the end is an error.
        if (::iconv(opened, isEnd ? nullptr : &in, &left, &out, &room) == std::size_t(-1) && errno != E2BIG)
            throw FormatException(
                fmt::format("byte {} of a text in {} can't be given in {}", in - text.data(), from, to));
        converted.append(part, out);
        if (isEnd) return converted;
    }
}

} // namespace

std::vector<std::uint8_t> encodeText(std::string_view text, const std::string& charset) {
    const std::string encoded = charset == "UTF-8" ? std::string(text) : convertText(text, "UTF-8", charset);
    return {encoded.begin(), encoded.end()};
}

std::string decodeText(Bytes bytes, const std::string& charset) {
    if (charset == "UTF-8") return utf8::sanitise(std::string(textOf(bytes)));
    return convertText(textOf(bytes), charset, "UTF-8");
}

} // namespace KORV
