#pragma once

#include "engine/graphics/Texture2D.h"

namespace OmbraEngine {

enum class LightmapsMode { NonDirectional, Directional };

struct LightmapData {
    Ref<Texture2D> lightmapColor, lightmapDir;
};

// The baked light of the world, a part of the engine. Renderers and terrains name their slot in its list.
struct LightmapSettings {
    std::vector<LightmapData> lightmaps;
    LightmapsMode lightmapsMode = LightmapsMode::NonDirectional;
};

} // namespace OmbraEngine
