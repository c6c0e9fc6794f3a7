/*
 * Runs small grammars over texts and checks how far they match, which captors run and in what
 * order. Captors attached with / run after a successful match, when ProcessCapture is called;
 * those attached with % run during the match, and only inside a MatchTimeMaster. Most tests write
 * their captors into one string with a bar between the two phases, so a single comparison shows
 * the whole course. Further tests cover refused patterns, very long and deep texts, and the
 * freeing of patterns that refer to each other.
 */
#include "util/Utf8.h"
#include "util/peg/CsPeg.h"

#include <gtest/gtest.h>

#include <functional>

using namespace CsPeg;

namespace {

// Writes down what runs, in order: name( when a captor begins, with its text, and ) when it ends.
Captor log(std::u16string name) {
    // The parameter must be passed as exactly a std::u16string pointer, because any_cast throws
    // for any other type. Both calls in run do so with the same string.
    const auto out = [](const CaptorState& state) -> std::u16string& {
        return *std::any_cast<std::u16string*>(state.ProcessParam());
    };
    return Captor(
        [=](CaptorState& state) {
            out(state).append(name).append(u"(").append(state.Capture());
            return state.Environment();
        },
        [=](CaptorState& state, const std::any&) { out(state) += u")"; });
}

// The captors that ran during the match, a bar, and those that ran after it; or "no match".
std::string run(const Patt& grammar, std::u16string_view text, int* end = nullptr) {
    std::u16string out;
    // Captors that run at match time write before the bar is added, and the string goes into
    // ProcessCapture again for the rest.
    const auto match = grammar.Match(text, &out);
    if (end) *end = match ? match->EndPosition() : -1;
    out += u"|";
    if (match) match->ProcessCapture(&out);
    return utf8::fromUtf16(out);
}

} // namespace

