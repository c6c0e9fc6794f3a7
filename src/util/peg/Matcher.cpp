/*
 * Runs a tree of nodes against a text and records what the captors will need. The loop in match
 * asks the node on top of the stack what it wants: enter pushes a child, finish pops a node and
 * leaves its result in m_matched and m_lastStart, from which the parent decides its next step.
 * Captures are listed as pairs of a beginning and an end; judge runs and removes those for match
 * time, the others go into the MatchResult. A failure cuts both lists and the position back to a
 * Mark.
 */
#include "util/peg/Node.h"

#include <unordered_map>

namespace Peg {

// Walks the nodes with a stack of its own. A child whose result is its parent's takes the parent's place, so
// that chains and right recursion need no depth at all.
class Matcher final : public CaptorState {
public:
    Matcher(std::u16string_view subject, const std::any& processParam) : CaptorState(subject, processParam) {}

    std::optional<MatchResult> match(const Pattern& root);

    void SetMatchTimeDynamicPattern(const Pattern& dynamicPattern, const Pattern& realPattern) override;
    int StackDepth() const override { return static_cast<int>(m_running.size()); }

private:
    // All that backtracking has to restore.
    struct Mark {
        int position = 0;
        std::size_t captures = 0;
        std::size_t matchTimeCaptures = 0;
    };
    struct Running {
        const Node* node;
        Mark start;   // where the node began
        Mark restart; // where a failure leads back to: its own start, or that of the parent it replaced
        int ran = 0;  // children so far
        std::ptrdiff_t capture = -1; // its beginning among the captures
        bool silent = false;         // captures do not count here
        bool matchTimeSilent = false;
    };

    void enter(const Node* node, bool tail);
    void finish(bool matched);
    bool judge(const Running& master);

    std::vector<CaptureItem>& capturesOf(const Node& node) {
        return node.atMatchTime() ? m_matchTimeCaptures : m_captures;
    }
    Mark mark() const { return {m_position, m_captures.size(), m_matchTimeCaptures.size()}; }
    void goBack(const Mark& mark);

    int m_position = 0;
    std::vector<CaptureItem> m_captures;
    std::vector<CaptureItem> m_matchTimeCaptures;
    std::vector<Running> m_running;
    bool m_matched = true; // the node that ended last,
    Mark m_lastStart;      // and where it began

