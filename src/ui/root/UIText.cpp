/*
 * Reads and writes colours as hexadecimal digits within a text. The readers share readDigits,
 * which checks the range and builds a number for UIMath to unpack; the writers pack the colour and
 * keep the digits they need.
 */
#include "ui/root/UIText.h"

#include "util/Exceptions.h"
#include "util/Utf8.h"
#include "util/object/TypeInfo.h"

#include <fmt/format.h>

using OmbraEngine::Color;

constinit TypeInfo UIText::Type{describeStatic("UIText")};

static std::int32_t readDigits(UIText::Text text, int offset, int count) {
    if (!text) throw ArgumentNullException("text");
    const std::u16string units = utf8::toUtf16(*text);
    // The signed length keeps this right for short texts: 4 units less a count of 6 is -2, so
    // every offset throws.
    if (offset < 0 || offset > std::ssize(units) - count)
        throw ArgumentOutOfRangeException(
            "offset", fmt::format("'{}' has no {} characters at {}", *text, count, offset));
    std::int32_t value = 0;
    for (const char16_t digit : units.substr(std::size_t(offset), std::size_t(count)))
        value = value << 4 | UIMath::FromHexadecimalDigit(digit);
    return value;
}

float UIText::ReadAlpha(Text text, int offset) { return UIMath::UnpackColor(readDigits(text, offset, 2)).a; }
Color UIText::ReadOpaqueColor(Text text, int offset) {
    // Makes room for the alpha byte and fills it with full opacity.
    return UIMath::UnpackColor(readDigits(text, offset, 6) << 8 | 0xff);
}
Color UIText::ReadColorWithAlpha(Text text, int offset) {
    return UIMath::UnpackColor(readDigits(text, offset, 8));
}

std::string UIText::WriteAlpha(float alpha) {
    return UIMath::hexadecimal(UIMath::PackColor({.a = alpha}), 8);
}
std::string UIText::WriteOpaqueColor(Color color) {
    // The shift copies the sign of a strong red into the top byte; keeping 24 bits cuts that off.
    return UIMath::hexadecimal(UIMath::PackColor(color) >> 8, 24);
}
std::string UIText::WriteColorWithAlpha(Color color) {
    return UIMath::hexadecimal(UIMath::PackColor(color), 32);
}

std::string UIText::colored(std::string_view text, Color color) {
    return fmt::format("<color=#{}>{}</color>", WriteOpaqueColor(color), text);
}