TEST(Peg, Matches) {
    const Patt a = P(u"a") / log(u"a"), b = P(u"b") / log(u"b");
    // Its judger always refuses, so the pattern fails even where the text fits.
    const Patt judgedNo = MatchTimeMaster(a, [](CaptorState&) { return false; });

    // A proxy can be used before it has a value, which is how a rule gets to contain itself. It
    // must be set before matching.
    PattProxy nested;
    nested.To((u"(" & nested * 0 & u")") / log(u"n"));

    // Has no pattern of its own until a captor sets one during the match.
    const Patt closing = Dynamic();
    const Patt name = (R('a', 'z') * 1) % [closing](CaptorState& state) {
        // For a name b this makes the closing pattern "</b>".
        state.SetMatchTimeDynamicPattern(closing, u"</" & P(state.Capture().Value()) & u">");
    };
    // The master ends right after the opening tag, so the name's captor has run before closing is
    // first tried. In "<b>x</i></b>" the tag "</i>" is not the one awaited and is taken as text,
    // character by character, up to "</b>".
    const Patt element = MatchTimeMaster(u"<" & name & u">") & (!closing & 1) * 0 / log(u"text") & closing;

    // A count of n or more is written * n, so * 0 takes any number. A negative count sets a
    // maximum and refuses one more: a * -2 fails on "aaa", while Repeat(2) takes two and leaves
    // the third.
    const struct {
        const char* what;
        Patt grammar;
        // Positions count UTF-16 units, so one character outside the basic plane needs P(2).
        std::u16string_view text;
        // A match may end before the text does: a | (a & b) stops at 1 in "ab" since the first
        // choice that fits is kept.
        int end; // -1: no match
        // Left of the bar is what ran during the match, right of it what ran after. For "aba", y(
        // is followed by its whole text aba, then by a(a) and x(ba with its own inner captors,
        // each closed by its bracket. Captures from a failed choice or a predicate don't appear.
        std::string_view captors;
    } cases[] = {
        {"the end is no character", P(u"ab") & !P(1) & !R(0, 0xFFFF) & !S(u"ab") & P(0) & P(u""), u"ab", 2,
         "|"},
        {"a surrogate pair counts as two", P(2) & u"x", u"\U0001F600x", 3, "|"},
        {"ranges and sets", R('a', 'c') & S(u"xyz") & !R('c', 'a') & !S(u""), u"bzb", 2, "|"},
        {"choices are ordered", a | (a & b), u"ab", 1, "|a(a)"},
        {"a failure takes its captures back", (a & a & b) | (a & a), u"aaa", 2, "|a(a)a(a)"},
        {"a predicate that ends a sequence", (a & !b) | u"ab", u"ab", 2, "|"},
        {"predicates take nothing and run nothing", ~(a & b / log(u"x")) & !b & a, u"ab", 1, "|a(a)"},
        {"captors around others", (a & (b & a) / log(u"x")) / log(u"y"), u"aba", 3,
         "|y(abaa(a)x(bab(b)a(a)))"},
        {"no repetition", a * 0, u"b", 0, "|"},
        {"too few", a * 2, u"ab", -1, "|"},
        {"up to two", (a * -2) & b, u"aab", 3, "|a(a)a(a)b(b)"},
        {"more than two", a * -2, u"aaa", -1, "|"},
        {"exactly two, whatever follows", a.Repeat(2), u"aaa", 2, "|a(a)a(a)"},
        {"repeats what may be empty", (a * 0 / log(u"x")) * 0 & b, u"aab", 3, "|x(aaa(a)a(a))b(b)"},
        {"has to repeat what is empty", (a * 0 / log(u"x")) * 2, u"b", 0, "|x()x()"},
        {"at most two that may be empty", (a * 0) * -2, u"aa", 2, "|a(a)a(a)"},
        {"then", If(a).Then(b).Else(a), u"ab", 2, "|a(a)b(b)"},
        {"no way back from then", If(a).Then(b).Else(a), u"aa", -1, "|"},
        {"else begins where if began", If(a & b).Then().Else(a & a), u"aa", 2, "|a(a)a(a)"},
        {"an empty branch", If(u"a").Then().Else() & b, u"b", 1, "|b(b)"},
        {"a rule within itself", nested, u"(()())", 6, "|n((()())n(())n(()))"},
        {"a rule left open", nested, u"(()", -1, "|"},
        {"a pattern named by the text", element, u"<b>x</i></b>", 12, "|text(x</i>)"},
        {"match-time captors run first", a & MatchTimeMaster((b % log(u"m")) / log(u"x")), u"ab", 2,
         "m(b)|a(a)x(bb(b))"},
        {"and never without a master", b % log(u"m"), u"b", 1, "|b(b)"},
        {"nor in a predicate, unless it has one",
         MatchTimeMaster(~(a % log(u"m")) & ~MatchTimeMaster(a % log(u"n"))), u"a", 0, "n(a)|"},
        {"a judger refuses", judgedNo | (a & b), u"ab", 2, "|a(a)b(b)"},
    };
    for (const auto& [what, grammar, text, end, captors] : cases) {
        // Checked besides the captors, because many rows expect a bare bar whether they match or
        // not.
        int reached = 0;
        EXPECT_EQ(run(grammar, text, &reached), captors) << what;
        EXPECT_EQ(reached, end) << what;
    }
}

