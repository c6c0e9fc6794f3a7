#pragma once

#include "engine/ScriptBehaviour.h"
#include "engine/Transform.h"

// Lets its node lag behind a target, on a leash.
class SpringArm final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    Weak<OmbraEngine::Transform> target;
    OmbraEngine::Vector3 offset;   // where it comes to rest, in the target's space
    float speed = 3;               // times the frame's time: the share of the way that it covers
    float maxLen = 5;              // it is never further from its place of rest
    bool enableRotaionLag = false; // without it, it turns only once, at its start
    float angleSpeed = 3;

    void Start() override;
    void LateUpdate() override;

private:
    OmbraEngine::Vector3 placeOfRest() const;
};
