#pragma once

#include "engine/ScriptBehaviour.h"

// What the author of a model tells the scripts about it.
class ModelParam final : public OmbraEngine::ScriptBehaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float PreScale = 0, SimpleShadowExtraScaleX = 0, SimpleShadowExtraScaleZ = 0, SwimHeight = 0;
    bool InvisibleModel = false, NoRaceScaleMount = false;
};
