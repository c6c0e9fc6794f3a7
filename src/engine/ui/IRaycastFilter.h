#pragma once

#include "util/math/Vector.h"

namespace OmbraEngine {

class Camera;

// A component that has a say in whether a point of the screen hits the graphics on and below its node.
class IRaycastFilter {
public:
    virtual bool TestRaycastLocation(Vector2 screenPoint, Camera* eventCamera) = 0;

protected:
    ~IRaycastFilter() = default;
};

} // namespace OmbraEngine
