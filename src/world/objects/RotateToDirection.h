#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/Transform.h"

// Keeps nodes turned to a direction of the world, or to a target.
class RotateToDirection final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    enum class AlignType { Direction, Transform };

    AlignType alignType = AlignType::Direction;
    bool onlyYAxis = true;
    std::optional<std::vector<Weak<OmbraEngine::Transform>>> transforms; // unless they are given: its own
    OmbraEngine::Vector3 direction{0, 0, 1};
    Weak<OmbraEngine::Transform> target;
    bool alwaysUpdate = false; // otherwise only while a node, or the target, is marked as changed

    void OnEnable() override;
    void LateUpdate() override;
};
