/*
 * Checks PEG patterns whose captures rewrite or collect parts of the matched text. A grammar is
 * closed with Root(), matched against UTF-16 text, and the match then replays its captures into a
 * receiver: a string sink, a listener that logs what it is told, or a vector of substrings. What
 * comes out depends on which captor encloses which, so the first table sets inner captors against
 * outer ones over the same input.
 */
#include "util/peg/PegUtility.h"
#include "util/Utf8.h"
#include "util/peg/CsPeg.h"

#include <gtest/gtest.h>

using namespace CsPeg;
using namespace PegUtility;
using namespace PegUtility::ReplaceCaptor;

namespace {

const Patt digits = R('0', '9') * 1;

std::string rewrite(const Patt& grammar, std::u16string_view text) {
    const auto match = (grammar / Root()).Match(text);
    if (!match) return "no match";
    std::u16string out;
    match->ProcessCapture(Sink(out));
    return utf8::fromUtf16(out);
}

} // namespace

TEST(PegUtility, RewritesPartsOfAText) {
    const auto twice = [](const Substring& part, const std::any&) {
        return std::u16string(part).append(part.Value());
    };
    const Patt masked = digits / Replace(u"#");
    const struct {
        Patt part;
        Captor around;
        std::string_view result;
    } cases[] = {
        {masked, RemainByDefault(), "a#b#c"},
        {masked, CleanByDefault(), "##"},
        {digits / Remain(), CleanByDefault(), "122"},
        {digits / Remove(), RemainByDefault(), "abc"},
        {digits / Replace(twice), RemainByDefault(), "a11b2222c"},
        {digits, RemainByDefault(), "a1b22c"},
        {digits, CleanByDefault(), ""},
        {(u"b" & masked) / CleanByDefault(), RemainByDefault(), "a1#c"},
        {(u"b" & masked) / RemainByDefault(), CleanByDefault(), "b#"},
        {(u"b" & masked) / Replace(u"-"), RemainByDefault(), "a1-c"}, // whoever is outside decides
    };
    // The part is tried first and otherwise one character is taken, so the loop consumes the whole
    // text. `*` and `/` bind equally and from the left, so the captor encloses the whole
    // repetition.
    for (const auto& [part, around, result] : cases)
        EXPECT_EQ(rewrite((part | 1) * 0 / around, u"a1b22c"), result);
}

TEST(PegUtility, RewritesArithmeticToPostfix) {
    // An operator and what follows it: the operator is written last.
    const auto last = [](const Patt& op, const Patt& operand) {
        // The callback writes after the operand's own captures have written. For "* 3" the operand
        // gives "3 " first, then the operator follows. The capture begins with the operator, so
        // its first character is enough.
        return (op & operand) /
               CustomCaptor(nullptr, [](const SinkRef& out, CaptorState& state, const std::any&) {
                   out->Append(state.Capture().Value().substr(0, 1));
                   out->Append(u" ");
               });
    };
    const Patt space = S(u" ") * 0;
    // The empty pattern writes one space after each number, whatever blanks the input has there.
    const Patt number = digits / Remain() & P() / Replace(u" ") & space;

    // A factor may contain a whole sum, so the proxy stands in for the rule until To() sets it,
    // which must happen before matching.
    PattProxy sum;
    const Patt factor = number | (u"(" & space & sum & u")" & space);
    const Patt product = factor & last(S(u"*/") & space, factor) * 0;
    sum.To(product & last(S(u"+-") & space, product) * 0);
    // Nothing may follow the sum; otherwise "1 + " would match as just "1 ".
    const Patt expression = space & sum & !P(1);

    const struct {
        std::u16string_view infix;
        std::string_view postfix;
    } cases[] = {
        {u"42", "42 "},
        {u"1 + 2 * 3", "1 2 3 * + "},
        {u" (1 + 2) * 3 - 4 / 5", "1 2 + 3 * 4 5 / - "},
        {u"8-4-2", "8 4 - 2 - "},
        {u"((((7))))*(2-(3+1))", "7 2 3 1 + - * "},
        {u"1 + ", "no match"},
        {u"(1 + 2", "no match"},
    };
    for (const auto& [infix, postfix] : cases) EXPECT_EQ(rewrite(expression, infix), postfix);
}

TEST(PegUtility, TellsASinkWhichPartIsWritten) {
    struct Listener : IStringSink {
        void BeginAppend(const Substring& capture, const std::any& id) override {
            // any_cast throws unless the id holds exactly a const char16_t*, so ids given to this
            // listener must be char16_t literals.
            heard += u"<" + std::u16string(capture) + u":" + std::any_cast<const char16_t*>(id) + u" ";
        }
        void Append(std::u16string_view text) override { heard += text; }
        void EndAppend(const Substring&) override { heard += u">"; }
        std::u16string heard;
    };
    const auto listener = std::make_shared<Listener>();
    const Patt grammar =
        (digits / Remove(u"digits")) & ((u"a" & digits / Replace(u"#", u"inner")) / RemainByDefault(u"rest"));
    const std::u16string_view text = u"1a2";
    (grammar / Root()).Match(text)->ProcessCapture(SinkRef(listener));
    // The removed part is still announced, though it writes nothing. The replaced digit adds its
    // "#" without a begin or end of its own.
    EXPECT_EQ(listener->heard, u"<1:digits ><a2:rest a#>");
}

TEST(PegUtility, PutsPartsIntoAnArray) {
    using SimpleSink::SetArray;
    const Patt word = R('a', 'z') * 1;
    const Patt pair =
        (word / SetArray(1) & u"=" & (word / SetArray(2) | digits / SetArray(3))) / SetArray(0) / Root();
    std::vector<Substring> parts(4);
    pair.Match(u"size=12;")->ProcessCapture(&parts);
    EXPECT_EQ(parts[0].Value(), u"size=12");
    EXPECT_EQ(parts[1].Value(), u"size");
    EXPECT_FALSE(parts[2].HasValue());
    EXPECT_EQ(parts[3].Begin(), 5);

    // The value 12 goes to slot 3, which a vector of three lacks.
    parts.resize(3);
    EXPECT_THROW(pair.Match(u"size=12")->ProcessCapture(&parts), ArgumentOutOfRangeException);
    EXPECT_THROW(pair.Match(u"size=12")->ProcessCapture(), Peg::PatternException);
    EXPECT_THROW((word / Remain()).Match(u"a")->ProcessCapture(), Peg::PatternException);
}
