#pragma once

#include "util/peg/Pattern.h"

#include <string>

namespace PegUtility {

using Peg::Captor;
using Peg::CaptorState;
using Peg::Substring;

// Captors that write a matched text anew. The grammar says what becomes of which part, and Root goes around
// it all:
//
//     const Patt number = R('0', '9') * 1 / Replace(u"#");
//     const Patt grammar = (number | 1) * 0 / RemainByDefault() / Root();
//     std::u16string out;
//     if (const auto match = grammar.Match(text)) match->ProcessCapture(Sink(out)); // a1b22c: a#b#c
//
// A sink of one's own also hears which part is written, with the id that its captor was given.
namespace ReplaceCaptor {

class IStringSink {
public:
    virtual ~IStringSink() = default;
    virtual void BeginAppend(const Substring& /*capture*/, const std::any& /*replacementId*/) {}
    virtual void Append(std::u16string_view text) = 0;
    virtual void EndAppend(const Substring& /*capture*/) {}
};
using SinkRef = std::shared_ptr<IStringSink>; // what ProcessCapture takes

SinkRef Sink(std::u16string& out);
Captor Root();

// These decide alone about their part: what captors inside it write is dropped.
using ReplaceDelegate = std::function<std::u16string(const Substring& capture, const std::any& processParam)>;
Captor Replace(std::u16string replacement, std::any id = {});
Captor Replace(ReplaceDelegate replacement, std::any id = {});
Captor Remove(std::any id = {});
Captor Remain(std::any id = {});

// These leave it to the captors inside, and keep or drop the text between them.
Captor RemainByDefault(std::any id = {});
Captor CleanByDefault(std::any id = {});

// Writes to the sink before and after the captors inside, which get what OnPreProcess returns: the sink, or
// one of their own.
using OnPreProcess = std::function<std::any(const SinkRef& sink, CaptorState& state)>;
using OnPostProcess =
    std::function<void(const SinkRef& sink, CaptorState& state, const std::any& childEnvironment)>;
Captor CustomCaptor(OnPreProcess onPreProcess, OnPostProcess onPostProcess, std::any id = {});

} // namespace ReplaceCaptor

// Captors that put what they matched into an array, which Root hands to them:
//
//     std::vector<Substring> parts(2);
//     match->ProcessCapture(&parts);
namespace SimpleSink {

Captor SetArray(int index);

} // namespace SimpleSink

} // namespace PegUtility
