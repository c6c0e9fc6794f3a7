#pragma once

#include "engine/ScriptBehaviour.h"

namespace OmbraAssist {

// Tells authors where to find help. Only recorded.
class HelpPath final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    std::optional<std::string> path;
};

} // namespace OmbraAssist
