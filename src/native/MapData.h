#pragma once

#include "util/image/Image.h"
#include "util/math/Bounds.h"

#include <array>
#include <string>

namespace OrvelMobile {

using OmbraEngine::Bounds;
using OmbraEngine::Vector3;

class PackFs;

// Where one can walk and swim in a scene, and how high its ground is (docs/maps.md). It never changes.
class MapData {
public:
    enum BitImage { Passable, Water, ExtendedWater };
    static constexpr float farthest = 1 << 20; // from the origin, on each axis

    struct Ground { // as it is where there is no map
        float height = -1;
        Vector3 normal = Vector3::up();
    };

    MapData() = default;                                     // covers nothing
    MapData(const PackFs& files, const std::string& folder); // throws, and says what is wrong with which file

    bool isSet(int image, float x, float z) const;
    Ground groundAt(float x, float z) const;
    Bounds groundBounds() const; // of what has heights

private:
    struct Bits {
        int width = 0, height = 0;
        std::vector<bool> set;
    };
    void readLayout(const std::string& text);
    GreyImage readImage(const PackFs& files, const std::string& path) const; // empty when there is none
    struct Place {
        double column, row;
    };
    std::optional<Place> placeOf(float x, float z, int width, int height) const; // none outside of the image

    float m_x = 0, m_z = 0, m_cell = 1, m_low = 0, m_high = 0;
    std::array<Bits, 3> m_images;
    GreyImage m_heights;
};

} // namespace OrvelMobile
