#pragma once

#include "engine/ScriptBehaviour.h"

// Runs the routines of code that has no component of its own. A stop of the game ends them.
class KZRuntime final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    static KZRuntime* Instance();   // made when there is none, on the root node "KZFunction" if that exists
    static void ClearStaticState(); // destroys its node
};
