/*
 * Makes the nodes for the kinds of pattern. Terminals get a function that compares the text at an
 * offset; the others get one that tells the matcher, from how many children ran and how the last
 * one ended, which child comes next or how the node ends. The functions written here hold only
 * fixed values, so several matches can share a node. Bad parameters are refused while building,
 * and a proxy gets its target later through To.
 */
#include "util/peg/Node.h"

#include <initializer_list>

namespace Peg {
namespace {

Step run(int child, bool tail = false) { return {.child = child, .tail = tail}; }
Step end(bool matched) { return {.matched = matched}; }

// Runs the children in turn for as long as each ends with this result.
Node::NextFunc eachWhile(bool result, std::size_t count) {
    // For a sequence of 2 that means run 0, then run 1 as tail; a failure of the first ends it
    // with false. With result false it is a choice, which the first match ends. Child 0 runs
    // unchecked, so count must be at least 1.
    return [result, count = static_cast<int>(count)](int ran, bool matched) {
        return ran == 0 || (ran < count && matched == result) ? run(ran, ran + 1 == count) : end(matched);
    };
}

void require(bool holds, int parameter, const std::string& rule) {
    if (!holds) throw PatternException("bad param #" + std::to_string(parameter) + rule);
}

void requireNotNull(const Pattern& pattern, int parameter) {
    require(Node::of(pattern), parameter, " (must not be null)");
}

Pattern terminal(TerminalPatternMatchFunc match) {
    return Node::pattern(std::make_shared<Node>(std::move(match)));
}

Pattern over(std::initializer_list<Pattern> parts, Node::NextFunc next, Node::Style style = Node::Normal) {
    int parameter = 0;
    for (const Pattern& part : parts) requireNotNull(part, ++parameter);
    return Node::pattern(std::make_shared<Node>(style, std::move(next)), {parts.begin(), parts.size()});
}

Pattern overItems(std::span<const Pattern> items, bool result) {
    for (std::size_t i = 0; i < items.size(); ++i)
        require(Node::of(items[i]), 1, " at index " + std::to_string(i) + " (any item must not be null)");
    require(!items.empty(), 1, " (must not be empty)");
    return Node::pattern(std::make_shared<Node>(Node::Normal, eachWhile(result, items.size())), items);
}

Pattern around(const Pattern& inner, Node::Style style, const Captor& captor, MatchTimeJudger judger = {}) {
    Pattern pattern = over({inner}, eachWhile(true, 1), style);
    pattern.setCaptor(captor);
    pattern.setMatchTimeJudger(std::move(judger));
    return pattern;
}

} // namespace

// The matcher asks terminals about offsets within the subject only, its end included.

Pattern Empty() {
    static const Pattern shared = terminal([](std::u16string_view, int offset) { return offset; });
    return shared;
}

Pattern Plain(std::u16string_view plainString) {
    return terminal([text = std::u16string(plainString)](std::u16string_view subject, int offset) {
        return subject.substr(offset).starts_with(text) ? offset + static_cast<int>(text.size()) : -1;
    });
}

Pattern Any(int characterCount) {
    require(characterCount >= 0, 1, " (must not be less then zero)");
    return terminal([characterCount](std::u16string_view subject, int offset) {
        // Subtracts rather than adds, because offset + characterCount could overflow. With 5
        // characters and offset 3, a count of 2 matches and 3 does not. A character is one
        // char16_t, so a surrogate pair counts as two.
        return static_cast<int>(subject.size()) - offset >= characterCount ? offset + characterCount : -1;
    });
}

Pattern CharRange(char16_t min, char16_t max) {
    return terminal([min, max](std::u16string_view subject, int offset) {
        const std::u16string_view rest = subject.substr(offset);
        return !rest.empty() && min <= rest[0] && rest[0] <= max ? offset + 1 : -1;
    });
}

Pattern CharSet(std::u16string_view charSet) {
    return terminal([set = std::u16string(charSet)](std::u16string_view subject, int offset) {
        const std::u16string_view rest = subject.substr(offset);
        return !rest.empty() && set.find(rest[0]) != set.npos ? offset + 1 : -1;
    });
}

Pattern CustomTerminal(TerminalPatternMatchFunc isMatchFunc) {
    // The matcher knows a terminal by its match function; an empty one would send it to next,
    // which is empty too.
    require(isMatchFunc != nullptr, 1, " (must not be null)");
    return terminal(std::move(isMatchFunc));
}

Pattern Repeat(const Pattern& innerPattern, int count) {
    // Comes before the null check: a null pattern repeated 0 times is accepted.
    if (count == 0) return Empty();
    requireNotNull(innerPattern, 1);
    require(count > 0, 2, " (must be greater then zero)");
    return over({innerPattern}, [count](int ran, bool matched) {
        return ran == 0 || (matched && ran < count) ? run(0) : end(matched);
    });
}

Pattern RepeatAtLeast(const Pattern& innerPattern, int leastCount) {
    return RepeatInRange(innerPattern, leastCount, INT_MAX);
}

Pattern RepeatInRange(const Pattern& innerPattern, int minCount, int maxCount) {
    requireNotNull(innerPattern, 1);
    require(minCount >= 0, 2, " (must not be less then zero)");
    require(maxCount >= minCount, 3, " (must not be less then param #2)");
    const Pattern pattern = over({innerPattern}, [minCount, maxCount](int ran, bool matched) {
        // Makes one attempt beyond maxCount to see whether more follow, and ran includes a failed
        // attempt. Take a repeated 1 to 2 times: on aa the third attempt fails, and ran 3 is above
        // 1, so it matches; on aaa the third attempt matches, so the whole does not; on an empty
        // text ran is 1, not above 1, and it fails.
        return ran == 0 || (matched && ran <= maxCount) ? run(0) : end(!matched && ran > minCount);
    });
    Node::of(pattern)->enough = minCount;
    return pattern;
}

Pattern RepeatAtMost(const Pattern& innerPattern, int mostCount) {
    return RepeatInRange(innerPattern, 0, mostCount);
}

Pattern Sequence(const Pattern& firstPattern, const Pattern& secondPattern) {
    return over({firstPattern, secondPattern}, eachWhile(true, 2));
}
Pattern MultiSequence(std::span<const Pattern> subPatterns) { return overItems(subPatterns, true); }

Pattern OrderedChoice(const Pattern& firstPattern, const Pattern& secondPattern) {
    return over({firstPattern, secondPattern}, eachWhile(false, 2));
}
Pattern MultiOrderedChoice(std::span<const Pattern> subPatterns) { return overItems(subPatterns, false); }

Pattern Branch(const Pattern& controlPattern, const Pattern& thenPattern, const Pattern& elsePattern) {
    return over({controlPattern, thenPattern, elsePattern}, [](int ran, bool matched) {
        // The second child begins after the control's text, the third where the control began,
        // since its failure went back. Either runs as tail, and if the branch is still there at
        // ran 2, it ends with that result, so no failure of the second leads to the third.
        return ran == 0 ? run(0) : ran == 1 ? run(matched ? 1 : 2, true) : end(matched);
    });
}

Pattern Predict(const Pattern& innerPattern) { return around(innerPattern, Node::Rewind, {}); }

Pattern Not(const Pattern& innerPattern) {
    // The child is not run as tail: this node must stay on the stack to turn the result around.
    return over(
        {innerPattern}, [](int ran, bool matched) { return ran == 0 ? run(0) : end(!matched); },
        Node::Rewind);
}

Pattern Identity(const Pattern& innerPattern, const Captor& captor) {
    return around(innerPattern, Node::Normal, captor);
}

Pattern MatchTimeMaster(const Pattern& innerPattern, MatchTimeJudger judger) {
    return MatchTimeMaster(innerPattern, {}, std::move(judger));
}
Pattern MatchTimeMaster(const Pattern& innerPattern, const Captor& captor, MatchTimeJudger judger) {
    return around(innerPattern, Node::MatchTimeMaster, captor, std::move(judger));
}
Pattern MatchTime(const Pattern& innerPattern, const Captor& captor) {
    return around(innerPattern, Node::MatchTime, captor);
}

// A new node each time, as the matcher tells dynamic patterns apart by their address.
Pattern Dynamic() { return Node::pattern(std::make_shared<Node>(Node::Dynamic, nullptr)); }

PatternProxy Proxy() { return {}; }

// The node has no children: when eachWhile asks for child 0, the matcher runs the target instead,
// and throws while none is set.
PatternProxy::PatternProxy()
    : Pattern(Node::pattern(std::make_shared<Node>(Node::Normal, eachWhile(true, 1)))) {
    m_rules = std::make_shared<Rules>();
    m_node->target = &m_rules->targets.emplace_back();
}

void PatternProxy::To(const Pattern& target) {
    // Joined so that proxies inside the target live as long as this one. Patterns built with this
    // proxy earlier reach the target as well, since they share its node.
    m_rules = Rules::join(m_rules, target.m_rules);
    *m_node->target = target.m_node;
}

Pattern PatternProxy::To() const {
    Pattern target;
    target.m_rules = m_rules;
    target.m_node = *m_node->target;
    return target;
}

} // namespace Peg
