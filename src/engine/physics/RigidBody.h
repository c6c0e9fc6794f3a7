#pragma once

#include "engine/Component.h"

namespace OmbraEngine {

// Makes one thing of the colliders on its node and below. Nothing falls or is pushed.
class RigidBody final : public Component {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

} // namespace OmbraEngine