    // Keyed by the node's address, so copies of a Dynamic pattern share what it stands for.
    // Backtracking does not undo an entry.
    std::unordered_map<const Node*, const Node*> m_dynamic;
    std::vector<Pattern> m_kept; // a pattern may still run when another takes its place
};

std::optional<MatchResult> Matcher::match(const Pattern& root) {
    enter(Node::of(root), false);
    while (!m_running.empty()) {
        Running& running = m_running.back();
        const Node& node = *running.node;
        if (node.match) {
            const bool within = m_position <= static_cast<int>(m_subject.size());
            const int end = within ? node.match(m_subject, m_position) : -1;
            if (end >= 0 && end < m_position) throw PatternException("reading cursor must not move backward");
            if (end >= 0) m_position = end;
            finish(end >= 0);
            continue;
        }

        // Once a repetition has enough, an attempt without progress counts as failed, or it would not end.
        if (running.ran > node.enough && m_matched && m_position == m_lastStart.position) {
            // An empty pattern repeated at least 0 times: the first attempt ends where it began,
            // ran is 1, and the failure put in here lets next end the repetition with a match.
            // Captures of that attempt go too.
            goBack(m_lastStart);
            m_matched = false;
        }
        const Step step = node.next(running.ran, m_matched);
        if (step.child < 0) {
            finish(step.matched);
        } else {
            // Counted first, because enter may pop this entry or move the stack, and running would
            // then dangle.
            ++running.ran;
            enter(node.target ? node.target->get() : node.children[step.child].get(), step.tail);
        }
    }
    if (!m_matched) return std::nullopt;

    MatchResult result;
    result.m_subject = m_subject;
    result.m_captures = std::move(m_captures);
    result.m_endPosition = m_position;
    return result;
}

void Matcher::enter(const Node* node, bool tail) {
    if (!node) throw PatternException("can not use before set value"); // a proxy without a target
    if (node->style == Node::Dynamic) {
        const auto real = m_dynamic.find(node);
        if (real == m_dynamic.end()) throw PatternException("fail to get real value of dynamic pattern");
        node = real->second;
    }

    Running next{.node = node, .start = mark(), .restart = mark()};
    if (!m_running.empty()) {
        const Running& parent = m_running.back();
        next.silent = parent.silent;
        next.matchTimeSilent = parent.matchTimeSilent;
        // These parents still have work in finish: to close the capture, rewind or judge. They
        // stay on the stack even when the child's result is theirs.
        const bool parentActsLater = parent.capture >= 0 || parent.node->style == Node::Rewind ||
                                     parent.node->style == Node::MatchTimeMaster;
        if (tail && !parentActsLater) {
            // In a & b on the text ac, b replaces the sequence with start 1 and restart 0. When it
            // fails, the position returns to 0, just as if the sequence itself had failed.
            next.restart = parent.restart;
            m_running.pop_back();
        }
    }
    if (node->style == Node::Rewind) next.silent = next.matchTimeSilent = true;
    // A master inside a predicate still records its match time captures, as its judger may depend
    // on what their captors do.
    if (node->style == Node::MatchTimeMaster) next.matchTimeSilent = false;

    if (node->captor && !(node->atMatchTime() ? next.matchTimeSilent : next.silent)) {
        std::vector<CaptureItem>& captures = capturesOf(*node);
        next.capture = std::ssize(captures);
        captures.push_back({node->captor, m_position, m_position, false});
    }
    m_running.push_back(next);
}

void Matcher::finish(bool matched) {
    const Running done = m_running.back();
    if (matched && done.capture >= 0) {
        std::vector<CaptureItem>& captures = capturesOf(*done.node);
        CaptureItem& begin = captures[done.capture];
        begin.endPos = m_position;
        captures.push_back({begin.captor, begin.beginPos, m_position, true});
    }
    if (matched && done.node->style == Node::MatchTimeMaster) matched = judge(done);
    // A failure goes back to restart, a successful rewind only to its own start: in a & ~b the
    // predicate may have taken the sequence's place, and what a took must stay taken.
    if (!matched)
        goBack(done.restart);
    else if (done.node->style == Node::Rewind)
        m_position = done.start.position;

    m_running.pop_back();
    m_matched = matched;
    // The restart, not the start: a repetition measures the progress of its whole child, even if
    // the child's last part took its place.
    m_lastStart = done.restart;
}

bool Matcher::judge(const Running& master) {
    // The master's own captor is included, as its start was marked before that capture was pushed.
    // Removing the items afterwards keeps an outer master from running them again.
    process(std::span(m_matchTimeCaptures).subspan(master.start.matchTimeCaptures));
    m_matchTimeCaptures.resize(master.start.matchTimeCaptures);
    return !master.node->judger || master.node->judger(*this);
}

void Matcher::goBack(const Mark& mark) {
    m_position = mark.position;
    m_captures.resize(mark.captures);
    m_matchTimeCaptures.resize(mark.matchTimeCaptures);
}

void Matcher::SetMatchTimeDynamicPattern(const Pattern& dynamicPattern, const Pattern& realPattern) {
    const Node* dynamic = Node::of(dynamicPattern);
    const Node* real = Node::of(realPattern);
    if (!dynamic) throw PatternException("bad param #1 (must not be null)");
    if (dynamic->style != Node::Dynamic) throw PatternException("bad param #1 (must be dynamic pattern)");
    if (!real) throw PatternException("bad param #2 (must not be null)");
    // enter resolves one step only, so a dynamic pattern behind another would reach the loop
    // without a next function.
    if (real->style == Node::Dynamic) throw PatternException("bad param #2 (must not be dynamic pattern)");
    m_dynamic[dynamic] = real;
    // Nodes are held by plain pointers on the stack and in m_dynamic; these copies keep them alive
    // until the match ends.
    m_kept.insert(m_kept.end(), {dynamicPattern, realPattern});
}

std::optional<MatchResult> Pattern::Match(std::u16string_view subject,
                                          const std::any& matchTimeProcessParam) const {
    if (!m_node) throw NullReferenceException("the pattern is null");
    if (subject.size() > INT_MAX) throw ArgumentOutOfRangeException("subject", "the text is too long");
    return Matcher(subject, matchTimeProcessParam).match(*this);
}

void MatchResult::ProcessCapture(const std::any& processParam) const {
    CaptorState(m_subject, processParam).process(m_captures);
}

} // namespace Peg
