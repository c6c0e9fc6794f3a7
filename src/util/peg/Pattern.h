#pragma once

#include "util/peg/Captor.h"

#include <optional>
#include <string>
#include <vector>

namespace Peg {

struct Node;
struct Rules;

// How far a text matched, and what is to be done with it. The text must outlive it, the pattern need not.
class MatchResult {
public:
    int EndPosition() const { return m_endPosition; }
    void ProcessCapture(const std::any& processParam = {}) const; // runs the captors, each time anew

private:
    friend class Matcher;
    std::u16string_view m_subject;
    std::vector<CaptureItem> m_captures;
    int m_endPosition = 0;
};

// Describes a text. Patterns are cheap to copy and never change what they are built from; where one is
// expected, a text stands for itself and a number for that many characters, whichever they are.
//
// Several threads may match with a pattern at once, but only one may build from it.
class Pattern {
public:
    Pattern() = default; // none: nothing can be built from it
    Pattern(std::nullptr_t) {}
    Pattern(int characterCount);
    Pattern(std::u16string_view plainString);
    Pattern(const std::convertible_to<std::u16string_view> auto& plainString)
        : Pattern(std::u16string_view(plainString)) {}
    Pattern(std::integral auto) = delete; // u'x' is no count: write u"x"

    // Tries to match from the beginning of the text on, not always to its end.
    std::optional<MatchResult> Match(std::u16string_view subject,
                                     const std::any& matchTimeProcessParam = {}) const;
    void Match(std::same_as<std::u16string> auto&& goneTooSoon, const std::any& = {}) const = delete;

    // One after the other. The first that matches, and no other after it.
    friend Pattern operator&(const Pattern& first, const Pattern& second);
    friend Pattern operator|(const Pattern& first, const Pattern& second);

    // As often as it matches: at least `count` times, or for -n up to n times, and more is no match.
    friend Pattern operator*(const Pattern& pattern, int count);
    Pattern Repeat(int count) const; // so often, whatever follows
    Pattern RepeatInRange(int minCount, int maxCount) const;

    // Whether it matches here, or does not. Takes no text and runs no captor.
    friend Pattern operator~(const Pattern& pattern);
    friend Pattern operator!(const Pattern& pattern);

    // With a captor: / runs it in ProcessCapture, % during the match, once the MatchTimeMaster around
    // matched.
    friend Pattern operator/(const Pattern& pattern, const Captor& captor);
    friend Pattern operator%(const Pattern& pattern, const Captor& captor);

    // These change the pattern itself, and so every grammar that it is in.
    const Captor& captor() const;
    void setCaptor(Captor captor);
    const MatchTimeJudger& matchTimeJudger() const;
    void setMatchTimeJudger(MatchTimeJudger judger);

private:
    friend struct Node;
    friend class PatternProxy;

    std::shared_ptr<Rules> m_rules;
    std::shared_ptr<Node> m_node;
};

// A rule that can be used before it is written, and so within itself. It must not begin with itself: such a
// rule never gets to the text.
class PatternProxy : public Pattern {
public:
    PatternProxy();
    void To(const Pattern& target);
    Pattern To() const;
};

} // namespace Peg
