#pragma once

#include "util/math/Color.h"
#include "util/math/Vector.h"

namespace OmbraEngine {

// A corner of a picture or a letter of the user interface.
struct UIVertex {
    Vector3 position;
    Color32 color{255, 255, 255, 255};
    Vector2 uv0;

    bool operator==(const UIVertex&) const = default;
};

} // namespace OmbraEngine
