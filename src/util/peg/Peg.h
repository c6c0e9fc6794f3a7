#pragma once

#include "util/peg/Pattern.h"

// Every kind of pattern by its name. CsPeg.h has the short way to write them.
namespace Peg {

// The end of the match that begins at the offset, or a negative number.
using TerminalPatternMatchFunc = std::function<int(std::u16string_view subject, int offset)>;

Pattern Empty(); // one for all: so is its captor
Pattern Plain(std::u16string_view plainString);
Pattern Any(int characterCount);
Pattern CharRange(char16_t min, char16_t max);
Pattern CharSet(std::u16string_view charSet);
Pattern CustomTerminal(TerminalPatternMatchFunc isMatchFunc);

Pattern Repeat(const Pattern& innerPattern, int count); // does not look whether more follow
Pattern RepeatAtLeast(const Pattern& innerPattern, int leastCount);
Pattern RepeatInRange(const Pattern& innerPattern, int minCount, int maxCount); // no match when more follow
Pattern RepeatAtMost(const Pattern& innerPattern, int mostCount);

Pattern Sequence(const Pattern& firstPattern, const Pattern& secondPattern);
Pattern MultiSequence(std::span<const Pattern> subPatterns);
Pattern OrderedChoice(const Pattern& firstPattern, const Pattern& secondPattern);
Pattern MultiOrderedChoice(std::span<const Pattern> subPatterns);
Pattern Branch(const Pattern& controlPattern, const Pattern& thenPattern, const Pattern& elsePattern);

Pattern Predict(const Pattern& innerPattern);
Pattern Not(const Pattern& innerPattern);

Pattern Identity(const Pattern& innerPattern, const Captor& captor = {});

// A MatchTimeMaster runs the MatchTime captors inside it as soon as it has matched, and its judger may then
// refuse the match. These captors can say what a Dynamic pattern stands for.
Pattern MatchTimeMaster(const Pattern& innerPattern, MatchTimeJudger judger = {});
Pattern MatchTimeMaster(const Pattern& innerPattern, const Captor& captor, MatchTimeJudger judger);
Pattern MatchTime(const Pattern& innerPattern, const Captor& captor = {});
Pattern Dynamic();

PatternProxy Proxy();

} // namespace Peg
