#pragma once

#include "util/object/TypeInfo.h"

// A component that plays effects of the pool below its node, each on that node's layer. So whoever sets the
// layer of a branch's renderers sets it there too, unless the node has a collider, which must still be hit.
class PlaysEffect {
public:
    static TypeInfo Type;

protected:
    ~PlaysEffect() = default;
};
