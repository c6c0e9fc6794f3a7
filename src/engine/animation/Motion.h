#pragma once

#include "engine/EngineObject.h"

namespace OmbraEngine {

// What a state can play. By itself it is empty: the clip is its only kind.
class Motion : public EngineObject {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    virtual float length() const { return 0; } // in seconds
    virtual bool isLooping() const { return false; }

    bool legacy = false; // meant for Animation, not for Animator; both play either
};

} // namespace OmbraEngine
