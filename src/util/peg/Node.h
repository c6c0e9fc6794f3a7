#pragma once

#include "util/peg/Peg.h"

#include <climits>
#include <list>

namespace Peg {

// What a node wants next: to run a child, or to end.
struct Step {
    int child = -1;
    bool tail = false;    // the child's result will be the node's
    bool matched = false; // the result at the end
};

// What a pattern is made of.
struct Node {
    enum Style {
        Normal,
        Rewind, // takes no text, and captures inside do not count
        MatchTimeMaster,
        MatchTime,
        Dynamic,
    };
    using NextFunc = std::function<Step(int ran, bool matched)>; // `ran` children ran, the last one matched

    const Style style;
    const TerminalPatternMatchFunc match; // of a terminal,
    const NextFunc next;                  // of all others
    int enough = INT_MAX;                 // so many repetitions will do
    std::vector<std::shared_ptr<Node>> children;
    std::shared_ptr<Node>* target = nullptr; // a proxy's only child
    Captor captor;
    MatchTimeJudger judger;

    explicit Node(TerminalPatternMatchFunc match) : style(Normal), match(std::move(match)) {}
    Node(Style style, NextFunc next) : style(style), next(std::move(next)) {}
    Node(const Node&) = delete;
    ~Node();

    // Whether its captor runs during the match.
    bool atMatchTime() const { return style == MatchTime || style == MatchTimeMaster; }

    static Node* of(const Pattern& pattern) { return pattern.m_node.get(); }
    static Pattern pattern(std::shared_ptr<Node> node, std::span<const Pattern> parts = {});
};

// Rules lead back to themselves, so no node owns what a proxy stands for. All patterns that are connected
// share one owner of their proxies' targets: when two are combined, so are their owners. It goes with the
// last.
struct Rules {
    std::list<std::shared_ptr<Node>> targets;
    std::shared_ptr<Rules> joined; // the owner that took over

    static std::shared_ptr<Rules> join(std::shared_ptr<Rules> a, std::shared_ptr<Rules> b);
};

} // namespace Peg
