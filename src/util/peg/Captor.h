#pragma once

#include "util/peg/Substring.h"

#include <any>
#include <concepts>
#include <functional>
#include <memory>
#include <span>
#include <type_traits>

namespace Peg {

class CaptorState;
class Pattern;

// What is done with the text that a pattern matched. A captor runs before the captors inside it, which get
// what it returns as their environment, and may run once more after them:
//
//     number / [&](CaptorState& state) { numbers.push_back(parse(state.Capture())); }
//
// One that returns nothing hands its own environment on. A captor must not keep a recursive rule of its own
// grammar, or neither is ever freed: hand the rule in as the process parameter.
class Captor {
public:
    using PreProcessFunc = std::function<std::any(CaptorState&)>;
    using PostProcessFunc = std::function<void(CaptorState&, const std::any& childEnvironment)>;

    Captor() = default;                                             // none
    Captor(PreProcessFunc preProcess, PostProcessFunc postProcess); // either may be missing
    template <std::invocable<CaptorState&> F> Captor(F preProcess);

    explicit operator bool() const { return m_functions != nullptr; }
    std::any PreProcess(CaptorState& state) const;
    void PostProcess(CaptorState& state, const std::any& childEnvironment) const;

private:
    struct Functions {
        PreProcessFunc preProcess;
        PostProcessFunc postProcess;
    };
    std::shared_ptr<const Functions> m_functions;
};

// Around a whole grammar: the captors inside get the parameter of ProcessCapture as their environment.
Captor ForwardProcessParamCaptor();

// Says whether a match may stand.
using MatchTimeJudger = std::function<bool(CaptorState&)>;

// Captures are kept as a list of their beginnings and ends, in the order in which captors run.
struct CaptureItem {
    Captor captor;
    int beginPos;
    int endPos;
    bool isEnd;
};

// What a captor is told.
class CaptorState {
public:
    CaptorState(const CaptorState&) = delete;
    virtual ~CaptorState() = default;

    const Substring& Capture() const { return m_capture; }
    const std::any& Environment() const { return *m_environment; } // empty for the outermost captors
    const std::any& ProcessParam() const { return m_processParam; }

    // Only during the match, for match-time captors and judgers: until it ends, the dynamic pattern stands
    // for the real one.
    virtual void SetMatchTimeDynamicPattern(const Pattern& dynamicPattern, const Pattern& realPattern);
    virtual int StackDepth() const;

protected:
    CaptorState(std::u16string_view subject, const std::any& processParam);
    void process(std::span<const CaptureItem> items);

    const std::u16string_view m_subject;

private:
    friend class MatchResult;

    const std::any& m_processParam;
    const std::any* m_environment;
    Substring m_capture;
};

template <std::invocable<CaptorState&> F>
Captor::Captor(F preProcess)
    : Captor(
          [preProcess = std::move(preProcess)](CaptorState& state) mutable -> std::any {
              if constexpr (std::is_void_v<decltype(preProcess(state))>) {
                  preProcess(state);
                  return state.Environment();
              } else {
                  return preProcess(state);
              }
          },
          nullptr) {}

} // namespace Peg
