#pragma once

#include "engine/SceneNode.h"
#include "engine/ScriptBehaviour.h"

// Keeps the marker of a destination in sight: one that is far ahead slides along the line of view towards the
// main camera.
class WalkingTarget final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float cameraDistance = 15; // it never stands deeper in the picture
    OmbraEngine::Vector3 targetPosition;
    Weak<OmbraEngine::SceneNode> referenceObj; // the space of that position; none: the world

    void Update() override;
};
