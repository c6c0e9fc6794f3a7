/*
 * Combines and frees the nodes behind Pattern. The operators only forward to the named functions;
 * Node::pattern gathers the children of a new node and joins the owners of their proxies' targets,
 * so that the result keeps alive what its proxies lead to. Since copies of a Pattern share one
 * node, a captor set through one of them shows in the others.
 */
#include "util/peg/Node.h"

#include <algorithm>

namespace Peg {
namespace {

Node& existing(const Pattern& pattern) {
    return Node::of(pattern) ? *Node::of(pattern) : throw NullReferenceException("the pattern is null");
}

} // namespace

Node::~Node() {
    // Whatever dies with this node is freed here in a loop: a pattern may be a million nodes deep.
    static thread_local std::vector<std::shared_ptr<Node>>* dying = nullptr;
    // Reached when the loop below releases a child: a nested node hands its children to the
    // outermost one instead of destroying them itself. For a chain a, b, c the list holds b, then
    // c, and the depth stays at two.
    if (dying) {
        std::ranges::move(children, std::back_inserter(*dying));
        return;
    }
    dying = &children;
    while (!children.empty()) {
        // Taken out of the list before it is released, as its destructor may append to that same
        // list.
        const std::shared_ptr<Node> child = std::move(children.back());
        children.pop_back();
    }
    dying = nullptr;
}

Pattern Node::pattern(std::shared_ptr<Node> node, std::span<const Pattern> parts) {
    Pattern pattern;
    for (const Pattern& part : parts) {
        node->children.push_back(part.m_node);
        pattern.m_rules = Rules::join(pattern.m_rules, part.m_rules);
    }
    pattern.m_node = std::move(node);
    return pattern;
}

std::shared_ptr<Rules> Rules::join(std::shared_ptr<Rules> a, std::shared_ptr<Rules> b) {
    if (!a || !b) return a ? a : b;
    while (a->joined) a = a->joined;
    while (b->joined) b = b->joined;
    if (a == b) return a;
    if (a->targets.size() < b->targets.size()) a.swap(b); // so that chains of joined owners stay short
    // Splicing a list moves no element in memory, so the target pointers in the proxies' nodes
    // stay valid.
    a->targets.splice(a->targets.end(), b->targets);
    // Patterns that still hold b now keep a alive through it.
    return b->joined = a;
}

Pattern::Pattern(int characterCount) : Pattern(Any(characterCount)) {}
Pattern::Pattern(std::u16string_view plainString) : Pattern(Plain(plainString)) {}

Pattern operator&(const Pattern& first, const Pattern& second) { return Sequence(first, second); }
Pattern operator|(const Pattern& first, const Pattern& second) { return OrderedChoice(first, second); }
Pattern operator*(const Pattern& pattern, int count) {
    // A count of -3 becomes at most 3. INT_MIN has no positive counterpart, so it is raised to
    // -INT_MAX before the sign changes.
    return count >= 0 ? RepeatAtLeast(pattern, count) : RepeatAtMost(pattern, -std::max(count, -INT_MAX));
}
Pattern operator~(const Pattern& pattern) { return Predict(pattern); }
Pattern operator!(const Pattern& pattern) { return Not(pattern); }
Pattern operator/(const Pattern& pattern, const Captor& captor) { return Identity(pattern, captor); }
Pattern operator%(const Pattern& pattern, const Captor& captor) { return MatchTime(pattern, captor); }
Pattern Pattern::Repeat(int count) const { return Peg::Repeat(*this, count); }
Pattern Pattern::RepeatInRange(int minCount, int maxCount) const {
    return Peg::RepeatInRange(*this, minCount, maxCount);
}

const Captor& Pattern::captor() const { return existing(*this).captor; }
void Pattern::setCaptor(Captor captor) { existing(*this).captor = std::move(captor); }
const MatchTimeJudger& Pattern::matchTimeJudger() const { return existing(*this).judger; }
void Pattern::setMatchTimeJudger(MatchTimeJudger judger) { existing(*this).judger = std::move(judger); }

} // namespace Peg
