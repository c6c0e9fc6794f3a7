#pragma once

#include "engine/ScriptBehaviour.h"

// Marks nodes of the game's scenes. It does nothing itself.
class InstanceDrawer final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};
