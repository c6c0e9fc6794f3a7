/*
 * Tests ways over the map by sampling them. The two walks, straight and along an arc, hand each
 * pair of neighbouring samples to canStep and end at the first that fails. The terrain test
 * compares the heights of a line's samples with the ground instead, and looks closely only where
 * the line passes the hills.
 */
#include "native/AutoMove.h"
#include "util/math/Angles.h"
#include "util/math/Passage.h"
#include "world/KZUtility.h"

#include <algorithm>

// The part of KZUtility that asks the map. Nothing beyond a map is passable, so every walk ends at its edge.

using namespace OmbraEngine;

namespace {

constexpr double mostSamples = 8.0 * OrvelMobile::MapData::farthest; // more fit on no map

bool canStep(Vector3 from, Vector3 to, bool wide) {
    const auto passable = AutoMove::exp_GetPixel;
    const bool sameX = std::trunc(from.x) == std::trunc(to.x), sameZ = std::trunc(from.z) == std::trunc(to.z);
    if (!passable(to.x, to.z)) return false;
    if (sameX && sameZ) return true;
    if (!passable(from.x, from.z)) return false;
    // A diagonal step needs both cells beside the corner, in thin mode too.
    if (!sameX && !sameZ) return passable(to.x, from.z) && passable(from.x, to.z);
    // The sides lie across the way: a step from (1.8, 2.5) to (2.3, 2.5) changes only the x cell,
    // so sideZ is 1 and the cells at z 3.5 and 1.5 are asked.
    const float sideX = sameX, sideZ = sameZ;
    const auto hasRoom = [&](Vector3 at) {
        return passable(at.x + sideX, at.z + sideZ) && passable(at.x - sideX, at.z - sideZ);
    };
    return !wide || (hasRoom(from) && hasRoom(to));
}

// Places half a unit apart, numbered from 0. In doubles, since the far end may be anywhere.
struct Samples {
    Samples(Vector3 start, Vector3 end) : from(start), to(end) {}
    Vector3 from, to;
    // This is 0 when both ends are the same, and at() and step() would then divide by it, so
    // callers must rule that out first.
    double halves = 2 * std::hypot(span(0), span(1), span(2));

    // Widened before the subtraction, since the difference of two huge floats could overflow.
    double span(int axis) const { return double(to[axis]) - from[axis]; }
    Vector3 at(double i) const {
        const auto along = [&](int axis) { return float(from[axis] + span(axis) * i / halves); };
        return {along(0), along(1), along(2)};
    }
    Vector3 step() const {
        return {float(span(0) / halves), float(span(1) / halves), float(span(2) / halves)};
    }
};

Vector3 level(Vector3 v) { return {v.x, 0, v.z}; }

} // namespace

bool KZUtility::CheckLinePointAvailableRaw(Vector3 vStart, Vector3 vEnd, Vector3& stoppoint, bool bWideMode) {
    const Samples walk(level(vStart), level(vEnd));
    if (!isFinite(walk.from) || !isFinite(walk.to)) return false;
    Vector3 previous = walk.from;
    // The last sample stays at least half a unit short of the end: a walk of 2 units has 4 halves
    // and tests 0.5, 1 and 1.5. A walk shorter than 1 unit tests nothing, passes and leaves
    // stoppoint as it was.
    for (int i = 1; i + 1 <= walk.halves; ++i) {
        const Vector3 next = walk.at(i);
        if (!canStep(previous, next, bWideMode)) return false;
        stoppoint = previous = next;
    }
    return true;
}

bool KZUtility::CheckArcPointAvailable(Vector3 vStart, Vector3 vEnd, Vector3 vAxis) {
    const Vector3 from = DistH(vAxis, vStart), to = DistH(vAxis, vEnd);
    const float length = toRadians(angleBetween(from, to)) * from.length();
    // Written as a negation so that a NaN length fails too. The bound also keeps the cast to int
    // below within range.
    if (!std::isfinite(to.length()) || !(length < mostSamples)) return false;
    Vector3 previous = vStart;
    // Samples lie about one unit apart here: a quarter circle of radius 10 is 15.7 long and gets
    // 14 of them.
    for (int i = 1; i < int(length); ++i) {
        const Vector3 next = level(vAxis) + slerp(from, to, float(i) / length);
        if (!canStep(previous, next, true)) return false;
        previous = next;
    }
    return true;
}

bool KZUtility::CheckLineCrossTerrainHeightMap(Vector3 posFrom, Vector3 posTo) {
    const Samples line(posFrom, posTo);
    if (!isFinite(posFrom) || !isFinite(posTo) || line.halves < 1) return false;
    const double last = std::floor(line.halves);
    const auto isBelow = [&](double i) {
        const Vector3 point = line.at(std::clamp(i, 1.0, last));
        return point.y < AutoMove::exp_GetHeightMapHeight(point.x, point.z);
    };
    // Around the map the ground is flat, so of the way there and of the way on the ends tell all.
    Bounds hills = AutoMove::groundBounds();
    hills.Include(Vector3{hills.center.x, OrvelMobile::MapData::Ground().height, hills.center.z});
    hills.Expand(2);
    if (const auto near = Passage::through(hills.min(), hills.max(), posFrom, line.step())) {
        // Enter and leave count in samples, because the direction passed is one step. With 10.3
        // and 14.6 on a long line, samples 10 to 15 are tested. A negative count skips the loop.
        const double first = std::max(1.0, std::floor(near->enter));
        const double count = std::min(std::min(last, std::ceil(near->leave)) - first, mostSamples);
        for (int i = 0; i <= count; ++i)
            if (isBelow(first + i)) return true;
    }
    return isBelow(1) || isBelow(last);
}
