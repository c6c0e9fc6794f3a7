#pragma once

#include "native/MapData.h"

// Asks the current map, from any thread. Outside of it, and without one, no pixel is set, the height is -1
// and the normal points up.
class AutoMove {
public:
    using MapData = OrvelMobile::MapData;
    AutoMove() = delete;

    // The scene's map among the game's files becomes the current one. A scene may have none; one that is
    // broken counts as none, and the log says why.
    static void useMapOf(const std::string& scene);

    static bool exp_GetBitImagePixel(int index, float x, float z);
    static bool exp_GetPixel(float x, float z) { return exp_GetBitImagePixel(MapData::Passable, x, z); }
    static bool exp_InWater(float x, float z) { return exp_GetBitImagePixel(MapData::Water, x, z); }
    static bool exp_InExtendedWater(float x, float z) {
        return exp_GetBitImagePixel(MapData::ExtendedWater, x, z);
    }

    // A map has one height map, number 0.
    static float exp_GetHeightMapHeight(float x, float z, int index = 0) {
        return exp_GetHeightMapHeightAndNormal(x, z, index).height;
    }
    static MapData::Ground exp_GetHeightMapHeightAndNormal(float x, float z, int index = 0);
    static OmbraEngine::Bounds groundBounds();
};
