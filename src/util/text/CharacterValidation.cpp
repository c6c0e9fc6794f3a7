/*
 * Decides whether a character may enter a text at a given place, and in which form. validate picks
 * the rule, whose helper looks at the character, the text and the neighbours of the insertion
 * point. The answer is the character, for names possibly in the other case, or 0 for a refusal.
 * Nothing is kept between calls, and what the text already holds isn't checked as a whole.
 */
#include "util/text/CharacterValidation.h"

#include "util/Utf8.h"

#include <algorithm>
#include <cwctype>

namespace OmbraEngine {

namespace {

constexpr std::u16string_view emailSpecialCharacters = u"!#$%&'*+-/=?^_`{|}~";

bool has(std::u16string_view text, char16_t c) { return text.rfind(c) != text.npos; }
bool isDigit(char16_t c) { return c >= '0' && c <= '9'; }
bool isAlphanumeric(char16_t c) { return isDigit(c) || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }
bool isLetter(char16_t c) { return iswalpha_l(c, utf8::characterRules()); }

// 0 outside of the text.
char16_t near(const InsertionPoint& point, int offset) {
    // At the start of the text an offset of -1 wraps around to the largest size_t, so one
    // comparison covers both ends.
    const std::size_t at = point.at + static_cast<std::size_t>(offset);
    return at < point.text.size() ? point.text[at] : 0;
}

bool fitsNumber(const InsertionPoint& point, char16_t c, bool mayHavePoint) {
    // Nothing goes before a leading minus: a 1 at the start of "-5" is refused. A selection that
    // begins there takes the minus away, so then it may.
    if (point.at == 0 && point.text.starts_with('-') && !point.replacesSelection) return false;
    return isDigit(c) || (c == '-' && point.at == 0) || (c == '.' && mayHavePoint && !has(point.text, '.'));
}

bool fitsEmailAddress(const InsertionPoint& point, char16_t c) {
    if (c == '.') return near(point, -1) != '.' && near(point, 0) != '.' && near(point, 1) != '.';
    return isAlphanumeric(c) || has(emailSpecialCharacters, c) || (c == '@' && !has(point.text, '@'));
}

// A word begins with a capital. After an apostrophe the player decides: O'Neil, Ka'ili.
char16_t inName(const InsertionPoint& point, char16_t c) {
    const char16_t previous = near(point, -1);
    if (isLetter(c)) {
        if (point.at == 0 || previous == ' ') return static_cast<char16_t>(utf8::toUpper(c));
        return previous == '\'' ? c : static_cast<char16_t>(utf8::toLower(c));
    }
    const auto isGap = [](char16_t other) { return other == ' ' || other == '\''; };
    // Two gaps must not touch, so both neighbours count.
    if (!isGap(c) || isGap(previous) || isGap(near(point, 0))) return 0;
    return c == ' ' || !has(point.text, '\'') ? c : 0;
}

} // namespace

char16_t validate(CharacterValidation rule, const InsertionPoint& point, char16_t c) {
    using enum CharacterValidation;
    switch (rule) {
    case None:
        return c;
    case Integer:
    case Decimal:
        return fitsNumber(point, c, rule == Decimal) ? c : 0;
    case Alphanumeric:
        return isAlphanumeric(c) ? c : 0;
    case Name:
        return inName(point, c);
    case EmailAddress:
        return fitsEmailAddress(point, c) ? c : 0;
    }
    return 0;
}

} // namespace OmbraEngine
