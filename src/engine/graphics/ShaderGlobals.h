#pragma once

#include "engine/graphics/ShaderKeywords.h"
#include "engine/graphics/ShaderValues.h"

#include <limits>

namespace OmbraEngine {

// What holds for all shaders at once.
struct ShaderGlobals : ShaderValues, ShaderKeywords {
    int maximumLOD = std::numeric_limits<int>::max();
    std::optional<std::string> renderPipeline;
};

} // namespace OmbraEngine
