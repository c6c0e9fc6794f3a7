#pragma once

#include "engine/Component.h"

namespace OmbraEngine {

// Where the surroundings would be captured for reflections. It is only recorded.
class ReflectionProbe final : public Behaviour {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
    static std::span<const Field> fields();

    float intensity = 1;
};

} // namespace OmbraEngine