TEST(Peg, JudgersSeeTheLastCaptureThatRan) {
    std::vector<std::u16string> seen;
    std::vector<int> depths;
    // Records what it sees and always agrees, so that the match runs through all four masters.
    const Peg::MatchTimeJudger judger = [&](CaptorState& state) {
        seen.emplace_back(state.Capture());
        depths.push_back(state.StackDepth());
        return true;
    };
    // Does nothing itself, but running it is what changes the capture that the judgers see
    // afterwards.
    const Captor captor([](CaptorState&) {});
    const Patt grammar = MatchTimeMaster(u"a", judger) & MatchTimeMaster(u"b", captor, judger) &
                         MatchTimeMaster(u"c", judger) & MatchTimeMaster(P(u"d") % captor & u"e", judger);
    ASSERT_TRUE(grammar.Match(u"abcde"));
    // No captor has run at "a", hence the empty text. At "c" the last one is still that of "b",
    // and in "de" it covered the "d" alone.
    EXPECT_EQ(seen, (std::vector<std::u16string>{u"", u"b", u"b", u"d"}));
    // Each sequence waits for its first part, and the last part takes the place of all of them.
    EXPECT_EQ(depths, (std::vector{4, 3, 2, 1}));
}

TEST(Peg, RefusesBadPatterns) {
    const Patt a = u"a";
    // A default pattern is null and must be refused wherever a real one is needed.
    const Patt none;
    const Patt items[] = {a, a, none};
    PattProxy proxy;
    const Patt dynamic = Dynamic();
    // Tries to set a dynamic pattern from within a match, which needs the master for the captor to
    // run at all.
    const auto name = [&](const Patt& pattern, const Patt& real) {
        const Captor captor([&](CaptorState& state) { state.SetMatchTimeDynamicPattern(pattern, real); });
        MatchTimeMaster(a % captor).Match(u"a");
    };
    // A terminal gets the text and the current offset and returns the new one. This one steps
    // back, and the next one goes one past the end.
    const auto back = [](std::u16string_view, int offset) { return offset - 1; };
    const auto beyond = [](std::u16string_view subject, int) { return static_cast<int>(subject.size()) + 1; };

    // Some patterns are refused when they are built, others only when matched or processed, so
    // each whole attempt is wrapped in a function. The messages are compared word for word,
    // including their spelling.
    const struct {
        std::function<void()> act;
        std::string_view message;
    } cases[] = {
        {[&] { P(none & a); }, "bad param #1 (must not be null)"},
        {[&] { P(a | nullptr); }, "bad param #2 (must not be null)"},
        {[&] { If(a).Then(a).Else(none); }, "bad param #3 (must not be null)"},
        {[&] { Terminal(nullptr); }, "bad param #1 (must not be null)"},
        {[&] { Peg::MultiSequence(items); }, "bad param #1 at index 2 (any item must not be null)"},
        {[&] { Peg::MultiOrderedChoice({}); }, "bad param #1 (must not be empty)"},
        {[&] { P(-1); }, "bad param #1 (must not be less then zero)"},
        {[&] { a.Repeat(-1); }, "bad param #2 (must be greater then zero)"},
        {[&] { a.RepeatInRange(-1, 1); }, "bad param #2 (must not be less then zero)"},
        {[&] { a.RepeatInRange(2, 1); }, "bad param #3 (must not be less then param #2)"},
        {[&] { (a & proxy).Match(u"a"); }, "can not use before set value"},
        {[&] { dynamic.Match(u"a"); }, "fail to get real value of dynamic pattern"},
        {[&] { name(a, a); }, "bad param #1 (must be dynamic pattern)"},
        {[&] { name(dynamic, dynamic); }, "bad param #2 (must not be dynamic pattern)"},
        {[&] { (a & Terminal(back)).Match(u"a"); }, "reading cursor must not move backward"},
        {[&] { (Terminal(beyond) / [](CaptorState&) {}).Match(u"a")->ProcessCapture(); }, "invalid range"},
        {[&] { (a / [](CaptorState& state) { state.StackDepth(); }).Match(u"a")->ProcessCapture(); },
         "only match time captor can call this method"},
    };
    for (const auto& [act, message] : cases) {
        try {
            act();
            // Reached only if nothing was thrown; it records the failure and lets the remaining
            // cases run.
            ADD_FAILURE() << "not refused: " << message;
        } catch (const HostException& e) {
            EXPECT_EQ(e.message(), message);
        }
    }
    EXPECT_FALSE((Terminal(beyond) * 0 & P()).Match(u"a")); // nothing matches out there, and nothing looks
    // With no repetitions the null pattern is never needed, so it isn't refused.
    EXPECT_TRUE(none.Repeat(0).Match(u""));
}

