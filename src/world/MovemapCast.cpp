#include "native/AutoMove.h"
#include "world/KZUtilityForLua.h"

#include <algorithm>

// The cast along the map, whose cells lie between the whole numbers. Here a Vector2 holds x and z.

using namespace OmbraEngine;

namespace {

constexpr int xAxis = 0, zAxis = 1;

float signOf(float value) { return value >= 0 ? 1 : -1; }
bool isOnLine(float value) { return value - std::floor(value) < 1e-6f; }
bool isPassable(Vector2 point) { return AutoMove::exp_GetPixel(point.x, point.y); }

// Where a way crosses the lines of one axis, in their order.
class Crossings {
public:
    Crossings(Vector2 start, Vector2 end, int axis) : m_axis(axis) {
        const Vector2 way = end - start;
        if (std::floor(start[axis]) == std::floor(end[axis])) return;
        const auto lineFrom = [&](float value) {
            return way[axis] > 0 ? std::ceil(value) : std::floor(value);
        };
        m_step = way / std::abs(way[axis]);
        m_at = start + m_step * std::abs(lineFrom(start[axis]) - start[axis]);
        m_at[axis] = lineFrom(start[axis]);
        m_end = lineFrom(end[axis]);
    }
    bool done() const { return !((m_end - m_at[m_axis]) * m_step[m_axis] > 0); }
    Vector2 peek() const { return m_at; }
    Vector2 take() { return std::exchange(m_at, m_at + m_step); }

private:
    int m_axis;
    Vector2 m_at, m_step;
    float m_end = 0;
};

// Those of both axes, the nearest first. They are found one by one, since the way may lead far beyond the
// map.
struct Way {
    Vector2 start, end;
    Crossings ofX{start, end, xAxis}, ofZ{start, end, zAxis};

    std::optional<Vector2> next() {
        if (ofX.done()) return ofZ.done() ? std::nullopt : std::optional(ofZ.take());
        if (ofZ.done()) return ofX.take();
        const bool xIsNearer = (ofX.peek() - start).lengthSquared() <= (ofZ.peek() - start).lengthSquared();
        return (xIsNearer ? ofX : ofZ).take();
    }
};

// A point on a line belongs to the cell above it, but a way downwards enters the one below.
Vector2 cellEntered(Vector2 crossing, Vector2 signs) {
    for (const int axis : {xAxis, zAxis})
        if (isOnLine(crossing[axis]) && signs[axis] < 0) crossing[axis] -= 0.5f;
    return crossing;
}

// At a corner a way also needs one of the cells that it grazes.
Vector2 cellGrazed(Vector2 crossing, Vector2 previous) {
    const int axis = isOnLine(crossing.x) ? xAxis : zAxis;
    if (isOnLine(crossing[axis]) && crossing[axis] < previous[axis]) crossing[axis] -= 0.5f;
    return crossing;
}

int axisOfLineAt(Vector2 point) { return isOnLine(point.x) ? xAxis : zAxis; }

int axisOfWallAt(Vector2 crossing, Vector2 signs, Vector3 direction) {
    if (!isOnLine(crossing.x)) return zAxis;
    if (std::abs(std::nearbyint(crossing.y) - crossing.y) >= 0.1f) return xAxis;
    const Vector2 besideCorner = crossing + Vector2{-direction.z, direction.x} * (0.5f / direction.length());
    return isPassable(besideCorner) == (signs.x * signs.y > 0) ? xAxis : zAxis;
}

} // namespace

std::optional<KZUtilityForLua::Blocked> KZUtilityForLua::MovemapCast(Vector3 start, Vector3 direction,
                                                                     float distance) {
    const Vector3 unit = direction.normalized();
    const Vector2 from{start.x, start.z}, heading{unit.x, unit.z};
    const bool leadsNowhere = !isFinite(direction) || std::isnan(distance);
    const float acrossAnyMap = 4 * OrvelMobile::MapData::farthest / std::fmax(heading.length(), 1e-30f);
    Way way{from, leadsNowhere ? from : from + heading * std::clamp(distance, -acrossAnyMap, acrossAnyMap)};

    const Vector2 signs{signOf(way.end.x - from.x), signOf(way.end.y - from.y)};
    const auto blockedAt = [&](Vector2 point, int axis) {
        return Blocked{distanceBetween(from, point),
                       axis == xAxis ? Vector3{-signs.x, 0, 0} : Vector3{0, 0, -signs.y},
                       {point.x, start.y, point.y}};
    };
    if (leadsNowhere || !isPassable(from)) return blockedAt(from, axisOfLineAt(way.next().value_or(way.end)));

    Vector2 previous = from;
    while (const std::optional<Vector2> crossing = way.next()) {
        if (!isPassable(cellEntered(*crossing, signs)) || !isPassable(cellGrazed(*crossing, previous)))
            return blockedAt(*crossing, axisOfWallAt(*crossing, signs, direction));
        previous = *crossing;
    }
    if (!isPassable(way.end)) return blockedAt(way.end, axisOfLineAt(previous));
    return {};
}
