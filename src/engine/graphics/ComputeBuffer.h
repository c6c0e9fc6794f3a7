#pragma once

#include "util/object/TypeInfo.h"

namespace OmbraEngine {

// Data on the graphics device, which a shader can be given. Nothing looks inside.
class ComputeBuffer final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

} // namespace OmbraEngine
