#pragma once

#include "engine/ScriptBehaviour.h"

// On the root of a template: no play of it lasts longer.
class FxDuration final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float duration = 1; // in seconds; a negative one is no limit
};
