#pragma once

#include "engine/ScriptBehaviour.h"

// Marks a node for the scripts, and does nothing.
class DynamicObj final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};
