#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/Transform.h"

// Gives its node the position and the rotation of another, after the updates of each frame.
class Follow final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::Transform> Target;

    void LateUpdate() override;
};
