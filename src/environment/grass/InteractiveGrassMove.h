#pragma once

#include "engine/ScriptBehaviour.h"
#include "util/math/TravelPace.h"
#include "util/object/OwnRef.h"

// Turns the movement of one object into shakes of the grass around it.
class InteractiveGrassMove final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    bool enabled = false; // for its owner to look at
    float shakeAmount = 1;
    float influencedSize = 0.5f; // the side of the square that is shaken
    NotCopied<TravelPace> pace;

    void Update(OmbraEngine::Vector3 position); // once a frame
};

// Lets any node shake the grass.
class InteractiveGrassMoveBehaviour final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    OwnRef<InteractiveGrassMove> grassMove = make<InteractiveGrassMove>();

    void Update() override;
};
