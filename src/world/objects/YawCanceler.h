#pragma once

#include "engine/ScriptBehaviour.h"

// Keeps the tilt of its node, and takes away any turn about the node's upright axis.
class YawCanceler final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    void LateUpdate() override;
};
