#pragma once

#include "util/peg/Peg.h"

// The short way to write a grammar. The operators are explained at Pattern; C++ binds them in this order:
// ! ~, then * / %, then &, then |.
//
//     using namespace CsPeg;
//     const Patt number = R('0', '9') * 1;
//     PattProxy sum; // a rule that leads back to itself
//     const Patt term = number | (u"(" & sum & u")");
//     sum.To(term & (S(u"+-") & term) * 0);
//     if (const auto match = sum.Match(text)) ...
namespace CsPeg {

using Patt = Peg::Pattern;
using PattProxy = Peg::PatternProxy;
using Peg::Captor;
using Peg::CaptorState;
using Peg::Dynamic;
using Peg::MatchTimeMaster;
using Peg::Proxy;

inline Patt P() { return Peg::Empty(); }
inline Patt P(const Patt& patt) { return patt; } // P(u"text") is that text, P(3) any three characters
inline Patt R(char16_t min, char16_t max) { return Peg::CharRange(min, max); }
inline Patt S(std::u16string_view charSet) { return Peg::CharSet(charSet); }
inline Patt Terminal(Peg::TerminalPatternMatchFunc isMatchFunc) {
    return Peg::CustomTerminal(std::move(isMatchFunc));
}

// If(control).Then(...).Else(...): goes on after the control pattern when that matched, and never turns back
// to Else from within Then.
struct PattBranchThen {
    Patt controlPattern, thenPattern;
    Patt Else(const Patt& elsePattern = P()) const {
        return Peg::Branch(controlPattern, thenPattern, elsePattern);
    }
};
struct PattBranchIf {
    Patt controlPattern;
    PattBranchThen Then(const Patt& thenPattern = P()) const { return {controlPattern, thenPattern}; }
};
inline PattBranchIf If(const Patt& controlPattern) { return {controlPattern}; }

} // namespace CsPeg
