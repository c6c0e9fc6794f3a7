#pragma once

#include "engine/ScriptBehaviour.h"

// Keeps its node where the main camera is, so that the sky never comes nearer.
class SkyBoxBehavior final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void Update() override;
};