// A megabyte in one repetition, in one right-recursive rule, and as deep as it gets. Were a step's cost to
// grow with the text, this would take hours; were a level to take some of the C stack, it would crash.
TEST(Peg, TakesLongAndDeepTexts) {
    constexpr int size = 1 << 20;
    std::size_t words = 0;
    // Counts the words while captures are processed, which happens once for each of the two
    // matches.
    const Patt word = (R('a', 'z') * 1) / [&](CaptorState&) { ++words; };
    std::u16string text;
    while (text.size() < size) text += u"abc, ";

    // Any single character is the second choice, so commas and spaces are passed over and the
    // repetition reaches the end.
    const auto flat = ((word | 1) * 0).Match(text);
    PattProxy list;
    // One item, then the rule again or the end of the text: each item is one level of recursion
    // deeper than the last.
    list.To((word | 1) & (list | !P(1)));
    const auto recursive = list.Match(text);
    for (const auto& match : {flat, recursive}) {
        ASSERT_TRUE(match);
        EXPECT_EQ(match->EndPosition(), std::ssize(text));
        match->ProcessCapture();
    }
    // Every five characters, "abc, ", hold one word, and both grammars counted them.
    EXPECT_EQ(words, 2 * text.size() / 5);

    PattProxy nested;
    nested.To((u"(" & nested & u")") | P());
    // A quarter of a million brackets open before the first one closes, and the innermost level
    // matches nothing.
    const std::u16string brackets = std::u16string(size / 4, u'(') + std::u16string(size / 4, u')');
    const auto deep = nested.Match(brackets);
    ASSERT_TRUE(deep);
    EXPECT_EQ(deep->EndPosition(), size / 2);
}

TEST(Peg, FreesPatternsOfAnyShape) {
    // Each captor made by counted holds a copy, so the use count is one plus the number of such
    // captors still alive.
    const auto token = std::make_shared<int>();
    const auto counted = [&](const Patt& pattern) { return pattern / [token](CaptorState&) {}; };
    {
        Patt kept;
        {
            // Counting references alone would never free such a circle, since each rule keeps the
            // other alive.
            PattProxy value, list; // each leads to the other
            list.To(counted(value) & (u"," & list) * 0);
            value.To(counted(R('0', '9')) | (u"[" & list & u"]"));
            PattProxy other;
            // Contains itself directly, the smallest possible circle.
            other.To(counted(u"!") | other);
            kept = list & other;
        }
        // One here and three in the captors: the rules have outlived their proxies, because kept
        // still needs them.
        EXPECT_EQ(token.use_count(), 4);
        EXPECT_TRUE(kept.Match(u"1,[2,3]!"));

        // What is built from a pattern does not stay with it.
        for (int i = 0; i < 3; ++i) (kept & counted(u"?")).Match(u"1!?");
        // The three combined patterns are gone together with their own captors, while kept is
        // unharmed by sharing its parts with them.
        EXPECT_EQ(token.use_count(), 4);
    }
    // Once kept is gone, the circles have to go as well.
    EXPECT_EQ(token.use_count(), 1);

    Patt left = counted(u"a"), right = left;
    // One chain leans to the left and the other to the right. Freeing them by nested destructors
    // would use stack for each of the 100,000 levels.
    for (int i = 0; i < 100'000; ++i) {
        left = left & u"a";
        right = u"a" & right;
    }
    // Each side takes one "a" to begin with and 100,000 more, which makes 200,002 together.
    EXPECT_TRUE((left & right).Match(std::u16string(200'002, u'a').c_str()));
    left = right = nullptr;
    EXPECT_EQ(token.use_count(), 1);
}
