#pragma once

#include "util/math/Vector.h"

#include <optional>
#include <string_view>

// How much of its screen a model of phone hides, in the pixels of a reference resolution.
struct DeviceConfig {
    struct EdgeConfig {
        float edge = 0, corner = 0;
    };
    struct OrientationConfig {
        EdgeConfig left, right, top, bottom;
    };

    OrientationConfig landscapeLeft, landscapeRight;
    OmbraEngine::Vector2 referenceResolution;

    // The first entry of that name in the text; a FormatException when it can't be read. An entry without a
    // resolution takes the screen's, and its values are fractions of that height.
    static std::optional<DeviceConfig> find(std::string_view xml, std::string_view device,
                                            OmbraEngine::Vector2 screen);
};
