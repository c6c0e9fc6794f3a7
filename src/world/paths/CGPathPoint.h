#pragma once

#include "world/paths/WPathPoint.h"

// The name by which the dramas of the scripts know a point of a path.
class CGPathPoint final : public WDE::WPathPoint {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};
