#pragma once

#include "util/object/TypeInfo.h"

namespace OmbraEngine {

// Colours along a way. So far only a type, which is handed on.
class Gradient final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};

} // namespace OmbraEngine
