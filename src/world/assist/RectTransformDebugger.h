#pragma once

#include "engine/ScriptBehaviour.h"

namespace OmbraAssist {

// Writes a warning with the measures of its node's rectangle whenever they change.
class RectTransformDebugger final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    const std::string& info() const { return m_run.info; } // the last one

    void Update() override;

private:
    struct Run {
        std::string info;
        bool hasWarned = false;
    };
    NotCopied<Run> m_run;
};

} // namespace OmbraAssist
