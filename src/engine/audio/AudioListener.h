#pragma once

#include "engine/Component.h"

namespace OmbraEngine {

// Marks the node from which the scene is heard.
class AudioListener final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

} // namespace OmbraEngine
