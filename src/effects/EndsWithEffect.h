#pragma once

#include "util/object/TypeInfo.h"

// A component that does something for a while, such as a flight, a tween or a beam. On the instance of an
// effect, that ends with the life of the player, and nobody hears of it: the next effect there begins at
// rest.
class EndsWithEffect {
public:
    static TypeInfo Type;
    virtual void endWithEffect() = 0;

protected:
    ~EndsWithEffect() = default;
};
