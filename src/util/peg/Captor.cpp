#include "util/peg/Captor.h"

#include <vector>

namespace Peg {
namespace {

const std::any nothing;

} // namespace

Captor::Captor(PreProcessFunc preProcess, PostProcessFunc postProcess)
    : m_functions(std::make_shared<const Functions>(std::move(preProcess), std::move(postProcess))) {}

std::any Captor::PreProcess(CaptorState& state) const {
    return m_functions->preProcess ? m_functions->preProcess(state) : state.Environment();
}

void Captor::PostProcess(CaptorState& state, const std::any& childEnvironment) const {
    if (m_functions->postProcess) m_functions->postProcess(state, childEnvironment);
}

Captor ForwardProcessParamCaptor() {
    static const Captor shared([](CaptorState& state) { return state.ProcessParam(); });
    return shared;
}

CaptorState::CaptorState(std::u16string_view subject, const std::any& processParam)
    : m_subject(subject), m_processParam(processParam), m_environment(&nothing), m_capture(subject, 0, 0) {}

void CaptorState::SetMatchTimeDynamicPattern(const Pattern&, const Pattern&) {
    throw PatternException("only match time captor can call this method");
}

int CaptorState::StackDepth() const { throw PatternException("only match time captor can call this method"); }

void CaptorState::process(std::span<const CaptureItem> items) {
    std::vector<std::any> environments;
    for (const CaptureItem& item : items) {
        m_capture = Substring(m_subject, item.beginPos, item.endPos - item.beginPos);
        std::any childEnvironment;
        if (item.isEnd) {
            childEnvironment = std::move(environments.back());
            environments.pop_back();
        }
        m_environment = environments.empty() ? &nothing : &environments.back();
        if (item.isEnd)
            item.captor.PostProcess(*this, childEnvironment);
        else
            environments.push_back(item.captor.PreProcess(*this));
    }
}

} // namespace Peg
