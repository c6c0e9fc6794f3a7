#pragma once

#include "world/paths/WPath.h"

// The name by which the dramas of the scripts know a path.
class CGPath final : public WDE::WPath {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }
};
