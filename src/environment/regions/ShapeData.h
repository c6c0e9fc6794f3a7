#pragma once

#include "util/math/Vector.h"

#include <variant>
#include <vector>

// The shapes of areas on the ground. All their places are in the world.
namespace MapEditor {

enum class REGION_SHAPE_TYPE { Rect, Circle, Polygon, Ring };

// clang-format off
enum class REGION_SHAPE_COLOR {
    Transparent, Red, Yellow, Blue, Green, Purple, DarkRed, GoldenGrid, SphereLightning, RingAlert, DirtStorm,
    RingYellow, CircleYellow, RingPurple, CirclePurple
};
// clang-format on

struct ShapeData {
    std::int32_t shapeIndex = 0; // it and the colour are only kept
    REGION_SHAPE_COLOR shapeColor = REGION_SHAPE_COLOR::Transparent;
    OmbraEngine::Vector3 center;
    float height = 1; // of the band of an outline
};

struct RectData : ShapeData {
    static constexpr auto shapeType = REGION_SHAPE_TYPE::Rect;
    float length = 5, width = 5; // along x, and along z
};

struct CircleData : ShapeData {
    static constexpr auto shapeType = REGION_SHAPE_TYPE::Circle;
    float radius = 5;
    float precision = 10; // the most degrees that a segment of its outline has
};

struct PolygonData : ShapeData { // its centre isn't used
    static constexpr auto shapeType = REGION_SHAPE_TYPE::Polygon;
    std::vector<OmbraEngine::Vector3> vertices{
        {-2.5f, 0, -2.5f}, {2.5f, 0, -2.5f}, {2.5f, 0, 2.5f}, {-2.5f, 0, 2.5f}};
};

struct RingData : ShapeData { // no effect draws or hits one
    static constexpr auto shapeType = REGION_SHAPE_TYPE::Ring;
    float radius = 5, innerRadius = 3, precision = 10;
};

using Shape = std::variant<std::monostate, RectData, CircleData, PolygonData, RingData>;

} // namespace MapEditor
