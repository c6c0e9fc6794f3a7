#pragma once

#include "engine/graphics/ShaderValues.h"

namespace OmbraEngine {

// Carries values to and from a renderer, where they go before those of its materials.
class MaterialPropertyBlock final : public Object, public ShaderValues {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

} // namespace OmbraEngine
